#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

// A period of free use of a booster. start -1: it waits for the booster to unlock, and `end` is its
// length; otherwise both are seconds since 1970, 0 when there is none.
struct SUnlimitGoods {
    int start = 0;
    int end = 0;
};

// The current player's row of table player, with the parsed forms of its list texts.
struct SPlayerInfo {
    std::string playerid = "0";
    std::string social_type; // "Facebook", "Wechat" or "Apple"
    std::string social_id = "0";
    std::string name = "empty";
    std::string pet_name; // the name that the player chose
    std::string head_url; // "head_icon...", "http..." or another value, which the table holds packed
    int change_name_flag = 0;
    int getenergystart = 0; // the refill clock
    int lastcheckintime = 0;
    int checkindays = 0;
    int checkintype = 1;
    int unlimitenergystart = 0;
    int unlimitenergyend = 0;
    int unlimitenergy = 0;
    int hadusegold = 0;
    int hadrecharge = 0;
    float purchase_sum = 0;
    int limitbuy = 0;
    int limitbuyend = 0;
    int64_t createtime = 0;
    std::string goods;
    std::string unlimit_goods;
    std::string ab_test;
    std::string puzzle_avatar;

    std::map<std::string, int> goodsCounts;
    std::map<std::string, SUnlimitGoods> unlimitGoods;
    std::map<std::string, std::string> abTests;
    std::vector<std::string> puzzleAvatars;
};

// One of the five levels of a daily-challenge period.
struct DailyStageData {
    int day = 0; // the period's stamp
    int level = 0;
    int leveldataid = 0;
    std::string awardcontent;
    int complete = 0;
    int star = 0;
    int award = 0; // 1: taken
};

// One of the three missions that the player holds.
struct MissionData {
    std::string playerid;
    int missionid = 0;
    std::string progress; // the parts as stored
    int skiptimes = 0;
    std::vector<std::pair<int, int>> parts; // DailyMissionType and what is done of it
};

// A change of goods that the game server has not confirmed yet.
struct SGoodsChangeRecord {
    int64_t timeid = 0; // milliseconds of its creation; its identity
    std::string record;
    std::vector<std::pair<std::string, int>> items; // read from `record` when first needed
    bool mayBeBooked = false;                       // it has been sent, or stems from an earlier run
};

// A purchase that the store has reported and the game server has not verified yet.
struct IapRecordData {
    std::string orderid;
    std::string identifier;
    std::string receipt;
    std::string extradata;
    int tries = 0;
};

struct SChristmasRecord {
    int values[4] = {};
};

struct SPlayerCommonData {
    int id = 0;
    std::string viptransactionid;
};

// Feature switches and offers, as the server's personal settings give them.
struct SGameSwitchData {
    bool ads_banner = false;
    bool ads_interstitial = false;
    bool ads_native = false;
    bool ads_gift = false;
    int ads_pauseRate = 0;
    int ads_overRate = 0;
    int ads_giftAdRate = 0;
    bool ads_removeTips = false;
    int dailyStage = 99999;
    int limitTimeIapRecoverId = 0; // countdown
    int iapActivity3RecoverId = 0; // countdown
    bool iap_activity_2 = false;
    bool iap_vip = false;
    bool popup_facebookshare = false;
    bool popup_iapgetenergy = false;
    bool popup_fanpage = false;
};
