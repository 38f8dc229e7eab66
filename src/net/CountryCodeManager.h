#pragma once

#include <string>

#include "base/ref.h"
#include "core/Singleton.h"
#include "core/time/GrowingPause.h"

namespace engine {
struct HttpResponse;
}

// Knows the player's country: from an earlier run or the device at first, then from a service that looks the
// network address up. Game thread only.
class CountryCodeManager : public engine::Ref {
public:
    static CountryCodeManager* getInstance() { return Singleton<CountryCodeManager>::getInstance(); }
    static void destroyInstance() { Singleton<CountryCodeManager>::destroyInstance(); } // as at the end

    std::string getCountryCode() const { return m_code; } // two letters, as they were told; "" for none
    bool checkCountryCodeEnable() const { return !m_code.empty(); }
    bool checkInEU() const;

    void requestCountryCode(); // and again from time to time, until the service has named one
    void tryUpdateCountryCode(const std::string& code);

private:
    friend class Singleton<CountryCodeManager>;
    CountryCodeManager();
    ~CountryCodeManager() override;

    void onHttpRequestCompleted(const engine::HttpResponse& response);

    std::string m_cachedCode;
    std::string m_code;
    bool m_inFlight = false;
    GrowingPause m_pause; // until the service is asked again
};
