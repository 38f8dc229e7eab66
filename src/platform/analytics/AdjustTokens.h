#pragma once

#include "platform/PlatformInterface.h"
#include "platform/analytics/MilestoneNames.h"

// The event names of the milestones, and the six-character tokens by which the Adjust account knows
// them. The tokens are placeholders: whoever publishes the app puts those of their own account here.

enum AdjustSet { AdjustMain, AdjustAmazon, AdjustShareIt, AdjustSetCount };
inline AdjustSet adjustSet(int iapChannel) {
    return iapChannel == IapChannel::Amazon    ? AdjustAmazon
           : iapChannel == IapChannel::ShareIt ? AdjustShareIt
                                               : AdjustMain;
}

struct MilestoneRow {
    Milestone milestone;
    const char* firebase;
    const char* adjust[AdjustSetCount];
};

inline constexpr MilestoneRow kMilestoneRows[] = {
    {Milestone::FirstPurchase, "IAPUser", {"main01", "amaz01", "shar01"}},
    {Milestone::ThirdPurchase, "iapTimes3", {"main02", "amaz02", "shar02"}},
    {Milestone::FifthPurchase, "iapTimes5", {"main03", "amaz03", "shar03"}},
    {Milestone::Level1, "completeLevel1", {"", "", ""}},
    {Milestone::Level10, "completeLevel10", {"", "", ""}},
    {Milestone::Level20, "completeLevel20", {"", "", ""}},
    {Milestone::Level30, "completeLevel30", {"", "", ""}},
    {Milestone::Level100, "completeLevel100", {"", "", ""}},
    {Milestone::ThreeCheckInDays, "loginDays3", {"main04", "amaz04", "shar04"}},
    {Milestone::CheckInDay, "Login3DaysEvent", {"main05", "amaz05", "shar05"}},
    {Milestone::FirstGoldReborn, "goldReborn1", {"main06", "", ""}},
    {Milestone::ThirdGoldReborn, "goldReborn3", {"main07", "", ""}},
    {Milestone::FirstItemForGold, "buyItem1", {"main08", "", ""}},
    {Milestone::FifthItemForGold, "buyItem5", {"main09", "", ""}},
    {Milestone::FirstRewardVideo, "RewardVideoUser", {"main10", "amaz06", "shar06"}},
    {Milestone::RewardVideo, "RewardVideo", {"main11", "amaz07", "shar07"}},
    {Milestone::FirstFacebookBinding, "bindFacebook", {"main12", "amaz08", "shar08"}},
    {Milestone::FacebookBinding, "ConnectFB", {"main13", "", ""}},
    {Milestone::FirstShare, "shareFacebook1", {"main14", "amaz09", "shar09"}},
    {Milestone::Share, "ShareFBEvent", {"main15", "", ""}},
    {Milestone::Rating, "rateGame", {"main16", "amaz10", "shar10"}},
    {Milestone::GoldSpent, "UseCoinsEvent", {"main17", "amaz11", "shar11"}},
    {Milestone::GoldThreshold, "UseCoins300", {"main18", "amaz12", "shar12"}},
    {Milestone::Launch, "LaunchEvent", {"main19", "amaz13", "shar13"}},
    {Milestone::FirstLaunch, "LaunchUser", {"main20", "amaz14", "shar14"}},
    {Milestone::SessionLength, "SessionTime5m35s", {"main21", "", ""}},
    {Milestone::Subscription, "Subscription", {"", "", ""}},
    {Milestone::GoldReborn, "RebornEvent", {"main22", "amaz15", ""}},
    {Milestone::GoldRebornOfDay, "RebornUser", {"main23", "amaz16", ""}},
    {Milestone::Interstitial, "InterVideoEvent", {"main24", "amaz17", ""}},
    {Milestone::InterstitialOfDay, "InterVideoUser", {"main25", "amaz18", ""}},
    {Milestone::Price1_99, "iap_1_99", {"main26", "amaz19", ""}},
    {Milestone::Price4_99, "iap_4_99", {"main27", "amaz20", ""}},
    {Milestone::Price9_99, "iap_9_99", {"main28", "amaz21", ""}},
    {Milestone::Price19_99, "iap_19_99", {"main29", "amaz22", ""}},
    {Milestone::Price49_99, "iap_49_99", {"main30", "amaz23", ""}},
    {Milestone::Price79_99, "iap_79_99", {"main31", "amaz24", ""}},
    {Milestone::Price99_99, "iap_99_99", {"main32", "amaz25", ""}},
    {Milestone::PriceExtra2_99, "iap_ex1_2_99", {"main33", "amaz26", ""}},
    {Milestone::PriceExtra6_99, "iap_ex1_6_99", {"main34", "amaz27", ""}},
    {Milestone::FirstPurchaseGift, "iap_1_99_firstpurchase", {"main35", "amaz28", ""}},
    {Milestone::PromotionalOffer, "iap_4_99_promotional", {"main36", "amaz29", ""}},
    {Milestone::RebornOffer1, "", {"main37", "main37", ""}},
    {Milestone::RebornOffer2, "", {"main38", "main38", ""}},
    {Milestone::ChurnForecast, "", {"main39", "", ""}},
    {Milestone::SpendForecast, "", {"main40", "", ""}},
    {Milestone::PiggyBank, "", {"main41", "", ""}},
    {Milestone::SessionStart, "", {"main42", "", ""}},
};

inline constexpr char kAriesAhaFirstPurchase[] = "aaha01";
inline constexpr char kAriesPsFirstPurchase[] = "aaps01";

struct AdjustLevelToken {
    AdjustSet set;
    int level;
    const char* token;
};

inline constexpr AdjustLevelToken kAdjustLevels[] = {
    {AdjustMain, 1, "mlev01"},      {AdjustMain, 10, "mlev02"},    {AdjustMain, 20, "mlev03"},
    {AdjustMain, 30, "mlev04"},     {AdjustMain, 100, "mlev05"},   {AdjustMain, 200, "mlev06"},
    {AdjustMain, 300, "mlev07"},    {AdjustMain, 400, "mlev08"},   {AdjustMain, 500, "mlev09"},
    {AdjustMain, 600, "mlev10"},    {AdjustMain, 700, "mlev11"},   {AdjustMain, 800, "mlev12"},
    {AdjustMain, 900, "mlev13"},    {AdjustMain, 1000, "mlev14"},  {AdjustMain, 1300, "mlev15"},
    {AdjustMain, 1600, "mlev16"},   {AdjustMain, 2000, "mlev17"},  {AdjustMain, 2500, "mlev18"},
    {AdjustMain, 3000, "mlev19"},   {AdjustMain, 3500, "mlev20"},  {AdjustAmazon, 1, "alev01"},
    {AdjustAmazon, 10, "alev02"},   {AdjustAmazon, 30, "alev03"},  {AdjustAmazon, 100, "alev04"},
    {AdjustShareIt, 1, "slev01"},   {AdjustShareIt, 10, "slev02"}, {AdjustShareIt, 30, "slev03"},
    {AdjustShareIt, 100, "slev04"},
};

// Revenue of a purchase; on ShareIt also the name of the Firebase event.
inline constexpr const char* kPurchaseRevenue[AdjustSetCount] = {"reven1", "reven2", "reven3"};
inline const char* purchaseRevenueToken(int iapChannel) {
    return kPurchaseRevenue[adjustSet(iapChannel)];
}

// Events of a player's first two days, the same on every store channel.
inline constexpr char kFunnelInterstitial[] = "funn01";
inline constexpr char kFunnelLevel5Hour2[] = "funn02";
inline constexpr char kFunnelLevel5Hour24[] = "funn03";
inline constexpr char kFunnelVideoHour2[] = "funn04";
inline constexpr char kFunnelVideoHour6[] = "funn05";
inline constexpr char kFunnelVideoHour24[] = "funn06";
inline constexpr char kFunnelLaunchHour24[] = "funn07";
inline constexpr char kFunnelLaunchDay2[] = "funn08";
