#pragma once

#include "board/items/ItemBase.h"

// Obstacles that break hit by hit or spread. Most are no more than their row in the table of kinds.

class ItemIceCake final : public ItemBase {
public:
    explicit ItemIceCake(int level)
        : ItemBase(ItemTypeIceCake, level) {}
};

class ItemSnowCake final : public ItemBase {
public:
    explicit ItemSnowCake(int level)
        : ItemBase(ItemTypeSnowCake, level) {}
};

class ItemHardStone final : public ItemBase {
public:
    explicit ItemHardStone(int level)
        : ItemBase(ItemTypeHardStone, level) {}
};

// Never hit; its control collects it when the honey over it is gone.
class ItemBearInHoney final : public ItemBase {
public:
    explicit ItemBearInHoney(int level)
        : ItemBase(ItemTypeBearInHoney, level) {}
};

// Answers only to its own colour.
class ItemColourStone final : public ItemBase {
public:
    ItemColourStone(int level, PiecesType color);
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;

    BOARD_FIELD(PiecesType, MatchPiecesType, PiecesColourless)
};

// The last hit does not break it: it shows its magic and strikes in its direction.
class ItemMagicStone final : public ItemBase {
public:
    ItemMagicStone(int level, DirectionTypeEnum direction);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(DirectionTypeEnum, Direction, DirectionTypeNone)
    BOARD_FIELD(bool, NeedShowMagic, false)
};

// Stays at level 0 until its control breaks it, perhaps with its neighbours.
class ItemBlackSorbel final : public ItemBase {
public:
    explicit ItemBlackSorbel(int level)
        : ItemBase(ItemTypeBlackSorbel, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Mushrooms stop at level 1 and go together, once all of them are there.
class ItemMushroom final : public ItemBase {
public:
    explicit ItemMushroom(int level)
        : ItemBase(ItemTypeMushroom, level) {}
    bool isFishFirstMatchTarget() const override;
    bool takesHit() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Takes hits without end until the mission closes it.
class ItemMailBox final : public ItemBase {
public:
    explicit ItemMailBox(int level)
        : ItemBase(ItemTypeMailBox, level) {}
    bool isFishFirstMatchTarget() const override;
    bool takesHit() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(bool, IsClosed, false)
};

// Spreads after moves that left it alone; its control makes it grow.
class ItemSpreading : public ItemBase {
public:
    using ItemBase::ItemBase;

    BOARD_FIELD(bool, IsGrowing, false)
};

class ItemChocolate final : public ItemSpreading {
public:
    explicit ItemChocolate(int level)
        : ItemSpreading(ItemTypeChocolate, level) {}
};

class ItemWhiteChoc final : public ItemSpreading {
public:
    explicit ItemWhiteChoc(int level)
        : ItemSpreading(ItemTypeWhiteChoc, level) {}
};

class ItemChocMachine final : public ItemBase {
public:
    ItemChocMachine(int column, int row);
};

class ItemMarshmallowLump final : public ItemSpreading {
public:
    ItemMarshmallowLump()
        : ItemSpreading(ItemTypeMarshmallowLump, 1) {}
};

class ItemMarshmallowNet final : public ItemSpreading {
public:
    ItemMarshmallowNet()
        : ItemSpreading(ItemTypeMarshmallowNet, 1) {}
};

class ItemJam final : public ItemBase {
public:
    ItemJam(int column, int row);
};
