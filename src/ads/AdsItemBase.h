#pragma once

#include <memory>
#include <string>
#include <vector>

#include <rapidjson/fwd.h>

// The server's rule for one placement of ads, with the count of those shown today: how long the rule
// holds, from which spending on a player sees no ads, and for bands of levels a daily limit and a pause
// that is counted in level starts. Until a rule has arrived, no ad is allowed.
class AdsItemBase {
public:
    // The limits for players whose highest level lies in a range. Placements add fields of their own.
    struct AdDataCellBase {
        virtual ~AdDataCellBase() = default;

        int min_level = 0;
        int max_level = 0;
        int max_count = -1; // a day; negative: no limit
        int cd_level = 1;   // level starts between two ads; 0: no ads
    };

    virtual ~AdsItemBase() = default;

    virtual void init(); // forgets the rule, but not the pause: the list brings the rule again each minute
    virtual void parseData(const rapidjson::Value& rule); // replaces it as a whole
    virtual void loadShowAdData();                        // today's count, after a rule has arrived
    virtual void recordAdCd();                            // one step of the pause has passed
    virtual void recordAdShow();
    void recordAdOffer(); // a page for its video opened by itself: declined or not, the pause begins
    virtual bool checkActivityEnable() const; // the rule holds for this player
    virtual bool checkNeedShowAd() const;     // and allows an ad now
    virtual void description(bool adReady) const;
    virtual const AdDataCellBase* getAdDataCell() const; // the player's band, or null

protected:
    // A new band with the placement's own fields read; the common ones follow.
    virtual std::unique_ptr<AdDataCellBase> makeBand(const rapidjson::Value& band) const;

    bool isInForce() const; // has time left, and the player has spent less than its cap

private:
    std::string settingsKey(const char* ending) const;
    void setPause(int steps);

    int m_eventId = 0;
    int m_cycling = 0;
    std::string m_country;
    int m_countdown = 0;
    float m_paidFree = -1; // the cap; 0 or less: none
    int m_shownToday = 0;
    int m_coolDown = 0; // steps of the pause that are left; it outlives the process, as the count does
    std::vector<std::unique_ptr<AdDataCellBase>> m_bands; // in the server's order
};

// A placement that opens at a level, and has no bands, daily count or pause of its own.
class AdsItemFromLevel : public AdsItemBase {
public:
    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    void loadShowAdData() override {}
    void recordAdCd() override {}
    void recordAdShow() override {}
    bool checkActivityEnable() const override;
    bool checkNeedShowAd() const override { return checkActivityEnable(); }
    void description(bool adReady) const override;
    const AdDataCellBase* getAdDataCell() const override { return nullptr; }

private:
    int m_limitLevel = 0;
};
