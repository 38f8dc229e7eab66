#pragma once

#include <map>
#include <mutex>
#include <string>

// The values that the remote configuration sends for this player, and its two forecasts. They live in
// memory only; the analytics services hear of each arrival.
class RemoteConfigManager {
public:
    static RemoteConfigManager* getInstance();

    void setRemoteConfigInfo(const std::string& key, const std::string& value);

    // 0 not known, 1 yes, 2 no.
    int isForecastPay() const;  // the player will buy something
    int isForecastAway() const; // the player will leave

private:
    RemoteConfigManager() = default;
    int forecast(const std::string& key) const;

    mutable std::mutex m_mutex;
    std::map<std::string, std::string> m_values;
};
