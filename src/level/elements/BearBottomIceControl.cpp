#include "level/elements/BearBottomIceControl.h"

void BearBottomIceControl::readyBeforeInitChessBoard() {}

void BearBottomIceControl::update(float /*dt*/) {}

bool BearBottomIceControl::checkBearBottomIceCollect() {
    return false;
}
