/*
 * Grants one unit of a booster through the save and marks it in the settings under a key of its
 * own, so boosters don't block one another.
 */
#include "gamedata/GuideBooster.h"

#include <string>

#include "base/settings.h"
#include "storage/AwardSources.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"

bool claimGuideBooster(int booster) {
    const std::string handedOut = "FreePropForGuide_" + std::to_string(booster);
    if (engine::Settings::getBool(handedOut)) return false;
    // The mark is handed to the claim as a callback instead of being set beforehand, because the
    // save may refuse.
    return CDataSave::getInstance()->claimOnce(goodsKeyOf(booster) + "=1", true, AwardFrom_NoviceGuide,
                                               [&] { Transaction::settle(handedOut, true); });
}
