#pragma once

#include <initializer_list>
#include <string>
#include <vector>

enum StageTypeEnum : int;

// Every event of the game that the analytics service counts by name. The numbers are those of the
// reports, and the rows of the table in GameAnalyticsEvents.cpp.
enum GA_Type_Enum : int {
    GA_Accept,
    GA_Start,
    GA_ClaimDAward,
    GA_Level,
    GA_FBLoginHome,
    GA_AppleLoginHome,
    GA_WechatLoginHome,
    GA_SpinEnter,
    GA_ComSpin,
    GA_Launch,
    GA_StartLevel,
    GA_ComLevel,
    GA_ComFBLoginHome,
    GA_GiftLevel,
    GA_ClaimUnlockProp,
    GA_StartVideoEnergy,
    GA_ComVideoEnergy,
    GA_StartAwardVideoEnergy,
    GA_ComAwardVideoEnergy,
    GA_StartAwardVideoGold,
    GA_ComAwardVideoGold,
    GA_CliamVideoPackage,
    GA_ShowVideoStep,
    GA_StartVideoStep,
    GA_ComVideoStep,
    GA_StartVideoDailyReward,
    GA_ComVideoDailyReward,
    GA_ShowAdsGamePause,
    GA_ShowAdsGameWin,
    GA_ShowAdsGameFailed,
    GA_IAP,
    GA_ClaimIAPFree,
    GA_StartNG_Level,
    GA_SkipNG_Level,
    GA_ComNG_Level,
    GA_StartShare,
    GA_ComShare,
    GA_ShowShareGetEnergy,
    GA_ShowFanPage,
    GA_FanPageContinue,
    GA_SettingHelp,
    GA_BtnMapVip,
    GA_BtnMapGoldShop,
    GA_BtnMapEnergyShop,
    GA_Btn_MapActivity_1,
    GA_BtnMapChallenge,
    GA_BtnMapShare,
    GA_BtnSettingShare,
    GA_CheckEU,
    GA_CompleteNGProp,
    GA_LicenseShow,
    GA_LicenseAccept,
    GA_LicenseCancle,
    GA_ATT_Show,
    GA_ATT_NotDetermined,
    GA_ATT_Restricted,
    GA_ATT_Cancle,
    GA_ATT_Accept,
    GA_ShowUpdate,
    GA_ClickUpdate,
    GA_ClickNoobGift,
    GA_ActNineGift,
    GA_ActCollectPiece,
    GA_ShowEnergyShopLayer,
    GA_ShowStageAwardAdLayer,
    GA_ShowDailyLayer,
    GA_ShowAwardVideoContinue,
    GA_StartAwardVideoContinue,
    GA_ComAwardVideoContinue,
    GA_GoldReborn,
    GA_MomentShow,
    GA_StartAwardVideoMoment,
    GA_AwardVideoMoment,
    GA_GetSorbelCoin_UserItem,
    GA_GetSorbelCoin_Resurgence,
    GA_GetSorbelCoin_SurfAd,
    GA_GetSorbelCoin_Level,
    GA_SpinEnterMoment,
    GA_ComSpinMoment,
    GA_EnterGame,
    GA_InternalAdOnly,
    GA_GoldenPasscard_Unlock,
    GA_GoldenPasscard_Free,
    GA_GoldenPasscard_Gold,
    GA_GoldenPasscardClaimAll,
    GA_DailyTasksShow,
    GA_DailyTasksActiveness,
    GA_DailyTasksTodayAward,
    GA_DailyTasksWeekAward,
    GA_StartAwardVideoDaily,
    GA_ComAwardVideoDaily,
    GA_LevelinGift_Show,
    GA_LevelinGift_Click,
    GA_LevelinGift_Watch,
    GA_PigAD_Create,
    GA_PigAD_Click,
    GA_PigAD_Watch,
    GA_PigAD_Award,
    GA_DailyStage_Challenge,
    GA_DailyStage_Award,
    GA_RandGift_Award,
    GA_ChaseJoin,
    GA_ChaseClaim,
    GA_ChasePass,
    GA_CookingJoin,
    GA_JigsawJoin,
    GA_ComSorbelCupEntry,
    GA_SorbelCup,
    GA_ComSorbelCupRank,
    GA_Count
};

// Names and sends the events of the GameAnalytics service: common events, the 26 steps of a new player's
// first levels, levels started and ended, purchases, goods gained and used.
class GameAnalyticsManager {
public:
    static GameAnalyticsManager* getInstance();

    // The second form is for events whose name holds numbers; the wrong form for an event sends nothing.
    void gaCommonEvent(GA_Type_Enum kind);
    void gaCommonEvent(GA_Type_Enum kind, std::initializer_list<int> values);
    void gaCommonEvent(GA_Type_Enum, const std::vector<std::string>&) {}

    // A step of the first levels counts once, and not at all behind the furthest one reached.
    void completeProgressEvent(const std::string& stepName);
    void setNewUser(bool isNew); // once, at start-up

    void addBusinessEventWithCurrency(const std::string& productId, float price, const std::string& receipt);
    void addGoldEventWithPayfor(const std::string& purpose, int price);

    void recordLevelStart(StageTypeEnum stageType, int level, const std::string& abGroup);
    void recordLevelComplete(StageTypeEnum stageType, int level, const std::string& abGroup, int score);
    void recordLevelFail(StageTypeEnum stageType, int level, const std::string& abGroup);

    void recordGetEveryGoods(const std::string& prefix, const std::string& goods);
    void recordUseGoods(StageTypeEnum stageType, const std::string& goodsName);

    std::string getLeveTestAB(); // "A" or "B"; the same until renewLevelGroup()
    bool renewLevelGroup();      // true when the player has come into the other one
    void addRemoteConfigInfo(const std::string& key, const std::string& value);

private:
    GameAnalyticsManager() = default;

    std::string m_levelGroup; // empty until somebody asks
};
