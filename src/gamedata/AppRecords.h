#pragma once

#include <array>
#include <string>
#include <vector>

#include "gamedata/StrDataBase.h"

// Records of the running app and of services that belong to no single event. "Countdown" is an id of
// TimeRecover; a timed record runs while its countdown has time left.

// The last game over, which a continue may still turn. How a level ended for good tells g_ChallengeResult.
class StrDataGameOver : public EventRecord<StrDataGameOver, 0> {
public:
    bool victory = false;
    int stars = 0;
    int score = 0;
    int failedAttempts = 0; // before this win
    int newLevel = 0;       // 1: the win has unlocked one
};

class StrDataDeepLink : public EventRecord<StrDataDeepLink, 0> {
public:
    static constexpr int kNothingPending = -999;

    std::string code;
    std::string channel;
    std::string award;
    int status = kNothingPending; // of the claim's reply
};

// The daily prize wheel.
class StrDataSpin : public EventRecord<StrDataSpin> {
public:
    bool spinEnable = false;
    int state = 0; // 1: a spin is free
    int resetCountdown = 0;
    std::string award;
    std::vector<std::string> list;
};

class StrDataIAPItem : public EventRecord<StrDataIAPItem> {
public:
    bool received = false;
};

// The list of running events.
class StrDataActivity : public EventRecord<StrDataActivity> {
public:
    bool received = false;
};

struct StrDataCollectedRank {
    std::string playerId;
    int rank = 0;
    int count = 0;
    std::string name;
    std::string icon;
    int badge = 0; // 0: none
};

// A period of the collected-line contest, or its redeem phase.
class StrDataCollected : public EventRecord<StrDataCollected> {
public:
    static constexpr int kContest = 2; // the id that tells it from its redeem phase
    enum Request { NotAsked, Sent, Failed, Answered, Unreadable };

    int countdown = 0;
    int id = 0;
    int period = 0;
    int attendingAward = 0; // 1: claimed
    int rankAward = 0;      // 1: claimed
    int receive_enable = 0;
    int count = 0;
    int collect_target = 0;
    std::vector<StrDataCollectedRank> rankList;
    int rankAwardRequest = NotAsked;
    std::string rankAwardGoods;
    bool loaded = false;
};

// What finished contests have brought the player, until their pages have shown it. Their own record may hold
// the next contest by then.
class StrDataContestResults : public EventRecord<StrDataContestResults> {
public:
    struct Result {
        int rank = 0;
        std::string award; // not every rank has one
    };
    std::vector<Result> unshown;
};

// The notice of a newer version. Keeps its contents when it is reset.
class StrDataVersionUpdate : public StrDataBase {
public:
    int status = -1;
    std::string overrideImage;
    std::string update_image_id;
    int requiredLevel = 20;
};

// The notice that the player has to update. Keeps its contents when it is reset.
class StrDataForceUpdate : public StrDataBase {
public:
    enum Mode { Unknown = -1, None, Force, Tips };

    int mode = Unknown;
    std::string versionKey = "DataVersionUpdate2_KeyOfVersion";
};

// A redeem code that came through the partner channel.
class StrDataExchangeCode : public EventRecord<StrDataExchangeCode> {
public:
    enum State { Untried, Redeemed, RefusedByPartner, Failed, RefusedByServer };

    std::string code;
    int state = Untried;
    std::string message;
    std::string partnerData;
    std::string reward;
    std::string identifier;
};

class StrNoobPurchaseGift : public EventRecord<StrNoobPurchaseGift> {
public:
    int status = -1;
    int granted = 0;     // what the server says
    int gift_enable = 0; // the same while the catalogue sells the product to this player
    int countdown = 0;
    std::string identifier;
};

// What the SDKs on the Java side know of this device. Keeps its contents when it is reset.
class StrDataFromSDK : public StrDataBase {
public:
    std::string adjust_adid;
    std::string adjust_gpsadid;
    std::string adjust_idfa;
    std::string onesignal_playerid;
    int fbase_forecast_pay = 0; // 0 not known, 1 yes, 2 no
    int fbase_forecast_away = 0;
    bool loaded = false;
    bool changed = false;
};

struct RankCellInfo {
    std::string name;
    std::string head;
    int score = 0;
    int scoreEx = 0;        // the endless mode's
    bool passFrame = false; // the player holds the season-pass privilege
};

// World by level, world by stars, friends by level, friends by stars.
class StrDataWorldRank : public EventRecord<StrDataWorldRank> {
public:
    std::array<std::vector<RankCellInfo>, 4> rankLists;
    std::array<int, 4> selfRanks = {-1, -1, -1, -1};
    std::array<int, 4> shownRanks = {-1, -1, -1, -1};
};

class StrDataDailyChallenge : public EventRecord<StrDataDailyChallenge> {
public:
    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int skin_type = 0;
    int awards_ts = 0; // the period's stamp, which decides its levels and awards
    std::string awards;
    int starsBefore = 0;
};

// State of the running app; never reset. What begins anew with each day stands in gamedata/ThisDay.h.
class StrDataCommon : public StrDataBase {
public:
    StrDataCommon();

    bool syncLoadStarted = false;
    bool syncLoadDone = false;
    bool asyncLoadDone = false;
    int levelLineCount = 0;         // collected-line items of the current level
    bool lineCountsInLevel = false; // the contest counts in the current level
    int modalLayers = 0;
    bool adGiftPending = false;
    int fbAward = 0;
    bool boundFacebook = false;
    bool boundApple = false;
    bool boundWechat = false;
    bool newestLevelWon = false;
    std::vector<int> chapterMaps; // the map picture set of each chapter
};

extern StrDataGameOver DataGameOver;
extern StrDataDeepLink DataDeepLink;
extern StrDataSpin DataSpin;
extern StrDataIAPItem DataIAPItem;
extern StrDataActivity DataActivity;
extern StrDataCollected DataCollectedLine;
extern StrDataCollected DataRedeemWithCL;
extern StrDataContestResults DataContestResults;
extern StrDataVersionUpdate DataVersionUpdate;
extern StrDataForceUpdate DataForceUpdate;
extern StrDataExchangeCode DataExchangeCode;
extern StrNoobPurchaseGift DataNoobPurchaseGift;
extern StrDataFromSDK DataFromSDK;
extern StrDataWorldRank DataWorldRank;
extern StrDataDailyChallenge DataDailyChallenge;
extern StrDataCommon DataCommon;
