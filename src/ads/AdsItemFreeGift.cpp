#include "ads/AdsItemFreeGift.h"

#include <algorithm>
#include <climits>

#include "base/log.h"
#include "core/PopupLayerEnum.h"
#include "core/time/TimeRecover.h"
#include "events/Announcements.h"
#include "events/EventJson.h"

void AdsItemFreeGift::init() {
    AdsItemFromLevel::init();
    TimeRecover::getInstance()->removeRecover(m_offer.resetCountdown);
    m_offer = {};
}

void AdsItemFreeGift::parseData(const rapidjson::Value& rule) {
    AdsItemFromLevel::parseData(rule);
    parseClaimData(engine::json::member(rule, "user_info"));
}

void AdsItemFreeGift::parseClaimData(const rapidjson::Value& reply) {
    constexpr int kOpen = 1;
    if (int status = 0; readField(reply, "status", status) && status != kOpen) {
        init();
        return;
    }
    readField(reply, "count_video_energy", m_offer.energyVideos);
    readField(reply, "cd_video_energy", m_offer.energyPause);
    readField(reply, "video_get_energy", m_offer.energyAward);
    readField(reply, "limit_video_gold", m_offer.goldLimit);
    readField(reply, "count_video_gold", m_offer.goldVideos);
    readField(reply, "video_get_gold", m_offer.goldAward);
    if (int seconds = 0; readField(reply, "time_to_next_reset", seconds)) setGoldTimeRecover(seconds);
    readField(reply, "limit_gift_package", m_offer.giftSize);
    readField(reply, "gift_package_received", m_giftReceived);
    readField(reply, "gift_package_content", m_offer.giftAward);
}

bool AdsItemFreeGift::isShowLayer() const {
    return !Today::isNews(PopupLayerEnum_VideoGetAward);
}

void AdsItemFreeGift::recordShowLayer() {
    Today::recordNews(PopupLayerEnum_VideoGetAward);
}

void AdsItemFreeGift::description(bool adReady) const {
    AdsItemFromLevel::description(adReady);
    engine::logLine("  %d for energy, every %d s; %d of %d for gold", m_offer.energyVideos,
                    m_offer.energyPause, m_offer.goldVideos, m_offer.goldLimit);
}

void AdsItemFreeGift::setEnergyTimeRecover(int seconds) {
    TimeRecover::getInstance()->addRecover(m_energyCountdown, seconds, TimeRecover::kAccountTag);
}

int AdsItemFreeGift::getEnergyTimeRecover() const {
    return TimeRecover::getInstance()->getRemainTime(m_energyCountdown);
}

void AdsItemFreeGift::setGoldTimeRecover(int seconds) {
    TimeRecover::getInstance()->addRecover(m_offer.resetCountdown, seconds, TimeRecover::kAccountTag);
}

int AdsItemFreeGift::getGoldTimeRecover() const {
    return TimeRecover::getInstance()->getRemainTime(m_offer.resetCountdown);
}

int AdsItemFreeGift::getGiftCountCur() const {
    return static_cast<int>(
        std::clamp<int64_t>(int64_t{m_offer.energyVideos} + m_offer.goldVideos, 0, INT_MAX));
}
