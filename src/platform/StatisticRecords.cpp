#include <iterator>

#include "ads/AdsControler.h"
#include "core/Screens.h"
#include "net/NetDataBase.h"
#include "platform/StatisticManager.h"

SStatisLevelInfo statisLevelInfo;

namespace {

const char* stageTypeName(int stageType) {
    static constexpr const char* kNames[] = {"stagetype_none",         "stagetype_normal",
                                             "stagetype_christmas",    "stagetype_daily",
                                             "stagetype_activitynine", "stagetype_unlimit"};
    const bool known = stageType >= 0 && stageType < static_cast<int>(std::size(kNames));
    return kNames[known ? stageType : 0];
}

// The text of one event: who and when, the event's name, its fields in the order of the calls.
class Record {
public:
    explicit Record(const char* event) {
        const int64_t now = NetDataBase::addCommonData(m_text, DynamicCode_Device);
        NetDataBase::addOptionData(m_text, "null", false);
        add("msgType", event);
        add("record_time", std::to_string(now));
    }

    Record& add(const std::string& field, const std::string& value) {
        m_text += "&" + field + "=" + value;
        return *this;
    }
    Record& add(const std::string& field, int value) { return add(field, std::to_string(value)); }
    Record& add(const std::string& field, double value) { return add(field, std::to_string(value)); }
    Record& addStage(int stageType, int levelId) {
        return add("stage_type", stageTypeName(stageType)).add("level_id", levelId);
    }
    Record& addGroup() { return add("lv_ab", statisLevelInfo.lvAb); }
    Record& addTargets();

    void store() const { StatisticManager::getInstance()->addStatisticRecord(m_text); }

private:
    std::string m_text;
};

// Four pairs always, whatever the number of missions.
Record& Record::addTargets() {
    for (size_t i = 0; i < 4; ++i) {
        const auto& targets = statisLevelInfo.targets;
        const auto [total, complete] = i < targets.size() ? targets[i] : std::pair(0, 0);
        const std::string target = "target" + std::to_string(i + 1);
        add(target + "_total", total).add(target + "_complete", complete);
    }
    return *this;
}

Record levelRecord(const char* event) {
    return Record(event).addStage(statisLevelInfo.stageType, statisLevelInfo.levelId);
}

} // namespace

void StatisticManager::statisticIapSuccess(const std::string& productId, bool sandbox, float price,
                                           int stageType, int levelId) {
    const bool inLevel = screens().sceneName() == "GameScene";
    Record("purchase_success")
        .add("production_id", productId)
        .add("sandbox", sandbox ? "true" : "false")
        .add("price", price)
        .addStage(stageType, levelId)
        .addGroup()
        .add("in_level", inLevel ? "true" : "false")
        .store();
}

void StatisticManager::statisticCheckIn(int day) {
    Record("checkin").add("day", day).store();
}

void StatisticManager::statisticStartLevel() {
    levelRecord("level_start")
        .add("remain_energy", statisLevelInfo.remainEnergy)
        .add("remain_infinit_time", statisLevelInfo.remainInfinitTime)
        .addGroup()
        .store();
}

void StatisticManager::statisticVictoryLevel() {
    levelRecord("level_victory")
        .add("star", statisLevelInfo.star)
        .add("use_time", statisLevelInfo.useTime)
        .add("use_step", statisLevelInfo.useStep)
        .add("score", statisLevelInfo.score)
        .add("remain_step", statisLevelInfo.remainStep)
        .add("used_helper_count", statisLevelInfo.usedHelperCount)
        .addGroup()
        .add("reborn_time", statisLevelInfo.rebornTime)
        .store();
}

void StatisticManager::statisticDefeatLevel() {
    levelRecord("level_defeat")
        .add("use_time", statisLevelInfo.useTime)
        .addGroup()
        .add("reborn_time", statisLevelInfo.rebornTime)
        .addTargets()
        .store();
}

void StatisticManager::statisticQuitLevel() {
    levelRecord("level_quit")
        .add("use_time", statisLevelInfo.useTime)
        .add("use_step", statisLevelInfo.useStep)
        .add("remain_step", statisLevelInfo.remainStep)
        .addGroup()
        .add("reborn_time", statisLevelInfo.rebornTime)
        .addTargets()
        .store();
}

void StatisticManager::statisticGameReborn(int stageType, int levelId, int rebornTime,
                                           const std::string& rebornMode) {
    Record("level_reborn")
        .addStage(stageType, levelId)
        .add("reborn_time", rebornTime)
        .add("reborn_mode", rebornMode)
        .addGroup()
        .store();
}

void StatisticManager::statisticScoreError(int stageType, int levelId, int target, int result) {
    Record("one_star_score_error")
        .addStage(stageType, levelId)
        .add("target", target)
        .add("result", result)
        .addGroup()
        .store();
}

void StatisticManager::statisticWatchVideo(AwardVideoPTType videoPt, int) {
    const double revenue = AdsControler::getInstance()->readAdIncomeRewardVideo();
    AdsControler::getInstance()->resetAdIncomeRewardVideo();
    Record("watch_video")
        .add("video_pt", static_cast<int>(videoPt))
        .add("internalAd", "false")
        .add("count", "1")
        .add("revenue", revenue)
        .store();
}

void StatisticManager::statisticWatchInterstitial(InterstitialPTType pt) {
    const double revenue = AdsControler::getInstance()->readAdIncomeInterstitial();
    AdsControler::getInstance()->resetAdIncomeInterstitial();
    Record("watch_interstitial")
        .add("interstitial_pt", static_cast<int>(pt))
        .add("count", "1")
        .add("revenue", revenue)
        .store();
}

void StatisticManager::statisticGetGold(const std::string& from, int count, int remain) {
    Record("gain_gold").add("from", from).add("count", count).add("remain", remain).store();
}

void StatisticManager::statisticGeSorbelCoin(const std::string& from, int count, int remain) {
    Record("gain_sorbelcoin").add("from", from).add("count", count).add("remain", remain).store();
}

void StatisticManager::statisticGetItem(const std::string& from, const std::string& propType, int count,
                                        int remain) {
    Record("gain_prop")
        .add("from", from)
        .add("prop_type", propType)
        .add("count", count)
        .add("remain", remain)
        .store();
}

void StatisticManager::statisticGoldUse(const std::string& useType, const std::string& count, int remain) {
    Record("consume_gold").add("use_type", useType).add("count", count).add("remain", remain).store();
}

void StatisticManager::statisticSorbelCoinUse(const std::string& useType, int count, int remain) {
    Record("consume_sorbelcoin").add("use_type", useType).add("count", count).add("remain", remain).store();
}

void StatisticManager::statisticItemUse(int stageType, int levelId, const std::string& itemType, int remain) {
    Record("game_use_item")
        .addStage(stageType, levelId)
        .add("item_type", itemType)
        .add("remain", remain)
        .addGroup()
        .store();
}

void StatisticManager::statisticAbTest(const std::string& abName, const std::string& abValue) {
    Record("ab_test").add("ab_name", abName).add("ab_value", abValue).store();
}
