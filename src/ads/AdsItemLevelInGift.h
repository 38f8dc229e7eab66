#pragma once

#include <cstdint>

#include "ads/AdsItemBase.h"
#include "core/Singleton.h"

// The gift box that drops into a level: when it comes, and what it holds after its video.
class AdsItemLevelInGift : public AdsItemBase, public Singleton<AdsItemLevelInGift> {
public:
    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    void description(bool adReady) const override;

    bool checkShowGiftBox(int movesMade) const; // a new draw at each call
    std::string getGift() const;                // drawn by weight; empty when the rule names none

private:
    struct Threshold {
        int step;    // from so many moves on
        int percent; // a box drops with this chance
    };
    struct Reward {
        int64_t runningTotal; // of the weights
        std::string goods;
    };

    void readThresholds(const rapidjson::Value& list);
    void readRewards(const std::string& list);

    std::vector<Threshold> m_thresholds; // both ascend
    std::vector<Reward> m_rewards;
    int64_t m_totalWeight = 0;
};
