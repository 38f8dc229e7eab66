#pragma once

#include "ads/AdsItemBase.h"
#include "core/Singleton.h"

// The video of the energy shop. The save keeps the wait between two of them.
class AdsItemEnergyShop : public AdsItemFromLevel, public Singleton<AdsItemEnergyShop> {
public:
    void init() override;
    void parseData(const rapidjson::Value& rule) override;
    void description(bool adReady) const override;
    int getEnergyInterval() const { return m_energyInterval; } // seconds

private:
    static constexpr int kEnergyInterval = 360;

    int m_energyInterval = kEnergyInterval;
};
