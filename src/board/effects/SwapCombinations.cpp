/*
 * Turns swaps and taps of specials into effects. Both wait in a queue with their pieces locked
 * until a handler plays the whole queue. A swap of two specials is then ordered by rank and sent
 * to the function for that pair. The line and bomb pairs here break both pieces, collect the
 * reward, lock cells, start a delay record and post a message with what the display needs. The
 * handler of the record later starts the lines or advances the blast, and the locks last until its
 * final step.
 */
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"
#include "level/ScoreControl.h"

#include <array>
#include <utility>

// Specials that the player sets off: two of them swapped, one swapped with a plain piece, one tapped twice.
// Here are also the combinations of lines and bombs.

namespace {

constexpr float CrossHoldTime = 0.2f;   // seconds from a cross's lines until its two cells are free
constexpr float ColumnsHoldTime = 0.5f; // the same after the columns of a bomb with a line
// Slightly below zero, so that a wait which stands at exactly 0 counts as still running and takes
// one more frame.
constexpr float CenterBombOver = -0.001f;

// What a combination counts for, by EffectSwapEnum.
constexpr std::array CombinationMissions{MissionNone,          MissionLineWithLine,  MissionBombWithLine,
                                         MissionBombWithBomb,  MissionFishWithLine,  MissionFishWithBomb,
                                         MissionFishWithFish,  MissionNone,          MissionColorWithLine,
                                         MissionColorWithLine, MissionColorWithBomb, MissionColorWithFish,
                                         MissionColorWithColor};

// The cells that a bomb with a line holds, around the one that it was dragged to.
constexpr std::array<CoordinateInt, 9> CenterBlock{
    {{0, 0}, {0, 1}, {0, -1}, {-1, 0}, {1, 0}, {-1, 1}, {-1, -1}, {1, 1}, {1, -1}}};

// Colour before fish, fish before bomb, bomb before line: so the combinations take their two pieces.
int rankInCombination(const Pieces* piece) {
    // Both kinds of line share a rank, so two lines keep the order in which they were swapped.
    // Whatever is not listed ranks lowest, which puts a plain piece second beside a colour piece.
    switch (piece->getPiecesEffectType()) {
    case EffectColor:
        return 4;
    case EffectFish:
        return 3;
    case EffectBomb:
        return 2;
    case EffectVertical:
    case EffectHorizontal:
        return 1;
    default:
        return 0;
    }
}

} // namespace

// The swap lock also makes isPiecesCouldDoubleClickMatch refuse the piece, so a special that waits
// here cannot be tapped off as well.
void MatchControl::increaseEffectSwapWaitMatch(std::unique_ptr<MatchSwap> swap) {
    for (Pieces* piece : {swap->firstPieces.get(), swap->secondPieces.get()})
        if (piece && piece->couldSwapMatchDirectly()) piece->increaseSwapLock();
    effectSwapWaitList.push_back(std::move(swap));
}

// The loop walks the list itself, so nothing called from it may queue another swap. The flag is
// only ever raised, which keeps what an earlier handler has reported.
void MatchControl::handleEffectSwapMatches(bool& active) {
    for (const auto& swap : effectSwapWaitList) {
        if (swap->isSingleEffectSwap)
            fireSwappedSpecial(*swap);
        else
            effectPiecesSwapToMatch(swap.get());
        // The locks come off after the effect has been played. A piece that is gone or already
        // being matched is left alone; only one that still lies idle needs to become movable
        // again.
        for (Pieces* piece : swap->lockedPieces)
            if (piece && piece->isMatchStateNone()) piece->decreaseSwapLock();
        active = true;
    }
    effectSwapWaitList.clear();
}

// A special without a colour fires when it is swapped with a plain piece, and takes that one's jam along.
void MatchControl::fireSwappedSpecial(const MatchSwap& swap) {
    Pieces* special = swap.effectPieces;
    const Pieces* other = swap.firstPieces == special ? swap.secondPieces : swap.firstPieces;
    if (!special) return;
    // The jam is looked up under the plain piece and laid at the special's cell before the special
    // goes off, so the effect starts from a cell that already has it.
    if (other && m_pool->getItems(other->getColumn(), other->getRow())->isHaveFixedItem(EleJam))
        tryCreateJamAtColumnRow(special->getColumn(), special->getRow(), true);
    MatchInfoDef info;
    info.matchType = special->getMatchTypeWhenStriked();
    info.matchWay = MatchWayEffectSwap;
    tryMakePiecesMatch(special, info);
}

void MatchControl::effectPiecesSwapToMatch(MatchSwap* swap) {
    Pieces* first = swap->firstPieces;
    Pieces* second = swap->secondPieces;
    if (!first || !second) return;
    first->setNormalMatchEnable(false);
    second->setNormalMatchEnable(false);

    // Taken before the two may change places. If a line is dragged onto a bomb, first is the line
    // with rank 1 and second the bomb with rank 2; they are exchanged so that the bomb comes
    // first, while moved still points to the line and the effect is centred on its cell.
    Pieces* moved = first; // the combination happens where the player dragged this one
    if (rankInCombination(second) > rankInCombination(first)) std::swap(first, second);
    const PiecesEffectType partner = second->getPiecesEffectType();
    const bool withLine = partner == EffectVertical || partner == EffectHorizontal;
    switch (first->getPiecesEffectType()) {
    case EffectColor:
        if (partner == EffectColor) return swap_effectColorWithEffectColorMatch(first, second);
        if (second->isNormalEffectPieces())
            return swap_effectColorWithEffectMatch(first, second, swap->aimPiecesType);
        if (second->isCouldNormalMatchType())
            swap_effectColorWithNormalMatch(first, second, swap->aimPiecesType);
        return;
    case EffectFish:
        if (partner == EffectFish) return swap_effectFishWithFishMatch(first, second, moved);
        if (partner == EffectBomb) return swap_effectFishWithBombMatch(first, second, moved);
        if (withLine) swap_effectFishWithHorVerMatch(first, second, moved);
        return;
    case EffectBomb:
        // Equal ranks are not exchanged, so first is still the dragged bomb and moved need not be
        // passed on.
        if (partner == EffectBomb) return swap_effectBombWithBombMatch(first, second);
        if (withLine) swap_effectBombWithHorVerMatch(first, second, moved);
        return;
    default:
        // Only two lines can meet the condition here: the partner never outranks first, and the
        // higher ranks were dealt with above.
        if (withLine) swap_effectHorWithVerMatch(first, second, moved);
    }
}

void MatchControl::piecesIntoMatchOfSwapEffect(Pieces* piece, MatchTypeEnum type, EffectSwapEnum kind) {
    MatchInfoDef info;
    info.matchType = type;
    info.matchWay = MatchWaySwap;
    info.effectSwapType = kind;
    tryMakePiecesMatch(piece, info);
}

// Breaks the two and rewards the player; true when jam spread from one to the other.
bool MatchControl::openCombination(EffectSwapEnum kind, Pieces* first, Pieces* second) {
    // Both pieces are matched before the reward is worked out, yet the reward and the callers
    // still ask them for their cells afterwards. The two must therefore stay readable after
    // tryMakePiecesMatch.
    piecesIntoMatchOfSwapEffect(first, MatchTypeSwap, kind);
    piecesIntoMatchOfSwapEffect(second, MatchTypeSwap, kind);
    return rewardCombination(kind, first, second);
}

// What every combination does at its start: jam on either cell spreads to both, the mission counts it, the
// score rises. True when jam spread.
bool MatchControl::rewardCombination(EffectSwapEnum kind, Pieces* first, Pieces* second) {
    const bool spread = handleNormalMatchCreateJam({first->getCell(), second->getCell()});
    GameDirector* director = GameDirector::getInstance();
    // The kind is used directly as an index, so a new value of the enum needs an entry at the same
    // place in the table. Kinds 0 and 7 have no mission.
    if (const MissionTypeEnum mission = CombinationMissions[kind]; mission != MissionNone)
        director->getMissionControl()->completeFixedTypeMission(mission, first->getColumn(), first->getRow());
    // A colour piece alone shows the points of what it does to others.
    const bool isColorAlone = kind >= EffectSwapColorWithPieces && kind <= EffectSwapColorWithFish;
    director->getScoreControl()->swapEffectGetScore(kind, first, isColorAlone ? nullptr : second);
    return spread;
}

void MatchControl::swap_effectHorWithVerMatch(Pieces* first, Pieces* second, Pieces* moved) {
    openCombination(EffectSwapLineWithLine, first, second);
    const CoordinateInt center = moved->getCell();
    const CoordinateInt other = (moved == first ? second : first)->getCell();
    // Both cells stay locked until the second step of handleLineWithLineDelayMatch.
    lockCell(other);
    lockCell(center);
    const auto* cross =
        startEffect<LineWithLineMatchDelay>(center.column, center.row, other.column, other.row);

    MsgLineWithLineMatch msg;
    msg.first = first;
    msg.second = second;
    msg.column = center.column;
    msg.row = center.row;
    // The ids are announced before the lines exist. The handler gives the same four to the halves
    // of the two lines, so a listener can tell which half is which.
    msg.horizontalLeftUUID = cross->horizontalLeftUUID;
    msg.horizontalRightUUID = cross->horizontalRightUUID;
    msg.verticalTopUUID = cross->verticalTopUUID;
    msg.verticalBottomUUID = cross->verticalBottomUUID;
    MsgDispatch::getInstance()->postMsg(msg);
}

void MatchControl::handleLineWithLineDelayMatch(LineWithLineMatchDelay* cross, float dt) {
    if (!cross->countDown(dt)) return;
    const auto [column, row] = cross->getOrigin();
    const CoordinateInt other{cross->getOtherColumn(), cross->getOtherRow()};
    // The step is raised while it is tested: the first time the delay runs out it is 0 and the
    // lines start, the second time it is 1 and the cells are released.
    if (cross->processStep++ > 0) {
        unlockCell(other);
        unlockCell(cross->getOrigin());
        return cross->setMatchComplete(true);
    }
    auto* horizontal = effectHorizontalPiecesMatch(column, row, EffectSwapLineWithLine, MatchWayNone);
    auto* vertical = effectVerticalPiecesMatch(column, row, EffectSwapLineWithLine, MatchWayNone);
    // The partner was already broken when the combination opened, so both lines pass over its
    // cell.
    horizontal->addNeedSkipPos(other);
    vertical->addNeedSkipPos(other);
    horizontal->setLeftUUID(cross->horizontalLeftUUID);
    horizontal->setRightUUID(cross->horizontalRightUUID);
    vertical->setTopUUID(cross->verticalTopUUID);
    vertical->setBottomUUID(cross->verticalBottomUUID);
    // The same delay now serves as the hold: the two cells stay locked for the line's wait time
    // and 0.2 seconds more.
    cross->setDelayTime(Cof_HorizontalMatchWaitTime_1 + CrossHoldTime);
}

void MatchControl::swap_effectBombWithHorVerMatch(Pieces* bomb, Pieces* line, Pieces* moved) {
    openCombination(EffectSwapBombWithLine, bomb, line);
    const CoordinateInt center = moved->getCell();
    const CoordinateInt other = (moved == bomb ? line : bomb)->getCell();
    auto* lines = startEffect<BombWithLineMatchDelay>(center.column, center.row, other.column, other.row);
    for (const CoordinateInt& offset : CenterBlock) {
        const CoordinateInt cell = center + offset;
        // Only cells inside the zone are locked, and the list keeps exactly those, so the final
        // unlock matches. In the corner of a rectangular zone 4 of the 9 remain.
        if (!m_pool->isMatchZoneColumnRow(cell.column, cell.row, true)) continue;
        lines->matchPosList.push_back(cell);
        lockCell(cell);
    }

    MsgBombWithLineMatch msg;
    msg.bomb = bomb;
    msg.line = line;
    msg.moved = moved;
    msg.leftUUIDs = lines->leftUUIDs;
    msg.rightUUIDs = lines->rightUUIDs;
    msg.topUUIDs = lines->topUUIDs;
    msg.bottomUUIDs = lines->bottomUUIDs;
    MsgDispatch::getInstance()->postMsg(msg);
}

// Three rows, then three columns. The jam of the centre spreads around it on the way.
void MatchControl::handleBombWithLineDelayMatch(BombWithLineMatchDelay* lines, float dt) {
    const auto [column, row] = lines->getOrigin();
    // This clock runs beside the step delay and fires once. With 0.010 left and a frame of 0.016
    // it drops to -0.006, below the limit, and the jam is checked; from the next frame on the
    // outer test fails. The jam under the centre is looked up at that moment, not at the swap.
    if (lines->centerBombWaitTime > CenterBombOver) {
        lines->centerBombWaitTime -= dt;
        if (lines->centerBombWaitTime < CenterBombOver &&
            m_pool->getItems(column, row)->isHaveFixedItem(EleJam))
            tryCreateJamWithPos(lines->matchPosList);
    }
    // From here on the steps follow one another: rows, a wait, columns, a hold of 0.5 seconds,
    // release. The block around the centre stays locked through all of them.
    if (!lines->countDown(dt)) return;
    switch (lines->processStep++) {
    case 0:
        startLinesOfBomb(lines, DirectionUp);
        return lines->setDelayTime(Cof_BombWithLineWaitTime_2);
    case 1:
        startLinesOfBomb(lines, DirectionRight);
        return lines->setDelayTime(ColumnsHoldTime);
    default:
        unlockCells(lines->matchPosList);
        lines->setMatchComplete(true);
    }
}

// Three lines side by side along `side`. They share one strike id: an item that takes a single hit from each
// strike is hit once by the three.
void MatchControl::startLinesOfBomb(const BombWithLineMatchDelay* lines, const CoordinateInt& side) {
    // The direction passed in is the one in which the lines are stacked, not the one in which they
    // run: stacking upwards gives horizontal lines, stacking to the right gives vertical ones.
    const ObjectId strike = MatchUUIDCreator::getInstance()->getUUID();
    for (const int offset : {-1, 0, 1}) {
        const auto [column, row] =
            lines->getOrigin() + CoordinateInt{side.column * offset, side.row * offset};
        // A line that would lie outside the zone is left out and its ids go unused. The others
        // keep their own index.
        if (!m_pool->isMatchZoneColumnRow(column, row, true)) continue;
        // Offsets -1, 0 and 1 become 0, 1 and 2. For rows, the one below the centre takes
        // leftUUIDs[0] and rightUUIDs[0], and the one above takes index 2.
        const auto index = static_cast<size_t>(offset + 1);
        LineMatchDelay* line = nullptr;
        if (side == DirectionUp) {
            line = effectHorizontalPiecesMatch(column, row, EffectSwapBombWithLine, MatchWayNone);
            line->first.id = lines->leftUUIDs[index];
            line->second.id = lines->rightUUIDs[index];
        } else {
            line = effectVerticalPiecesMatch(column, row, EffectSwapBombWithLine, MatchWayNone);
            line->first.id = lines->topUUIDs[index];
            line->second.id = lines->bottomUUIDs[index];
        }
        // All the lines get both swapped cells to pass over, whether or not they cross them.
        line->addNeedSkipPos(lines->getOrigin());
        line->addNeedSkipPos({lines->getOtherColumn(), lines->getOtherRow()});
        line->setEliminateMatchID(strike);
    }
}

void MatchControl::swap_effectBombWithBombMatch(Pieces* first, Pieces* second) {
    const bool jamSpread = openCombination(EffectSwapBombWithBomb, first, second);
    const CoordinateInt center = first->getCell();
    const CoordinateInt other = second->getCell();
    auto* blast = startEffect<BombWithBombMatchDelay>(center.column, center.row, other.column, other.row,
                                                      Cof_BombWithBombWaitTime_1);
    lockCell(other);
    lockCell(center);
    // The cells are fixed at the swap. The record and the message get the same list, so what is
    // shown agrees with what will be struck.
    blast->matchPosList = cellsInPattern(center, Cof_Match_BombWithBomb_Range, other);
    // If the opening spread jam between the two bombs, the whole blast carries it on.
    blast->getMatchInfo()->carryJam = jamSpread;

    MsgBombWithBombMatch msg;
    msg.first = first;
    msg.second = second;
    msg.column = center.column;
    msg.row = center.row;
    msg.cells = blast->matchPosList;
    MsgDispatch::getInstance()->postMsg(msg);
}

void MatchControl::handleBombWithBombDelayMatch(BombWithBombMatchDelay* blast, float dt) {
    advanceArea(blast, Cof_BombWithBombWaitTime_2, dt);
    // The partner's cell is not the origin of the record, so its lock is given back here. That
    // happens in the very call in which advanceArea completes the record, which is then dropped,
    // so the cell is unlocked once.
    if (blast->getMatchComplete()) unlockCell({blast->otherColumn, blast->otherRow});
}

bool MatchControl::isPiecesCouldDoubleClickMatch(const Pieces* piece) const {
    // The test for the swap lock also turns away a second tap: queuing a piece raises that lock,
    // so it cannot enter the list twice. The null test has to stay first, since the later ones
    // read the piece.
    return piece && Cof_EffectWithColor != 1 && piece->isMatchStateNone() && piece->isNormalEffectPieces() &&
           !piece->getBeInSwapping() && !piece->getBeInCombining() && !piece->isSwapLocked() &&
           !m_pool->getItems(piece->getColumn(), piece->getRow())->isHaveTopOrderItem();
}

bool MatchControl::tryClickEffectPiecesMatch(Pieces* piece) {
    if (!isPiecesCouldDoubleClickMatch(piece)) return false;
    increaseEffectDoubleClickWaitMatch(piece);
    return true;
}

void MatchControl::increaseEffectDoubleClickWaitMatch(Pieces* piece) {
    // The three locks hold the special in place between the tap and the moment when the queue is
    // played.
    piece->increaseBeEffectMatchLock();
    piece->increaseSwapLock();
    piece->increaseDropLock(1);
    doubleClickWaitList.push_back(piece);
}

void MatchControl::handleEffectDoubleClickMatches(bool& active) {
    for (Pieces* piece : doubleClickWaitList) {
        // An entry whose piece is gone is passed over and does not count as activity.
        if (!piece) continue;
        // Of the three locks this one comes off before the match, while the swap and drop locks
        // are still on the piece as it goes off.
        piece->decreaseBeEffectMatchLock();
        MatchInfoDef info;
        info.matchType = piece->getMatchTypeWhenStriked();
        info.matchWay = MatchWayDoubleClick;
        tryMakePiecesMatch(piece, info);
        active = true;
    }
    doubleClickWaitList.clear();
}
