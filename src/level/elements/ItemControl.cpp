#include "level/elements/ItemControl.h"

void ItemControl::update(float /*dt*/) {}

void ItemControl::setItemsBeforeStart() {}

bool ItemControl::checkTransBoard() {
    return false;
}

bool ItemControl::checkFlyJump() {
    return false;
}

bool ItemControl::checkFlyBreakDown() {
    return false;
}

void ItemControl::updateItemAttachWithPieces(ItemBase* /*item*/) {}
