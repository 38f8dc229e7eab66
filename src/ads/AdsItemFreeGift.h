#pragma once

#include "ads/AdsItemBase.h"
#include "core/Singleton.h"

// The offer of energy and gold for videos, and the player's place in it as the server counts it. Videos of
// both kinds fill a gift package; the server alone says when it is full.
class AdsItemFreeGift : public AdsItemFromLevel, public Singleton<AdsItemFreeGift> {
public:
    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    void description(bool adReady) const override;
    void parseClaimData(const rapidjson::Value& reply); // changes only what the reply names

    bool isShowLayer() const; // today
    void recordShowLayer();

    std::string getEnergyAward() const { return m_offer.energyAward; }
    int getEnergyCdTime() const { return m_offer.energyPause; }
    void setEnergyTimeRecover(int seconds);
    int getEnergyTimeRecover() const;

    std::string getGoldAward() const { return m_offer.goldAward; }
    bool isGoldAdTimeFull() const { return m_offer.goldVideos >= m_offer.goldLimit; }
    void setGoldTimeRecover(int seconds); // until the server's next day
    int getGoldTimeRecover() const;
    void resetAdTimes() { m_offer.energyVideos = m_offer.goldVideos = 0; }

    std::string getGiftAward() const { return m_offer.giftAward; }
    int getGiftCountCur() const;
    int getGiftCountMax() const { return m_offer.giftSize; }
    bool isGiftClaimed() const { return m_giftReceived == 1; }

private:
    struct Offer {
        int energyVideos = 0; // today
        int energyPause = 0;  // seconds
        std::string energyAward;
        int goldLimit = 0;
        int goldVideos = 0;
        int resetCountdown = 0;
        std::string goldAward;
        int giftSize = 0; // in videos
        std::string giftAward;
    };

    Offer m_offer;
    // These outlast a new rule.
    int m_energyCountdown = 0;
    int m_giftReceived = 0;
};
