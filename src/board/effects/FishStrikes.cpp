/*
 * Runs the fish effects as delayed records: starting code locks cells, stores what the later step
 * needs and posts a message, and a handler called with dt acts once the countdown is over. A plain
 * fish starts a burst round and a strike together. A swap first starts a waiting record, and its
 * handler builds the flights and then starts the same two. The burst must exist before the flights
 * look for targets, because its cells are excluded from the search. Round and strike then run on
 * independently, each with its own delay.
 */
#include "board/config/Tuning.h"
#include "board/match/FishControl.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ItemFenceControl.h"

#include <utility>

// A fish bursts on its neighbours and sends flights that land somewhere else. Swapped with another special it
// waits a moment, then its flights carry what that one does.

namespace {

constexpr float ConsumedAfter = 0.01f; // the two pieces of a combination go as soon as it fires

// Order matters: a burst takes a prefix of this list, so the four straight directions must stay in
// front of the four diagonal ones.
constexpr std::array BurstDirections{DirectionUp,        DirectionDown,    DirectionLeft,
                                     DirectionRight,     DirectionUpLeft,  DirectionUpRight,
                                     DirectionDownRight, DirectionDownLeft};
constexpr size_t PlainBurstCount = 4; // only two fish together reach the corners

// Serves both moments of a combination: stage 1 when the swap starts its wait, stage 2 when it
// fires. Message needs the fields fish, partner and stage.
template <class Message>
void postCombination(Pieces* fish, Pieces* partner, int stage) {
    Message msg;
    msg.fish = fish;
    msg.partner = partner;
    msg.stage = stage;
    MsgDispatch::getInstance()->postMsg(msg);
}

// The colour comes from the record, which copied it when the swap began, so this works even if the
// fish is gone by now. The target stays at -1 until strikeFishFly searches for one.
FishFlyInfo flightOf(const FishSwapMatchDelay* swap, int64_t piecesID, FishMixType mix) {
    return {.piecesID = piecesID,
            .piecesType = swap->fishColor,
            .mixType = mix,
            .originColumn = swap->getOriginalColumn(),
            .originRow = swap->getOriginalRow()};
}

} // namespace

void MatchControl::effectFishPiecesMatch(PiecesType color, int column, int row, ObjectId piecesID) {
    const FishFlyInfo flight{.piecesID = static_cast<int64_t>(piecesID),
                             .piecesType = color,
                             .originColumn = column,
                             .originRow = row};
    // With the double amount both entries are equal copies; they part only when each gets its own
    // target search.
    std::vector<FishFlyInfo> flights(m_pool->getDoubleAmountFish() ? 2 : 1, flight);
    // fishRoundMatch runs before the body of strikeFishFly, so the burst cells are already locked
    // and listed when targets are chosen.
    strikeFishFly(flights, fishRoundMatch(column, row, FishMixNone));
}

FishRoundMatchDelay* MatchControl::fishRoundMatch(int column, int row, FishMixType mix) {
    auto* round = startEffect<FishRoundMatchDelay>(column, row, mix);
    // Jam under the fish is noted at the start, since the strike on the neighbours comes only
    // after the countdown.
    round->getMatchInfo()->carryJam = m_pool->getItems(column, row)->isHaveFixedItem(EleJam);
    // The origin is locked but not put in roundPosList: the burst does not strike it, and the
    // handler has to unlock it separately.
    lockCell(round->getOrigin());
    const size_t count = mix == FishMixFish ? BurstDirections.size() : PlainBurstCount;
    for (size_t i = 0; i < count; ++i) {
        const CoordinateInt cell = round->getOrigin() + BurstDirections[i];
        // Cells outside the match zone are neither locked nor listed, so a plain fish in a corner
        // of the zone may burst on two cells only.
        if (!m_pool->isExistTileMatchZone(cell.column, cell.row)) continue;
        round->roundPosList.push_back(cell);
        lockCell(cell);
    }
    return round;
}

FishMatchDelay* MatchControl::strikeFishFly(std::vector<FishFlyInfo>& flights,
                                            const FishRoundMatchDelay* round) {
    // Flights shall not land on cells of pieces that are queued for an automatic match, nor on
    // those that the burst strikes anyway.
    std::vector<CoordinateInt> exclusions;
    for (const Pieces* queued : autoMatchPiecesList)
        if (queued) exclusions.push_back(queued->getCell());
    exclusions.insert(exclusions.end(), round->roundPosList.begin(), round->roundPosList.end());

    // This time is used twice, as the countdown of the strike and as the time handed to
    // strikeTargetPos, so the two must stay the same value.
    const float flightTime =
        round->getFishMixType() == FishMixFish ? Cof_FishWithFishFlyTime : Cof_FishFlyWaitTime;
    // One record holds all flights of this call, so they land in the same step of
    // handleFishDelayMatch.
    auto* strike = startEffect<FishMatchDelay>(flightTime);
    for (FishFlyInfo& flight : flights) {
        // carryJam belongs to the shared match info: one flight that starts on jam sets it for the
        // whole strike, while fromJam is kept for each flight.
        if (m_pool->getItems(flight.originColumn, flight.originRow)->isHaveFixedItem(EleJam))
            flight.fromJam = strike->getMatchInfo()->carryJam = true;
        // The search writes its result into the flight itself, which is why the loop takes a
        // non-const reference.
        fishControl->findTargetPos(flight, exclusions);
        if (flight.targetColumn < 0) continue; // nowhere to go: this fish stays away
        // Marks the target before the next flight searches. The landing takes one
        // StateStrikeTarget off the same cell again.
        fishControl->strikeTargetPos(flight.targetColumn, flight.targetRow, flightTime);
        strike->increaseFishFly(flight.piecesType, flight.mixType, flight.originColumn, flight.originRow,
                                flight.targetColumn, flight.targetRow, flight.fromJam);
    }
    // Sent even if no flight found a target; the list is then empty, but the burst cells still
    // have to be told.
    MsgFishStartFly msg;
    msg.flights = strike->fishFlyList;
    msg.roundCells = round->roundPosList;
    MsgDispatch::getInstance()->postMsg(msg);
    return strike;
}

void MatchControl::handleFishDelayMatch(FishMatchDelay* strike, float dt) {
    if (!strike->countDown(dt)) return;
    for (const FishFlyInfo& flight : strike->fishFlyList) {
        const int column = flight.targetColumn;
        const int row = flight.targetRow;
        // A new id for each landing, taken before the hit, so that two fish of one strike do not
        // count as the same match.
        const ObjectId landing = strike->refreshMatchUUID();
        fixedPosHappenEffectMatch(*strike->getMatchInfo(), column, row, true);
        m_pool->decreaseStateAtColumnRow(column, row, StateStrikeTarget, 1);

        // Only a line or a bomb is carried on. FishMixNone and FishMixFish leave this null and end
        // with the plain hit above.
        MatchEffectDelay* carried = nullptr;
        if (flight.mixType == FishMixVertical)
            carried = effectVerticalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
        else if (flight.mixType == FishMixHorizontal)
            carried = effectHorizontalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
        else if (flight.mixType == FishMixBomb)
            carried = effectBombPiecesMatch(column, row);
        // The carried effect got an id of its own when it was created; it now takes that of the
        // landing, so hit and effect belong together.
        if (carried) carried->setMatchUUID(landing);
    }
    strike->setMatchComplete(true);
}

void MatchControl::handleFishRoundDelayMatch(FishRoundMatchDelay* round, float dt) {
    if (!round->countDown(dt)) return;
    // The record passes here twice: step 0 strikes and keeps the locks, step 1 gives the cells
    // back after Cof_FishRoundLockFillTime. Unlocking in step 0 would open the cells to the refill
    // too early.
    if (round->getMatchStep() == 0) {
        strikeCells(round->roundPosList, *round->getMatchInfo(), StrikeFalling | StrikeHighlight);
        strikeFencesOfFishRound(round);
        round->setMatchStep(1);
        round->setDelayTime(Cof_FishRoundLockFillTime);
    } else {
        // Must mirror the locks of fishRoundMatch: the origin and each cell of roundPosList once.
        unlockCell(round->getOrigin());
        unlockCells(round->roundPosList);
        round->setMatchComplete(true);
    }
}

// Every fence inside the struck area: around the fish itself, and for two fish also those between the
// neighbours and the corners.
void MatchControl::strikeFencesOfFishRound(FishRoundMatchDelay* round) {
    const MatchInfoDef& info = *round->getMatchInfo();
    strikeFencesAround(round->getOrigin(), info);
    if (round->getFishMixType() != FishMixFish) return;
    for (const CoordinateInt& direction : RoundDirectionList) {
        const auto [column, row] = round->getOrigin() + direction;
        // Swapping column and row turns the step by a quarter. For the direction (1, 0) the
        // neighbour lies one column on and side is (0, 1), so the fences towards (0, 1) and (0,
        // -1) are tried, which lie between it and the two corners.
        const CoordinateInt side{direction.row, direction.column};
        GameDirector::getInstance()->getItemFenceControl()->tryMatchItemFence(info, column, row,
                                                                              {side, -side});
    }
}

template <class Record, class Message>
void MatchControl::startFishCombination(EffectSwapEnum kind, Pieces* fish, Pieces* partner,
                                        const Pieces* moved) {
    // Needs both pieces alive, as does the record below, which reads the colour of the first and
    // the effect of the second in its constructor.
    rewardCombination(kind, fish, partner);
    fish->setWaitInCombination(true);
    partner->setWaitInCombination(true);
    // The cell of the moved piece becomes the origin: the burst happens there and the flights
    // start from there.
    startEffect<Record>(fish, partner, moved->getColumn(), moved->getRow());
    postCombination<Message>(fish, partner, 1);
}

void MatchControl::swap_effectFishWithHorVerMatch(Pieces* fish, Pieces* line, Pieces* moved) {
    // The fish has to come first and the line second, because the handler takes the flight colour
    // from the first piece and the line direction from the second.
    startFishCombination<FishWithLineMatchDelay, MsgFishWithLineMatch>(EffectSwapFishWithLine, fish, line,
                                                                       moved);
}

void MatchControl::swap_effectFishWithFishMatch(Pieces* first, Pieces* second, Pieces* moved) {
    startFishCombination<FishWithFishMatchDelay, MsgFishWithFishMatch>(EffectSwapFishWithFish, first, second,
                                                                       moved);
}

void MatchControl::swap_effectFishWithBombMatch(Pieces* fish, Pieces* bomb, Pieces* moved) {
    startFishCombination<FishWithBombMatchDelay, MsgFishWithBombMatch>(EffectSwapFishWithBomb, fish, bomb,
                                                                       moved);
}

// The two pieces may be gone by now; their combination fires all the same.
template <class Message>
void MatchControl::fireFishCombination(FishSwapMatchDelay* swap, EffectSwapEnum kind, FishMixType burst,
                                       std::vector<FishFlyInfo> flights) {
    // Both pieces enter the match before either gets its short process time, and the references
    // are tested there because a piece may have vanished during the wait.
    for (const PiecesRef& piece : {swap->firstPieces, swap->secondPieces})
        piecesIntoMatchOfSwapEffect(piece, MatchTypeSwap, kind);
    for (const PiecesRef& piece : {swap->firstPieces, swap->secondPieces})
        if (piece) piece->setMatchProcessTime(ConsumedAfter);
    postCombination<Message>(swap->firstPieces, swap->secondPieces, 2);
    // The burst type decides between four and eight cells and picks the flight time; what the
    // flights carry is set in each flight.
    strikeFishFly(flights, fishRoundMatch(swap->getOriginalColumn(), swap->getOriginalRow(), burst));
    swap->setMatchComplete(true);
}

void MatchControl::handleFishWithLineDelayMatch(FishWithLineMatchDelay* swap, float dt) {
    if (!swap->countDown(dt)) return;
    std::vector<FishFlyInfo> flights;
    // Read from the record, not from the piece. The cast below relies on FishMixVertical and
    // FishMixHorizontal having the same values, 2 and 3, as the two line effects.
    const PiecesEffectType line = swap->secondEffect;
    if (line == EffectVertical || line == EffectHorizontal)
        flights.push_back(flightOf(swap, swap->firstPieces.getID(), static_cast<FishMixType>(line)));
    // The extra fish of the double amount is a plain one: it bears no piece and carries no line.
    if (m_pool->getDoubleAmountFish()) flights.push_back(flightOf(swap, -1, FishMixNone));
    // FishMixVertical goes in for horizontal lines too. For the burst it only has to differ from
    // FishMixFish, which gives four cells and the normal flight time.
    fireFishCombination<MsgFishWithLineMatch>(swap, EffectSwapFishWithLine, FishMixVertical,
                                              std::move(flights));
}

void MatchControl::handleFishWithFishDelayMatch(FishWithFishMatchDelay* swap, float dt) {
    if (!swap->countDown(dt)) return;
    // Three flights, or five with the double amount, so the indices 0 and 1 below exist in both
    // cases.
    std::vector<FishFlyInfo> flights(m_pool->getDoubleAmountFish() ? 5 : 3, flightOf(swap, -1, FishMixFish));
    flights[0].piecesID = swap->firstPieces.getID();
    flights[1].piecesID = swap->secondPieces.getID();
    fireFishCombination<MsgFishWithFishMatch>(swap, EffectSwapFishWithFish, FishMixFish, std::move(flights));
}

void MatchControl::handleFishWithBombDelayMatch(FishWithBombMatchDelay* swap, float dt) {
    if (!swap->countDown(dt)) return;
    // As with a line, only the first flight carries the bomb; the one added for the double amount
    // hits its target plainly.
    std::vector<FishFlyInfo> flights{flightOf(swap, swap->firstPieces.getID(), FishMixBomb)};
    if (m_pool->getDoubleAmountFish()) flights.push_back(flightOf(swap, -1, FishMixNone));
    fireFishCombination<MsgFishWithBombMatch>(swap, EffectSwapFishWithBomb, FishMixBomb, std::move(flights));
}
