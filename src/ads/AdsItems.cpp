#include "ads/AdsItems.h"

#include "base/log.h"
#include "events/EventJson.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "storage/DataSave.h"
#include "store/SorbelSubscribeManager.h"

namespace json = engine::json;

namespace {

// In an ad rule the number 1 is no flag.
void readFlag(const json::Value& object, const char* key, bool& flag) {
    if (const json::Value& value = json::member(object, key); value.IsBool()) flag = value.GetBool();
}

} // namespace

// --- The end of a level ---

void AdsItemLevelFinish::init() {
    AdsItemBase::init();
    m_switchedOn = false;
}

void AdsItemLevelFinish::parseData(const rapidjson::Value& rule) {
    AdsItemBase::parseData(rule);
    readFlag(json::member(rule, "limit"), "paid_free_on", m_switchedOn);
}

std::unique_ptr<AdsItemBase::AdDataCellBase>
AdsItemLevelFinish::makeBand(const rapidjson::Value& band) const {
    auto cell = std::make_unique<AdDataCellLevelFinish>();
    readFlag(band, "trigger_level_success", cell->trigger_level_success);
    readFlag(band, "trigger_level_failed", cell->trigger_level_failed);
    readFlag(band, "trigger_quit_level", cell->trigger_quit_level);
    return cell;
}

// Members see none, also where they have only restored their membership and so have spent nothing.
bool AdsItemLevelFinish::checkActivityEnable() const {
    return m_switchedOn && AdsItemBase::checkActivityEnable() &&
           CSorbelSubscribeManager::getInstance()->getAddSteps() == 0;
}

bool AdsItemLevelFinish::checkNeedShowAd(AdsControler::AdType outcome) const {
    if (!checkActivityEnable() || !AdsItemBase::checkNeedShowAd()) return false;
    const auto& band = static_cast<const AdDataCellLevelFinish&>(*getAdDataCell());
    switch (outcome) {
    case AdsControler::LevelWon:
        return band.trigger_level_success;
    case AdsControler::LevelLost:
        return band.trigger_level_failed;
    case AdsControler::LevelQuit:
        return band.trigger_quit_level;
    default:
        return false;
    }
}

// --- The piggy bank ---

std::unique_ptr<AdsItemBase::AdDataCellBase> AdsItemPiggyBank::makeBand(const rapidjson::Value& band) const {
    auto cell = std::make_unique<AdDataCellPiggyBank>();
    readField(band, "extra_star", cell->extra_star);
    return cell;
}

int AdsItemPiggyBank::getExtraStar() const {
    const auto* band = static_cast<const AdDataCellPiggyBank*>(getAdDataCell());
    return band ? band->extra_star : 1;
}

// --- A lost level ---

void AdsItemReborn::init() {
    AdsItemBase::init();
    m_goldEnoughFree = false;
    m_autoCloseSeconds = kAutoCloseSeconds;
}

void AdsItemReborn::parseData(const rapidjson::Value& rule) {
    AdsItemBase::parseData(rule);
    const json::Value& limit = json::member(rule, "limit");
    readFlag(limit, "gold_enough_free", m_goldEnoughFree);
    readField(limit, "auto_close_dur", m_autoCloseSeconds);
}

bool AdsItemReborn::checkNeedShowAd() const {
    if (Times_Reborn > 1) return false;
    if (m_goldEnoughFree) {
        const SRebornConfig* offer = CDataGame::getInstance()->getFixedTimesRebornData(1);
        if (offer && CDataSave::getInstance()->getPlayerGold() >= offer->gold) return false;
    }
    return AdsItemBase::checkNeedShowAd();
}

void AdsItemReborn::description(bool adReady) const {
    AdsItemBase::description(adReady);
    engine::logLine("  offer %d of the level, %s", Times_Reborn,
                    m_goldEnoughFree ? "only when gold is short" : "whatever the gold");
}
