/*
 * Decides whether the package for a player out of moves can be offered, and which product it is.
 * The server's settings arrive with the event entry or as the reply to getPromotionData, and both
 * go through parseActivityData, which also chooses the product and starts what is left of the
 * cool-down. A purchase starts the cool-down at its full length.
 */
#include "events/minor/UserDataActivityRebornPromotion.h"

#include <algorithm>

#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventTime.h"
#include "gamedata/DataGame.h"
#include "net/ServerReply.h"
#include "storage/AwardKinds.h"
#include "storage/DataSave.h"

StrDataActivityRebornPromotion DataActivityRebornPromotion;

namespace {

constexpr int kRebornProducts = 6; // type in the catalogue

StrDataActivityRebornPromotion& event = DataActivityRebornPromotion;

} // namespace

void UserDataActivityRebornPromotion::parseActivityData(const rapidjson::Value& entry) {
    readField(entry, "limit_level", event.limitLevel);
    std::string unit;
    readField(entry, "cd_type", unit);
    if (unit == "days") event.cdType = event.Days;
    if (unit == "seconds") event.cdType = event.Seconds;
    readField(entry, "purchase_cd", event.purchaseCd);
    // Needs purchase_cd to be read first, as that is the upper limit: with a length of 3, a
    // left_time of 5 becomes 3 and -1 becomes 0.
    if (readField(entry, "left_time", event.cdLeft))
        event.cdLeft = std::max(std::min(event.cdLeft, event.purchaseCd), 0);
    checkCurIapData();
    startRecoverCdTime();
}

void UserDataActivityRebornPromotion::getPromotionData() {
    sendEventRequest(RequestNet_RebornPromotion_GetData, {{"request_type", "queryGiftInfo"}});
}

void UserDataActivityRebornPromotion::requestNetRebornPromotion_GetData(const RequestProperty*,
                                                                        const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.readable()) parseActivityData(reply.root());
}

void UserDataActivityRebornPromotion::checkCurIapData() {
    std::vector<IapConfigData> products;
    CDataGame::getInstance()->getFixedTypeIapData(kRebornProducts, products, true);
    // Copied, because the list is local. An empty list leaves the earlier package in place.
    if (!products.empty()) m_package = *std::ranges::min_element(products, {}, &IapConfigData::price);
}

IapConfigData* UserDataActivityRebornPromotion::getCurIapData() {
    return m_package.type == kRebornProducts ? &m_package : nullptr;
}

bool UserDataActivityRebornPromotion::checkShowGift() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= event.limitLevel &&
           secondsLeft(event.countdown) > 0 && secondsLeft(event.cdCountdown) == 0 && getCurIapData();
}

void UserDataActivityRebornPromotion::resetRecoverCdTime() {
    event.cdLeft = event.purchaseCd;
    startRecoverCdTime();
}

// Days end at the midnight of UTC, the first one too.
void UserDataActivityRebornPromotion::startRecoverCdTime() {
    // Nothing left to wait for: a countdown that already runs isn't touched.
    if (event.cdLeft <= 0) return;
    // With 3 days left at 18:00 UTC this is two full days and 6 hours, 194400 seconds. It is
    // reckoned in double, since many days in seconds would overflow an int.
    const double days = (event.cdLeft - 1.0) * dk::one_day_second + dk::getCurDayLeftSecond();
    startEventCountdown(event.cdCountdown, event.cdType == event.Days ? wholeAmount(days) : event.cdLeft);
}
