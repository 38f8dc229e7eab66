// The part of the pool that knows how far the level is: limits, missions and what falls due with each move.

#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <numeric>

namespace {

int countOf(const std::map<int, int>& counts, int key) {
    const auto found = counts.find(key);
    return found == counts.end() ? 0 : found->second;
}

} // namespace

void MatchDataPool::initGameStart() {
    setNeedCreateChameleonNum(0);
    setHadChocolateMatched(false);
    setHadMarshmallowMatched(false);
    setHadWhiteChocMatched(false);
    setCreateChocolateNum(0);
    setCreateWhiteChocNum(0);
    setCreateMarshmallowNum(0);
    setCurrentScore(0);
    setMoveStep(0);
    setRemainStep(getStepLimit());
    setRemainStepCompleteMission(0);
    setRemainTime(static_cast<float>(getTimeLimit()));
    if (getStepLimit() > 0)
        setMissionLimitType(MissionLimitSteps);
    else if (getTimeLimit() > 0)
        setMissionLimitType(MissionLimitTime);

    if (getNeedRemoveAllChocolate())
        missionTargets[MissionChocolate] = getElementCount(EleChocolate) + getElementCount(EleWhiteChoc);
    if (getNeedRemoveAllMarshmallow())
        missionTargets[MissionMarshmallow] = getElementCount(EleMarshmallowLump);
    setExistFenceThisRound(checkElementExistInRecord(EleFence));
    scoreRecords.clear();
    missionRecords.clear();
    statistics.clear();
    setTotalMoveLine();
}

void MatchDataPool::consumeStep() {
    setMoveStep(getMoveStep() + 1);
    setRemainStep(getRemainStep() - 1);
    MsgStepConsume msg;
    msg.usedSteps = getMoveStep();
    msg.remainSteps = getRemainStep();
    MsgDispatch::getInstance()->postMsg(msg);

    const int appeared = getCollectMissionCollectedNum() + getCollectMissionCurrentNum();
    const auto next = collectExpect.find(appeared + 1);
    if (next != collectExpect.end() && appeared < getCollectMissionTotalNeedNum()) {
        // One whose move went by while it waited for a late one comes when nothing else is under way.
        const bool overdue = next->second < getMoveStep() && getNeedCreateCollectNum() == 0;
        if (next->second == getMoveStep() || overdue) setNeedCreateCollectNum(getNeedCreateCollectNum() + 1);
    }

    if (getChameleonStep() > 0 && getChameleonNum() > 0)
        setNeedCreateChameleonNum(getMoveStep() % getChameleonStep() == 0 ? getChameleonNum() : 0);
}

void MatchDataPool::decreaseRemainTime(float dt) {
    if (getMissionLimitType() == MissionLimitTime && getRemainTime() > 0)
        setRemainTime(std::max(getRemainTime() - dt, 0.0f));
}

bool MatchDataPool::checkLimitOver() const {
    switch (getMissionLimitType()) {
    case MissionLimitSteps:
        return getRemainStep() <= 0;
    case MissionLimitTime:
        return getRemainTime() <= 0;
    default:
        return true;
    }
}

bool MatchDataPool::checkMissionComplete() const {
    if (missionTargets.empty())
        return getMissionLimitType() != MissionLimitNone && checkLimitOver() &&
               getCurrentScore() >= getOneStarScore();
    return std::ranges::all_of(missionTargets, [&](const auto& mission) {
        return countOf(missionCollected, mission.first) >= mission.second;
    });
}

bool MatchDataPool::checkMissionPossible() const {
    const auto chocolate = missionTargets.find(MissionChocolate);
    if (chocolate == missionTargets.end() || countOf(missionCollected, MissionChocolate) >= chocolate->second)
        return true;
    return checkElementExistInRecord(EleChocolate) || checkElementExistInRecord(EleChocMachine) ||
           checkElementExistInRecord(EleWhiteChoc);
}

int MatchDataPool::getCollectMissionTotalNeedNum() const {
    return countOf(missionTargets, MissionCollectA) + countOf(missionTargets, MissionCollectB);
}

int MatchDataPool::getCollectMissionCollectedNum() const {
    return countOf(missionCollected, MissionCollectA) + countOf(missionCollected, MissionCollectB);
}

int MatchDataPool::getCollectMissionCurrentNum() const {
    return std::accumulate(collectOnBoard.begin(), collectOnBoard.end(), 0,
                           [](int sum, const auto& entry) { return sum + entry.second; });
}

PiecesType MatchDataPool::getPiecesTypeOfCollectMissionType(MissionTypeEnum type) {
    switch (type) {
    case MissionCollectA:
        return PiecesCollectA;
    case MissionCollectB:
        return PiecesCollectB;
    default:
        return PiecesColourless;
    }
}

MissionTypeEnum MatchDataPool::getCollectMissionTypeOfPiecesType(PiecesType kind) {
    switch (kind) {
    case PiecesCollectA:
        return MissionCollectA;
    case PiecesCollectB:
        return MissionCollectB;
    default:
        return MissionNone;
    }
}
