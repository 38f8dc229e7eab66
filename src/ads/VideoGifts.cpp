#include "ads/VideoGifts.h"

#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/AdsItemFreeGift.h"
#include "ads/EventControler.h"
#include "base/lot.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "core/time/StoredSecond.h"
#include "net/ServerDataManager.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/SaveCounters.h"

namespace VideoGifts {

namespace {

constexpr char kEnergyPauseEndKey[] = "VideoGetAward_EnergyRecover";

struct AdsGiftInfo {
    int weight; // percent
    const char* award;
};
constexpr AdsGiftInfo kLevelStartGifts[] = {
    {25, "Goods_9=1+Goods_10=1"}, {25, "Goods_1=1"}, {50, "Goods_2=5"}};

void claimFreeReward(GA_Type_Enum event, const char* requestType, AwardVideoPTType where) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event);
    ServerDataManager::getInstance()->requestNetData(RequestNet_GetAwardVideoGiftData,
                                                     {{"request_type", requestType}});
    logVideo(where);
    countVideo();
}

} // namespace

void countVideo() {
    const int count = CDataSave::getInstance()->addFixedTypeCountTimes(Counter_RewardVideos, 1);
    BrivaneAdjustManager::getInstance()->recordWatchAwardVideoTimes(count);
    BrivaneFirebaseManager::getInstance()->recordWatchAwardVideoTimes(count);
}

void logVideo(AwardVideoPTType where) {
    StatisticManager::getInstance()->statisticWatchVideo(where,
                                                         AdsControler::getInstance()->getPlayedAdStyle());
}

int levelStartGiftFor(int draw) {
    int gift = 1;
    while (gift < std::ssize(kLevelStartGifts) && (draw -= kLevelStartGifts[gift - 1].weight) >= 0)
        ++gift;
    return gift;
}

int drawLevelStartGift() {
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComVideoStep);
    logVideo(AwardVideoPTType::AdGift);
    const int gift = levelStartGiftFor(engine::drawLot(100));
    CDataSave::getInstance()->setGiftAddAward(kLevelStartGifts[gift - 1].award);
    return gift;
}

void doubleCheckIn(const std::string& award) {
    CDataSave& save = *CDataSave::getInstance();
    save.claimOnce(award, true, AwardFrom_CheckInAd,
                   [&] { save.addFixedTypeCountTimes(Counter_RewardVideos, 1); });
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComVideoDailyReward);
    logVideo(AwardVideoPTType::CheckInDouble);
}

void grantShopEnergy() {
    CDataSave& save = *CDataSave::getInstance();
    save.claimOnce("Energy=1", true, AwardFrom_EnergyShopAd, [&] { save.recordVideoGetEnergy(); });
    EventControler::getInstance()->markEventControl(EventControl_EnergyVideoPaid);
    EventControler::getInstance()->triggeringEvent(EventControl_EnergyVideoPaid);
    logVideo(AwardVideoPTType::EnergyShop);
    countVideo();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComVideoEnergy);
}

void claimFreeEnergy() {
    AdsItemFreeGift& offer = *AdsItemFreeGift::getInstance();
    offer.setEnergyTimeRecover(offer.getEnergyCdTime());
    engine::Settings::setInt(kEnergyPauseEndKey, int(dk::trueSecond() + offer.getEnergyCdTime()));
    claimFreeReward(GA_ComAwardVideoEnergy, "2", AwardVideoPTType::VideoAward);
}

void claimFreeGold() {
    claimFreeReward(GA_ComAwardVideoGold, "3", AwardVideoPTType::VideoAwardSecond);
}

void loadVideoEnergyCD() {
    AdsItemFreeGift& offer = *AdsItemFreeGift::getInstance();
    const int64_t left = dk::storedSecond(kEnergyPauseEndKey, dk::one_day_second) - dk::trueSecond();
    if (offer.getEnergyTimeRecover() < 1 && left > 0)
        offer.setEnergyTimeRecover(int(std::min<int64_t>(left, offer.getEnergyCdTime())));
}

} // namespace VideoGifts
