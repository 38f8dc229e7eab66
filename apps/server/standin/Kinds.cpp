/*
 * Works out from the path and parameters of a request which kind it is. A few special paths are
 * recognised directly; the rest must have the form of a script under "/api/", whose name is looked
 * up in a table from top to bottom. Where several kinds share a script, the row's operation or a
 * required parameter tells them apart. Two kinds have no row of their own and are split off from
 * the row found: the social login and the weekly gift of the daily tasks.
 */
#include "standin/Kinds.h"

#include "standin/Wire.h"

namespace standin {

namespace {

// The first row that fits counts.
struct Route {
    Kind kind;
    std::string_view script;    // "/api/SCRIPT.php"
    // Rows that leave this or the next field out get an empty text, which fits every request for
    // that script.
    std::string_view operation; // the parameter "request_type", or else "type"
    std::string_view needs;     // a parameter that only this kind has
};
// The order matters where a row would also accept the requests of another. For "getProductList",
// the row that needs "original_id" must stand above the one without conditions: a request with
// that parameter becomes SubscriptionAward and one without it goes on to ShopData. In the opposite
// order the first kind could never be found. Rows that differ in their operation, such as "config"
// and "spin" of the wheel, may stand in either order.
constexpr Route kRoutes[] = {
    {Kind::Login, "login"},
    {Kind::DeleteAccount, "api_account_delete", "account_delete"},
    {Kind::FriendsLevels, "getFriendsLevelInfo"},
    {Kind::FriendsScores, "getFriendsPoint"},
    {Kind::UploadLevels, "updatePlayerInfo"},
    {Kind::SpendGold, "goldChange"},
    {Kind::VerifyReceipt, "getPurchaseInfo"},
    {Kind::SubscriptionAward, "getProductList", "", "original_id"},
    {Kind::ShopData, "getProductList"},
    {Kind::UploadPlayer, "uploadUserProfile"},
    {Kind::UploadAdControl, "updateActionAccounting"},
    {Kind::AdRevenue, "api_ads_revenue", "get_config"},
    {Kind::Wheel, "spin", "config"},
    {Kind::WheelSpin, "spin", "spin"},
    {Kind::Feedback, "feedback"},
    {Kind::DeepLink, "deeplinkAward"},
    {Kind::FirstList, "getOnlineActivity"},
    {Kind::SecondList, "getOnlineActivity2"},
    {Kind::LinesUpload, "uploadCollectedLine"},
    {Kind::RedeemUpload, "uploadEasterCollect", "upload"},
    {Kind::LinesRank, "getCollectedLineRank"},
    {Kind::LinesAward, "getCollectedLineAward"},
    {Kind::RedeemAward, "uploadEasterCollect", "getReward"},
    {Kind::PartnerOrder, "channel_purchase"},
    {Kind::RedeemCode, "receiveGift"},
    {Kind::OpenOrders, "reissuePurchase"},
    {Kind::ShareItOrder, "api_iap_shareit", "create_order"},
    {Kind::AriesOrder, "api_iap_transsion", "create_order"},
    {Kind::UploadGoods, "uploadGoodsChange"},
    {Kind::UploadEnergy, "uploadEnergyTime"},
    {Kind::VersionCheck, "versionupdatecheck"},
    {Kind::ForceUpdateCheck, "api_appversion_update_check"},
    {Kind::VideoGift, "awardvideogift_v2"},
    {Kind::NewPlayerGift, "getNoobPurchaseGift"},
    {Kind::NineUpload, "getActivityNine", "upload_level"},
    {Kind::NineClaim, "getActivityNine", "claim_giftbox"},
    {Kind::PiggyUpload, "api_activity_piggybank", "uploadSavedGold"},
    {Kind::PiggyCheck, "api_activity_piggybank", "checkPurchaseEnable"},
    {Kind::PiecesUpload, "api_activity_collectopengift", "uploadCollectCount"},
    {Kind::PiecesClaim, "api_activity_collectopengift", "claimGift"},
    {Kind::WorldRank, "api_rank"},
    {Kind::Catalogue, "api_iap_common", "getIAPItemData"},
    {Kind::CoinTaskUpload, "api_activity_sorbelcointask", "uploadTaskInfo"},
    {Kind::CoinTaskClaim, "api_activity_sorbelcointask", "receiveTaskAward"},
    {Kind::CoinTaskRefresh, "api_activity_sorbelcointask", "getNewestData"},
    {Kind::CoinTaskFreeCoins, "api_activity_sorbelcointask", "getFreeSorbelCoin"},
    {Kind::MomentGoods, "api_activity_moment", "getGoodsInfo"},
    {Kind::MomentRecords, "api_activity_moment", "getExchangeRecord"},
    {Kind::MomentExchange, "api_activity_moment", "exchangeGoods"},
    {Kind::RebornGift, "api_activity_reborngift", "queryGiftInfo"},
    {Kind::OfflineStepUsed, "api_activity_offlinestep", "uploadStepUsed"},
    {Kind::CoinWheelSpin, "api_activity_sorbelcoinspin", "spin"},
    {Kind::CoinWheelGrandPrize, "api_activity_sorbelcoinspin", "getGrandPrizeNotification"},
    {Kind::PreventLossClaim, "api_activity_firebase", "claim_alway_gift"},
    {Kind::CoinProps, "api_activity_sorbelcoingameexchange", "exchange_goods"},
    {Kind::Subscriptions, "api_activity_subscription", "get_info"},
    {Kind::PromotionClaim, "api_activity_facebook_page"},
    {Kind::DailyTasksUpload, "api_activity_everyday_task", "task_update"},
    {Kind::DailyTasksActiveness, "api_activity_everyday_task", "activeness_claim"},
    {Kind::DailyTasksDayGift, "api_activity_everyday_task", "awards_claim"},
    {Kind::UploadProfile, "nameAvatarUpdate"},
    {Kind::RandGiftClaim, "api_ads_unlimit_goods_awards", "watch"},
    {Kind::CookingUpload, "api_cooking", "upload_data"},
    {Kind::JigsawUpload, "api_puzzle", "star_update"},
    {Kind::JigsawLight, "api_puzzle", "light"},
    {Kind::JigsawGift, "api_puzzle", "claim_award"},
    {Kind::JigsawHead, "api_puzzle", "claim_avatar"},
    {Kind::UploadAdValue, "api_facebook_air"},
    {Kind::ChaseUpload, "api_chase_activity", "update_data"},
    {Kind::TreasureClaim, "api_endless_treasure", "update_data"},
    {Kind::PassUpload, "api_sorbelpass", "upload_data"},
    {Kind::PassLevelAward, "api_sorbelpass", "claim_award_level"},
    {Kind::PassAllAwards, "api_sorbelpass", "claim_award_all"},
    {Kind::PassGoldBox, "api_sorbelpass", "claim_gold_box"},
    {Kind::CupUpload, "api_sorbelcup_upload_medal"},
    {Kind::CupRank, "api_sorbelcup_rank_info"},
    {Kind::CupAward, "api_sorbelcup_get_rank_award"},
    {Kind::CupAwardWithRank, "api_sorbelcup_get_rank_award_with_rank_info"},
    {Kind::ErrorReport, "updateErrorMessage"},
    {Kind::Statistics, "updateLogInfo2"},
};

// Checks only the parameters; the caller has already compared the script.
bool fits(const Route& route, const Query& query) {
    // "type" is looked at only when "request_type" is absent. With request_type=spin and
    // type=config, a request to "spin" is therefore a WheelSpin.
    const std::string operation = query.text(query.has("request_type") ? "request_type" : "type");
    return (route.operation.empty() || route.operation == operation) &&
           (route.needs.empty() || query.has(route.needs));
}

} // namespace

// The tests run from the special paths to the general form, and the first that holds decides. A
// path ending in "/request.php" is thus a Manifest even if it begins with "/api/" or with the
// folder of the update files.
Kind kindOf(std::string_view path, const Query& query) {
    if (path.empty() || path == "/") return Kind::ConfirmDomain;
    // Only the endings count in these two tests, so any folders may stand in front.
    if (path.ends_with("/prod/getAddressInfo")) return Kind::Country;
    if (path.ends_with("/request.php")) return Kind::Manifest;
    if (path.starts_with(kUpdateFiles)) return Kind::UpdateFile;

    constexpr std::string_view folder = "/api/", ending = ".php";
    // The ending must close the path itself, so a query string left on it would make the request
    // Unknown.
    if (!path.starts_with(folder) || !path.ends_with(ending)) return Kind::Unknown;
    // Beginning and ending cannot overlap, so the length never drops below 0. "/api/login.php" has
    // 14 characters; less 5 and 4, the 5 of "login" remain.
    const std::string_view script = path.substr(folder.size(), path.size() - folder.size() - ending.size());
    for (const Route& route : kRoutes) {
        if (route.script != script || !fits(route, query)) continue;
        // Both gifts use the operation "awards_claim", so the table finds the daily one and this
        // parameter singles out the weekly one.
        if (route.kind == Kind::DailyTasksDayGift && query.text("award_type") == "week")
            return Kind::DailyTasksWeekGift;
        // An empty id and "0" both mean that no social account was named. The value is read for
        // every route but changes the result only for a login.
        const std::string social = query.text("social_id");
        return route.kind == Kind::Login && !social.empty() && social != "0" ? Kind::SocialLogin : route.kind;
    }
    // Also reached when the script is known but its operation is not, as with "spin" and an
    // operation other than "config" or "spin".
    return Kind::Unknown;
}

} // namespace standin
