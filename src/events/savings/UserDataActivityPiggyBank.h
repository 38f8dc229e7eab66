#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

enum StageTypeEnum : int;
struct MessageHttp;
struct RequestProperty;
struct WonLevel;

class StrDataActivityPiggyBank : public EventRecord<StrDataActivityPiggyBank> {
public:
    bool followsSales() const override { return true; }

    int countdown = 0;
    int limit_stage_level = 0;
    int pig_level = 0; // the server's number of this pig; 0: there is none
    int buy_min_gold = 0;
    int max_gold = 0;
    int saved_gold = 0;
    std::string identifier;       // of its product
    std::vector<int> normal_gold; // for one, two and three stars
    std::vector<int> hard_gold;
    int gift_index = 0; // of the next gift
    int ad_index = 0;   // videos since the last one
    int ads_per_gift = 5;
    std::vector<std::string> gift_list;
};

extern StrDataActivityPiggyBank DataActivityPiggyBank;

inline constexpr char Msg_StarAddedToWin[] = "Msg_StarAddedToWin"; // with a WonLevel

// The piggy bank: the stars of new wins put gold into a pig, which the player can only have by buying it.
class UserDataActivityPiggyBank {
public:
    enum Status : int { Off, Saving, ForSale, Full };

    static UserDataActivityPiggyBank* getInstance() {
        return Singleton<UserDataActivityPiggyBank>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);

    Status getStatus(bool atGameOver) const; // then the win has unlocked the next level already
    int getMinGold() const { return DataActivityPiggyBank.buy_min_gold; }
    int getMaxGold() const { return DataActivityPiggyBank.max_gold; }
    int getCurGold() const { return DataActivityPiggyBank.saved_gold; }

    bool checkFirstShow() const; // the popup has never shown its content
    void doFirstShow();
    bool checkShowTipInfo() const; // the pig has filled up since the popup was last open
    void recordShowLayer();

    // --- The end of a level ---
    void setFlagWithGameOver() { increaseGold = kNoExchange; }
    void exchangeGold(StageTypeEnum type, int level, int oldStars, int newStars);
    // Of the win that was exchanged.
    void raiseGold(StageTypeEnum type, int level, int oldStars, int newStars);
    bool checkShowPiggyLayer() const { return increaseGold != kNoExchange; }
    int getIncreaseGold() const { return increaseGold; } // by the win, without its video
    std::string nextGift() const;                        // of the videos

    // The whole reward of the video after a win, stored as one: the gold for the extra stars, one more star
    // for the level, and a step toward the next gift. Answers the gift when this video has earned it.
    std::string rewardVideo(const WonLevel& win, int newStars);

    // --- Buying: the server agrees, the store sells, the reply to the receipt brings the next pig ---
    std::string getPrice() const; // empty when the catalogue lacks the product: then it can't be bought
    void checkPurchase();
    void requestCheckPurchase(const RequestProperty* request, const MessageHttp* message);
    void requestNet_Purchase(const rapidjson::Value& nextPig);

private:
    static constexpr int kNoExchange = -1;

    void loadPlayerActivityData();
    void recordDataInDB();
    void uploadGold();
    std::string recordWatchAd(const WonLevel& win);
    static void addStarWithAd(WonLevel win);
    void purchase(bool allowed);

    int increaseGold = kNoExchange;
    bool purchasePending = false;
};
