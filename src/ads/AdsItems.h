#pragma once

#include "ads/AdsControler.h"
#include "ads/AdsItemBase.h"
#include "core/Singleton.h"

// The placements that add little to the common rule.

// Those without a rule of the server: a video plays whenever one is ready.
class AdsItemNormal : public AdsItemBase, public Singleton<AdsItemNormal> {
public:
    void init() override {}
    void parseData(const rapidjson::Value&) override {}
    void loadShowAdData() override {}
    void recordAdCd() override {}
    void recordAdShow() override {}
    bool checkNeedShowAd() const override { return true; }
    void description(bool) const override {}
};

// The interstitial at the end of a level. Each band says after which outcomes.
class AdsItemLevelFinish : public AdsItemBase, public Singleton<AdsItemLevelFinish> {
public:
    struct AdDataCellLevelFinish : AdDataCellBase {
        bool trigger_level_success = false;
        bool trigger_level_failed = false;
        bool trigger_quit_level = false;
    };

    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    bool checkActivityEnable() const override;
    bool checkNeedShowAd() const override { return false; } // not without an outcome
    bool checkNeedShowAd(AdsControler::AdType outcome) const;

private:
    std::unique_ptr<AdDataCellBase> makeBand(const rapidjson::Value& band) const override;

    bool m_switchedOn = false;
};

// The gift before a level.
class AdsItemLevelStart : public AdsItemBase, public Singleton<AdsItemLevelStart> {};

// More stars for a won level. Its pause counts the piggy bank's steps, not level starts.
class AdsItemPiggyBank : public AdsItemBase, public Singleton<AdsItemPiggyBank> {
public:
    struct AdDataCellPiggyBank : AdDataCellBase {
        int extra_star = 1;
    };

    int getExtraStar() const;

private:
    std::unique_ptr<AdDataCellBase> makeBand(const rapidjson::Value& band) const override;
};

// Going on with a lost level: only at its first offer, and by the rule's choice only when gold is short.
class AdsItemReborn : public AdsItemBase, public Singleton<AdsItemReborn> {
public:
    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    bool checkNeedShowAd() const override;
    void description(bool adReady) const override;
    int getAutoCloseDur() const { return m_autoCloseSeconds; }

private:
    static constexpr int kAutoCloseSeconds = 5;

    bool m_goldEnoughFree = false; // no video for who can pay
    int m_autoCloseSeconds = kAutoCloseSeconds;
};
