#include "ads/AdsItemLevelInGift.h"

#include <algorithm>
#include <climits>
#include <cstdlib>

#include "base/log.h"
#include "base/random.h"
#include "core/text/Text.h"
#include "events/EventJson.h"

namespace json = engine::json;

namespace {

// Not from the general generator: a level's seed would bring the same box and gift at every try.
int64_t drawBelow(int64_t count) {
    uint64_t number = 0;
    engine::Random::entropy(&number, sizeof number);
    return static_cast<int64_t>(number % static_cast<uint64_t>(count));
}

} // namespace

void AdsItemLevelInGift::init() {
    AdsItemBase::init();
    m_thresholds.clear();
    m_rewards.clear();
    m_totalWeight = 0;
}

void AdsItemLevelInGift::parseData(const rapidjson::Value& rule) {
    AdsItemBase::parseData(rule);
    readThresholds(json::member(rule, "config"));
    if (std::string rewards; readField(rule, "reward", rewards)) readRewards(rewards);
}

void AdsItemLevelInGift::readThresholds(const rapidjson::Value& list) {
    for (const json::Value& entry : json::elements(list)) {
        const auto chance = static_cast<float>(std::clamp(json::getDouble(entry, "probability"), 0.0, 1.0));
        m_thresholds.push_back({json::getInt(entry, "step"), static_cast<int>(chance * 100)});
    }
    std::ranges::stable_sort(m_thresholds, {}, &Threshold::step);
}

// "Goods_1=1:30,Steps=3:70"
void AdsItemLevelInGift::readRewards(const std::string& list) {
    std::vector<std::string> items;
    dk::split(list, items, ",");
    for (const std::string& item : items) {
        const size_t colon = item.find(':');
        if (colon == std::string::npos) continue;
        m_totalWeight += std::clamp<long long>(std::strtoll(&item[colon + 1], nullptr, 10), INT_MIN, INT_MAX);
        m_rewards.push_back({m_totalWeight, item.substr(0, colon)});
    }
    std::ranges::stable_sort(m_rewards, {}, &Reward::runningTotal);
}

bool AdsItemLevelInGift::checkShowGiftBox(int movesMade) const {
    if (!checkNeedShowAd()) return false;
    const auto above = std::ranges::upper_bound(m_thresholds, movesMade, {}, &Threshold::step);
    return above != m_thresholds.begin() && drawBelow(100) < std::prev(above)->percent;
}

std::string AdsItemLevelInGift::getGift() const {
    if (m_rewards.empty()) return "";
    if (m_totalWeight <= 0) return m_rewards.front().goods;
    return std::ranges::upper_bound(m_rewards, drawBelow(m_totalWeight), {}, &Reward::runningTotal)->goods;
}

void AdsItemLevelInGift::description(bool adReady) const {
    AdsItemBase::description(adReady);
    for (const Threshold& threshold : m_thresholds)
        engine::logLine("  from move %d: %d%%", threshold.step, threshold.percent);
    for (const Reward& reward : m_rewards)
        engine::logLine("  below %lld: %s", static_cast<long long>(reward.runningTotal),
                        reward.goods.c_str());
}
