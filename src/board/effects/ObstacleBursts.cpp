#include "board/match/MatchControl.h"

void MatchControl::processBalloonBombInMatchChains(const MatchChainList&) {} // not built yet
BalloonMatchDelay* MatchControl::createBalloonBombMatch(Pieces*, float) {
    return {};
} // not built yet
void MatchControl::checkMagicStoneShowMagic(ItemMagicStone*) {} // not built yet
void MatchControl::eleStrikeMatch_MagicBox(const std::vector<std::pair<CoordinateInt, int64_t>>&) {
} // not built yet
void MatchControl::eleStrikeMatch_RocketShell(ItemRocketShell*) {}                 // not built yet
void MatchControl::increaseWaitBearBottomIceMatchPos(const CoordinateInt&) {}      // not built yet
void MatchControl::handleBalloonMatchDelayMatch(BalloonMatchDelay*, float) {}      // not built yet
void MatchControl::handleMagicStoneBombDelayMatch(MagicStoneMatchDelay*, float) {} // not built yet
void MatchControl::handleWaitBearBottomIceMatch() {}                               // not built yet
