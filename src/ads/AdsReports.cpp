#include "ads/AdsControler.h"

#include "ads/MyAdMediation.h"
#include "base/json.h"
#include "base/misfits.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/DataSave.h"

using engine::Settings;
namespace json = engine::json;

namespace {

constexpr char kDay[] = "AdsControler_CurrentDay";
constexpr char kTotal[] = "AdsControler_TotalAdIncome";

double incomeToday() {
    return Settings::getInt(kDay, -1) == dk::getDayNowIndex() ? Settings::getDouble(kTotal) : 0;
}

} // namespace

// --- From a video button to its reward ---

void AdsControler::joinLayer(std::string screen, std::vector<std::string> buttons) {
    m_screen = std::move(screen);
    m_buttons = std::move(buttons);
    recordAdsShow();
    recordAdsLight();
}

void AdsControler::quitLayer() {
    m_screen.clear();
    m_clickedButton.clear();
    m_buttons = {""};
}

void AdsControler::recordAdsShow() const {
    for (const std::string& button : m_buttons)
        recordStep(button, "_ad_button_show");
}

void AdsControler::recordAdsLight() const {
    if (!MyAdMediation::getInstance()->rewardVideoEnableLately()) return;
    for (const std::string& button : m_buttons)
        recordStep(button, "_ad_button_light");
}

void AdsControler::recordAdsClick() const {
    recordStep(m_clickedButton, "_ad_button_click");
}

void AdsControler::recordAdsStart() const {
    recordStep(m_clickedButton, "_ad_button_start");
}

void AdsControler::recordAdsSuccess() {
    recordAdIncomeTotal(m_rewardVideo);
    recordStep(m_clickedButton, "_ad_button_success");
}

void AdsControler::recordAdsFail() {
    resetAdIncomeRewardVideo();
    recordStep(m_clickedButton, "_ad_button_fail");
}

void AdsControler::recordStep(const std::string& button, const char* step) const {
    DKGameAnalytics::addDesignEventWithEventId((m_screen.empty() ? "Other" : m_screen) + button + step, 1);
}

// --- Revenue ---

void AdsControler::recordAdIncomeInterstitial(double revenue) {
    m_interstitial = revenue;
    recordAdIncomeTotal(revenue);
}

void AdsControler::recordAdIncomeRewardVideo(double revenue) {
    m_rewardVideo = revenue;
}

void AdsControler::recordAdIncomeTotal(double revenue) {
    const double before = incomeToday(), now = before + revenue;
    Settings::setDouble(kTotal, now); // first: a kill must not carry yesterday's sum over
    Settings::setInt(kDay, dk::getDayNowIndex());
    for (const auto& [threshold, event] : m_milestones)
        if (before < threshold && threshold <= now) DKFirebase::LogEvent(event);
}

void AdsControler::parseStatisticConditionData(const rapidjson::Value& reply) {
    thisDay.visit.adMilestonesKnown = true;
    m_milestones.clear();
    for (const json::Value& milestone : json::elements(json::member(reply, "ads_revenue"))) {
        const json::Value& event = json::member(milestone, "event");
        const json::Value& revenue = json::member(milestone, "revenue");
        if (json::fits(event, event.IsString()) && json::fits(revenue, revenue.IsNumber()))
            m_milestones.emplace_back(revenue.GetDouble(), event.GetString());
    }
}

void AdsControler::recordDemandPartnerData(const std::string& adUnit, const std::string& partnerData) {
    ServerDataManager::getInstance()->sendFbAirEcpm(CDataSave::getInstance()->getPlayerID(), adUnit,
                                                    partnerData);
}
