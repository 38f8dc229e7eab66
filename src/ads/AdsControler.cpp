#include "ads/AdsControler.h"

#include "ads/AdsItemEnergyShop.h"
#include "ads/AdsItemFreeGift.h"
#include "ads/AdsItemLevelInGift.h"
#include "ads/AdsItems.h"
#include "ads/MyAdMediation.h"
#include "events/EventJson.h"
#include "gamedata/DataGame.h"
#include "gamedata/Switches.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/RecentAnswer.h"

namespace {

// The placement that each entry of the server's list of events rules, by the entry's id.
constexpr std::pair<int, AdsControler::AdType> kRules[] = {
    {6, AdsControler::LevelStart},  {7, AdsControler::PiggyBank}, {12, AdsControler::LevelInGift},
    {15, AdsControler::LevelWon},   {31, AdsControler::Reborn},   {35, AdsControler::EnergyShop},
    {46, AdsControler::FreeEnergy},
};
constexpr int kFirstChannelWithoutCount = 8;

bool isInterstitial(AdsControler::AdType type) {
    return type >= AdsControler::LevelFinish && type <= AdsControler::LevelQuit;
}

bool isVideo(AdsControler::AdType type) {
    return type >= AdsControler::LevelStart && type <= AdsControler::CoinTask;
}

MyAdMediation& mediation() {
    return *MyAdMediation::getInstance();
}

// The server draws or grants what these bring.
bool isPaidByServer(AdsControler::AdType type) {
    return type == AdsControler::TurnTable || type == AdsControler::FreeEnergy ||
           type == AdsControler::FreeGold;
}

// Else a video that was loaded before pays nothing.
bool serverCanPay() {
    static RecentAnswer s_network;
    return s_network.get(PlatformInterface::nextWorkEnable) && ServerDataManager::getInstance()->answers();
}

bool isReady(AdsControler::AdType type) {
    if (isInterstitial(type)) return mediation().interstitialEnable();
    return isVideo(type) && mediation().rewardVideoEnableLately() &&
           (!isPaidByServer(type) || serverCanPay());
}

} // namespace

AdsItemBase* AdsControler::getAdsItem(AdType type) {
    if (isInterstitial(type)) return AdsItemLevelFinish::getInstance();
    switch (type) {
    case LevelStart:
        return AdsItemLevelStart::getInstance();
    case LevelInGift:
        return AdsItemLevelInGift::getInstance();
    case PiggyBank:
        return AdsItemPiggyBank::getInstance();
    case Reborn:
        return AdsItemReborn::getInstance();
    case EnergyShop:
        return AdsItemEnergyShop::getInstance();
    case FreeEnergy:
    case FreeGold:
        return AdsItemFreeGift::getInstance();
    default:
        return AdsItemNormal::getInstance();
    }
}

void AdsControler::parseControlConditionData(const rapidjson::Value& entry) {
    int eventId = 0;
    readField(entry, "event_id", eventId);
    for (const auto& [id, type] : kRules) {
        if (id != eventId) continue;
        getAdsItem(type)->parseData(entry);
        getAdsItem(type)->loadShowAdData();
    }
}

void AdsControler::forgetOtherRules(const std::set<int>& named) {
    for (const auto& [id, type] : kRules)
        if (!named.contains(id)) getAdsItem(type)->init();
}

bool AdsControler::checkNeedShowAd(AdType type) const {
    if (Switch_ForceClose_Ads) return false;
    if (Switch_Game_AlwaysAds) return true;
    if (isInterstitial(type)) return AdsItemLevelFinish::getInstance()->checkNeedShowAd(type);
    return getAdsItem(type)->checkNeedShowAd();
}

bool AdsControler::checkEnableShowAd(AdType type) const {
    return checkNeedShowAd(type) && isReady(type);
}

void AdsControler::recordAdCd(AdType type) {
    getAdsItem(type)->recordAdCd();
}

void AdsControler::description(AdType type) const {
    if (Switch_Game_Log) getAdsItem(type)->description(isReady(type));
}

bool AdsControler::showAd(AdType type, Action reward, Action noReward) {
    if (isInterstitial(type))
        m_adPlaying = mediation().interstitialEnable() && mediation().showADInterstitial(false);
    else
        m_adPlaying = isVideo(type) && showVideo(std::move(reward), std::move(noReward));
    if (m_adPlaying) getAdsItem(type)->recordAdShow();
    return m_adPlaying;
}

bool AdsControler::showVideo(Action reward, Action noReward) {
    if (!mediation().rewardVideoEnable() || !mediation().showADRewardVideo()) return false;
    m_playedAdStyle = 0;
    m_reward = std::move(reward);
    // A video of which the mediation never told the end gives way; who asked for it waits no longer.
    if (const Action earlier = std::exchange(m_noReward, std::move(noReward))) earlier();
    return true;
}

void AdsControler::endVideo(bool rewarded) {
    const Action reward = std::exchange(m_reward, {});
    const Action noReward = std::exchange(m_noReward, {});
    if (const Action& action = rewarded ? reward : noReward) action();
}

void AdsControler::giveUpVideo() {
    if (const Action noReward = std::exchange(m_noReward, {})) noReward();
}

void AdsControler::loadADRewardVideo() {
    if (!Switch_ForceClose_Ads) mediation().loadADRewardVideo();
}

void AdsControler::loadADInterstitial() {
    if (!Switch_ForceClose_Ads) mediation().loadADInterstitial();
}

int AdsControler::getCountInterstitialDisplay() const {
    return currentIapChannel() >= kFirstChannelWithoutCount ? 0 : mediation().getCountInterstitialDisplay();
}

void AdsControler::setAudioMuted(bool muted) {
    mediation().setAudioMuted(muted);
}
