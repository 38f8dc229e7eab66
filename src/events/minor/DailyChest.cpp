/*
 * Finds the stage of a level in the saved daily data and, if its award is due, hands the save both
 * the award and the step that marks the stage as paid.
 */
#include "events/minor/DailyChest.h"

#include <algorithm>

#include "gamedata/AppRecords.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

std::string claimDailyChest(int level) {
    CDataSave& save = *CDataSave::getInstance();
    std::vector<DailyStageData> stages;
    save.getDailyStageData(stages);
    const auto stage = std::ranges::find(stages, level, &DailyStageData::level);
    const std::string award = DataDailyChallenge.awards;
    // The test against end() has to stay first, since the next two read through the iterator.
    if (stage == stages.end() || stage->star < 1 || stage->award != 0 || award.empty()) return "";

    if (!save.claimOnce(award, true, AwardFrom_DailyStage, [&] { save.receiveDailyStageAward(level); }))
        return "";
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_DailyStage_Award);
    return award;
}
