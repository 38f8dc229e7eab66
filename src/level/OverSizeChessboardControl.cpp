#include "level/OverSizeChessboardControl.h"

void OverSizeChessboardControl::initData() {}

void OverSizeChessboardControl::update(float /*dt*/) {}

bool OverSizeChessboardControl::isWillChangeFocus() {
    return false;
}

bool OverSizeChessboardControl::checkMoveChessboardFocus() {
    return false;
}

void OverSizeChessboardControl::addMissionTargetNum(MissionTypeEnum /*mission*/, int /*count*/) {}

void OverSizeChessboardControl::setCurrentMissionTarget() {}
