/*
 * Lets a burst grow by one ring per countdown, starting from four corner cells that each push
 * their quarter outwards. A corner stops when its part of the ring strikes nothing more, and the
 * burst ends when all four have stopped. Cake and bomb share this growth and differ in the spared
 * element and in the control that is told of the end.
 */
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/JellyBombControl.h"
#include "level/elements/JellyCakeControl.h"

// Jelly cakes and jelly bombs burst in square rings until these have left the match zone on every side.

namespace {

// The quarter of the ring that belongs to a corner.
std::vector<CoordinateInt> ringQuarter(const JellyBurstMatchDelay::Corner& corner, int distance) {
    const auto at = [&](int columns, int rows) {
        return corner.cell + CoordinateInt{corner.direction.column * columns, corner.direction.row * rows};
    };
    // A quarter has 2 * distance + 1 cells. For distance 2 these are at(0, 2), at(1, 2), at(2, 0),
    // at(2, 1) and at(2, 2). Leaving the last one out of both loops keeps it from being listed
    // twice.
    std::vector<CoordinateInt> cells;
    for (int i = 0; i < distance; ++i)
        cells.push_back(at(i, distance));
    for (int i = 0; i < distance; ++i)
        cells.push_back(at(distance, i));
    cells.push_back(at(distance, distance));
    return cells;
}

} // namespace

void MatchControl::growJellyBurst(JellyBurstMatchDelay* burst, MyElement spared, float dt) {
    if (!burst->countDown(dt)) return;
    // Rings count from 1, as distance 0 would be the corner cells themselves.
    const int distance = burst->getMatchTimes() + 1;
    bool isOver = true;
    // Every corner gets its turn in each step, even after another has been found unfinished; a
    // finished one is not struck again.
    for (JellyBurstMatchDelay::Corner& corner : burst->corners) {
        if (!corner.complete)
            corner.complete = !strikeRingPart(ringQuarter(corner, distance), *burst->getMatchInfo(), spared);
        isOver = isOver && corner.complete;
    }
    burst->setMatchTimes(distance);
    burst->setDelayTime(Cof_JellyCakeBombMatchGapTime);
    burst->setMatchComplete(isOver);
}

void MatchControl::handleJellyCakeBombDelayMatch(JellyCakeBombMatchDelay* burst, float dt) {
    growJellyBurst(burst, EleJellyCake, dt);
    // The flag turns true only in the step that finishes the last corner, so the control hears of
    // the end after the final ring.
    if (burst->getMatchComplete())
        GameDirector::getInstance()->getJellyCakeControl()->jellyCakeBombOver(burst->getJellyCake());
}

void MatchControl::handleJellyBombBombDelayMatch(JellyBombBombMatchDelay* burst, float dt) {
    growJellyBurst(burst, EleJellyBomb, dt);
    if (burst->getMatchComplete())
        GameDirector::getInstance()->getJellyBombControl()->jellyBombBombOver(burst->getJellyBomb());
}
