/*
 * Holds the day's random gifts and pays them out. The server's entry fills a map from a video's
 * number in the day to its weighted awards, and the count of gifts already given selects the next
 * entry. Granting draws one award, stores it, and then raises the count and reports it. All of
 * this works on the one record DataRandGift, which the popup reads as well.
 */
#include "events/minor/UserDataActivityRandGift.h"

#include <algorithm>

#include "base/lot.h"
#include "core/Constants.h"
#include "events/EventEntry.h"
#include "events/EventRequest.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardSources.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"

StrDataRandGift DataRandGift;

namespace {

using RandGiftInfo = StrDataRandGift::RandGiftInfo;

StrDataRandGift& event = DataRandGift;

void readGift(const rapidjson::Value& element) {
    constexpr int kHeaviest = 100'000'000; // three of them still fit into the sum

    RandGiftInfo gift;
    if (!readField(element, "watch_count", gift.watchCount) || !readField(element, "time", gift.time)) return;
    // std::to_string writes six decimals, so 90 minutes give the booster numbered 1 the award
    // "Unlimit_Goods_1=1.500000".
    const std::string hours = std::to_string(gift.time / 60.0);
    for (int booster = GoodsType_Color; booster <= GoodsType_BoomLine; ++booster) {
        int weight = 0;
        if (!readField(element, "unlimit_goods_" + std::to_string(booster), weight)) continue;
        weight = std::clamp(weight, 0, kHeaviest);
        gift.totalWeight += weight;
        gift.awards.emplace_back("Unlimit_Goods_" + std::to_string(booster) + "=" + hours, weight);
    }
    // A later element with the same watch count replaces the earlier one.
    event.awardsConfig[gift.watchCount] = gift;
}

const RandGiftInfo* nextGift() {
    const auto gift = event.awardsConfig.upper_bound(event.userWatchCount);
    // The key has to follow the count without a gap. After 2 gifts entry 3 is next, but if the
    // list jumps from 2 to 4, there is none.
    if (gift == event.awardsConfig.end() || gift->first - 1 != event.userWatchCount) return nullptr;
    return gift->second.awards.empty() ? nullptr : &gift->second;
}

std::string draw(const RandGiftInfo& gift) {
    // With weights 50, 30 and 20, a lot of 60 leaves 10 after the first award, and 10 < 30 takes
    // the second. If all weights are 0, the range is still 1, no award matches, and the first one
    // is returned.
    int rest = engine::drawLot(std::max(gift.totalWeight, 1));
    for (const auto& [award, weight] : gift.awards) {
        if (rest < weight) return award;
        rest -= weight;
    }
    return gift.awards.front().first;
}

} // namespace

void UserDataActivityRandGift::parseActivityData(const rapidjson::Value& entry) {
    // Copied before the calls below can change the record. On the same day the greater count wins,
    // so a server that still says 1 can't bring gift 2 back; on a new day its count is taken as it
    // is.
    const auto [watched, date] = std::pair(event.userWatchCount, event.curDate);
    if (!beginEvent(event, entry)) return;
    readField(entry, "limit_level", event.limitLevel);
    readField(entry, "user_watch_count", event.userWatchCount);
    readField(entry, "cur_date", event.curDate);
    // The server may not have heard of the latest gift yet.
    if (event.curDate == date) event.userWatchCount = std::max(event.userWatchCount, watched);
    for (const rapidjson::Value& element : elementsOf(entry, "awards_config"))
        readGift(element);
}

bool UserDataActivityRandGift::checkShowIcon() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= event.limitLevel &&
           secondsLeft(event.countdown) > 0;
}

bool UserDataActivityRandGift::checkTipInfo() {
    return checkShowIcon() && event.userWatchCount < std::ssize(event.awardsConfig);
}

bool UserDataActivityRandGift::hasNextGift() const {
    return nextGift() != nullptr;
}

std::string UserDataActivityRandGift::grantNextGift() {
    if (!hasNextGift()) return "";
    const std::string award = draw(*nextGift());
    // A failed grant returns before claimGift, so the count stays and the same gift is still the
    // next.
    if (!CDataSave::getInstance()->playerGetAward(award, true, AwardFrom_RandGift)) return "";
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_RandGift_Award);
    claimGift();
    return award;
}

void UserDataActivityRandGift::claimGift() {
    ++event.userWatchCount;
    uploadEventData(RequestNet_RandGift_ClaimGift, [] {
        return EventParameters{{"request_type", "watch"},
                               {"user_watch_count", event.userWatchCount},
                               {"cur_date", event.curDate}};
    });
}

void UserDataActivityRandGift::requestNet_ClaimGift(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    reply.post(Msg_RandGift_ClaimGift, reply["user_watch_count"].IsInt());
}
