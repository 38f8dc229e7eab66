#include "ads/AdsControler.h"

#include "base/json.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "platform/analytics/AnalyticsBridges.h"

using engine::Settings;
namespace json = engine::json;

namespace {

constexpr char kDay[] = "AdsControler_CurrentDay";
constexpr char kTotal[] = "AdsControler_TotalAdIncome";

} // namespace

AdsControler* AdsControler::getInstance() {
    static auto* controler = new AdsControler();
    return controler;
}

AdsControler::AdsControler() {
    const int today = dk::getDayNowIndex();
    if (Settings::getInt(kDay, -1) == today) {
        m_today = Settings::getDouble(kTotal);
        return;
    }
    Settings::setInt(kDay, today);
    Settings::setDouble(kTotal, 0);
}

void AdsControler::recordAdIncomeInterstitial(double revenue) {
    m_interstitial = revenue;
    recordAdIncomeTotal(revenue);
}

void AdsControler::recordAdIncomeRewardVideo(double revenue) {
    m_rewardVideo = revenue;
}

void AdsControler::recordAdIncomeTotal(double revenue) {
    const double before = m_today;
    m_today += revenue;
    Settings::setDouble(kTotal, m_today);
    for (const auto& [threshold, event] : m_milestones)
        if (before < threshold && threshold <= m_today) DKFirebase::LogEvent(event);
}

void AdsControler::parseStatisticConditionData(const rapidjson::Value& reply) {
    m_milestonesReceived = true;
    const json::Value& list = json::member(reply, "ads_revenue");
    for (size_t i = 0; i < json::size(list); ++i) {
        const json::Value& event = json::member(json::element(list, i), "event");
        const json::Value& revenue = json::member(json::element(list, i), "revenue");
        if (event.IsString() && revenue.IsDouble())
            m_milestones.emplace_back(revenue.GetDouble(), event.GetString());
    }
}
