#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

// What a player reaches in the game and an analytics service counts. The first 42 are Firebase events,
// the last six Adjust events only.
enum class Milestone : int {
    FirstPurchase,
    ThirdPurchase,
    FifthPurchase,
    Level1,
    Level10,
    Level20,
    Level30,
    Level100,
    ThreeCheckInDays,
    CheckInDay,
    FirstGoldReborn,
    ThirdGoldReborn,
    FirstItemForGold,
    FifthItemForGold,
    FirstRewardVideo,
    RewardVideo,
    FirstFacebookBinding,
    FacebookBinding,
    FirstShare,
    Share,
    Rating,
    GoldSpent,
    GoldThreshold,
    Launch,
    FirstLaunch,
    SessionLength,
    Subscription,
    GoldReborn,
    GoldRebornOfDay,
    Interstitial,
    InterstitialOfDay,
    Price1_99,
    Price4_99,
    Price9_99,
    Price19_99,
    Price49_99,
    Price79_99,
    Price99_99,
    PriceExtra2_99,
    PriceExtra6_99,
    FirstPurchaseGift,
    PromotionalOffer,
    RebornOffer1,
    RebornOffer2,
    ChurnForecast,
    SpendForecast,
    PiggyBank,
    SessionStart,
    Count
};

// The names under which one service knows the milestones on one store channel; "" where it has none.
struct MilestoneNames {
    std::array<std::string, static_cast<size_t>(Milestone::Count)> names;
    std::vector<std::pair<int, std::string>> levels;

    const std::string& operator[](Milestone milestone) const { return names[static_cast<size_t>(milestone)]; }
};

MilestoneNames firebaseNames(int iapChannel);
MilestoneNames adjustTokens(int iapChannel);
