/*
 * Runs horizontal and vertical lines with one shared routine, fed with an axis that holds the
 * differences. A line locks its origin, then spreads outwards one cell per half and step, locking
 * and striking as it goes. When both halves are complete it pauses and passes through a second
 * phase that unlocks the cells. The two phases share the complete flags and the step counter,
 * which are reset in between.
 */
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/match/RoundControls.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ItemFenceControl.h"

// A line strikes cell after cell to both sides, each side for itself, then gives the cells back to the
// refill.

namespace {

// A lollipop stops a line that strikes it itself; one of the cross booster only if the tuning says so.
bool stopsLine(const BlockBase* hit, const MatchInfoDef& info) {
    // The block type must be tested before the cast, and a null hit, where nothing was struck,
    // lets the line go on.
    return hit && hit->getBlockType() == BlockTypePieces &&
           static_cast<const Pieces*>(hit)->getPiecesType() == PiecesLollipop &&
           (info.matchWay != MatchWayCross || Cof_CrossMatchBreakEnable);
}

} // namespace

// Where the two directions of a line differ.
struct MatchControl::LineAxis {
    CoordinateInt firstStep; // the second half goes the other way
    bool secondStrikesFirst;
    MatchShockTypeEnum shock;
    float holdTime; // from the last strike to the release
};

// Starts a line and tells of it, unless a combination or the cross booster shows it as part of its own.
template <class Line, class Message>
Line* MatchControl::startLine(int column, int row, float delay, EffectSwapEnum swapType, MatchWayEnum way,
                              ObjectId Message::* firstId, ObjectId Message::* secondId) {
    auto* line = startEffect<Line>(column, row, delay);
    // Comes before the message, so the origin is locked and the infos are filled when listeners
    // hear of the line.
    readyLine(line, swapType, way);
    if (swapType == EffectSwapNone && way != MatchWayCross) {
        Message msg;
        msg.column = column;
        msg.row = row;
        msg.matchWay = way;
        // The messages name their two ids differently, Left and Right or Top and Bottom, so the
        // caller passes the members to fill.
        msg.*firstId = line->first.id;
        msg.*secondId = line->second.id;
        MsgDispatch::getInstance()->postMsg(msg);
    }
    return line;
}

HorizontalMatchDelay* MatchControl::effectHorizontalPiecesMatch(int column, int row, EffectSwapEnum swapType,
                                                                MatchWayEnum way) {
    return startLine<HorizontalMatchDelay>(column, row, Cof_HorizontalMatchWaitTime_1, swapType, way,
                                           &MsgHorizontalMatch::LeftUUID, &MsgHorizontalMatch::RightUUID);
}

VerticalMatchDelay* MatchControl::effectVerticalPiecesMatch(int column, int row, EffectSwapEnum swapType,
                                                            MatchWayEnum way) {
    return startLine<VerticalMatchDelay>(column, row, Cof_VerticalMatchWaitTime_1, swapType, way,
                                         &MsgVerticalMatch::TopUUID, &MsgVerticalMatch::BottomUUID);
}

void MatchControl::readyLine(LineMatchDelay* line, EffectSwapEnum swapType, MatchWayEnum way) {
    const auto [column, row] = line->getOrigin();
    lockCell(line->getOrigin());
    // Both halves have an info of their own and need the same values. None leaves what the record
    // already holds.
    for (MatchInfoDef* info : {&line->firstInfo(), &line->secondInfo()}) {
        if (swapType != EffectSwapNone) info->effectSwapType = swapType;
        if (way != MatchWayNone) info->matchWay = way;
    }
    // Has to follow the loop, since it reads matchWay to decide whether a lollipop on the origin
    // lets jam pass.
    handleHorVerMatchStart(column, row, line);
}

void MatchControl::handleHorizontalDelayMatch(HorizontalMatchDelay* line, float dt) {
    // The first half goes left and also strikes first in each step.
    advanceLine(line, {DirectionLeft, false, MatchShockHorizontal, Cof_HorizontalMatchWaitTime_2}, dt);
}

void MatchControl::handleVerticalDelayMatch(VerticalMatchDelay* line, float dt) {
    // The first half goes up, but the lower one strikes first in each step.
    advanceLine(line, {DirectionUp, true, MatchShockVertical, Cof_VerticalMatchWaitTime_2}, dt);
}

void MatchControl::advanceLine(LineMatchDelay* line, const LineAxis& axis, float dt) {
    if (!line->countDown(dt)) return;
    // Tag 0 is the spreading phase, tag 1 the release.
    const bool isSpreading = line->getMatchProcessTag() == 0;
    if (isSpreading)
        spreadLine(line, axis);
    else
        releaseLine(line, axis.shock == MatchShockVertical && Cof_VerticalMatchUnlockType != 0);
    // Set in every step; after the last strike the hold time below replaces it.
    line->setDelayTime(line->getGapTimeEachSpread());
    if (!line->first.complete || !line->second.complete) return;

    line->setMatchProcessTag(line->getMatchProcessTag() + 1);
    // In the release phase both halves being complete ends the line for good.
    if (!isSpreading) return line->setMatchComplete(true);
    line->first.complete = line->second.complete = false;
    // The counter starts over because the release uses it as an index into the locked cells, no
    // longer as a distance.
    line->setMatchTimes(0);
    line->setDelayTime(axis.holdTime);
}

void MatchControl::spreadLine(LineMatchDelay* line, const LineAxis& axis) {
    // With secondStrikesFirst true the loop yields false, then true, so the second half comes
    // first. A half that is complete is left out while the other goes on.
    for (const bool isFirst : {!axis.secondStrikesFirst, axis.secondStrikesFirst})
        if (!(isFirst ? line->first : line->second).complete) spreadHalf(line, axis, isFirst);
    // Raised after both halves, so they strike at the same distance within a step.
    line->setMatchTimes(line->getMatchTimes() + 1);
}

void MatchControl::spreadHalf(LineMatchDelay* line, const LineAxis& axis, bool isFirst) {
    LineMatchDelay::Half& half = isFirst ? line->first : line->second;
    MatchInfoDef& info = isFirst ? line->firstInfo() : line->secondInfo();
    const CoordinateInt step = isFirst ? axis.firstStep : -axis.firstStep;
    const CoordinateInt origin = line->getOrigin();
    const int distance = line->getMatchTimes() + 1;
    // For the origin (4, 5), a step of (-1, 0) and two rounds done, distance is 3 and the cell is
    // (1, 5).
    const CoordinateInt cell{origin.column + step.column * distance, origin.row + step.row * distance};
    const auto [column, row] = cell;
    // The end of the zone completes the half without locking anything, so that cell is not in the
    // list to release.
    if (!m_pool->isMatchZoneColumnRow(column, row, true)) {
        half.complete = true;
        return;
    }
    lockCell(cell);
    // Each locked cell must be listed, even the one where a lollipop ends the line, since
    // releaseLine unlocks just what is in this list.
    half.lockDropList.push_back(cell);
    // A cell to skip is not struck and cannot stop the line, but jam is still carried over it.
    if (MatchDataPool::isContainCoordinate(line->getNeedSkipPosList(), cell)) {
        handleEffectMatchCreateJam(column, row, &info, false);
    } else {
        unsigned options = StrikeFalling;
        if (m_pool->getTile(column, row)) options |= StrikeHighlight;
        half.complete = stopsLine(strikeCell(cell, info, options), info);
        if (half.complete) {
            MsgLineMatchBroken msg;
            msg.halfUUID = half.id;
            msg.column = column;
            msg.row = row;
            MsgDispatch::getInstance()->postMsg(msg);
        }
    }
    GameDirector* director = GameDirector::getInstance();
    // The side -step faces the origin, so this tries the fence that the line has just crossed. It
    // is done for the cell that stops the line as well.
    director->getItemFenceControl()->tryMatchItemFence(info, column, row, -step);
    if (!half.complete)
        director->getMatchShockControl()->checkLineMatchShock(origin.column, origin.row, column, row,
                                                              axis.shock);
}

// The origin first, then a cell of each half at a time; or all in one step.
void MatchControl::releaseLine(LineMatchDelay* line, bool atOnce) {
    // When released cell by cell, the origin takes a step of its own and returns before the
    // counter is raised, so the next step starts at index 0.
    if (!line->getOriginalPosUnlock()) {
        unlockCell(line->getOrigin());
        line->setOriginalPosUnlock(true);
        if (!atOnce) return;
    }
    const auto step = static_cast<size_t>(line->getMatchTimes());
    for (LineMatchDelay::Half* half : {&line->first, &line->second}) {
        const std::vector<CoordinateInt>& cells = half->lockDropList;
        // Example with halves of three and one cells: step 0 frees one of each and completes the
        // short half, step 1 frees the second cell of the long one, step 2 its third and completes
        // it. An empty half is complete at step 0.
        if (atOnce)
            unlockCells(cells);
        else if (step < cells.size())
            unlockCell(cells[step]);
        half->complete = atOnce || cells.size() <= step + 1;
    }
    line->setMatchTimes(line->getMatchTimes() + 1);
}
