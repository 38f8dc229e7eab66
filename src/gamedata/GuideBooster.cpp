#include "gamedata/GuideBooster.h"

#include <string>

#include "base/settings.h"
#include "storage/DataSave.h"

bool claimGuideBooster(int booster) {
    const std::string number = std::to_string(booster), handedOut = "FreePropForGuide_" + number;
    if (engine::Settings::getBool(handedOut)) return false;
    return CDataSave::getInstance()->claimOnce("Goods_" + number + "=1", true, AwardFrom_NoviceGuide,
                                               [&] { Transaction::settle(handedOut, true); });
}
