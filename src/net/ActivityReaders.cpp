// What the game takes from each entry of the first list of events.

#include "net/NetDataActivity.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "base/clock.h"
#include "base/log.h"
#include "base/misfits.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventTime.h"
#include "events/coins/StrDataMomentProps.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "net/GoodsDoubt.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

namespace json = engine::json;
using Entry = const json::Value&;

namespace {

int integerOf(Entry entry, std::string_view key) {
    int value = 0;
    readField(entry, key, value);
    return value;
}

int deadlineOf(Entry entry) {
    return integerOf(entry, "deadline");
}

template <class Event>
void handOver(Entry entry) {
    Event::getInstance()->parseActivityData(entry);
}

// --- Offers ---

void parseActDataDiscountCommon(Entry entry) {
    readField(entry, "identifier", DataDiscountCommon.identifier);
}

void parseActDataDiscountHalloween(Entry entry) {
    DataDiscountHalloween.identifiers.clear();
    readField(entry, "identifier", DataDiscountHalloween.identifiers);
}

void parseActDataEight(Entry entry) {
    readField(entry, "packageType", DataActitvityEight.packageType);
    readField(entry, "packageLevel", DataActitvityEight.packageLevel);
    readField(entry, "identifier", DataActitvityEight.identifier);
}

void parseActDataFestivalDiscount(Entry entry) {
    StrDataFestivalDiscount& offer = DataFestivalDiscount;
    readField(entry, "maxPackageLevel", offer.maxPackageLevel);
    readField(entry, "packageLevel", offer.packageLevel);
    readField(entry, "iap_type", offer.iap_type);
    readField(entry, "iap_id", offer.iap_id);
    readField(entry, "goods", offer.goods);
    readField(entry, "discount", offer.discount);
    if (std::string festival; readField(entry, "festival", festival))
        offer.festival = festival == "Christmas" ? 1 : festival == "BlackFriday" ? 2 : 0;
    if (offer.iap_type == 0 || offer.iap_id == 0) TimeRecover::getInstance()->removeRecover(offer.countdown);
}

void parseActDataFlippedGifts(Entry entry) {
    StrDataActivityFlippedGifts& offer = DataActivityFlippedGifts;
    readField(entry, "limit_level", offer.limit_level);
    readField(entry, "iap_type", offer.iap_type);
    readField(entry, "iap_id", offer.iap_id);
    if (Entry discount = json::member(entry, "discount");
        json::fits(discount, discount.IsNumber()) && discount.IsDouble())
        offer.discount = discount.GetFloat();
    readField(entry, "goods", offer.goods);
}

// Its countdown is none of the account's, and begins anew with each list.
void parseActDataDailyPrepaid(Entry entry) {
    int& countdown = CDataSave::getInstance()->getGameSwitchData().limitTimeIapRecoverId;
    TimeRecover::getInstance()->removeRecover(countdown);
    TimeRecover::getInstance()->addRecover(countdown, deadlineOf(entry), 0);
}

void endDailyPrepaid() {
    TimeRecover::getInstance()->removeRecover(
        CDataSave::getInstance()->getGameSwitchData().limitTimeIapRecoverId);
}

// An offer reads {"Goods_1=3": 300, "text key": 0}: award and price, then the name.
void parseActDataMoentProps(Entry entry) {
    readField(entry, "startDate", DataMomentProps.startDate);
    readField(entry, "endDate", DataMomentProps.endDate);
    DataMomentProps.propsOffers.clear();
    for (Entry offer : elementsOf(entry, "exchange_info")) {
        if (!json::fits(offer, offer.IsObject() && offer.MemberCount() >= 2)) continue;
        const auto first = offer.MemberBegin();
        if (!json::fits(first->value, first->value.IsInt())) continue;
        DataMomentProps.propsOffers.push_back(
            {first->name.GetString(), first->value.GetInt(), (first + 1)->name.GetString()});
    }
}

// --- Small events ---

void parseActDataOfflineStep(Entry entry) {
    if (int status = 0; !readField(entry, "status", status) || status != 0) return;
    startEventCountdown(DataOfflineStep.countdown, deadlineOf(entry));
    readField(entry, "limit_level", DataOfflineStep.limit_level);
    readField(entry, "cycle", DataOfflineStep.cycle);
    readField(entry, "getStep", DataOfflineStep.getStep);
    // The server may not have heard of the latest level yet.
    DataOfflineStep.count_used = std::max(DataOfflineStep.count_used, integerOf(entry, "count_used"));
}

void parseActDataPreventLoss(Entry entry) {
    readField(entry, "limit_level", DataPreventLoss.limit_level);
    readField(entry, "cycle", DataPreventLoss.cycle);
    readField(entry, "claim_count", DataPreventLoss.claim_count);
    readField(entry, "award", DataPreventLoss.award);
}

void parseActDataPromotion(Entry entry) {
    readField(entry, "cycling", DataPromotion.cycling);
    readField(entry, "web_id", DataPromotion.web_id);
    readField(entry, "award", DataPromotion.award);
    readField(entry, "start_date", DataPromotion.start_date);
    readField(entry, "end_date", DataPromotion.end_date);
    readField(entry, "claim_count", DataPromotion.claimed);
}

void parseActDataDailyChallenge(Entry entry) {
    readField(entry, "cycling", DataDailyChallenge.cycling);
    readField(entry, "limit_level", DataDailyChallenge.limit_level);
    readField(entry, "skin_type", DataDailyChallenge.skin_type);
    readField(entry, "awards_ts", DataDailyChallenge.awards_ts);
    readField(entry, "awards", DataDailyChallenge.awards);
    CDataSave::getInstance()->loadDailyStageData();
}

// --- The treat ---

int leadingNumber(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// ["Goods_5=2", ...] as item numbers and counts.
std::vector<std::pair<int, int>> treatStage(Entry goods) {
    std::vector<std::pair<int, int>> items;
    for (Entry good : json::elements(goods)) {
        const std::string text = json::toText(good);
        const size_t item = text.find('_'), count = text.find('=');
        if (count == text.npos || item > count) continue;
        items.emplace_back(leadingNumber(text.substr(item + 1)), leadingNumber(text.substr(count + 1)));
    }
    return items;
}

void parseActDataSorbelTreat(Entry entry) {
    StrDataSorbelTreat& treat = DataSorbelTreat;
    treat.buff.clear();
    for (Entry stage : elementsOf(entry, "buff"))
        treat.buff.push_back(treatStage(stage));

    ActivityManager::getInstance()->loadSorbelTreat(integerOf(entry, "cycle"));
    if (std::string festival; readField(entry, "festival", festival))
        treat.festival = festival == "Thanksgiving" ? 3 : 0;
}

// --- The nine event ---

void parseActDataNine(Entry entry) {
    StrDataActivityNine& nine = DataActivityNine;
    nine.levelProgress.clear();
    nine.claimedGiftBoxes.clear();
    nine.giftBoxes.clear();
    for (Entry row : elementsOf(entry, "levelProgress")) {
        const bool whole = json::size(row) >= 3 && row[0].IsInt() && row[1].IsInt() && row[2].IsInt();
        if (json::fits(row, whole))
            nine.levelProgress.push_back({row[0].GetInt(), row[1].GetInt(), row[2].GetInt(), 0});
    }
    readField(entry, "hadReceiveLevel", nine.claimedGiftBoxes);
    for (Entry box : elementsOf(entry, "package"))
        if (json::fits(box, box.IsObject()))
            nine.giftBoxes.emplace_back(integerOf(box, "level"), json::getText(box, "award"));
    constexpr int kPlacesInGarden = 20;
    readField(entry, "totalLevel", nine.totalLevel);
    nine.totalLevel = std::clamp(nine.totalLevel, 0, kPlacesInGarden);
    readField(entry, "cycling", nine.cycle);
    if (deadlineOf(entry) > 0) UserDataActivityNine::getInstance()->loadPlayerActivityData();
}

// --- Collected lines ---

// The save may know of lines that the server hasn't heard of, or, when the answer to a claim was lost, of
// lines that were redeemed. A contest that is over still gets its row, for the mark of its award.
void readCollected(StrDataCollected& record, Entry entry, std::string_view countKey) {
    record.id = integerOf(entry, "id");
    record.count = integerOf(entry, countKey);
    record.period = integerOf(entry, "period");

    CDataSave& save = *CDataSave::getInstance();
    if (auto& rows = save.queryActivityInfo(record.id, record.period); !rows.empty()) {
        if (record.id == StrDataCollected::kContest) {
            record.attendingAward = leadingNumber(rows[0]["attendingaward"]);
            record.rankAward = leadingNumber(rows[0]["rankaward"]);
        }
        const bool redeemed = &record == &DataRedeemWithCL && record.receive_enable == 0;
        if (const int stored = leadingNumber(rows[0]["count"]); stored > record.count && !redeemed) {
            record.count = stored;
            ActivityManager::getInstance()->uploadCollectedLine(record);
        }
    } else if (deadlineOf(entry) > 0 || (record.id == StrDataCollected::kContest && record.count > 0)) {
        save.increaseActivityInfoInDB(record);
    }
    record.loaded = true;
}

void parseActDataCollectLine(Entry entry) {
    readCollected(DataCollectedLine, entry, "count");
}

void parseActDataRedeemWithCL(Entry entry) {
    DataRedeemWithCL.receive_enable = integerOf(entry, "receive_enable");
    DataRedeemWithCL.collect_target = integerOf(entry, "collect_target");
    readCollected(DataRedeemWithCL, entry, "collect_progress");
}

// --- The table ---

struct Reader {
    // What becomes of an entry whose time is up.
    enum Ended {
        Skipped,
        Zeroed, // only its countdown is set
        Read,   // like one that runs
    };

    int id;
    StrDataBase* record; // takes one entry until that is over; null: the entry of every list is read
    int* countdown;      // null: the event's own business
    Ended ended;
    void (*read)(Entry);
    void (*end)() = nullptr; // null: countdown and record are all there is
    double ends = 0;         // by the device's running time, when the time of the last entry is up
    std::string cycle = {};
    bool unnamed = false; // the last list no longer had it

    double secondsLeft() const { return ends - engine::Clock::runTime(); }
    bool runs() const { return secondsLeft() > 0; }
};
using enum Reader::Ended;

// clang-format off
Reader s_readers[] = {
    {2, &DataCollectedLine, &DataCollectedLine.countdown, Read, parseActDataCollectLine},
    {3, &DataFestivalDiscount, &DataFestivalDiscount.countdown, Read, parseActDataFestivalDiscount},
    {4, &DataRedeemWithCL, &DataRedeemWithCL.countdown, Read, parseActDataRedeemWithCL},
    {5, &DataDiscountCommon, &DataDiscountCommon.countdown, Read, parseActDataDiscountCommon},
    {6, &DataDiscountHalloween, &DataDiscountHalloween.countdown, Read, parseActDataDiscountHalloween},
    {7, &DataSorbelTreat, &DataSorbelTreat.countdown, Read, parseActDataSorbelTreat},
    {8, &DataActitvityEight, &DataActitvityEight.countdown, Read, parseActDataEight},
    {9, &DataActivityNine, &DataActivityNine.countdown, Read, parseActDataNine},
    {10, &DataActivityPiggyBank, &DataActivityPiggyBank.countdown, Zeroed, handOver<UserDataActivityPiggyBank>},
    {11, &DataActivityCollectPiece, &DataActivityCollectPiece.countdownId, Zeroed,
     handOver<UserDataActivityCollectPiece>},
    {14, &DataActivitySorbelCoinTask, nullptr, Skipped, handOver<UserDataActivitySorbelCoinTask>},
    {15, &DataActivityMoment, nullptr, Skipped, handOver<UserDataActivityMoment>},
    {16, &DataActivityRebornPromotion, &DataActivityRebornPromotion.countdown, Skipped,
     handOver<UserDataActivityRebornPromotion>},
    {17, &DataActivityFlippedGifts, &DataActivityFlippedGifts.countdown, Skipped, parseActDataFlippedGifts},
    {18, &DataActivityLuckyBalloon, nullptr, Skipped, handOver<UserDataActivityLuckyBalloon>},
    {19, &DataOfflineStep, nullptr, Skipped, parseActDataOfflineStep},
    {20, &DataTurnTableMoment, &DataTurnTableMoment.countdownId, Skipped, handOver<UserDataActivityTurnTableMoment>},
    {21, &DataPreventLoss, &DataPreventLoss.countdown, Skipped, parseActDataPreventLoss},
    {22, nullptr, nullptr, Skipped, parseActDataDailyPrepaid, endDailyPrepaid},
    {23, &DataMomentProps, &DataMomentProps.countdownId, Skipped, parseActDataMoentProps},
    {24, nullptr, &DataUnlimitModel.countdown, Skipped, handOver<UserDataActivityUnlimitModel>},
    {26, &DataPromotion, &DataPromotion.countdown, Skipped, parseActDataPromotion},
    {27, nullptr, nullptr, Read, handOver<UserDataActivityDailyTasks>, [] { DataDailyTasks.reset(); }},
    {29, &DataDailyChallenge, &DataDailyChallenge.countdown, Skipped, parseActDataDailyChallenge},
    {33, &DataRandGift, nullptr, Skipped, handOver<UserDataActivityRandGift>},
    {34, &DataCooking, nullptr, Skipped, handOver<UserDataActivityCooking>},
    {35, &DataJigsaw, nullptr, Skipped, handOver<UserDataActivityJigsaw>},
    {36, &DataChase, nullptr, Skipped, handOver<UserDataActivityChase>},
    {37, &DataEndlessTreasure, nullptr, Skipped, handOver<UserDataActivityEndlessTreasure>},
};
// clang-format on

constexpr int kRetired[] = {12, 13, 25, 28, 30, 31, 32};

std::string cycleOf(Entry entry) {
    for (const char* key : {"cycling", "cycle", "period", "awards_ts"})
        if (Entry cycle = json::member(entry, key); !cycle.IsNull()) return json::toText(cycle);
    return "";
}

} // namespace

StrDataBase* NetDataActivity::readEntry(Entry entry) {
    const int id = integerOf(entry, "id");
    if (std::ranges::find(kRetired, id) != std::end(kRetired))
        engine::logLine("The list of events names %d, which it no longer serves", id);
    Reader* reader = std::ranges::find(s_readers, id, &Reader::id);
    if (reader == std::end(s_readers) || !Debug::checkActivityEnable(id)) return nullptr;
    reader->unnamed = false;

    const int deadline = deadlineOf(entry);
    const bool runs = deadline > 0;
    if (StrDataBase* record = reader->record) {
        if (runs && record->valid && (!reader->runs() || cycleOf(entry) != reader->cycle)) record->reset();
        if (!GoodsDoubt::getInstance()->wantsEntry(*record)) return record;
        record->valid = 1;
    }
    reader->ends = runs ? engine::Clock::runTime() + deadline : 0;
    reader->cycle = cycleOf(entry);
    if (reader->countdown && (runs || reader->ended != Skipped))
        startEventCountdown(*reader->countdown, deadline);
    if (runs || reader->ended == Read) reader->read(entry);
    return reader->record;
}

bool NetDataActivity::isOver(const StrDataBase& event) {
    const Reader* reader = std::ranges::find(s_readers, &event, &Reader::record);
    return !event.valid || (reader != std::end(s_readers) && !reader->runs());
}

void NetDataActivity::readAnew() {
    DataActivity.received = false;
    for (const Reader& reader : s_readers)
        if (reader.record && reader.record->valid) GoodsDoubt::getInstance()->readAnew(*reader.record);
}

// What is over has no time left to take away, but may still have awards for the player.
NetDataActivity::List NetDataActivity::readFirstList(const RequestProperty* request,
                                                     const MessageHttp* reply) {
    for (Reader& reader : s_readers)
        reader.unnamed = endsEarly(reader.secondsLeft());
    const List list = readList(request, reply, readEntry);
    const bool turnedDown = turnsDown(*reply);
    if (list != List::Whole || turnedDown)
        for (Reader& reader : s_readers)
            reader.unnamed = false;
    s_mayLackEvents = turnedDown || std::ranges::none_of(s_readers, &Reader::runs) ||
                      std::ranges::any_of(s_readers, &Reader::unnamed);
    if (list != List::Missing) ActivityManager::getInstance()->findMissedContest();
    return list;
}

void NetDataActivity::endUnnamed() {
    bool ended = false;
    for (Reader& reader : s_readers) {
        if (!std::exchange(reader.unnamed, false)) continue;
        reader.ends = 0;
        if (reader.countdown) TimeRecover::getInstance()->removeRecover(*reader.countdown);
        if (reader.record) reader.record->reset();
        if (reader.end) reader.end();
        ended = true;
    }
    if (ended) dk::post(Msg_ActivityUpdate);
}

bool NetDataActivity::checkDayEnd() {
    bool ended = UserDataActivityDailyTasks::getInstance()->checkDayEnd();
    for (Reader& reader : s_readers)
        if (reader.ends > 0 && !reader.runs()) {
            reader.ends = 0;
            ended = true;
        }
    return ended;
}
