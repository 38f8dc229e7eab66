#include "storage/SkipLevels.h"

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
