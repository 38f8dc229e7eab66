#include "level/OverSizeChessboardControl.h"

#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>

void OverSizeChessboardControl::initData() {
    m_windowComplete = false;
    m_focusIndex = 0;
    setFocusData();
    m_windowTargets.clear();
    for (const auto& [mission, target] : m_pool->missionTargets)
        m_windowTargets[mission] = 0;
}

void OverSizeChessboardControl::setFocusData() {
    m_pool->changeFocusPoint(m_focusIndex);
}

// Swaps are locked until the window has moved. The last one stays, so it takes no lock.
void OverSizeChessboardControl::update(float /*dt*/) {
    if (m_windowComplete) return;
    m_windowComplete = isCurrentMissionComplete();
    if (isWillChangeFocus()) m_pool->increaseGlobalSwapLock();
}

bool OverSizeChessboardControl::isWillChangeFocus() {
    return m_windowComplete && m_focusIndex < static_cast<int>(m_pool->focusPoints.size()) - 1;
}

bool OverSizeChessboardControl::checkMoveChessboardFocus() {
    if (!isWillChangeFocus()) return false;
    ++m_focusIndex;
    setFocusData();
    const CoordinateInt& focus = m_pool->focusPoints[static_cast<size_t>(m_focusIndex)];
    MsgChessboardFocusChange msg;
    msg.column = focus.column;
    msg.row = focus.row;
    MsgDispatch::getInstance()->postMsg(msg);
    m_pool->decreaseGlobalSwapLock();
    setCurrentMissionTarget();
    m_windowComplete = false;
    return true;
}

void OverSizeChessboardControl::addMissionTargetNum(MissionTypeEnum mission, int count) {
    const auto target = m_windowTargets.find(mission);
    if (target != m_windowTargets.end()) target->second += count;
}

// The target grows with what the new window holds. Where the refill brings new ones too, the window asks for
// all that the level does.
void OverSizeChessboardControl::setCurrentMissionTarget() {
    for (const auto& [mission, levelTarget] : m_pool->missionTargets) {
        int& target = m_windowTargets[mission];
        if (isForWholeLevel(MissionTypeEnum(mission))) {
            target = levelTarget;
            continue;
        }
        if (mission == MissionJam) target = getCurrentMissionJamCount();
        for (const MissionKind& kind : allMissionKinds())
            if (kind.mission == mission && (kind.ways & MissionKind::Window))
                target +=
                    getElementCountInChessboard(kind.element, kind.ways & MissionKind::SumLevels, kind.level);
    }
}

// What can be had in every window.
bool OverSizeChessboardControl::isForWholeLevel(MissionTypeEnum mission) {
    switch (mission) {
    case MissionRed:
    case MissionYellow:
    case MissionOrange:
    case MissionBlue:
    case MissionGreen:
    case MissionPurple:
    case MissionBalloon:
        return true;
    case MissionLollipop:
        return checkIsCreateNew(EleLollipop);
    case MissionWalnut:
        return checkIsCreateNew(EleWalnut);
    case MissionMailBox:
        return getElementCountInChessboard(EleMailBox, false, -1) > 0;
    default:
        return false;
    }
}

bool OverSizeChessboardControl::checkIsCreateNew(MyElement element) {
    return m_pool->elementDropControl.contains(element);
}

int OverSizeChessboardControl::getElementCountInChessboard(MyElement element, bool sumLevels, int level) {
    int count = 0;
    for (const BlockBase* block : m_pool->getElementList(element)) {
        if (!m_pool->isMatchZoneColumnRow(block->getColumn(), block->getRow(), true)) continue;
        if (level < 0 || block->getItemLevel() == level) count += sumLevels ? block->getItemLevel() : 1;
    }
    return count;
}

// The whole window is to be covered, besides what the earlier ones hold.
int OverSizeChessboardControl::getCurrentMissionJamCount() {
    int count = m_pool->getElementCount(EleJam) - getElementCountInChessboard(EleJam, false, -1);
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
            if (m_pool->getTile(column, row)) ++count;
    return count;
}

// The windows may hold more than the level asks for; progress ends with the level's own target.
bool OverSizeChessboardControl::isCurrentMissionComplete() {
    return isCurrentMissionDropCollectComplete() &&
           std::ranges::all_of(m_pool->missionTargets, [this](const auto& levelTarget) {
               const auto& [mission, count] = levelTarget;
               return m_pool->missionCollected[mission] >= std::min(count, m_windowTargets[mission]);
           });
}

// A collectable that the next window no longer shows must be brought down first.
bool OverSizeChessboardControl::isCurrentMissionDropCollectComplete() {
    const auto isLeftBehind = [this](const BlockBase* piece) {
        const auto [column, row] = piece->getCell();
        return piece->isMatchStateNone() && m_pool->isMatchZoneColumnRow(column, row, true) &&
               !m_pool->isInFixedFocusZoneColumnRow(column, row, m_focusIndex + 1);
    };
    constexpr std::pair<MissionTypeEnum, MyElement> collectables[] = {{MissionCollectA, EleCollectA},
                                                                      {MissionCollectB, EleCollectB}};
    return std::ranges::none_of(collectables, [&](const auto& kind) {
        return m_pool->missionCollected.contains(kind.first) &&
               std::ranges::any_of(m_pool->getElementList(kind.second), isLeftBehind);
    });
}
