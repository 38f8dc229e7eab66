#include "board/match/RoundControls.h"

void EliminateChainRoundControl::handleChainRoundEliminate(const std::vector<CreateRoundMatch>&) {
} // not built yet
void EliminateChainRoundControl::getHandleRoundMatchWithCreate(const std::vector<CreateRoundMatch>&,
                                                               std::vector<HandleRoundMatch>&) const {
} // not built yet
bool EliminateChainRoundControl::checkRoundMatchContainPos(const std::vector<CreateRoundMatch>&,
                                                           const CoordinateInt&) {
    return {};
} // not built yet
bool EliminateChainRoundControl::checkRoundMatchContainPos(const std::vector<HandleRoundMatch>&,
                                                           const CoordinateInt&) {
    return {};
} // not built yet
bool EliminateChainRoundControl::isPiecesByChainRoundEliminate(const Pieces*) {
    return {};
} // not built yet
BlockBase* EliminateChainRoundControl::fixedPosHappenChainRoundEliminate(const HandleRoundMatch&, ObjectId) {
    return {};
} // not built yet
void EliminateEffectRoundControl::handleEffectRoundEliminate(std::vector<EffectRoundRecord>&) {
} // not built yet
BlockBase* EliminateEffectRoundControl::fixedPosHappenEffectRoundEliminate(int, int, MatchTypeEnum,
                                                                           PiecesType) {
    return {};
} // not built yet
void MatchShockControl::checkLineMatchShock(int, int, int, int, MatchShockTypeEnum) {} // not built yet
void TaskControl::addTaskChangeState(float, int, int, ChessBoardStateEnum, bool) {}    // not built yet
void TaskControl::update(float) {}                                                     // not built yet
