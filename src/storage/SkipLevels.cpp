#include "storage/SkipLevels.h"

#include <algorithm>

#include "base/json.h"
#include "storage/DataSave.h"

void skipToLevel(int level) {
    CDataSave& save = *CDataSave::getInstance();
    const int first = save.getCurrentMaxUnlockLevel();
    if (level <= first) return;
    std::string rows = "[[" + std::to_string(level) + ",0,0]";
    for (int won = first; won < level; ++won)
        rows += ",[" + std::to_string(won) + ",5000,2]";
    engine::json::Document levels;
    engine::json::parse(rows + "]", levels, "levels");
    save.levelDataSync(levels);
}

bool moveProgressTo(int target, bool raising) {
    CDataSave& save = *CDataSave::getInstance();
    const std::map<int, SStageInfo> before = save.getStageInfoList();
    const int completed = save.getCurrentMaxCompleteLevel();
    Transaction whole(save.getSqliteDataSave());
    if (raising) { // from the top down: a level whose next one is open already grants no award
        for (int level = target, losses = 0; level >= std::max(completed, 1); --level) {
            if (before.contains(level))
                save.completeStage(level, 0, 3, losses);
            else
                save.addStageData(level, 0, level == target ? 0 : 3, 0);
        }
    } else {
        for (int level = completed + 1; level >= target; --level)
            if (before.contains(level)) save.deleteStageData(level);
        save.addStageData(target, 0, 0, 0);
    }
    return whole.commit();
}
