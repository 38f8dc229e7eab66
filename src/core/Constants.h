/*
 * Holds fixed texts in four groups, message names, server paths, counted events and general
 * settings, and declares one shared text stream. The constants are inline, so any number of
 * sources can include them without a clash of definitions. They are plain pointers: == between two
 * of them compares addresses, so compare through std::string or strcmp. The stream keeps its
 * contents and its error flags between uses, and emptying it takes both str("") and clear(), since
 * a failed or finished read leaves flags that make the next conversion fail.
 */
#pragma once

#include <sstream>

// The texts by which the rooms of the game know each other: message names, server paths, event
// names. They are compared byte for byte.

// --- Names of app-wide messages, see core/MessageCenter.h ---

// Application and account
inline constexpr const char* Msg_AppDidEnterBackground = "Msg_AppDidEnterBackground";
// The text of a message is the name of its constant, letter for letter. As no two constants can
// share a name, no two messages can share a text; keep to this when adding one.
inline constexpr const char* Msg_AppWillEnterForeground = "Msg_AppWillEnterForeground";
inline constexpr const char* Msg_VisitBegins = "Msg_VisitBegins";
inline constexpr const char* Msg_VersionAccepted = "Msg_VersionAccepted"; // a forced update is taken back
// The endings for failure vary in this list: Faild here, Failed for the logins, Failure in the
// store, Fail for some events. Use the constant and not a typed text: a literal with another
// ending compiles but matches nothing.
inline constexpr const char* Msg_DeleteAccount_Faild = "Msg_DeleteAccount_Faild";
inline constexpr const char* Msg_AcceptLicenseNew = "Msg_AcceptLicenseNew";
inline constexpr const char* Msg_LoginUserSuccess = "Msg_LoginUserSuccess";
// Facebook and Apple have a pair each, so whoever waits for any login has to listen to both pairs.
inline constexpr const char* Msg_LoginFacebookSuccess = "Msg_LoginFacebookSuccess";
inline constexpr const char* Msg_LoginFacebookFailed = "Msg_LoginFacebookFailed";
inline constexpr const char* Msg_LoginAppleSuccess = "Msg_LoginAppleSuccess";
inline constexpr const char* Msg_LoginAppleFailed = "Msg_LoginAppleFailed";
inline constexpr const char* Msg_UpdateHead = "Msg_UpdateHead";
// The underscore inside the name is part of the text as well.
inline constexpr const char* Msg_Home_Waiting = "Msg_Home_Waiting";
inline constexpr const char* Msg_ExceptionConfirm = "Msg_ExceptionConfirm";
inline constexpr const char* Msg_NextWorkDisable = "Msg_NextWorkDisable";
inline constexpr const char* Msg_MessageHttp = "Msg_MessageHttp";
inline constexpr const char* Msg_RefreshLanguageUI = "Msg_RefreshLanguageUI";
inline constexpr const char* Msg_Test_DailyChallenge_ChangeMap = "Msg_Test_DailyChallenge_ChangeMap";

// Balances and goods
inline constexpr const char* Msg_UpdateEnergyNum = "Msg_UpdateEnergyNum";
// Each balance has its own message, so a display of several has to listen to each of them.
inline constexpr const char* Msg_UpdateGoldNum = "Msg_UpdateGoldNum";
inline constexpr const char* Msg_UpdateSorbelCoinNum = "Msg_UpdateSorbelCoinNum";
inline constexpr const char* Msg_UpdateGoodsNum = "Msg_UpdateGoodsNum";
inline constexpr const char* Msg_UpdateUnlimitGoods = "Msg_UpdateUnlimitGoods";
// Success and failure are two messages; a listener to only one of them never learns of the other
// outcome.
inline constexpr const char* Msg_ConsumeGoldSuccess = "Msg_ConsumeGoldSuccess";
inline constexpr const char* Msg_ConsumeGoldFailed = "Msg_ConsumeGoldFailed";
inline constexpr const char* Msg_Common_GetAward = "Msg_Common_GetAward";
inline constexpr const char* Msg_FullScreenAwardClaim = "Msg_FullScreenAwardClaim";

// Progress, missions and social
inline constexpr const char* Msg_SyncLevelGetNewLevel = "Msg_SyncLevelGetNewLevel";
inline constexpr const char* Msg_InviteFriendSuccess = "Msg_InviteFriendSuccess";
inline constexpr const char* Msg_OnSharedSuccess = "Msg_OnSharedSuccess";
inline constexpr const char* Msg_UpdateInviteFriends = "Msg_UpdateInviteFriends";
inline constexpr const char* Msg_UpdateSelfDetail = "Msg_UpdateSelfDetail";
inline constexpr const char* Msg_UpdateFriendsMaxLevel = "Msg_UpdateFriendsMaxLevel";
inline constexpr const char* Msg_UpdateMission = "Msg_UpdateMission";
inline constexpr const char* Msg_DailyChallenge_Update = "Msg_DailyChallenge_Update";
inline constexpr const char* Msg_NoviceGuideStart = "Msg_NoviceGuideStart";
inline constexpr const char* Msg_NoviceGuideComplete = "Msg_NoviceGuideComplete";
inline constexpr const char* Msg_GetWorldRank = "Msg_GetWorldRank";
inline constexpr const char* Msg_RateSuccess = "Msg_RateSuccess";
inline constexpr const char* Msg_UpdateFeedback = "Msg_UpdateFeedback";
inline constexpr const char* Msg_ExchangeCodeResult = "Msg_ExchangeCodeResult";
// Also the beginning of Msg_UpdateTurnTableMoment further down. Names must be compared in full,
// never by their first part.
inline constexpr const char* Msg_UpdateTurnTable = "Msg_UpdateTurnTable";
inline constexpr const char* Msg_StoryPlayEnd = "Msg_StoryPlayEnd";

// Rewarded video and interstitial ads
inline constexpr const char* Msg_AwardVideoRewardSuccess = "Msg_AwardVideoRewardSuccess";
inline constexpr const char* Msg_AwardVideoWaitReward = "Msg_AwardVideoWaitReward";
// Cancle is how the text is spelled too; sender and listener have to agree on it.
inline constexpr const char* Msg_AwardVideoCancleWait = "Msg_AwardVideoCancleWait";
inline constexpr const char* Msg_AwardVideoRewardFailed = "Msg_AwardVideoRewardFailed";
inline constexpr const char* Msg_CloseInterstitial = "Msg_CloseInterstitial";
inline constexpr const char* Msg_UpdateVideoAward = "Msg_UpdateVideoAward";

// Store
inline constexpr const char* Msg_PurchaseSuccessSDK = "Msg_PurchaseSuccessSDK";
inline constexpr const char* Msg_PurchaseFailureSDK = "Msg_PurchaseFailureSDK";
inline constexpr const char* Msg_PurchaseSuccess = "Msg_PurchaseSuccess";
inline constexpr const char* Msg_PurchaseSuccessAndClaimed = "Msg_PurchaseSuccessAndClaimed";
inline constexpr const char* Msg_PurchaseFailure = "Msg_PurchaseFailure";
// Apart from Msg_PurchaseFailure, so code that must end a wait in every case needs both.
inline constexpr const char* Msg_PurchaseCanceled = "Msg_PurchaseCanceled";
inline constexpr const char* Msg_RestoreSuccess = "Msg_RestoreSuccess";
// Spelled Faild, unlike Msg_PurchaseFailure a few lines up.
inline constexpr const char* Msg_RestoreFaild = "Msg_RestoreFaild";
inline constexpr const char* Msg_GetFreeIapSuccess = "Msg_GetFreeIapSuccess";
inline constexpr const char* Msg_ProductRequestFailure = "Msg_ProductRequestFailure";
inline constexpr const char* Msg_GetIapConfig = "Msg_GetIapConfig";
inline constexpr const char* Msg_LoopPagePurchase_Change = "Msg_LoopPagePurchase_Change";

// Anti-addiction
inline constexpr const char* Msg_AntiAddiction_Regist = "Msg_AntiAddiction_Regist";
// Begins with the whole text of Msg_AntiAddiction_Regist, another pair that only a full comparison
// tells apart.
inline constexpr const char* Msg_AntiAddiction_RegistLayerClose = "Msg_AntiAddiction_RegistLayerClose";
inline constexpr const char* Msg_AntiAddiction_Login = "Msg_AntiAddiction_Login";
inline constexpr const char* Msg_AntiAddiction_Over = "Msg_AntiAddiction_Over";
inline constexpr const char* Msg_AntiAddiction_Hart = "Msg_AntiAddiction_Hart";

// Timed events
inline constexpr const char* Msg_ActivityUpdate = "Msg_ActivityUpdate";
inline constexpr const char* Msg_UpdateActCLRank = "Msg_UpdateActCLRank";
inline constexpr const char* Msg_GetActRedeemCLResult = "Msg_GetActRedeemCLResult";
inline constexpr const char* Msg_ClaimGiftBoxActNine = "Msg_ClaimGiftBoxActNine";
inline constexpr const char* Msg_GetActCollectPiece = "Msg_GetActCollectPiece";
// Names with a middle part, such as SorbelCoinTask, belong to one event. The part only groups them
// for the reader: each is still a message of its own.
inline constexpr const char* Msg_SorbelCoinTask_UploadTaskInfo = "Msg_SorbelCoinTask_UploadTaskInfo";
inline constexpr const char* Msg_SorbelCoinTask_ReceiveTaskAward = "Msg_SorbelCoinTask_ReceiveTaskAward";
inline constexpr const char* Msg_SorbelCoinTask_GetNewestTask = "Msg_SorbelCoinTask_GetNewestTask";
inline constexpr const char* Msg_SorbelCoinTask_GetFreeCoin = "Msg_SorbelCoinTask_GetFreeCoin";
inline constexpr const char* Msg_Moment_GetSweetGift = "Msg_Moment_GetSweetGift";
inline constexpr const char* Msg_Moment_GetMyGift = "Msg_Moment_GetMyGift";
// Shares its beginning with Msg_Moment_ExchangeToEarnCoinsGoods but is not the start of it.
inline constexpr const char* Msg_Moment_ExchangeGoods = "Msg_Moment_ExchangeGoods";
inline constexpr const char* Msg_Moment_ExchangeToEarnCoinsGoods = "Msg_Moment_ExchangeToEarnCoinsGoods";
inline constexpr const char* Msg_UpdateTurnTableMoment = "Msg_UpdateTurnTableMoment";
inline constexpr const char* Msg_GrandpizeMoment = "Msg_GrandpizeMoment";
inline constexpr const char* Msg_GetPreventLossAward = "Msg_GetPreventLossAward";
inline constexpr const char* Msg_MomentPropsExchange = "Msg_MomentPropsExchange";
inline constexpr const char* Msg_PromotionAward = "Msg_PromotionAward";
inline constexpr const char* Msg_DailyTasksClaimActiveness = "Msg_DailyTasksClaimActiveness";
inline constexpr const char* Msg_DailyTasksClaimTodayGift = "Msg_DailyTasksClaimTodayGift";
inline constexpr const char* Msg_DailyTasksClaimWeekGift = "Msg_DailyTasksClaimWeekGift";
inline constexpr const char* Msg_RandGift_ClaimGift = "Msg_RandGift_ClaimGift";
inline constexpr const char* Msg_Jigsaw_UnlockPiece = "Msg_Jigsaw_UnlockPiece";
inline constexpr const char* Msg_Jigsaw_ClaimGift = "Msg_Jigsaw_ClaimGift";
inline constexpr const char* Msg_Jigsaw_GetHead = "Msg_Jigsaw_GetHead";
inline constexpr const char* Msg_EndlessTreasure_ClaimSuccess = "Msg_EndlessTreasure_ClaimSuccess";
inline constexpr const char* Msg_EndlessTreasure_ClaimFail = "Msg_EndlessTreasure_ClaimFail";
// Success comes in three messages, for a level, for all and for the gold box, while
// Msg_SorbelPass_ClaimFail is one for them all. Its name does not tell which claim has failed.
inline constexpr const char* Msg_SorbelPass_ClaimSuccess_Level = "Msg_SorbelPass_ClaimSuccess_Level";
inline constexpr const char* Msg_SorbelPass_ClaimSuccess_All = "Msg_SorbelPass_ClaimSuccess_All";
inline constexpr const char* Msg_SorbelPass_ClaimSuccess_GoldBox = "Msg_SorbelPass_ClaimSuccess_GoldBox";
inline constexpr const char* Msg_SorbelPass_ClaimFail = "Msg_SorbelPass_ClaimFail";
inline constexpr const char* Msg_SorbelPass_ClickAwardItem = "Msg_SorbelPass_ClickAwardItem";
inline constexpr const char* Msg_SorbelPass_HelpEnd = "Msg_SorbelPass_HelpEnd";
inline constexpr const char* Msg_SorbelPass_Purchased = "Msg_SorbelPass_Purchased";
// Each event has a reset message of its own; Msg_SorbelCup_ResetData is not sent by sending this
// one.
inline constexpr const char* Msg_SorbelPass_ResetData = "Msg_SorbelPass_ResetData";
// Another Faild, while Msg_SorbelPass_ClaimFail just above has Fail.
inline constexpr const char* Msg_SorbelCup_JoinFaild = "Msg_SorbelCup_JoinFaild";
inline constexpr const char* Msg_SorbelCup_GetRank = "Msg_SorbelCup_GetRank";
inline constexpr const char* Msg_SorbelCup_GetAward = "Msg_SorbelCup_GetAward";
inline constexpr const char* Msg_SorbelCup_ResetData = "Msg_SorbelCup_ResetData";

// --- Paths of requests to the game server, each appended to its base address ---

inline constexpr const char* Path_Login = "/api/login.php";
// Paths start with a slash, so the base address must end without one. They can't be derived from
// the constant's name: this one has api_ and underscores, others are in camel case. Look the text
// up.
inline constexpr const char* Path_AccountDelete = "/api/api_account_delete.php";
inline constexpr const char* Path_GetOnlineActivity = "/api/getOnlineActivity.php";
// Differs from Path_GetOnlineActivity by the 2 before the extension and is a separate address.
inline constexpr const char* Path_GetOnlineActivity2 = "/api/getOnlineActivity2.php";
inline constexpr const char* Path_UploadCollectedLine = "/api/uploadCollectedLine.php";
inline constexpr const char* Path_UploadEasterCollect = "/api/uploadEasterCollect.php";
inline constexpr const char* Path_GetCollectedLineRank = "/api/getCollectedLineRank.php";
inline constexpr const char* Path_GetCollectedLineAward = "/api/getCollectedLineAward.php";
inline constexpr const char* Path_ChannelPurchase = "/api/channel_purchase.php";
inline constexpr const char* Path_GetPurchaseInfo = "/api/getPurchaseInfo.php";
// Path_GetFreeIap below holds the same text. If the server moves this page, both have to change.
inline constexpr const char* Path_GetProductList = "/api/getProductList.php";
inline constexpr const char* Path_Spin = "/api/spin.php";
inline constexpr const char* Path_GetFriendsLevelInfo = "/api/getFriendsLevelInfo.php";
inline constexpr const char* Path_GetFriendsPoint = "/api/getFriendsPoint.php";
inline constexpr const char* Path_ReceiveGift = "/api/receiveGift.php";
inline constexpr const char* Path_ReissuePurchase = "/api/reissuePurchase.php";
// Same text as Path_GetProductList. Code that tells answers apart by their path can't tell these
// two, so the difference has to come from elsewhere in the request.
inline constexpr const char* Path_GetFreeIap = "/api/getProductList.php";
inline constexpr const char* Path_GoldChange = "/api/goldChange.php";
inline constexpr const char* Path_IapShareit = "/api/api_iap_shareit.php";
inline constexpr const char* Path_IapTranssion = "/api/api_iap_transsion.php";
inline constexpr const char* Path_UpdatePlayerInfo = "/api/updatePlayerInfo.php";
inline constexpr const char* Path_UploadUserProfile = "/api/uploadUserProfile.php";
inline constexpr const char* Path_UpdateActionAccounting = "/api/updateActionAccounting.php";
inline constexpr const char* Path_UploadGoodsChange = "/api/uploadGoodsChange.php";
inline constexpr const char* Path_UploadEnergyTime = "/api/uploadEnergyTime.php";
inline constexpr const char* Path_Feedback = "/api/feedback.php";
inline constexpr const char* Path_DeeplinkAward = "/api/deeplinkAward.php";
// Not the same page as Path_AppversionUpdateCheck on the next line, close as the names are.
inline constexpr const char* Path_Versionupdatecheck = "/api/versionupdatecheck.php";
inline constexpr const char* Path_AppversionUpdateCheck = "/api/api_appversion_update_check.php";
// The version is written _v2 in the path and V2 in the name.
inline constexpr const char* Path_AwardvideogiftV2 = "/api/awardvideogift_v2.php";
inline constexpr const char* Path_GetNoobPurchaseGift = "/api/getNoobPurchaseGift.php";
inline constexpr const char* Path_GetActivityNine = "/api/getActivityNine.php";
inline constexpr const char* Path_ActivityPiggybank = "/api/api_activity_piggybank.php";
inline constexpr const char* Path_ActivityCollectopengift = "/api/api_activity_collectopengift.php";
inline constexpr const char* Path_Rank = "/api/api_rank.php";
inline constexpr const char* Path_IapCommon = "/api/api_iap_common.php";
inline constexpr const char* Path_ActivitySorbelcointask = "/api/api_activity_sorbelcointask.php";
inline constexpr const char* Path_ActivityMoment = "/api/api_activity_moment.php";
inline constexpr const char* Path_ActivityVideoreborn = "/api/api_activity_videoreborn.php";
inline constexpr const char* Path_ActivityReborngift = "/api/api_activity_reborngift.php";
inline constexpr const char* Path_AdsRevenue = "/api/api_ads_revenue.php";
inline constexpr const char* Path_ActivityOfflinestep = "/api/api_activity_offlinestep.php";
inline constexpr const char* Path_ActivitySorbelcoinspin = "/api/api_activity_sorbelcoinspin.php";
inline constexpr const char* Path_ActivityFirebase = "/api/api_activity_firebase.php";
// A single text, set on its own line only for its length.
inline constexpr const char* Path_ActivitySorbelcoingameexchange =
    "/api/api_activity_sorbelcoingameexchange.php";
inline constexpr const char* Path_ActivitySubscription = "/api/api_activity_subscription.php";
inline constexpr const char* Path_ActivityFacebookPage = "/api/api_activity_facebook_page.php";
inline constexpr const char* Path_ActivityEverydayTask = "/api/api_activity_everyday_task.php";
// Without the api_ that its neighbours have before the file name.
inline constexpr const char* Path_NameAvatarUpdate = "/api/nameAvatarUpdate.php";
inline constexpr const char* Path_AdsUnlimitGoodsAwards = "/api/api_ads_unlimit_goods_awards.php";
inline constexpr const char* Path_Cooking = "/api/api_cooking.php";
inline constexpr const char* Path_Puzzle = "/api/api_puzzle.php";
inline constexpr const char* Path_FacebookAir = "/api/api_facebook_air.php";
inline constexpr const char* Path_ChaseActivity = "/api/api_chase_activity.php";
inline constexpr const char* Path_EndlessTreasure = "/api/api_endless_treasure.php";
// Upper and lower case count in the path of an address, so sorbelpass must stay in small letters,
// whatever the spelling elsewhere.
inline constexpr const char* Path_Sorbelpass = "/api/api_sorbelpass.php";
inline constexpr const char* Path_SorbelcupUploadMedal = "/api/api_sorbelcup_upload_medal.php";
inline constexpr const char* Path_SorbelcupRankInfo = "/api/api_sorbelcup_rank_info.php";
// The path of Path_SorbelcupGetRankAwardWithRankInfo agrees with this one up to _award and then
// goes on; they are two pages.
inline constexpr const char* Path_SorbelcupGetRankAward = "/api/api_sorbelcup_get_rank_award.php";
inline constexpr const char* Path_SorbelcupGetRankAwardWithRankInfo =
    "/api/api_sorbelcup_get_rank_award_with_rank_info.php";

// --- Events of play that are counted ---

inline constexpr const char* Event_UseColor = "UseColor";
// The text leaves out the Event_ of the constant, unlike the messages, whose prefix belongs to the
// text. Renaming a constant changes nothing in the counts, but with a new text the counting starts
// under a new name.
inline constexpr const char* Event_UseAddStep = "UseAddStep";
inline constexpr const char* Event_UseBoomLine = "UseBoomLine";
inline constexpr const char* Event_UseForceSwap = "UseForceSwap";
inline constexpr const char* Event_UseHammer = "UseHammer";
inline constexpr const char* Event_UseShuffle = "UseShuffle";
inline constexpr const char* Event_UseCrossMatch = "UseCrossMatch";
inline constexpr const char* Event_EnergyOver = "EnergyOver";
inline constexpr const char* Event_OpenAdsGift = "OpenAdsGift";
inline constexpr const char* Event_VideoEnergy = "VideoEnergy";
// The name holds no level, so the level has to be handed over apart from it.
inline constexpr const char* Event_IapWithLevel = "IapWithLevel";

// --- General ---

inline constexpr const char* AppName = "sorbeltolvan"; // the "appname" of every server request
// Three pairs joined by plus signs, each a name and a number with an equals sign between. Split at
// the plus first and then at the equals sign; the underscore belongs to the name.
inline constexpr const char* RateAward = "Goods_1=1+Goods_2=2+Goods_3=1";
// Only the key to look under, not a digest.
inline constexpr const char* DigestKey = "md5";                         // member that holds a file's digest
// Has no dot, so whoever builds a file name puts one before it.
inline constexpr const char* AUTORES_FORMAT = "webp";                   // extension of the packed pictures
// Ends in a slash, so a file name can follow directly. The directory in front has to bring its own
// separator.
inline constexpr const char* HeadPictureFolder = "FBHeadPicCachePath/"; // under the writable directory

namespace dk {

// One stream for all conversions between numbers and texts. Whoever uses it empties it first. Game
// thread only.
extern std::stringstream streamforconvert;

} // namespace dk
