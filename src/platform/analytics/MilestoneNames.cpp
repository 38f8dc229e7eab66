/*
 * Builds the table of event names that one service uses on one store channel, from the shared rows
 * in kMilestoneRows. A milestone that gets no name keeps an empty string. Callers look names up by
 * milestone, and finished levels by their number in a second list.
 */
#include "platform/analytics/MilestoneNames.h"

#include <algorithm>
#include <iterator>

#include "platform/analytics/AdjustTokens.h"

namespace {

const std::pair<int, Milestone> kFirebaseLevels[] = {{1, Milestone::Level1},
                                                     {10, Milestone::Level10},
                                                     {20, Milestone::Level20},
                                                     {30, Milestone::Level30},
                                                     {100, Milestone::Level100}};

} // namespace

MilestoneNames firebaseNames(int iapChannel) {
    MilestoneNames result;
    constexpr int kReported[] = {IapChannel::AppStore, IapChannel::GooglePlay, IapChannel::Catappult,
                                 IapChannel::TaVik};
    if (std::ranges::find(kReported, iapChannel) != std::end(kReported))
        for (const MilestoneRow& row : kMilestoneRows)
            result.names[static_cast<size_t>(row.milestone)] = row.firebase;
    // The five levels are listed for any channel, with empty names where it is not in kReported.
    // The rows above come first because the levels copy their names from result.
    for (const auto& [level, milestone] : kFirebaseLevels)
        result.levels.emplace_back(level, result[milestone]);
    return result;
}

MilestoneNames adjustTokens(int iapChannel) {
    MilestoneNames result;
    // These two channels get one name, the first purchase, and an empty list of levels, so no
    // finished level is found there.
    if (iapChannel == IapChannel::AriesAha || iapChannel == IapChannel::AriesPs) {
        result.names[static_cast<size_t>(Milestone::FirstPurchase)] =
            iapChannel == IapChannel::AriesAha ? kAriesAhaFirstPurchase : kAriesPsFirstPurchase;
        return result;
    }
    const AdjustSet set = adjustSet(iapChannel);
    for (const MilestoneRow& row : kMilestoneRows)
        result.names[static_cast<size_t>(row.milestone)] = row.adjust[set];
    for (const AdjustLevelToken& level : kAdjustLevels)
        if (level.set == set) result.levels.emplace_back(level.level, level.token);
    return result;
}
