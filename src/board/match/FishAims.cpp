#include "board/match/FishControl.h"

CoordinateInt FishControl::findTargetPosWithMissionCollect() {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithCurtain() {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithElement(MyElement) {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithPiecesType(PiecesType) {
    return {};
} // not built yet
std::vector<Pieces*> FishControl::findFixedTypePiecesForFish(PiecesType) const {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithOtherFixedEle() {
    return {};
} // not built yet
CoordinateInt FishControl::findTargetPosWithNoneJam() {
    return {};
} // not built yet
CoordinateInt FishControl::randomTargetPosWhole() {
    return {};
} // not built yet
CoordinateInt FishControl::forceRandomNotEmptyTargetPos() {
    return {};
} // not built yet
CoordinateInt FishControl::findValidSlatMoveTargetPos(int, int) {
    return {};
} // not built yet
bool FishControl::isItemMultiLinkBeTargetEnable(const ItemMultiLink*) const {
    return {};
} // not built yet
