/*
 * Stores the latest value of each remote key and then tells the analytics managers of it, while
 * the forecasts are read back from the same map under the same lock.
 */
#include "platform/analytics/RemoteConfigManager.h"

#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"

RemoteConfigManager* RemoteConfigManager::getInstance() {
    static auto* manager = new RemoteConfigManager();
    return manager;
}

void RemoteConfigManager::setRemoteConfigInfo(const std::string& key, const std::string& value) {
    {
        const std::lock_guard lock(m_mutex);
        m_values[key] = value;
    }
    // The lock has ended before these calls: the mutex is not recursive, so a callee asking for a
    // forecast would otherwise hang.
    BrivaneAdjustManager::getInstance()->addRemoteConfigInfo(key, value);
    GameAnalyticsManager::getInstance()->addRemoteConfigInfo(key, value);
    BrivaneFirebaseManager::getInstance()->recordRemote(key + "_" + value);
}

int RemoteConfigManager::isForecastPay() const {
    return forecast("spend");
}

int RemoteConfigManager::isForecastAway() const {
    return forecast("churn");
}

int RemoteConfigManager::forecast(const std::string& key) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_values.find(key);
    if (found == m_values.end()) return 0;
    // Only the exact texts "true" and "false" decide; anything else reads as not known, like a
    // missing key.
    return found->second == "true" ? 1 : found->second == "false" ? 2 : 0;
}
