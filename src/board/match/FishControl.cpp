#include "board/match/FishControl.h"

void FishControl::readyAfterInitChessBoard() {}                                            // not built yet
void FishControl::findTargetPos(FishFlyInfo&, const std::vector<CoordinateInt>&) {}        // not built yet
void FishControl::strikeTargetPos(int, int, float) {}                                      // not built yet
void FishControl::prepareForFind(const FishFlyInfo&, const std::vector<CoordinateInt>&) {} // not built yet
CoordinateInt FishControl::findTargetPosWithMission(FishFlyInfo&) {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithMission(MissionTypeEnum) {
    return {};
} // not built yet
int FishControl::getMissionPriority(MissionTypeEnum) const {
    return {};
} // not built yet
bool FishControl::isExcluded(int, int) const {
    return {};
} // not built yet
bool FishControl::isFree(int, int) const {
    return {};
} // not built yet
void FishControl::exclude(int, int) {} // not built yet
