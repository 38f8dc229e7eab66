/*
 * Declares a record type for each offer or event and one global object of each type, through which
 * separate parts of the game share its state. A type passes itself to EventRecord, so the base
 * knows the concrete type it serves. The records store only the id of a countdown, so the time
 * left has to be asked for elsewhere. Their fields are public and unchecked, which leaves it to
 * the code that fills them to keep related fields in step.
 */
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "gamedata/StrDataBase.h"
#include "storage/PlayerInfo.h"

// Records of the limited-time offers, the small events and the coin events. "Countdown" is an id of
// TimeRecover; an event runs while its countdown has time left.

class StrDataDiscountCommon : public EventRecord<StrDataDiscountCommon> {
public:
    int countdown = 0;
    std::string identifier;
};

class StrDataFestivalDiscount : public EventRecord<StrDataFestivalDiscount> {
public:
    int countdown = 0;
    int maxPackageLevel = 0;
    int packageLevel = 0;
    // Type and id name a product only together, as in CDataGame::getFixedTypeIDIapData.
    int iap_type = 0;
    int iap_id = 0;
    std::string goods;
    // Text here, whereas StrDataActivityFlippedGifts keeps its discount as a number, so the two
    // can't be handled alike.
    std::string discount;
    int festival = 0; // 1 Christmas, 2 BlackFriday
};

class StrDataDiscountHalloween : public EventRecord<StrDataDiscountHalloween> {
public:
    int countdown = 0;
    // Holds several products, where StrDataDiscountCommon has room for one.
    std::vector<std::string> identifiers;
};

class StrDataActitvityEight : public EventRecord<StrDataActitvityEight> {
public:
    int countdown = 0;
    std::string packageType;
    int packageLevel = 0;
    std::string identifier;
};

class StrDataActivityFlippedGifts : public EventRecord<StrDataActivityFlippedGifts> {
public:
    int countdown = 0;
    int limit_level = 0;
    int iap_type = 0;
    int iap_id = 0;
    float discount = 0; // of the price
    std::string goods;
};

class StrDataActivityRebornPromotion : public EventRecord<StrDataActivityRebornPromotion> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cd_type = 1; // unit of the cool-down after a purchase: 0 days, 1 seconds
    // Counted in the unit of cd_type: 2 means two days when that is 0 and two seconds when it is
    // 1.
    int purchase_cd = 0;
    int left_time = 0;   // of the cool-down when it is next started, in its unit
    // Separate from countdown, because the offer and the pause after a purchase each run on their
    // own time.
    int cdCountdown = 0; // of the cool-down
};

class StrDataOfflineStep : public EventRecord<StrDataOfflineStep> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cycle = 0;
    int getStep = 0;
    int count_used = 0;
    bool shown = false;
};

class StrDataPreventLoss : public EventRecord<StrDataPreventLoss> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cycle = 0;
    bool shown = false;
    int claim_count = 0;
    std::string award;
};

class StrDataPromotion : public EventRecord<StrDataPromotion> {
public:
    int countdown = 0;
    int cycling = 0;
    std::string web_id;
    std::string award;
    std::string start_date;
    std::string end_date;
    bool claimed = false;
    bool claimedNow = false;
    bool notClickedToday = false;
};

class StrDataRandGift : public EventRecord<StrDataRandGift> {
public:
    // The gift for the n-th video of the day: one of `awards`, drawn by weight.
    struct RandGiftInfo {
        int watchCount = 0;
        int time = 0; // minutes
        // For a draw by weight this has to equal the sum of the numbers in awards. Weights of 1, 3
        // and 6 make 10, so the third award comes up in 6 of 10 draws on average. Whoever changes
        // the awards has to change this too.
        int totalWeight = 0;
        std::vector<std::pair<std::string, int>> awards;
    };

    int countdown = 0;
    int limit_level = 0;
    int user_watch_count = 0;
    bool shown = false;
    std::string cur_date;
    // The keys may have gaps, and a walk meets them in rising order.
    std::map<int, RandGiftInfo> gifts;
};

// Endless play.
class StrDataUnlimitModel : public EventRecord<StrDataUnlimitModel> {
public:
    int countdown = 0;
    int stage_level = 0;
    int stage_trophy = 0;
    int stage_star = 0;
    bool storedLoaded = false;
    bool need_update = false;
};

class StrDataActivityNine : public EventRecord<StrDataActivityNine> {
public:
    int countdown = 0;
    int cycling = 0;
    // Starts at 20 and not at 0, so a fresh record already has a length before anything fills it
    // in.
    int totalLevel = 20;
    int lastLevel = 0;
    int starsGained = 0;
    std::vector<SStageInfo> levelProgress;
    std::vector<std::pair<int, std::string>> package;
    std::vector<int> hadReceiveLevel;
    std::vector<int> playerLevels;
};

// These globals are constructed in an order that isn't fixed across source files, so the
// constructor of a global elsewhere must not read them.
extern StrDataDiscountCommon DataDiscountCommon;
extern StrDataFestivalDiscount DataFestivalDiscount;
extern StrDataDiscountHalloween DataDiscountHalloween;
extern StrDataActitvityEight DataActitvityEight;
extern StrDataActivityFlippedGifts DataActivityFlippedGifts;
extern StrDataActivityRebornPromotion DataActivityRebornPromotion;
extern StrDataOfflineStep DataOfflineStep;
extern StrDataPreventLoss DataPreventLoss;
extern StrDataPromotion DataPromotion;
extern StrDataRandGift DataRandGift;
extern StrDataUnlimitModel DataUnlimitModel;
extern StrDataActivityNine DataActivityNine;
