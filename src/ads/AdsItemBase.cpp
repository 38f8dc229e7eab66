#include "ads/AdsItemBase.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "base/log.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "core/time/TimeRecover.h"
#include "events/EventJson.h"
#include "storage/DataSave.h"

using engine::Settings;
namespace json = engine::json;

namespace {

constexpr int kOpenEnded = 1'000'000; // seconds, for a rule that names no time
constexpr char kPause[] = "_Pause";

int highestLevel() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel();
}

// A number, or a text that holds one.
void readCap(const json::Value& value, float& cap) {
    if (!value.IsNumber() && !value.IsString()) return;
    const double number = value.IsString() ? std::atof(value.GetString()) : value.GetDouble();
    if (std::abs(number) <= std::numeric_limits<float>::max()) cap = static_cast<float>(number);
}

} // namespace

void AdsItemBase::init() {
    TimeRecover::getInstance()->removeRecover(m_countdown);
    m_eventId = m_cycling = m_countdown = m_shownToday = 0;
    m_paidFree = -1;
    m_country.clear();
    m_bands.clear();
}

void AdsItemBase::parseData(const rapidjson::Value& rule) {
    init();
    readField(rule, "event_id", m_eventId);
    readField(rule, "cycling", m_cycling);
    int seconds = kOpenEnded;
    readField(rule, "left_time", seconds);
    TimeRecover::getInstance()->addRecover(m_countdown, seconds, TimeRecover::kAccountTag);

    const json::Value& limit = json::member(rule, "limit");
    readField(limit, "country", m_country);
    readCap(json::member(limit, "paid_free"), m_paidFree);
    for (const json::Value& entry : elementsOf(limit, "data_split_by_level")) {
        AdDataCellBase& band = *m_bands.emplace_back(makeBand(entry));
        readField(entry, "min_level", band.min_level);
        readField(entry, "max_level", band.max_level);
        readField(entry, "max_count", band.max_count);
        readField(entry, "cd_level", band.cd_level);
    }
}

std::unique_ptr<AdsItemBase::AdDataCellBase> AdsItemBase::makeBand(const rapidjson::Value&) const {
    return std::make_unique<AdDataCellBase>();
}

void AdsItemBase::loadShowAdData() {
    m_coolDown = Settings::getInt(settingsKey(kPause));
    if (!checkActivityEnable()) return;
    const int today = dk::getDayNowIndex();
    if (Settings::getInt(settingsKey("_Day"), -1) == today) {
        m_shownToday = Settings::getInt(settingsKey("_Count"));
        return;
    }
    m_shownToday = 0;
    Settings::setInt(settingsKey("_Count"), 0); // first: a kill must not carry yesterday's count over
    Settings::setInt(settingsKey("_Day"), today);
}

void AdsItemBase::recordAdCd() {
    if (m_coolDown != 0) setPause(std::max(m_coolDown - 1, 0));
}

void AdsItemBase::recordAdShow() {
    Settings::setInt(settingsKey("_Count"), ++m_shownToday);
    recordAdOffer();
}

void AdsItemBase::recordAdOffer() {
    if (const AdDataCellBase* band = getAdDataCell()) setPause(band->cd_level);
}

void AdsItemBase::setPause(int steps) {
    m_coolDown = steps;
    Settings::setInt(settingsKey(kPause), steps);
}

bool AdsItemBase::isInForce() const {
    const bool capped = m_paidFree > 0 && m_paidFree <= CDataSave::getInstance()->getPurchaseSum();
    return TimeRecover::getInstance()->getRemainTime(m_countdown) > 0 && !capped;
}

bool AdsItemBase::checkActivityEnable() const {
    return isInForce() && getAdDataCell();
}

bool AdsItemBase::checkNeedShowAd() const {
    if (m_coolDown != 0 || !isInForce()) return false;
    const AdDataCellBase* band = getAdDataCell();
    return band && band->cd_level != 0 && (band->max_count < 0 || m_shownToday < band->max_count);
}

const AdsItemBase::AdDataCellBase* AdsItemBase::getAdDataCell() const {
    const int level = highestLevel();
    for (const auto& band : m_bands)
        if (band->min_level <= level && level <= band->max_level) return band.get();
    return nullptr;
}

void AdsItemBase::description(bool adReady) const {
    engine::logLine("Ad rule %d, cycle %d, country \"%s\": %d s left, cap %.2f, %d shown today, pause %d, %s",
                    m_eventId, m_cycling, m_country.c_str(),
                    TimeRecover::getInstance()->getRemainTime(m_countdown), m_paidFree, m_shownToday,
                    m_coolDown, adReady ? "an ad is ready" : "no ad is ready");
    for (const auto& band : m_bands)
        engine::logLine("  levels %d to %d: %d a day, pause %d", band->min_level, band->max_level,
                        band->max_count, band->cd_level);
}

std::string AdsItemBase::settingsKey(const char* ending) const {
    return "AdsItem_" + std::to_string(m_eventId) + ending;
}

// --- AdsItemFromLevel ---

void AdsItemFromLevel::init() {
    AdsItemBase::init();
    m_limitLevel = 0;
}

void AdsItemFromLevel::parseData(const rapidjson::Value& rule) {
    AdsItemBase::parseData(rule);
    readField(json::member(rule, "limit"), "limit_level", m_limitLevel);
}

bool AdsItemFromLevel::checkActivityEnable() const {
    return isInForce() && highestLevel() >= m_limitLevel;
}

void AdsItemFromLevel::description(bool adReady) const {
    AdsItemBase::description(adReady);
    engine::logLine("  from level %d", m_limitLevel);
}
