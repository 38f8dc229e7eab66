#include "level/elements/BearInHoneyControl.h"

void BearInHoneyControl::readyBeforeInitChessBoard() {}

void BearInHoneyControl::update(float /*dt*/) {}

bool BearInHoneyControl::handleComplete() {
    return true;
}

bool BearInHoneyControl::strikeHoneyAutoMatch() {
    return false;
}
