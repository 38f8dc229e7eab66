#include "board/items/LayeredBlockers.h"

ItemColourStone::ItemColourStone(int level, PiecesType color)
    : ItemBase(ItemTypeColourStone, level) {
    setMatchPiecesType(color);
}

bool ItemColourStone::itemNeedPiecesRoundMatch(PiecesType color) const {
    return color == getMatchPiecesType();
}

bool ItemColourStone::itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const {
    return ItemBase::itemNeedEffectRoundMatch(type, color) && color == getMatchPiecesType();
}

ItemMagicStone::ItemMagicStone(int level, DirectionTypeEnum direction)
    : ItemBase(ItemTypeMagicStone, level) {
    setDirection(direction);
}

bool ItemMagicStone::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getNeedShowMagic()) return false;
    if (getItemLevel() == 1)
        setNeedShowMagic(true);
    else
        setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

bool ItemBlackSorbel::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - 1);
    if (getItemLevel() > 0) itemIntoMatchRecover();
    return true;
}

bool ItemMushroom::isFishFirstMatchTarget() const {
    return getItemLevel() > 1;
}

bool ItemMushroom::takesHit() const {
    return getItemLevel() > 1;
}

bool ItemMushroom::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (!takesHit()) return false;
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

bool ItemMailBox::isFishFirstMatchTarget() const {
    return ItemBase::isFishFirstMatchTarget() && !getIsClosed();
}

bool ItemMailBox::takesHit() const {
    return !getIsClosed();
}

bool ItemMailBox::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (!takesHit()) return false;
    itemIntoMatchRecover();
    return true;
}

ItemChocMachine::ItemChocMachine(int column, int row)
    : ItemBase(ItemTypeChocMachine, 1) {
    setCell(column, row);
}

ItemJam::ItemJam(int column, int row)
    : ItemBase(ItemTypeJam, 1) {
    setCell(column, row);
}
