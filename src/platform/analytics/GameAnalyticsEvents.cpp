/*
 * Holds the table of common events and the helpers that turn a row into the name to send.
 * GameAnalyticsManager looks a row up by its kind, asks how many numbers its format takes, and
 * builds the name from the category and those numbers with eventName. The row's route then decides
 * whether the name counts as a step of the first levels or goes out as a design event. The table
 * is constant and checked at compile time, so a lookup is a plain index.
 */
#include "platform/analytics/GameAnalyticsEvents.h"

#include <cstdarg>
#include <cstdio>
#include <iterator>
#include <string_view>

namespace {

// Short names for the routes, so that each table row stays on one line.
constexpr auto Step = GameAnalyticsEvent::Step;
constexpr auto Design = GameAnalyticsEvent::Design;

// The row number is the event's kind, so a new row must stand at the position of its enum value.
// Each format begins with %s for the category, followed by up to two %d for the call's numbers:
// GA_StartLevel with 3 gives "StartLevel_3", and GA_IAP with 2 and 5 gives "Count_IAP_2_5". Names
// of Step rows have to match an entry of the progress list in GameAnalyticsManager.cpp to be sent,
// so "StartLevel_40" goes nowhere. The text after the category is sent as written, so editing it
// starts a different event in the reports.
constexpr GameAnalyticsEvent kEvents[] = {
    {GA_Accept, Event_ID_ClickBtn, "%s_Accept", Step},
    {GA_Start, Event_ID_ClickBtn, "%s_Start", Step},
    {GA_ClaimDAward, Event_ID_ClickBtn, "%s_ClaimDAward", Step},
    {GA_Level, Event_ID_ClickBtn, "%s_Level%d", Step},
    {GA_FBLoginHome, Event_ID_Count, "%s_FBLoginHome", Design},
    {GA_AppleLoginHome, Event_ID_Count, "%s_AppleLoginHome", Design},
    {GA_WechatLoginHome, Event_ID_Count, "%s_WechatLoginHome", Design},
    {GA_SpinEnter, Event_ID_Count, "%s_SpinEnter", Design},
    {GA_ComSpin, Event_ID_Count, "%s_ComSpin", Design},
    {GA_Launch, Event_ID_Launch, "%s", Step},
    {GA_StartLevel, Event_ID_StartLevel, "%s_%d", Step},
    {GA_ComLevel, Event_ID_CompleteLevel, "%s_%d", Step},
    {GA_ComFBLoginHome, Event_ID_Count, "%s_ComFBLoginHome", Design},
    {GA_GiftLevel, Event_ID_ClaimGiftLevel, "%s_%d", Step},
    {GA_ClaimUnlockProp, Event_ID_ClaimUnlockProp, "%s_%d", Step},
    {GA_StartVideoEnergy, Event_ID_Count, "%s_StartVideoEnergy", Design},
    {GA_ComVideoEnergy, Event_ID_Count, "%s_ComVideoEnergy", Design},
    {GA_StartAwardVideoEnergy, Event_ID_Count, "%s_StartAwardVideoEnergy", Design},
    {GA_ComAwardVideoEnergy, Event_ID_Count, "%s_ComAwardVideoEnergy", Design},
    {GA_StartAwardVideoGold, Event_ID_Count, "%s_StartAwardVideoGold", Design},
    {GA_ComAwardVideoGold, Event_ID_Count, "%s_ComAwardVideoGold", Design},
    {GA_CliamVideoPackage, Event_ID_Count, "%s_CliamVideoPackage", Design},
    {GA_ShowVideoStep, Event_ID_Count, "%s_ShowVideoStep", Design},
    {GA_StartVideoStep, Event_ID_Count, "%s_StartVideoStep", Design},
    {GA_ComVideoStep, Event_ID_Count, "%s_ComVideoStep", Design},
    {GA_StartVideoDailyReward, Event_ID_Count, "%s_StartVideoDailyReward", Design},
    {GA_ComVideoDailyReward, Event_ID_Count, "%s_ComVideoDailyReward", Design},
    {GA_ShowAdsGamePause, Event_ID_Count, "%s_ShowAdsGamePause", Design},
    {GA_ShowAdsGameWin, Event_ID_Count, "%s_ShowAdsGameWin", Design},
    {GA_ShowAdsGameFailed, Event_ID_Count, "%s_ShowAdsGameFailed", Design},
    {GA_IAP, Event_ID_Count, "%s_IAP_%d_%d", Design},
    {GA_ClaimIAPFree, Event_ID_Count, "%s_ClaimIAPFree_%d_%d", Design},
    {GA_StartNG_Level, Event_ID_Count, "%s_StartNG_Level%d", Design},
    {GA_SkipNG_Level, Event_ID_Count, "%s_SkipNG_Level_%d", Design},
    {GA_ComNG_Level, Event_ID_Count, "%s_ComNG_Level%d", Design},
    {GA_StartShare, Event_ID_Count, "%s_StartShare_%d", Design},
    {GA_ComShare, Event_ID_Count, "%s_ComShare_%d", Design},
    {GA_ShowShareGetEnergy, Event_ID_Count, "%s_ShowShareGetEnergy", Design},
    {GA_ShowFanPage, Event_ID_Count, "%s_ShowFanPage", Design},
    {GA_FanPageContinue, Event_ID_Count, "%s_FanPageContinue", Design},
    {GA_SettingHelp, Event_ID_Count, "%s_SettingHelp_%d", Design},
    {GA_BtnMapVip, Event_ID_Count, "%s_BtnMapVip", Design},
    {GA_BtnMapGoldShop, Event_ID_Count, "%s_BtnMapGoldShop", Design},
    {GA_BtnMapEnergyShop, Event_ID_Count, "%s_BtnMapEnergyShop", Design},
    {GA_Btn_MapActivity_1, Event_ID_Count, "%s_Btn_MapActivity_1", Design},
    {GA_BtnMapChallenge, Event_ID_Count, "%s_BtnMapChallenge", Design},
    {GA_BtnMapShare, Event_ID_Count, "%s_BtnMapShare", Design},
    {GA_BtnSettingShare, Event_ID_Count, "%s_BtnSettingShare", Design},
    {GA_CheckEU, Event_ID_Count, "%s_CheckEU_%d", Design},
    {GA_CompleteNGProp, Event_ID_CompleteNGProp, "%s_%d", Step},
    {GA_LicenseShow, Event_ID_Count, "%s_LicenseShow", Design},
    {GA_LicenseAccept, Event_ID_Count, "%s_LicenseAccept", Design},
    {GA_LicenseCancle, Event_ID_Count, "%s_LicenseCancle", Design},
    {GA_ATT_Show, Event_ID_Count, "%s_ATT_Show", Design},
    {GA_ATT_NotDetermined, Event_ID_Count, "%s_ATT_NotDetermined", Design},
    {GA_ATT_Restricted, Event_ID_Count, "%s_ATT_Restricted", Design},
    {GA_ATT_Cancle, Event_ID_Count, "%s_ATT_Cancle", Design},
    {GA_ATT_Accept, Event_ID_Count, "%s_ATT_Accept", Design},
    {GA_ShowUpdate, Event_ID_Count, "%s_ShowUpdate", Design},
    {GA_ClickUpdate, Event_ID_Count, "%s_ClickUpdate", Design},
    {GA_ClickNoobGift, Event_ID_Count, "%s_ClickNoobGift", Design},
    {GA_ActNineGift, Event_ID_Count, "%s_ActNineGift_%d", Design},
    {GA_ActCollectPiece, Event_ID_Count, "%s_ActCollectPiece_%d", Design},
    {GA_ShowEnergyShopLayer, Event_ID_Count, "%s_ShowEnergyShopLayer", Design},
    {GA_ShowStageAwardAdLayer, Event_ID_Count, "%s_ShowStageAwardAdLayer", Design},
    {GA_ShowDailyLayer, Event_ID_Count, "%s_ShowDailyLayer", Design},
    {GA_ShowAwardVideoContinue, Event_ID_Count, "%s_ShowAwardVideoContinue", Design},
    {GA_StartAwardVideoContinue, Event_ID_Count, "%s_StartAwardVideoContinue", Design},
    {GA_ComAwardVideoContinue, Event_ID_Count, "%s_ComAwardVideoContinue", Design},
    {GA_GoldReborn, Event_ID_Count, "%s_GoldReborn", Design},
    {GA_MomentShow, Event_ID_Count, "%s_MomentShow", Design},
    {GA_StartAwardVideoMoment, Event_ID_Count, "%s_StartAwardVideoMoment", Design},
    {GA_AwardVideoMoment, Event_ID_Count, "%s_AwardVideoMoment", Design},
    {GA_GetSorbelCoin_UserItem, Event_ID_Count, "%s_GetSorbelCoin_UserItem", Design},
    {GA_GetSorbelCoin_Resurgence, Event_ID_Count, "%s_GetSorbelCoin_Resurgence", Design},
    {GA_GetSorbelCoin_SurfAd, Event_ID_Count, "%s_GetSorbelCoin_SurfAd", Design},
    {GA_GetSorbelCoin_Level, Event_ID_Count, "%s_GetSorbelCoin_Level", Design},
    {GA_SpinEnterMoment, Event_ID_Count, "%s_SpinEnterMoment", Design},
    {GA_ComSpinMoment, Event_ID_Count, "%s_ComSpinMoment", Design},
    {GA_EnterGame, Event_ID_Count, "%s_EnterGame", Design},
    {GA_InternalAdOnly, Event_ID_Count, "%s_InternalAdOnly_%d", Design},
    {GA_GoldenPasscard_Unlock, Event_ID_Count, "%s_GoldenPasscard_Unlock_%d", Design},
    {GA_GoldenPasscard_Free, Event_ID_Count, "%s_GoldenPasscard_Free_%d", Design},
    {GA_GoldenPasscard_Gold, Event_ID_Count, "%s_GoldenPasscard_Gold_%d", Design},
    {GA_GoldenPasscardClaimAll, Event_ID_Count, "%s_GoldenPasscardClaimAll", Design},
    {GA_DailyTasksShow, Event_ID_Count, "%s_DailyTasksShow", Design},
    {GA_DailyTasksActiveness, Event_ID_Count, "%s_DailyTasksActiveness_%d", Design},
    {GA_DailyTasksTodayAward, Event_ID_Count, "%s_DailyTasksTodayAward_%d", Design},
    {GA_DailyTasksWeekAward, Event_ID_Count, "%s_DailyTasksWeekAward_%d", Design},
    {GA_StartAwardVideoDaily, Event_ID_Count, "%s_StartAwardVideoDaily", Design},
    {GA_ComAwardVideoDaily, Event_ID_Count, "%s_ComAwardVideoDaily", Design},
    {GA_LevelinGift_Show, Event_ID_Count, "%s_LevelinGift_Show", Design},
    {GA_LevelinGift_Click, Event_ID_Count, "%s_LevelinGift_Click", Design},
    {GA_LevelinGift_Watch, Event_ID_Count, "%s_LevelinGift_Watch", Design},
    {GA_PigAD_Create, Event_ID_Count, "%s_PigAD_Create", Design},
    {GA_PigAD_Click, Event_ID_Count, "%s_PigAD_Click", Design},
    {GA_PigAD_Watch, Event_ID_Count, "%s_PigAD_Watch", Design},
    {GA_PigAD_Award, Event_ID_Count, "%s_PigAD_Award", Design},
    {GA_DailyStage_Challenge, Event_ID_Count, "%s_DailyStage_Challenge", Design},
    {GA_DailyStage_Award, Event_ID_Count, "%s_DailyStage_Award", Design},
    {GA_RandGift_Award, Event_ID_Count, "%s_RandGift_Award", Design},
    {GA_ChaseJoin, Event_ID_Count, "%s_ChaseJoin", Design},
    {GA_ChaseClaim, Event_ID_Count, "%s_ChaseClaim_%d", Design},
    {GA_ChasePass, Event_ID_Count, "%s_ChasePass_%d", Design},
    {GA_CookingJoin, Event_ID_Count, "%s_CookingJoin", Design},
    {GA_JigsawJoin, Event_ID_Count, "%s_JigsawJoin", Design},
    {GA_ComSorbelCupEntry, Event_ID_Count, "%s_ComSorbelCupEntry", Design},
    {GA_SorbelCup, Event_ID_Count, "%s_SorbelCup_%d", Design},
    {GA_ComSorbelCupRank, Event_ID_Count, "%s_ComSorbelCupRank", Design},
};

// Compares each row's kind with its index. Two swapped rows, a repeated row or one inserted in the
// wrong place all make some index differ, and the result is false.
constexpr bool inOrder() {
    for (int i = 0; i < GA_Count; ++i)
        if (kEvents[i].kind != i) return false;
    return true;
}
// Breaks the build when the enum and the table drift apart; without it, a lookup would quietly
// return a neighbour's event. The size is compared first, and inOrder is evaluated only if it
// matches, so the loop never reaches past the end of a table that is too short.
static_assert(std::size(kEvents) == GA_Count && inOrder());

} // namespace

// Tells how many numbers a caller must supply, by counting "%d" in the format: "%s_GoldReborn"
// gives 0, "%s_Level%d" gives 1 and "%s_IAP_%d_%d" gives 2. The category's %s is not counted. Only
// the plain form is recognised, so a row written with "%03d" or "%i" would count as taking no
// number, and gaCommonEvent would then fill its format without one.
int GameAnalyticsEvent::valueCount() const {
    int count = 0;
    const std::string_view text = format;
    // Searching again from one character further on is enough, since two matches cannot overlap;
    // npos ends the loop.
    for (size_t at = text.find("%d"); at != text.npos; at = text.find("%d", at + 1))
        ++count;
    return count;
}

// Takes an int, so a number outside the enum can be tested before it is used as an index. GA_Count
// itself is already outside. The pointer leads into the constant table: it stays valid for the
// whole run and is not to be deleted.
const GameAnalyticsEvent* findGameAnalyticsEvent(int kind) {
    return kind >= 0 && kind < GA_Count ? &kEvents[kind] : nullptr;
}

// Filled like printf, so the arguments must fit the format in number and type, and a std::string
// has to be passed through c_str(). The compiler can check this for a literal format, but not for
// one taken from the table; there the callers rely on valueCount.
std::string eventName(const char* format, ...) {
    // Room for 31 characters and the closing zero. The end of a name is what gets lost: one of 33
    // characters drops its last two. The ids of the first-level steps all fit, the longest being
    // "NG1_015_ClaimUnlockProp_6" with 25.
    char name[32];
    va_list arguments;
    va_start(arguments, format);
    // Never writes past the given size and closes the text with a zero even when it cuts, so the
    // buffer can be returned as a string directly.
    std::vsnprintf(name, sizeof name, format, arguments);
    va_end(arguments);
    // The text is copied into the returned string, as the buffer ends with the function.
    return name;
}
