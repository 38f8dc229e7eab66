#include "net/CountryCodeManager.h"

#include <algorithm>

#include "base/http.h"
#include "base/json.h"
#include "base/settings.h"
#include "base/timers.h"
#include "core/text/Text.h"
#include "net/BuildAddresses.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"

namespace json = engine::json;
using engine::Timers;

namespace {

constexpr char kCacheKey[] = "Cache_CountryCode";
constexpr char kPath[] = "/prod/getAddressInfo";
constexpr char kRetryTimer[] = "CountryCodeManager_update";
constexpr float kRetrySeconds = 15;

constexpr std::string_view kEuropeanUnion[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR",
                                               "DE", "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL",
                                               "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB"};

} // namespace

CountryCodeManager::CountryCodeManager()
    : m_cachedCode(engine::Settings::getText(kCacheKey))
    , m_code(m_cachedCode.empty() ? PlatformInterface::getCountry() : m_cachedCode) {}

CountryCodeManager::~CountryCodeManager() {
    Timers::stopAll(this);
}

bool CountryCodeManager::checkInEU() const {
    return std::ranges::find(kEuropeanUnion, dk::String2Upper(m_code)) != std::end(kEuropeanUnion);
}

void CountryCodeManager::requestCountryCode() {
    if (m_inFlight || !m_pause.isOver()) return;
    m_pause.begin();
    if (!Timers::has(this, kRetryTimer))
        Timers::every(this, kRetryTimer, kRetrySeconds, [this](float) { requestCountryCode(); });
    engine::HttpRequest request;
    request.url = serviceAddresses().countryService + kPath;
    engine::HttpClient::send(std::move(request), [](const engine::HttpResponse& response) {
        getInstance()->onHttpRequestCompleted(response);
    });
    m_inFlight = true;
}

void CountryCodeManager::onHttpRequestCompleted(const engine::HttpResponse& response) {
    m_inFlight = false;
    json::Document reply;
    if (response.status != MessageHttp::kOk || !json::parse(response.body, reply, "country")) return;
    const json::Value& country = json::member(json::member(reply, "data"), "country");
    if (!country.IsString()) return;
    Timers::stopAll(this);
    tryUpdateCountryCode(country.GetString());
}

void CountryCodeManager::tryUpdateCountryCode(const std::string& code) {
    if (code.empty()) return;
    if (code != m_code) {
        m_code = G_Country = code;
        ServerDataManager::getInstance()->uploadLevelData(); // carries the code like any request
    }
    if (code != m_cachedCode) {
        m_cachedCode = code;
        engine::Settings::setText(kCacheKey, code);
    }
}
