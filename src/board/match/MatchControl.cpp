#include "board/match/MatchControl.h"

#include "board/match/FishControl.h"
#include "board/match/RoundControls.h"

MatchControl::MatchControl(MatchDataPool* pool)
    : BaseControl(pool) {}               // not built yet
MatchControl::~MatchControl() = default; // not built yet
MatchControl* MatchControl::getInstance() {
    return {};
} // not built yet
void MatchControl::initData() {}    // not built yet
void MatchControl::deleteData() {}  // not built yet
void MatchControl::update(float) {} // not built yet
bool MatchControl::handleComplete() {
    return true;
} // not built yet
void MatchControl::prepareIntoNextTurn() {}                   // not built yet
void MatchControl::setCBMatchTag(int, int, CBMatchTagEnum) {} // not built yet
bool MatchControl::getCBMatchTagExist(int, int, CBMatchTagEnum) const {
    return {};
} // not built yet
void MatchControl::clearCurrentCBMatchState() {} // not built yet
bool MatchControl::piecesIntoAutoMatch(Pieces*) {
    return {};
} // not built yet
void MatchControl::checkCouldAutoMatchPiecesIntoWait() {} // not built yet
bool MatchControl::startMatchCouldAutoMatchPieces(bool) {
    return {};
} // not built yet
bool MatchControl::checkNeedIntoShowTime() {
    return {};
} // not built yet
void MatchControl::updateWaitMatchPieces(float) {} // not built yet
