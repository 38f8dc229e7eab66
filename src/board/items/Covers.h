#pragma once

#include "board/items/ItemBase.h"

// Items that lie over a piece; some travel with it.

class ItemVine final : public ItemBase {
public:
    explicit ItemVine(int level)
        : ItemBase(ItemTypeVine, level) {}
};

class ItemIceBrick final : public ItemBase {
public:
    explicit ItemIceBrick(int level)
        : ItemBase(ItemTypeIceBrick, level) {}
};

class ItemHoney final : public ItemBase {
public:
    explicit ItemHoney(int level)
        : ItemBase(ItemTypeHoney, level) {}
};

// Sits on a piece and travels with it. Above level 1 a hit only marks it; the item control then splits it.
class ItemFly final : public ItemBase {
public:
    explicit ItemFly(int level)
        : ItemBase(ItemTypeFly, level) {}
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(PiecesRef, AttachPieces, {})
    BOARD_FIELD(bool, NeedBreakDown, false)
};

class ItemIceBox final : public ItemBase {
public:
    explicit ItemIceBox(int level)
        : ItemBase(ItemTypeIceBox, level) {}

    BOARD_FIELD(PiecesRef, AttachPieces, {})
};

// The piece on which a fly or an ice box sits; null for every other item.
Pieces* piecesUnder(const ItemBase* item);
