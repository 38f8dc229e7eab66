#pragma once

#include <string_view>

namespace standin {

class Query;

// What a request asks for. Up to 81 the numbers are those of the game's own kinds.
enum class Kind {
    Unknown = 0,
    ConfirmDomain = 1,
    Login = 2,
    DeleteAccount = 3,
    SocialLogin = 4,
    FriendsLevels = 5,
    FriendsScores = 6,
    UploadLevels = 7,
    SpendGold = 8,
    VerifyReceipt = 9,
    ShopData = 10,
    UploadPlayer = 11,
    SubscriptionAward = 12,
    UploadAdControl = 13,
    AdRevenue = 14,
    Wheel = 15,
    WheelSpin = 16,
    Feedback = 17,
    DeepLink = 18,
    FirstList = 19,
    SecondList = 20,
    LinesUpload = 21,
    RedeemUpload = 22,
    LinesRank = 23,
    LinesAward = 24,
    RedeemAward = 25,
    PartnerOrder = 26,
    RedeemCode = 27,
    OpenOrders = 28,
    ShareItOrder = 29,
    AriesOrder = 30,
    UploadGoods = 31,
    UploadEnergy = 32,
    VersionCheck = 33,
    ForceUpdateCheck = 34,
    VideoGift = 35,
    NewPlayerGift = 36,
    NineUpload = 37,
    NineClaim = 38,
    PiggyUpload = 39,
    PiggyCheck = 40,
    PiecesUpload = 41,
    PiecesClaim = 42,
    WorldRank = 43,
    Catalogue = 44,
    CoinTaskUpload = 45,
    CoinTaskClaim = 46,
    CoinTaskRefresh = 47,
    CoinTaskFreeCoins = 48,
    MomentGoods = 49,
    MomentRecords = 50,
    MomentExchange = 51,
    RebornGift = 52,
    OfflineStepUsed = 53,
    CoinWheelSpin = 54,
    CoinWheelGrandPrize = 55,
    PreventLossClaim = 56,
    CoinProps = 57,
    Subscriptions = 58,
    PromotionClaim = 59,
    DailyTasksUpload = 60,
    DailyTasksActiveness = 61,
    DailyTasksDayGift = 62,
    DailyTasksWeekGift = 63,
    UploadProfile = 64,
    RandGiftClaim = 65,
    CookingUpload = 66,
    JigsawUpload = 67,
    JigsawLight = 68,
    JigsawGift = 69,
    JigsawHead = 70,
    UploadAdValue = 71,
    ChaseUpload = 72,
    TreasureClaim = 73,
    PassUpload = 74,
    PassLevelAward = 75,
    PassAllAwards = 76,
    PassGoldBox = 77,
    CupUpload = 78,
    CupRank = 79,
    CupAward = 80,
    CupAwardWithRank = 81,

    // Beside the game's requests.
    ErrorReport = 100,
    Statistics,
    Country,
    Manifest,
    UpdateFile,
};

// By the path and, where kinds share one, by the parameters. The two logins look alike: one that names a
// social account counts as the social login.
Kind kindOf(std::string_view path, const Query& query);

// What the paths of the hot update's files begin with.
inline constexpr std::string_view kUpdateFiles = "/update/files/";

} // namespace standin
