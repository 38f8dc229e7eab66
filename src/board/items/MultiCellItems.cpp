#include "board/items/MultiCellItems.h"

#include "board/model/MatchDataPool.h"

#include <algorithm>

ItemJellyCake::ItemJellyCake(ItemMultiLink* reality, SquareCornerTypeEnum corner)
    : ItemMultiLink(ItemTypeJellyCake, 2, reality, corner) {}

int ItemJellyCake::getItemLevel() const {
    return ItemBase::getItemLevel();
}

void ItemJellyCake::setItemLevel(int level) {
    ItemBase::setItemLevel(level);
}

bool ItemJellyCake::isMatchStateNone() const {
    return ItemBase::isMatchStateNone();
}

bool ItemJellyCake::isMatchRecoverStateNone() const {
    return ItemBase::isMatchRecoverStateNone();
}

bool ItemJellyCake::isFishFirstMatchTarget() const {
    return getItemLevel() > 0;
}

bool ItemJellyCake::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

ItemFruitDish::ItemFruitDish(ItemMultiLink* reality, SquareCornerTypeEnum corner)
    : ItemMultiLink(ItemTypeFruitDish, 8, reality, corner) {}

bool ItemFruitDish::isMatchStateNone() const {
    return ItemBase::isMatchStateNone();
}

bool ItemFruitDish::isMatchRecoverStateNone() const {
    return ItemBase::isMatchRecoverStateNone();
}

bool ItemFruitDish::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - 1);
    if (getItemLevel() > 0)
        itemIntoMatchRecover();
    else
        allIntoMatching();
    return true;
}

ItemJellyBomb::ItemJellyBomb(ItemMultiLink* reality, SquareCornerTypeEnum corner)
    : ItemMultiLink(ItemTypeJellyBomb, 8, reality, corner) {}

bool ItemJellyBomb::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - 1);
    reality().itemIntoMatchRecover();
    return true;
}

ItemSafeBox::ItemSafeBox(int level, ItemMultiLink* reality, SquareCornerTypeEnum corner)
    : ItemMultiLink(ItemTypeSafeBox, level, reality, corner) {}

bool ItemSafeBox::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - 1);
    if (getItemLevel() == 0) allIntoMatching();
    reality().itemIntoMatchRecover();
    return true;
}

ItemPotion::ItemPotion(ItemMultiLink* reality, SquareCornerTypeEnum corner)
    : ItemMultiLink(ItemTypePotion, 4, reality, corner) {
    static constexpr int indexOfCorner[] = {0, 1, 3, 2};
    setSortIndex(indexOfCorner[corner - CornerTopLeft]);
    if (!reality) keepBrokenIDs(m_colors.size());
}

void ItemPotion::setPotionType(PiecesType first, PiecesType second, PiecesType third, PiecesType fourth) {
    static_cast<ItemPotion&>(reality()).m_colors = {first, second, third, fourth};
}

const std::array<PiecesType, 4>& ItemPotion::getPotionTypeList() const {
    return static_cast<const ItemPotion&>(reality()).m_colors;
}

bool ItemPotion::itemNeedPiecesRoundMatch(PiecesType color) const {
    const auto& colors = getPotionTypeList();
    return color != PiecesColourless && std::ranges::find(colors, color) != colors.end();
}

bool ItemPotion::itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const {
    return ItemMultiLink::itemNeedEffectRoundMatch(type, color) && itemNeedPiecesRoundMatch(color);
}

bool ItemPotion::itemMatchDecreaseLevel(int, const MatchInfoDef* info) {
    return static_cast<ItemPotion&>(reality()).strikeAt(getSortIndex(), info);
}

// On the reality part. One strike takes one level, however many of the four cells it reaches.
bool ItemPotion::strikeAt(int index, const MatchInfoDef* info) {
    if (getItemLevel() < 1) return false;
    if (info && info->EliminateMatchID != 0) {
        if (checkBrokenIDRepeat(info->EliminateMatchID)) return false;
        recordBrokenID(info->EliminateMatchID);
    }
    setItemLevel(getItemLevel() - 1);
    removeColor(static_cast<size_t>(index), info ? info->sourcePiecesType : PiecesColourless);
    if (getItemLevel() == 0) allIntoMatching();
    itemIntoMatchRecover();
    return true;
}

// The struck corner gives its colour if that fits, else another corner does.
void ItemPotion::removeColor(size_t index, PiecesType color) {
    if (color != PiecesColourless) {
        const auto first = std::ranges::find(m_colors, color);
        if (m_colors[index] == color)
            m_colors[index] = PiecesColourless;
        else if (first != m_colors.end())
            *first = PiecesColourless;
        return;
    }
    if (m_colors[index] == PiecesColourless) {
        const auto start = static_cast<size_t>(MatchDataPool::RandomInt(0, 3));
        for (size_t i = 0; i < m_colors.size() && m_colors[index] == PiecesColourless; ++i)
            index = (start + i) % m_colors.size();
    }
    m_colors[index] = PiecesColourless;
}

ItemCollectionCreator::ItemCollectionCreator(ItemMultiLink* reality, int createNum)
    : ItemMultiLink(ItemTypeCollectionCreator, getMaxLevel(), reality, CornerTopLeft)
    , m_remainCollectionCreateNum(createNum) {}

bool ItemCollectionCreator::takesHit() const {
    return getItemLevel() > 1;
}

bool ItemCollectionCreator::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (!takesHit()) return false;
    setItemLevel(getItemLevel() - 1);
    reality().itemIntoMatchRecover();
    return true;
}

int ItemCollectionCreator::getRemainCollectionCreateNum() const {
    return static_cast<const ItemCollectionCreator&>(reality()).m_remainCollectionCreateNum;
}

void ItemCollectionCreator::setRemainCollectionCreateNum(int count) {
    static_cast<ItemCollectionCreator&>(reality()).m_remainCollectionCreateNum = count;
}
