#include "ads/AdsItemEnergyShop.h"

#include "base/log.h"
#include "events/EventJson.h"

void AdsItemEnergyShop::init() {
    AdsItemFromLevel::init();
    m_energyInterval = kEnergyInterval;
}

void AdsItemEnergyShop::parseData(const rapidjson::Value& rule) {
    AdsItemFromLevel::parseData(rule);
    readField(engine::json::member(rule, "limit"), "energy_interval", m_energyInterval);
}

void AdsItemEnergyShop::description(bool adReady) const {
    AdsItemFromLevel::description(adReady);
    engine::logLine("  every %d s", m_energyInterval);
}
