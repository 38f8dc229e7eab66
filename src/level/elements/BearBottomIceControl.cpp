#include "level/elements/BearBottomIceControl.h"

#include "base/log.h"
#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

// Wishes that fit at all are met after a few tries; this many mean that they don't.
constexpr int MaxPlacements = 200;
constexpr int DrawnTurn = 2;

} // namespace

void BearBottomIceControl::readyBeforeInitChessBoard() {
    randomCreateBear();
}

void BearBottomIceControl::update(float dt) {
    m_collectWaitTime.update(dt);
    if (Cof_IceBearCollectImmediately) checkBearBottomIceCollect();
}

void BearBottomIceControl::randomCreateBear() {
    std::vector<RandomAddBearConfig> configs;
    for (const auto& [count, turnMode] : m_pool->randomBearConfig)
        configs.push_back({static_cast<int>(configs.size()) + 1, count, turnMode});
    randomCreateBearWithConfig(std::move(configs));

    bool windowMoved = false;
    for (size_t window = 0; window < m_pool->multiRandomElements.size(); ++window) {
        configs.clear();
        for (const auto& entry : m_pool->multiRandomElements[window])
            if (entry.element == EleBearBottomIce) configs.push_back({entry.value, entry.weight, DrawnTurn});
        if (configs.empty()) continue;
        m_pool->changeFocusPoint(static_cast<int>(window));
        windowMoved = true;
        randomCreateBearWithConfig(configs);
    }
    if (windowMoved) m_pool->changeFocusPoint(0);
}

void BearBottomIceControl::randomCreateBearWithConfig(std::vector<RandomAddBearConfig> configs) {
    std::erase_if(configs, [](const auto& config) { return config.kind < 1 || config.count < 1; });
    if (configs.empty()) return;
    std::ranges::stable_sort(configs, [](const auto& a, const auto& b) { return a.kind > b.kind; });

    std::vector<CoordinateInt> occupied;
    for (const BlockBase* bear : m_pool->getElementList(EleBearBottomIce))
        for (const CoordinateInt& cell : static_cast<const ItemBearBottomIce*>(bear)->getHoldPositionList())
            if (m_pool->isMatchZoneColumnRow(cell.column, cell.row, true)) occupied.push_back(cell);

    std::vector<RecordRandomAddBear> planned;
    bool complete = false;
    for (int i = 1; i <= MaxPlacements && !complete; ++i)
        complete = planBears(configs, occupied, i == MaxPlacements, planned);
    if (!complete) engine::logLine("the level has no room for all of its bears under ice");
    for (const RecordRandomAddBear& bear : planned)
        m_pool->createElementAtColumnRow(bear.cell.column, bear.cell.row, EleBearBottomIce, bear.kind,
                                         bear.turned ? 2 : 1, 0, 0, 0);
}

bool BearBottomIceControl::planBears(const std::vector<RandomAddBearConfig>& configs,
                                     std::vector<CoordinateInt> used, bool takeWhatFits,
                                     std::vector<RecordRandomAddBear>& planned) {
    planned.clear();
    bool complete = true;
    for (const RandomAddBearConfig& config : configs) {
        std::vector<CoordinateInt> area;
        for (const CoordinateInt& cell : m_pool->randomBearCells)
            if (m_pool->isMatchZoneColumnRow(cell.column, cell.row, false)) area.push_back(cell);
        for (int i = 0; i < config.count; ++i) {
            if (planBear(config, area, used, planned)) continue;
            complete = false;
            if (!takeWhatFits) return false;
            break;
        }
    }
    return complete;
}

bool BearBottomIceControl::planBear(const RandomAddBearConfig& config, std::vector<CoordinateInt>& area,
                                    std::vector<CoordinateInt>& used,
                                    std::vector<RecordRandomAddBear>& planned) {
    MatchDataPool::removeSameCoordinate(area, used);
    while (!area.empty()) {
        const int index = MatchDataPool::RandomInt(0, static_cast<int>(area.size()) - 1);
        const CoordinateInt cell = area[static_cast<size_t>(index)];
        const bool isDrawn = config.turnMode >= DrawnTurn;
        const bool turned = isDrawn ? MatchDataPool::RandomInt(0, 1) != 0 : config.turnMode == 1;
        for (const bool way : {turned, !turned}) {
            if (way != turned && !isDrawn) break;
            if (!checkCouldAddNewBear(cell, config.kind, way, used)) continue;
            planned.push_back({cell, config.kind, way});
            return true;
        }
        area.erase(area.begin() + index);
    }
    return false;
}

// Appends the bear's cells to `used` when it fits.
bool BearBottomIceControl::checkCouldAddNewBear(const CoordinateInt& cell, int kind, bool turned,
                                                std::vector<CoordinateInt>& used) {
    std::vector<CoordinateInt> held;
    MatchDataPool::getBearBottomIceHoldPosList(cell, kind, turned, held);
    for (const CoordinateInt& part : held)
        if (!m_pool->isMatchZoneColumnRow(part.column, part.row, false) ||
            !m_pool->getItems(part.column, part.row)->isHaveFixedItem(EleIceCake) ||
            MatchDataPool::isContainCoordinate(used, part))
            return false;
    used.insert(used.end(), held.begin(), held.end());
    return true;
}

bool BearBottomIceControl::isUncovered(const ItemBearBottomIce* bear) const {
    return std::ranges::none_of(bear->getHoldPositionList(), [this](const CoordinateInt& cell) {
        return m_pool->getItems(cell.column, cell.row)->isHaveFixedItem(EleIceCake);
    });
}

bool BearBottomIceControl::checkBearBottomIceCollect() {
    MatchControl* matches = GameDirector::getInstance()->getMatchControl();
    bool collected = false;
    eachRemovable(m_pool->getElementList(EleBearBottomIce), [&](BlockBase* block) {
        auto* bear = static_cast<ItemBearBottomIce*>(block);
        if (!isUncovered(bear)) return;
        matches->itemIntoMatchStart(bear, MatchInfoDef{});
        for (const CoordinateInt& cell : bear->getHoldPositionList())
            matches->increaseWaitBearBottomIceMatchPos(cell);
        m_pool->deleteItem(bear);
        collected = true;
    });
    if (collected) m_collectWaitTime.set(Cof_MatchTime_ItemBearBottomIce);
    return collected;
}
