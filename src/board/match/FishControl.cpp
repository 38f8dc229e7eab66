/*
 * Picks the cell where a fish lands and reserves it. A search first rebuilds the map of excluded
 * cells, then tries its sources in a fixed order: the target given by the level, an open mission,
 * curtains, other obstacles, a random cell and at last a forced one. The first source that yields
 * a cell ends the search. The mission step ranks the open missions and looks for a cell for each
 * in turn. Reserving is a separate call, so a chosen cell does not count as taken until
 * strikeTargetPos has been called for it.
 */
#include "board/match/FishControl.h"

#include "base/random.h"
#include "board/match/RoundControls.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <utility>

// The search for a fish's target: what counts first, what is left out, and the reservation of the result.

namespace {

// A fish that lands on one of these wins nothing.
constexpr std::array neverTargets{EleChocMachine, EleMagicBox, EleRocketShell};

CoordinateInt cellOfCode(int code) {
    CoordinateInt cell;
    MatchDataPool::getDecodeColumnRow(code, cell.column, cell.row);
    return cell;
}

// Two-by-two items that take one hit for all their cells.
bool isReservedAsOne(const ItemBase* item) {
    const MyElement element = item->getElementType();
    return element == EleJellyBomb || element == EleSafeBox || element == EleCollectionCreator;
}

} // namespace

// Turns the level's table from starting cells into piece ids, so that a fish keeps its fixed
// target after it has moved. An entry whose cell holds no fish piece is dropped.
void FishControl::readyAfterInitChessBoard() {
    fixedTargetMap.clear();
    for (const auto& [fishCode, targetCode] : pool->fishFixedTargets) {
        const auto [column, row] = cellOfCode(fishCode);
        const Pieces* fish = pool->getPiecesWithPos(column, row);
        if (fish && fish->getPiecesEffectType() == EffectFish)
            fixedTargetMap[fish->getObjUUID()] = targetCode;
    }
}

void FishControl::findTargetPos(FishFlyInfo& flight, const std::vector<CoordinateInt>& exclusions) {
    prepareForFind(flight, exclusions);
    CoordinateInt target = takeFixedTarget(flight);
    if (target == NoCell) target = findTargetPosWithMission(flight);
    if (target == NoCell) target = findTargetPosWithCurtain();
    if (target == NoCell) target = findTargetPosWithOtherFixedEle();
    if (target == NoCell) target = randomTargetPosWhole();
    if (target == NoCell) target = forceRandomNotEmptyTargetPos();
    flight.targetColumn = target.column;
    flight.targetRow = target.row;
}

// Has to run before isExcluded, which indexes excludedMap unchecked. The cells of neverTargets are
// gathered at the first search only and then kept; everything else is worked out anew for each
// flight.
void FishControl::prepareForFind(const FishFlyInfo& flight, const std::vector<CoordinateInt>& exclusions) {
    if (!std::exchange(prepared, true))
        for (const MyElement element : neverTargets)
            for (const BlockBase* block : pool->getElementList(element))
                neverTargetList.push_back(block->getCell());

    excludedMap.assign(static_cast<size_t>(TotalNumColumns * TotalNumRows), false);
    for (const CoordinateInt& cell : neverTargetList)
        exclude(cell);
    for (const CoordinateInt& cell : exclusions)
        exclude(cell);
    exclude({flight.originColumn, flight.originRow});
    for (const BlockBase* mushroom : pool->getElementList(EleMushroom))
        if (mushroom->getItemLevel() == 1) exclude(mushroom->getCell());
    // A collectable is left out only while its stack has no top item; with one over it, the cell
    // can still be aimed at.
    for (const MyElement element : {EleCollectA, EleCollectB})
        for (const BlockBase* collectable : pool->getElementList(element))
            if (!pool->getItems(collectable->getColumn(), collectable->getRow())->isHaveTopOrderItem())
                exclude(collectable->getCell());
}

CoordinateInt FishControl::takeFixedTarget(const FishFlyInfo& flight) {
    if (flight.piecesID < 0) return NoCell;
    const auto fixed = fixedTargetMap.find(static_cast<ObjectId>(flight.piecesID));
    if (fixed == fixedTargetMap.end()) return NoCell;
    const CoordinateInt cell = cellOfCode(fixed->second);
    // Erased before the cell is checked, so the target is spent even when its cell is out of play
    // and the search moves on to the missions.
    fixedTargetMap.erase(fixed);
    const bool isOpen = pool->isCellInPlay(cell.column, cell.row);
    return isOpen ? cell : NoCell;
}

CoordinateInt FishControl::findTargetPosWithMission(FishFlyInfo& flight) {
    // On a coin level the mission type is written even when no cell is found; further down it is
    // written only together with a cell.
    if (pool->getCoinLevel()) {
        flight.missionType = MissionCoin;
        return findTargetPosWithMission(MissionCoin);
    }
    std::vector<std::pair<int, MissionTypeEnum>> open; // by priority
    for (const auto& [kind, required] : pool->missionTargets) {
        const auto mission = static_cast<MissionTypeEnum>(kind);
        const auto progress = pool->missionCollected.find(kind);
        const int collected = progress == pool->missionCollected.end() ? 0 : progress->second;
        if (required > collected && (mission != MissionJam || flight.fromJam))
            open.emplace_back(getMissionPriority(mission), mission);
    }
    // The one choice that takes nothing from the board's stream.
    for (size_t i = 1; i < open.size(); ++i)
        std::swap(open[i], open[static_cast<size_t>(engine::Random::next()) % (i + 1)]);
    // The sort has to be stable to keep the shuffled order among equals: with priorities 3, 1, 1
    // the two missions at 1 come first, in random order, and then the one at 3.
    std::ranges::stable_sort(open, {}, &std::pair<int, MissionTypeEnum>::first);

    for (const auto& [priority, mission] : open)
        if (const CoordinateInt cell = findTargetPosWithMission(mission); cell != NoCell) {
            flight.missionType = mission;
            return cell;
        }
    return NoCell;
}

// The smallest number is tried first. The pool's top mission gets 0 whatever its kind, so even
// jam, which otherwise comes last with 4, can lead.
int FishControl::getMissionPriority(MissionTypeEnum mission) const {
    if (mission == pool->getMissionMaxPriority()) return 0;
    if (mission >= MissionRed && mission <= MissionPurple) return 3;
    if (mission == MissionCollectA || mission == MissionCollectB) return 2;
    return mission == MissionJam ? 4 : 1;
}

CoordinateInt FishControl::findTargetPosWithMission(MissionTypeEnum mission) {
    switch (mission) {
    case MissionCollectA:
    case MissionCollectB:
        return findTargetPosWithMissionCollect();
    case MissionJam:
        return findTargetPosWithNoneJam();
    case MissionChocolate: {
        // The draw decides only which kind is tried first; the other one still gets its turn when
        // the first has no cell.
        const bool whiteFirst = MatchDataPool::RandomInt(0, 1) == 1;
        const CoordinateInt cell = findTargetPosWithElement(whiteFirst ? EleWhiteChoc : EleChocolate);
        return cell != NoCell ? cell : findTargetPosWithElement(whiteFirst ? EleChocolate : EleWhiteChoc);
    }
    default:
        return findTargetPosWithElement(fishAimOfMission(mission));
    }
}

// Cells off the board are skipped, because their code could not index the map.
void FishControl::exclude(const CoordinateInt& cell) {
    if (MatchDataPool::isValidColumnRow(cell.column, cell.row))
        excludedMap[static_cast<size_t>(MatchDataPool::getEncodeColumnRow(cell.column, cell.row))] = true;
}

// Expects a cell on the board. Curtains are asked for at each call and are not part of the map.
bool FishControl::isExcluded(const CoordinateInt& cell) const {
    return excludedMap[static_cast<size_t>(MatchDataPool::getEncodeColumnRow(cell.column, cell.row))] ||
           pool->isUnderCurtain(cell.column, cell.row);
}

bool FishControl::isReserved(const CoordinateInt& cell) const {
    return pool->getExistStateAtColumnRow(cell.column, cell.row, StateStrikeTarget);
}

void FishControl::strikeTargetPos(int column, int row, float flightTime) {
    pool->increaseStateAtColumnRow(column, row, StateStrikeTarget, 1);
    const ItemBase* item = pool->getItems(column, row)->getPiecesOrderItem();
    if (!item || !isReservedAsOne(item)) return;
    TaskControl* tasks = GameDirector::getInstance()->getTaskControl();
    // The other cells of the item are reserved too, so that no second fish picks the same item
    // through another cell. The struck part is skipped, as its cell was already counted above.
    for (const ItemMultiLink* part : static_cast<const ItemMultiLink*>(item)->getAllObject()) {
        if (part == item) continue;
        pool->increaseStateAtColumnRow(part->getColumn(), part->getRow(), StateStrikeTarget, 1);
        tasks->addTaskChangeState(flightTime, part->getColumn(), part->getRow(), StateStrikeTarget, true);
    }
}
