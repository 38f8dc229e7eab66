#pragma once

#include "board/items/ItemBase.h"

#include <array>

// Items that take two by two cells.

// Each part has its own level and states; the control sets the cake off when all four are at 0.
class ItemJellyCake final : public ItemMultiLink {
public:
    ItemJellyCake(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    int getItemLevel() const override;
    void setItemLevel(int level) override;
    bool isMatchStateNone() const override;
    bool isMatchRecoverStateNone() const override;
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// One level for the block, but each part shows its own hits.
class ItemFruitDish final : public ItemMultiLink {
public:
    ItemFruitDish(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool isMatchStateNone() const override;
    bool isMatchRecoverStateNone() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

class ItemJellyBomb final : public ItemMultiLink {
public:
    ItemJellyBomb(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

class ItemSafeBox final : public ItemMultiLink {
public:
    ItemSafeBox(int level, ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Four colours, one in each corner; every strike that counts takes one of them.
class ItemPotion final : public ItemMultiLink {
public:
    ItemPotion(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    void setPotionType(PiecesType first, PiecesType second, PiecesType third, PiecesType fourth);
    const std::array<PiecesType, 4>& getPotionTypeList() const; // colourless where one is gone

    BOARD_FIELD(int, SortIndex, 0) // of the part's colour: 0, 1, 3, 2 for corners 1 to 4

private:
    bool strikeAt(int index, const MatchInfoDef* info);
    void removeColor(size_t index, PiecesType color);

    std::array<PiecesType, 4> m_colors{};
};

// Releases a collectable each time it is hit down to level 1.
class ItemCollectionCreator final : public ItemMultiLink {
public:
    ItemCollectionCreator(ItemMultiLink* reality, int createNum);
    bool takesHit() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    int getRemainCollectionCreateNum() const;
    void setRemainCollectionCreateNum(int count);
    static constexpr int getMaxLevel() { return 4; }

private:
    int m_remainCollectionCreateNum = 0;
};
