#include "platform/analytics/MilestoneNames.h"

#include <iterator>

#include "platform/analytics/AdjustTokens.h"

namespace {

enum Channel { Amazon = 2, ShareIt = 4, AriesAha = 5, AriesPs = 6 };

const std::pair<int, Milestone> kFirebaseLevels[] = {{1, Milestone::Level1},
                                                     {10, Milestone::Level10},
                                                     {20, Milestone::Level20},
                                                     {30, Milestone::Level30},
                                                     {100, Milestone::Level100}};

} // namespace

MilestoneNames firebaseNames(int iapChannel) {
    MilestoneNames result;
    const bool reported =
        iapChannel != Amazon && iapChannel != ShareIt && iapChannel != AriesAha && iapChannel != AriesPs;
    if (reported)
        for (const MilestoneRow& row : kMilestoneRows)
            result.names[static_cast<size_t>(row.milestone)] = row.firebase;
    for (const auto& [level, milestone] : kFirebaseLevels)
        result.levels.emplace_back(level, result[milestone]);
    return result;
}

MilestoneNames adjustTokens(int iapChannel) {
    MilestoneNames result;
    if (iapChannel == AriesAha || iapChannel == AriesPs) {
        result.names[static_cast<size_t>(Milestone::FirstPurchase)] =
            iapChannel == AriesAha ? kAriesAhaFirstPurchase : kAriesPsFirstPurchase;
        return result;
    }
    const int set = iapChannel == Amazon ? AdjustAmazon : iapChannel == ShareIt ? AdjustShareIt : AdjustMain;
    for (const MilestoneRow& row : kMilestoneRows)
        result.names[static_cast<size_t>(row.milestone)] = row.adjust[set];
    for (const AdjustLevelToken& level : kAdjustLevels)
        if (level.set == set) result.levels.emplace_back(level.level, level.token);
    return result;
}
