#include "events/race/UserDataActivityCooking.h"

#include <algorithm>
#include <functional>

#include "board/config/MissionTypes.h"
#include "events/EventTime.h"
#include "gamedata/ConfigRecords.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

StrDataCooking DataCooking;

namespace {

constexpr OnceMark kAnnounced("UserDataActivityCooking_Key_PostLayer");

StrDataCooking& kitchen = DataCooking;

bool isLevelReached() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= kitchen.limit_level;
}

bool hasBegun() {
    return kitchen.cur_level > 1 || kitchen.score > 0;
}

bool isTargetReached() {
    return kitchen.currentLevel() && kitchen.score >= kitchen.currentLevel()->target_score;
}

int coinsOf(int orderId) {
    return kitchen.orders.contains(orderId) ? kitchen.orders.at(orderId).score : 0;
}

// Null when the slot isn't timed.
int* timerOf(int slot) {
    const auto* level = kitchen.currentLevel();
    if (!level) return nullptr;
    const size_t index = std::ranges::find(level->timed_positions, slot) - level->timed_positions.begin();
    return index < kitchen.order_timers.size() ? &kitchen.order_timers[index] : nullptr;
}

void addToStock(const StrDataCooking::Materials& materials, double sign) {
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        kitchen.chess_collected[i] = wholeAmount(kitchen.chess_collected[i] + sign * materials[i]);
}

} // namespace

const StrDataCooking::LevelInfo* StrDataCooking::currentLevel() const {
    const auto level = levels.find(cur_level);
    return level == levels.end() ? nullptr : &level->second;
}

void StrDataCooking::fitListsToLevel() {
    const LevelInfo* level = currentLevel();
    order_finish.resize(level ? level->order.size() : 0);
    order_timers.resize(level ? level->timed_positions.size() : 0, kNotStarted);
}

// --- On the map ---

bool UserDataActivityCooking::checkShowIcon() {
    constexpr int kTooLateToJoin = 7200; // seconds before the levels stop gathering
    if (!isLevelReached()) return false;
    const int left = secondsLeft(kitchen.countdown);
    return kAnnounced.isDue(kitchen.cycling) ? left - kTooLateToJoin > kitchen.keep_ui : left > 0;
}

bool UserDataActivityCooking::checkEnable() {
    return checkShowIcon() && hasBegun();
}

bool UserDataActivityCooking::checkPostLayer() {
    return checkShowIcon() && kAnnounced.isDue(kitchen.cycling);
}

void UserDataActivityCooking::recordShowPostLayer() {
    kAnnounced.record(kitchen.cycling);
}

bool UserDataActivityCooking::checkTipInfo() {
    constexpr size_t kCards = 3; // that the kitchen shows at a time
    if (!checkShowIcon()) return false;
    ShownOrders shown = getShowOders();
    shown.resize(std::min(shown.size(), kCards));
    return std::ranges::any_of(shown, [](const auto& order) {
        return std::ranges::equal(kitchen.orders.at(order.second).pieces, kitchen.chess_collected,
                                  std::less_equal());
    });
}

// --- In a level ---

bool UserDataActivityCooking::tryChallenge(StageTypeEnum type, int level) {
    const CDataSave& save = *CDataSave::getInstance();
    const bool isNew =
        type == StageType_Normal && level == save.getCurrentMaxUnlockLevel() && save.getStageStar(level) == 0;
    collecting = (isNew || type == StageType_Unlimit) && isLevelReached() && hasBegun() &&
                 secondsLeft(kitchen.countdown) > kitchen.keep_ui;
    if (collecting) kitchen.level_counts = kitchen.stocked_counts = {};
    return collecting;
}

void UserDataActivityCooking::handleStatistic(const std::map<StatisticTypeEnum, int>& counts) {
    constexpr int kColours[StrDataCooking::kMaterials] = {1, 4, 2}; // of the pieces that are each material
    if (!collecting) return;
    for (int material = 0; material < StrDataCooking::kMaterials; ++material) {
        const auto count = counts.find(StatisticTypeEnum(kColours[material]));
        if (count != counts.end()) kitchen.level_counts[material] += count->second;
    }
}

void UserDataActivityCooking::challengeSuccess() {
    if (!collecting || kitchen.stocked_counts == kitchen.level_counts) return;
    addToStock(std::exchange(kitchen.stocked_counts, kitchen.level_counts), -1);
    addToStock(kitchen.level_counts, +1);
    updateData();
}

void UserDataActivityCooking::cleanChallengeData() {
    kitchen.level_counts = kitchen.stocked_counts = {};
    collecting = false;
}

// --- In the kitchen ---

// Orders whose time is over come last, and fillers make up for their bonuses, so that the coins always
// add up to the target.
UserDataActivityCooking::ShownOrders UserDataActivityCooking::getShowOders() {
    constexpr int kMostFillers = 99;

    if (isTargetReached() && tryLevelUp()) return getShowOders();
    const auto* level = kitchen.currentLevel();
    if (!level) return {};

    ShownOrders shown;
    int64_t missing = int64_t(level->target_score) - kitchen.score;
    for (int slot = 0; slot < std::ssize(level->order); ++slot) {
        if (kitchen.order_finish[slot] != 0) continue;
        shown.emplace_back(slot, level->order[slot]);
        missing -= checkCoins(slot, level->order[slot]);
    }
    std::ranges::stable_partition(shown, [this](const auto& order) {
        return !checkTimeOrder(order.first) || getRemainTime(order.first) != 0;
    });

    const int bonus = coinsOf(StrDataCooking::kFillerOrder);
    const int extra = bonus == 0 ? 0 : std::clamp<int64_t>(missing / bonus, -kMostFillers, kMostFillers);
    if (extra > 0) shown.insert(shown.end(), extra, {kFillerSlot, StrDataCooking::kFillerOrder});
    if (extra < 0) endTimers(-extra);
    return shown;
}

void UserDataActivityCooking::endTimers(int count) {
    for (const int slot : kitchen.currentLevel()->timed_positions)
        if (*timerOf(slot) != StrDataCooking::kOver && count-- > 0) overTimeOrder(slot);
}

bool UserDataActivityCooking::checkTimeOrder(int slot) const {
    return timerOf(slot) != nullptr;
}

int UserDataActivityCooking::getRemainTime(int slot) const {
    const int* timer = timerOf(slot);
    if (!timer) return 0;
    return *timer == StrDataCooking::kNotStarted ? *timer : secondsLeft(*timer);
}

void UserDataActivityCooking::remainTimeOrder(int slot) {
    int* timer = timerOf(slot);
    if (!timer || *timer != StrDataCooking::kNotStarted) return;
    TimeRecover::getInstance()->addRecover(*timer, kitchen.order_time_limit, 0);
    recordTimeOrder();
}

void UserDataActivityCooking::overTimeOrder(int slot) {
    int* timer = timerOf(slot);
    if (!timer) return;
    *timer = StrDataCooking::kOver;
    recordTimeOrder();
}

int UserDataActivityCooking::checkCoins(int slot, int orderId) const {
    return coinsOf(orderId) + (getRemainTime(slot) != 0 ? coinsOf(StrDataCooking::kFillerOrder) : 0);
}

void UserDataActivityCooking::completeOrder(int slot, bool bonus) {
    const auto* level = kitchen.currentLevel();
    if (!level || slot < kFillerSlot || slot >= std::ssize(level->order)) return;
    int orderId = StrDataCooking::kFillerOrder;
    if (slot != kFillerSlot) {
        if (std::exchange(kitchen.order_finish[slot], 1) != 0) return;
        orderId = level->order[slot];
        if (bonus) kitchen.score += coinsOf(StrDataCooking::kFillerOrder);
    }
    kitchen.score += coinsOf(orderId);
    addToStock(kitchen.orders.at(orderId).pieces, -1);
    updateData();
}

bool UserDataActivityCooking::tryLevelUp() {
    if (!kitchen.currentLevel()) return false;
    if (!isTargetReached()) {
        updateData();
        return false;
    }
    const int finished = kitchen.cur_level;
    const bool granted =
        CDataSave::getInstance()->claimOnce(getLevelAward(), true, AwardFrom_Cooking, kitchen, [this] {
            ++kitchen.cur_level;
            kitchen.score = 0;
            kitchen.order_finish.clear();
            kitchen.order_timers.clear();
            kitchen.fitListsToLevel();
            updateData();
        });
    if (granted)
        DKGameAnalytics::addDesignEventWithEventId("Count_Cooking_Gift_" + std::to_string(finished), 1);
    return granted;
}

std::string UserDataActivityCooking::getLevelAward() const {
    return kitchen.currentLevel() ? kitchen.currentLevel()->awards : "";
}
