/*
 * Describes the kinds of request the game sends: the path, the flags, the function that prepares
 * the parameters, the one that reads the reply, the reply's fields and the event concerned. A
 * request goes out under its number, findRequestKind turns the number into a row, and the row
 * leads the reply to its handler, as RequestNet_ConsumeGold leads to
 * NetDataShop::handleDataConsumeGold. The table is a constant indexed by number, so its rows must
 * stand in the order of the enumerators, which is checked during the build. The template reader
 * gives static and member handlers one common form.
 */
#include "net/RequestTable.h"

#include <iterator>
#include <type_traits>

#include "core/Constants.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "net/NetDataAdsControl.h"
#include "net/NetDataExchangeCode.h"
#include "net/NetDataFriends.h"
#include "net/NetDataInAppPurchase.h"
#include "net/NetDataLogin.h"
#include "net/NetDataNoobPurchaseGift.h"
#include "net/NetDataOther.h"
#include "net/NetDataShop.h"
#include "net/NetDataSpin.h"
#include "net/NetDataUpload.h"
#include "net/ServerDataManager.h"

namespace {

using enum RequestKind::Flag;

// Finds the class of a member handler from the type of the pointer alone, which is why the
// parameter has no name. For &NetDataOther::handleClaimDeeplinkAward, Owner becomes NetDataOther
// and Function the type of the method. A class whose handler is a member therefore needs a static
// getInstance() that returns a pointer to it. For a method inherited from a base class, Owner is
// the base that declares it, so the getInstance() called would be the base's.
template <class Owner, class Function>
Owner* ownerOf(Function Owner::*) {
    // Runs when a reply is read, not when the table is built: naming a handler in a row creates no
    // object. The object belongs to its class, and the caller must not delete it.
    return Owner::getInstance();
}

// Calls a static function, or a member of the one object of its class.
template <auto Handler>
void reader(const RequestProperty* request, const MessageHttp* reply) {
    // The choice is made during the build, and the branch not taken is dropped for that handler.
    // So NetDataShop, whose handlers are static, needs no getInstance(), while NetDataOther goes
    // both ways: handleVersionUpdateCheck is called directly, handleClaimDeeplinkAward through the
    // one object. Each handler gives a function of its own with the same signature, so its address
    // is a constant that fits the .read of a row. A handler must take the request and the reply,
    // in this order; whatever it returns is dropped.
    if constexpr (std::is_member_function_pointer_v<decltype(Handler)>)
        (ownerOf(Handler)->*Handler)(request, reply);
    else
        Handler(request, reply);
}

// Fills in number and name from one word, so they can't disagree: KIND(RequestNet_WorldRank) gives
// the name "RequestNet_WorldRank", and renaming the enumerator changes that text too. In a row the
// fields must follow the order of their declaration, as C++ demands of such initializers, and a
// field left out takes the default of its type's declaration. The order inside .kept counts as
// well: the profile keeps "user_name" and "avatar", and handleDataPlayerProfile compares
// extraData1 with the name and extraData2 with the picture. Objects named in .event must be
// global, since the table is a constant.
#define KIND(enumerator) .kind = enumerator, .name = #enumerator

// clang-format off
constexpr RequestKind kKinds[] = {
    // The address, the account, friends
    {KIND(RequestNet_ConfirmDomain), .path = "", .read = reader<&ServerDataManager::handleConfirmDomain>},
    {KIND(RequestNet_LoginUser), .path = Path_Login, .flags = kBeforeLogin | kDeviceCode,
     .prepare = NetDataLogin::getLoginRequest, .read = reader<&NetDataLogin::handleData>,
     .own = {"status", "user_id"}},
    {KIND(RequestNet_DeleteAccount), .path = Path_AccountDelete, .flags = kSingle,
     .read = reader<&NetDataOther::handleDeleteAccount>},
    {KIND(RequestNet_LoginWithSocialID), .path = Path_Login, .flags = kBeforeLogin | kDeviceCode | kGoods,
     .prepare = NetDataLogin::getLoginRequest, .read = reader<&NetDataLogin::handleData>,
     .own = {"status", "user_id"}},
    {KIND(RequestNet_FriendsMaxLevel), .path = Path_GetFriendsLevelInfo,
     .read = reader<&NetDataFriends::handleDataFriendsMaxLevel>, .own = {"friendsLevelInfo"}},
    {KIND(RequestNet_FriendsLevelScore), .path = Path_GetFriendsPoint,
     .read = reader<&NetDataFriends::handleDataFriendsLevelScore>, .own = {"friendsPoint", "level"}},

    // Progress and purchases
    {KIND(RequestNet_UploadLevelData), .path = Path_UpdatePlayerInfo, .flags = kQueued},
    {KIND(RequestNet_ConsumeGold), .path = Path_GoldChange, .flags = kAccount | kSingle | kGoods,
     .read = reader<&NetDataShop::handleDataConsumeGold>, .own = {"gold", "payfor"}, .kept = {"gold"}},
    {KIND(RequestNet_IapVerification), .path = Path_GetPurchaseInfo, .flags = kSingle | kGoods | kRepeated,
     .read = reader<&NetDataInAppPurchase::handleDataIapVerification>,
     .own = {"identifier", "goods", "activity_get", "extra", "is_award_get", "original_transaction_id",
             "piggybank", "endless_treasure", "sorbelpass_cycling"},
     .kept = {"transaction_id", "identifier"}},
    {KIND(RequestNet_ShopIapData), .path = Path_GetProductList, .flags = kSingle},
    {KIND(RequestNet_UploadPlayerInfo), .path = Path_UploadUserProfile, .flags = kQueued | kWithPicture},
    {KIND(RequestNet_GetFreeIap), .path = Path_GetFreeIap, .flags = kAccount | kSingle | kGoods,
     .read = reader<&NetDataInAppPurchase::handleDataGetFreeIap>, .own = {"state"}, .kept = {"type"}},

    // Ads, the wheel, support
    {KIND(RequestNet_UploadControl), .path = Path_UpdateActionAccounting, .flags = kQueued},
    {KIND(RequestNet_GetAdsRevenue), .path = Path_AdsRevenue,
     .read = reader<&NetDataAdsControl::handleDataStatisticCondition>},
    {KIND(RequestNet_GetTurnTable), .path = Path_Spin, .flags = kAccount,
     .read = reader<&NetDataSpin::handleDataTurnTableConfig>, .own = {"state"}},
    {KIND(RequestNet_SpinTurnTable), .path = Path_Spin, .flags = kAccount | kGoods,
     .read = reader<&NetDataSpin::handleDataSpinAward>, .own = {"state"}},
    {KIND(RequestNet_SendFeedback), .path = Path_Feedback, .flags = kSingle,
     .read = reader<&NetDataOther::handleSendFeedback>},
    {KIND(RequestNet_ClaimDeepLinkAward), .path = Path_DeeplinkAward, .flags = kAccount | kSingle | kGoods,
     .read = reader<&NetDataOther::handleClaimDeeplinkAward>, .kept = {"code"}},

    // The lists of events, and the collected-line contest
    {KIND(RequestNet_OnlineActivity), .path = Path_GetOnlineActivity, .flags = kAccount | kSingle,
     .prepare = NetDataActivity::getOnlineActivityRequest,
     .read = reader<&NetDataActivity::handleDataOnlineActivity>, .own = {}},
    {KIND(RequestNet_OnlineActivity2), .path = Path_GetOnlineActivity2, .flags = kAccount | kSingle | kRenewed,
     .prepare = NetDataActivity::getOnlineActivityRequest,
     .read = reader<&NetDataActivity2::handleDataOnlineActivity>, .own = {}},
    {KIND(RequestNet_UpLoadCollectedLine), .path = Path_UploadCollectedLine,
     .prepare = NetDataActivity::getCollectedLineRequest, .event = &DataCollectedLine},
    {KIND(RequestNet_UpLoadRedeemCL), .path = Path_UploadEasterCollect,
     .prepare = NetDataActivity::getRedeemCLRequest, .event = &DataRedeemWithCL},
    {KIND(RequestNet_GetCollectedLineRank), .path = Path_GetCollectedLineRank, .flags = kAccount | kSingle,
     .prepare = NetDataActivity::getCollectedLineRequest,
     .read = reader<&NetDataActivity::handleDataActCLRank>, .own = {"list", "current_rank"}},
    {KIND(RequestNet_GetCollectedLineAward), .path = Path_GetCollectedLineAward,
     .flags = kAccount | kSingle | kGoods, .prepare = NetDataActivity::getCollectedLineRequest,
     .read = reader<&NetDataActivity::handleDataActCLRankAward>, .kept = {"period"},
     .event = &DataCollectedLine},
    {KIND(RequestNet_GetRedeemCLAward), .path = Path_UploadEasterCollect,
     .flags = kAccount | kSingle | kGoods, .prepare = NetDataActivity::getRedeemCLRequest,
     .read = reader<&NetDataActivity::handleDataActRedeemCLAward>, .event = &DataRedeemWithCL},

    // Store orders and redeem codes
    {KIND(RequestNet_GetCustomOrderId), .path = Path_ChannelPurchase, .flags = kAccount | kSingle,
     .read = reader<&NetDataInAppPurchase::handleDataCustomOrderId>},
    {KIND(RequestNet_ExchangeCode), .path = Path_ReceiveGift, .flags = kAccount | kSingle | kGoods,
     .read = reader<&NetDataExchangeCode::handleDataExchange>},
    {KIND(RequestNet_GetNoPamentIapOrder), .path = Path_ReissuePurchase, .flags = kSingle,
     .read = reader<&NetDataInAppPurchase::handleDataNoPamentIapOrder>, .own = {"order_id"}},
    {KIND(RequestNet_ShareItToken), .path = Path_IapShareit, .flags = kAccount | kSingle,
     .read = reader<&NetDataInAppPurchase::handleDataShareItToken>, .own = {"status", "order_id"}},
    {KIND(RequestNet_GetAriesIapOrder), .path = Path_IapTranssion, .flags = kAccount | kSingle,
     .read = reader<&NetDataInAppPurchase::handleDataAriesIapOrder>, .own = {"status", "order_id"}},

    // What the jobs ask and tell
    {KIND(RequestNet_UploadGoodsChange), .path = Path_UploadGoodsChange,
     .flags = kAccount | kSingle | kGoods | kRepeated,
     .read = reader<&NetDataUpload::handleDataUploadGoodsChange>},
    {KIND(RequestNet_UploadEnergyTime), .path = Path_UploadEnergyTime, .flags = kQueued},
    {KIND(RequestNet_VersionUpdateCheck), .path = Path_Versionupdatecheck, .flags = kSingle,
     .read = reader<&NetDataOther::handleVersionUpdateCheck>, .own = {}},
    {KIND(RequestNet_ForceUpdateCheck), .path = Path_AppversionUpdateCheck, .flags = kSingle | kBeforeLogin,
     .read = reader<&NetDataOther::handleForceUpdateCheck>, .own = {"status", "update_mode"}},
    {KIND(RequestNet_GetAwardVideoGiftData), .path = Path_AwardvideogiftV2, .flags = kAccount | kGoods,
     .read = reader<&NetDataAdsControl::handleDataAwardVideoGift>, .own = {"status", "requestType"}},
    {KIND(RequestNet_NoobPurchaseGiftData), .path = Path_GetNoobPurchaseGift, .flags = kAccount,
     .read = reader<&NetDataNoobPurchaseGift::handleRequestStatusData>,
     .own = {"status", "identifier", "gift_enable"}},

    // The nine event, the piggy bank, collected pieces
    {KIND(RequestNet_UploadActNineLevel), .path = Path_GetActivityNine, .flags = kAccount | kSingle,
     .event = &DataActivityNine},
    {KIND(RequestNet_ClaimGiftBoxActNine), .path = Path_GetActivityNine, .flags = kAccount | kSingle | kGoods,
     .read = reader<&NetDataActivity::handleDataClaimGiftBoxActNine>, .event = &DataActivityNine},
    {KIND(RequestNet_ActPiggyBank_Update), .path = Path_ActivityPiggybank, .flags = kAccount | kSingle,
     .event = &DataActivityPiggyBank},
    {KIND(RequestNet_ActPiggyBank_Check), .path = Path_ActivityPiggybank, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityPiggyBank::requestCheckPurchase>},
    {KIND(RequestNet_ActCollectPiece_UploadCollect), .path = Path_ActivityCollectopengift,
     .flags = kAccount | kSingle, .event = &DataActivityCollectPiece},
    {KIND(RequestNet_ActCollectPiece_ClaimGift), .path = Path_ActivityCollectopengift,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityCollectPiece::requestClaimGift>, .event = &DataActivityCollectPiece},

    // Ranking and catalogue
    {KIND(RequestNet_WorldRank), .path = Path_Rank, .flags = kAccount | kSingle,
     .read = reader<&NetDataActivity::handleDataWorldRank>, .own = {}},
    {KIND(RequestNet_GetIAPItemData), .path = Path_IapCommon, .flags = kAccount | kSingle,
     .read = reader<&NetDataInAppPurchase::handleDataGetIAPItem>, .own = {"status", "iapdata", "shopinfo"}},

    // Coin tasks and the coin shop
    {KIND(RequestNet_SorbelCoinTask_UploadTaskInfo), .path = Path_ActivitySorbelcointask,
     .flags = kAccount | kSingle,
     .read = reader<&UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_UploadTaskInfo>,
     .own = {"status", "task_info"}, .kept = {"taskID", "complete"}, .event = &DataActivitySorbelCoinTask},
    {KIND(RequestNet_SorbelCoinTask_ReceiveTaskAward), .path = Path_ActivitySorbelcointask,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_ReceiveTaskAward>,
     .kept = {"taskID"}, .event = &DataActivitySorbelCoinTask},
    {KIND(RequestNet_SorbelCoinTask_GetNewestTask), .path = Path_ActivitySorbelcointask,
     .flags = kAccount | kSingle,
     .read = reader<&UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_GetNewestTask>,
     .own = {"status", "task_info"}},
    {KIND(RequestNet_SorbelCoinTask_GetFreeCoin), .path = Path_ActivitySorbelcointask,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelCoinTask::requestNetSorbelCoinTask_GetFreeCoin>,
     .event = &DataActivitySorbelCoinTask},
    {KIND(RequestNet_Moment_GetSweetGift), .path = Path_ActivityMoment, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityMoment::requestNetMoment_GetSweetGift>, .own = {"status", "shopInfo"}},
    {KIND(RequestNet_Moment_GetMyGift), .path = Path_ActivityMoment, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityMoment::requestNetMoment_GetMyGift>, .own = {"status", "data"}},
    {KIND(RequestNet_Moment_ExchangeGoods), .path = Path_ActivityMoment,
     .flags = kAccount | kSingle | kGoods | kSpends,
     .read = reader<&UserDataActivityMoment::requestNetMoment_ExchangeGoods>,
     .own = {"status", "sorbelcoin_price"}, .event = &DataActivityMoment},

    // Small events
    {KIND(RequestNet_RebornPromotion_GetData), .path = Path_ActivityReborngift, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityRebornPromotion::requestNetRebornPromotion_GetData>,
     .own = {"purchase_cd", "left_time"}},
    {KIND(RequestNet_OfflineStep_UploadUsedStep), .path = Path_ActivityOfflinestep,
     .prepare = NetDataActivity::uploadOfflineStepUsedRequest, .event = &DataOfflineStep},

    // The coin wheel
    {KIND(RequestNet_SpinTurnTableMoment), .path = Path_ActivitySorbelcoinspin,
     .flags = kAccount | kSingle | kGoods | kSpends,
     .read = reader<&UserDataActivityTurnTableMoment::requestNet_GetTurnTableData>},
    {KIND(RequestNet_GetGrandPrizeTurnTableMoment), .path = Path_ActivitySorbelcoinspin,
     .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityTurnTableMoment::requestNet_GetGrandPrizeData>,
     .own = {"status", "last_grandprize_name"}},

    // Gifts, boosters for coins, subscriptions
    {KIND(RequestNet_PreventLossClaimAward), .path = Path_ActivityFirebase,
     .flags = kAccount | kSingle | kGoods, .prepare = NetDataActivity::claimPreventLoss,
     .read = reader<&NetDataActivity::handleDataClaimPreventLoss>, .event = &DataPreventLoss},
    {KIND(RequestNet_MomentProps), .path = Path_ActivitySorbelcoingameexchange,
     .flags = kAccount | kSingle | kGoods | kSpends,
     .read = reader<&NetDataActivity::handleDataMomentProps>},
    {KIND(RequestNet_GetSubscribeState), .path = Path_ActivitySubscription, .flags = kAccount | kSingle,
     .read = reader<&NetDataActivity::handleDataSubscribeState>, .own = {"status", "sub_info"}},
    {KIND(RequestNet_Promotion_ClaimAward), .path = Path_ActivityFacebookPage,
     .flags = kAccount | kSingle | kGoods, .read = reader<&NetDataActivity::handleDataPromotionAward>,
     .event = &DataPromotion},

    // Daily tasks
    {KIND(RequestNet_DailyTask_UpdateTasks), .path = Path_ActivityEverydayTask, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityDailyTasks::requestNet_TasksData>, .event = &DataDailyTasks},
    {KIND(RequestNet_DailyTask_ClaimActiveness), .path = Path_ActivityEverydayTask,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityDailyTasks::requestNet_ClaimTaskActiveness>, .event = &DataDailyTasks},
    {KIND(RequestNet_DailyTask_ClaimTodayGift), .path = Path_ActivityEverydayTask,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityDailyTasks::requestNet_ClaimTodayGift>, .event = &DataDailyTasks},
    {KIND(RequestNet_DailyTask_ClaimWeekGift), .path = Path_ActivityEverydayTask,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityDailyTasks::requestNet_ClaimWeekGift>, .event = &DataDailyTasks},

    // Profile, random gift, cooking
    {KIND(RequestNet_Playerinfo_Profile), .path = Path_NameAvatarUpdate, .flags = kQueued,
     .read = reader<&NetDataUpload::handleDataPlayerProfile>, .kept = {"user_name", "avatar"}},
    {KIND(RequestNet_RandGift_ClaimGift), .path = Path_AdsUnlimitGoodsAwards, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivityRandGift::requestNet_ClaimGift>, .own = {"status", "user_watch_count"},
     .event = &DataRandGift},
    {KIND(RequestNet_Cooking_Update), .path = Path_Cooking, .flags = kAccount | kSingle,
     .event = &DataCooking},

    // Jigsaw
    {KIND(RequestNet_Jigsaw_UpdateStar), .path = Path_Puzzle, .flags = kAccount | kSingle,
     .event = &DataJigsaw},
    {KIND(RequestNet_Jigsaw_UnlockPiece), .path = Path_Puzzle, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityJigsaw::requestNet_UnlockPiece>, .own = {"status", "piece_id"},
     .kept = {"piece_id"}, .event = &DataJigsaw},
    {KIND(RequestNet_Jigsaw_ClaimGift), .path = Path_Puzzle, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityJigsaw::requestNet_ClaimGift>, .own = {"status", "award_id"},
     .event = &DataJigsaw},
    {KIND(RequestNet_Jigsaw_GetHead), .path = Path_Puzzle, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityJigsaw::requestNet_GetHead>, .own = {"status", "avatar_id"},
     .event = &DataJigsaw},

    // Ad reports, race, endless treasure
    {KIND(RequestNet_FbAirEcpm), .path = Path_FacebookAir, .flags = kQueued},
    {KIND(RequestNet_ChaseUpdateData), .path = Path_ChaseActivity, .flags = kAccount | kSingle,
     .event = &DataChase},
    {KIND(RequestNet_EndlessTreasureClaim), .path = Path_EndlessTreasure,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivityEndlessTreasure::requestNet_ClaimAward>, .event = &DataEndlessTreasure},

    // Season pass and cup
    {KIND(RequestNet_SorbelPass_UploadData), .path = Path_Sorbelpass, .flags = kAccount | kSingle,
     .event = &DataSorbelPass},
    {KIND(RequestNet_SorbelPass_LevelAward), .path = Path_Sorbelpass, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelPass::requestNet_ClaimLevelAward>, .event = &DataSorbelPass},
    {KIND(RequestNet_SorbelPass_AllAward), .path = Path_Sorbelpass, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelPass::requestNet_ClaimAllAward>, .event = &DataSorbelPass},
    {KIND(RequestNet_SorbelPass_BoxAward), .path = Path_Sorbelpass, .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelPass::requestNet_ClaimGoldBox>, .event = &DataSorbelPass},
    {KIND(RequestNet_SorbelCup_UploadData), .path = Path_SorbelcupUploadMedal, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivitySorbelCup::requestNet_UploadData>, .own = {"status", "self_rank"},
     .event = &DataSorbelCup},
    {KIND(RequestNet_SorbelCup_GetRank), .path = Path_SorbelcupRankInfo, .flags = kAccount | kSingle,
     .read = reader<&UserDataActivitySorbelCup::requestNet_GetRank>, .own = {"status", "rank_info"}},
    {KIND(RequestNet_SorbelCup_GetAward), .path = Path_SorbelcupGetRankAward,
     .flags = kAccount | kSingle | kGoods, .read = reader<&UserDataActivitySorbelCup::requestNet_ClaimAward>,
     .own = {"status", "award_content"}, .event = &DataSorbelCup},
    {KIND(RequestNet_SorbelCup_GetAwardWithRankInfo), .path = Path_SorbelcupGetRankAwardWithRankInfo,
     .flags = kAccount | kSingle | kGoods,
     .read = reader<&UserDataActivitySorbelCup::requestNet_ClaimAward>,
     .own = {"status", "award_content", "rank_info"}, .event = &DataSorbelCup},

    // A login whose reply is read for the goods alone
    {KIND(RequestNet_CountGoods), .path = Path_Login, .flags = kAccount | kSingle | kDeviceCode,
     .prepare = NetDataLogin::getLoginRequest, .read = reader<&GoodsDoubt::readCount>,
     .own = {"status", "user_id"}},
};
// clang-format on

constexpr bool inOrderOfTheirNumbers() {
    // Counts along with the rows. It is raised before each comparison, so the first row must have
    // the number 1, the second 2 and so on, without a gap. With the numbers 1, 2, 4 the third row
    // is compared with 3 and fails; with 1, 2, 2 it fails at the same place; two rows that have
    // changed places fail at the first of them. A new enumerator in the middle thus needs its row
    // at the same position in the table, whatever group of the table it would suit better.
    int number = 0;
    // Only .kind is looked at. A row with the right number but a wrong path, flag or handler
    // passes, so those have to be compared by hand when a row is copied. Equal paths are no
    // mistake: RequestNet_LoginUser, RequestNet_LoginWithSocialID and RequestNet_CountGoods all
    // use Path_Login and differ in their flags and handlers.
    for (const RequestKind& row : kKinds)
        if (row.kind != ++number) return false;
    // By now the count equals the number of rows. The loop alone can't notice rows missing at the
    // end, because the ones before them are in order; this comparison does, since the count then
    // stops short of the last kind. It relies on RequestNet_CountGoods being the last enumerator.
    // Whoever adds a kind behind it must name the new one here as well as give it a row: with the
    // row alone the count is one too high and the build stops.
    return number == RequestNet_CountGoods;
}
// Evaluated by the compiler, which is possible because the table and the function are both
// constexpr; nothing of it is left to do while the game runs. If the build stops here, compare the
// order of the rows with that of the enumerators, starting at the place of the latest change. The
// lookup below depends on this check: with one row missing in the middle, every later kind would
// get its neighbour's path and handler.
static_assert(inOrderOfTheirNumbers());

} // namespace

// Gives the row of a kind, or null for a number outside the table, such as 0, a negative one or
// one above the last kind, so a caller with a number of uncertain origin has to test the result.
// The row belongs to the table and lives as long as the program: it must not be deleted, it can be
// kept, and the same kind gives the same address each time. As the table is a constant, it is
// complete before any code runs, so this may be called even while global objects are being set up.
const RequestKind* findRequestKind(int kind) {
    // Kinds count from 1 and the array from 0, so kind 1 is kKinds[0] and the last kind, equal to
    // the number of rows, is the last element. Hence the upper bound is <= and not <. Both bounds
    // are tested before the array is touched. std::ssize gives a signed count, so the comparison
    // with the int is between signed numbers and a negative kind isn't turned into a huge one.
    return kind >= 1 && kind <= std::ssize(kKinds) ? &kKinds[kind - 1] : nullptr;
}
