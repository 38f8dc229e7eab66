/*
 * Adds gold to the pig for the stars of new wins, pays out the videos watched after them and leads
 * the purchase through its steps. The pig comes from the server's entry, is compared with the
 * player's row, and lives in one shared record. At the end of a level exchangeGold comes first;
 * raiseGold builds on the increase it left behind. Changes to the savings go both to the row and
 * to the server. A purchase waits for the server's consent before the store is asked.
 */
#include "events/savings/UserDataActivityPiggyBank.h"

#include <algorithm>

#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "events/StoredWin.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/DataGame.h"
#include "net/ServerReply.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/StageInfo.h"
#include "storage/Transaction.h"
#include "store/IapLayer.h"
#include "store/IapManager.h"

using engine::Settings;
namespace json = engine::json;

StrDataActivityPiggyBank DataActivityPiggyBank;

namespace {

constexpr EventRow kRow("activity_ten_info");
constexpr char kFirstShow[] = "bFirstShowPiggyBank";
constexpr char kFilledUp[] = "UserDataActivityPiggyBank_TipInfo";

StrDataActivityPiggyBank& pig = DataActivityPiggyBank;

// Stars the table lacks add no element, so the list gets shorter. A position means stars minus one
// only if the keys are there from 1 on.
std::vector<int> goldByStars(const json::Value& table) {
    std::vector<int> amounts;
    for (const char* stars : {"1", "2", "3"})
        if (int gold = 0; readField(table, stars, gold)) amounts.push_back(gold);
    return amounts;
}

// What the object doesn't name stays as it is.
void readPig(const json::Value& object) {
    // Set on each reading, so an empty list means that the record has been reset; rewardVideo
    // relies on this.
    pig.gift_list = {"Unlimit_Goods_1=0.25", "Unlimit_Goods_2=0.25", "Unlimit_Goods_3=0.25"};
    readField(object, "limit_stage_level", pig.limit_stage_level);
    readField(object, "pig_level", pig.pig_level);
    readField(object, "buy_min_gold", pig.buy_min_gold);
    readField(object, "max_gold", pig.max_gold);
    readField(object, "saved_gold", pig.saved_gold);
    readField(object, "identifier", pig.identifier);
    // An object without these tables leaves the amounts of the pig before in force.
    if (const json::Value& tables = json::member(object, "gold_get_info");
        json::members(tables).MemberCount() > 0) {
        pig.normal_gold = goldByStars(json::member(tables, "normal_level"));
        pig.hard_gold = goldByStars(json::member(tables, "hard_level"));
    }
}

// Nothing for stars that the table lacks.
double goldFor(StageTypeEnum type, int level, int oldStars, int newStars) {
    const bool hard = type == StageType_Normal
                          ? CDataGame::getInstance()->isDiffcultLevel(level)
                          : UserDataActivityUnlimitModel::getInstance()->getDifficulty(level) != 0;
    const std::vector<int>& gold = hard ? pig.hard_gold : pig.normal_gold;
    if (newStars < 1 || std::max(oldStars, newStars) > std::ssize(gold)) return 0;
    // Only the difference to the stars already paid for: with 10, 20 and 30 gold, going from one
    // star to three brings 20, and a first win with three brings 30.
    return double(gold[newStars - 1]) - (oldStars >= 1 ? gold[oldStars - 1] : 0);
}

} // namespace

void UserDataActivityPiggyBank::parseActivityData(const json::Value& entry) {
    readPig(entry);
    loadPlayerActivityData();
}

void UserDataActivityPiggyBank::loadPlayerActivityData() {
    const auto row = kRow.read({"pig_Level", "saved_gold", "gift_index", "ad_index"});
    if (row.failed) return pig.reset();
    if (!row.found)
        kRow.write({{"pig_Level", pig.pig_level},
                    {"saved_gold", pig.saved_gold},
                    {"gift_index", 0},
                    {"ad_index", 0}});
    // The larger savings of the same pig win. With 300 from the server and 450 in the row, 450 is
    // kept and uploaded; with 500 from the server the row is passed over.
    if (row.isOfCycle(pig.pig_level) && row.num(1) > pig.saved_gold) {
        pig.saved_gold = row.num(1);
        uploadGold();
    }
    // These two are taken whatever pig the row belongs to, so the steps toward a gift carry over
    // to the next pig.
    pig.gift_index = row.num(2);
    pig.ad_index = row.num(3);
}

void UserDataActivityPiggyBank::recordDataInDB() {
    kRow.write({{"pig_Level", pig.pig_level}, {"saved_gold", pig.saved_gold}});
}

void UserDataActivityPiggyBank::uploadGold() {
    uploadEventData(RequestNet_ActPiggyBank_Update, [] {
        // The amount is read when this function runs, not when it is handed over.
        return EventParameters{{"request_type", "uploadSavedGold"}, {"savedGold", pig.saved_gold}};
    });
}

UserDataActivityPiggyBank::Status UserDataActivityPiggyBank::getStatus(bool atGameOver) const {
    // With a limit of 20, winning level 19 unlocks 20 but still answers Off at the game over. The
    // pig first shows there after level 20 is won.
    const int level = CDataSave::getInstance()->getCurrentMaxUnlockLevel() - (atGameOver ? 1 : 0);
    if (pig.pig_level <= 0 || secondsLeft(pig.countdown) <= 0 || level < pig.limit_stage_level) return Off;
    if (pig.saved_gold < pig.buy_min_gold) return Saving;
    return pig.saved_gold < pig.max_gold ? ForSale : Full;
}

bool UserDataActivityPiggyBank::checkFirstShow() const {
    return Settings::getBool(kFirstShow, true);
}

void UserDataActivityPiggyBank::doFirstShow() {
    Settings::setBool(kFirstShow, false);
}

bool UserDataActivityPiggyBank::checkShowTipInfo() const {
    return Settings::getBool(kFilledUp, true) && getStatus(false) == Full;
}

void UserDataActivityPiggyBank::recordShowLayer() {
    Settings::setBool(kFilledUp, false);
}

// --- The end of a level ---

void UserDataActivityPiggyBank::exchangeGold(StageTypeEnum type, int level, int oldStars, int newStars) {
    // Returning here leaves increaseGold alone. After setFlagWithGameOver it therefore still says
    // that there was no exchange, and raiseGold does nothing.
    if (!isOnMainRoad(type)) return;
    const int saved =
        std::min(wholeAmount(pig.saved_gold + goldFor(type, level, oldStars, newStars)), pig.max_gold);
    // What really went in: at 990 of 1000, a win worth 30 counts as 10.
    increaseGold = wholeAmount(double(saved) - pig.saved_gold);
    pig.saved_gold = saved;
    recordDataInDB();
    uploadGold();
    // A pig that was full before the win gains nothing, so the tip isn't raised a second time.
    if (saved == pig.max_gold && increaseGold > 0) Transaction::settle(kFilledUp, true);
}

void UserDataActivityPiggyBank::raiseGold(StageTypeEnum type, int level, int oldStars, int newStars) {
    if (!checkShowPiggyLayer() || newStars <= oldStars) return;
    Transaction::restoreIfUndone(increaseGold);
    // exchangeGold overwrites the increase, so the win's own part is put aside and added again: 20
    // by the win and 10 by the extra star make 30.
    const int byWin = increaseGold;
    exchangeGold(type, level, oldStars, newStars);
    increaseGold += byWin;
}

std::string UserDataActivityPiggyBank::nextGift() const {
    // The remainder keeps a stored index inside the list, however long the list is now.
    return pig.gift_list.empty() ? "" : pig.gift_list[size_t(pig.gift_index) % pig.gift_list.size()];
}

std::string UserDataActivityPiggyBank::rewardVideo(const WonLevel& win, int newStars) {
    CDataSave& save = *CDataSave::getInstance();
    if (save.getPlayerID() != win.playerID) return ""; // another account has come
    Transaction reward(save.getSqliteDataSave());
    // This also protects recordWatchAd, which divides by the length of the list.
    if (pig.gift_list.empty()) { // the event has ended during the video, and the star remains
        addStarWithAd(win);
        reward.commit();
        return "";
    }
    Transaction::restoreIfUndone(pig);
    const int byWin = increaseGold; // maybe that of a later one
    exchangeGold(StageTypeEnum(win.stageType), win.levelID, win.stars, newStars);
    increaseGold = byWin;
    // The gift is empty for the videos that only bring a step. The caller gets an empty answer for
    // these too, as well as when the commit fails.
    const std::string gift = recordWatchAd(win);
    save.playerGetAward(gift, true, AwardFrom_PigAD);
    return reward.commit() ? gift : "";
}

std::string UserDataActivityPiggyBank::recordWatchAd(const WonLevel& win) {
    std::string gift;
    // With five videos to a gift, the fifth finds ad_index at 4, earns the gift and sets it back
    // to 0. The gift has to be fetched before the index moves on; after the last of three gifts
    // the first comes again.
    if (++pig.ad_index >= pig.ads_per_gift) {
        gift = nextGift();
        pig.gift_index = (pig.gift_index + 1) % pig.gift_list.size();
        pig.ad_index = 0;
    }
    kRow.write({{"gift_index", pig.gift_index}, {"ad_index", pig.ad_index}});
    addStarWithAd(win);
    return gift;
}

// Works on its own copy, which is moved into the message at the end; whatever else needs the win
// must come before that.
void UserDataActivityPiggyBank::addStarWithAd(WonLevel win) {
    win.stars = std::min(win.stars + 1, SStageInfo::kMostStars);
    raiseOnMainRoad(win, 1);
    auto message = dk::MessageBase::owning(Msg_StarAddedToWin, std::move(win));
    dk::MessageCenter::getInstance()->postMessage(Msg_StarAddedToWin, &message);
}

// --- Buying ---

std::string UserDataActivityPiggyBank::getPrice() const {
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(pig.identifier);
    return product ? product->priceText : "";
}

void UserDataActivityPiggyBank::checkPurchase() {
    // Remembers whether the request went out, since only then is there a reply to wait for.
    purchasePending =
        sendEventRequest(RequestNet_ActPiggyBank_Check,
                         {{"request_type", "checkPurchaseEnable"}, {"savedGold", pig.saved_gold}});
    IapLayer::getInstance()->showIapLayer(purchasePending ? IAPState_WaitStore : IAPState_StoreUnavailable);
}

void UserDataActivityPiggyBank::requestCheckPurchase(const RequestProperty*, const MessageHttp* message) {
    purchase(ServerReply(message).says(0));
}

void UserDataActivityPiggyBank::purchase(bool allowed) {
    // The flag is cleared whatever the answer, so one request leads to one purchase at most, and a
    // second reply finds nothing pending.
    if (std::exchange(purchasePending, false) && allowed)
        IapManager::getInstance()->purchase(pig.identifier);
    else
        IapLayer::getInstance()->showIapLayer(IAPState_StoreUnavailable);
}

// The row gives way to the server's word: should the next pig bear the same number, the savings that were
// just sold would otherwise come back.
void UserDataActivityPiggyBank::requestNet_Purchase(const json::Value& nextPig) {
    if (!nextPig.IsObject()) return;
    Transaction::restoreIfUndone(pig);
    readPig(nextPig);
    // Has to come before the loading, which then finds equal savings in the row and keeps the
    // server's.
    recordDataInDB();
    loadPlayerActivityData();
}
