#include "events/pass/UserDataActivitySorbelPass.h"

#include <algorithm>
#include <tuple>

#include "base/log.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/PassRow.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ThisDay.h"
#include "net/GoodsDoubt.h"
#include "storage/DataSave.h"

StrDataSorbelPass DataSorbelPass;

namespace {

using engine::json::member;
using LevelAward = StrDataSorbelPass::StrLevelAward;

constexpr OnceMark kGuidance("UserDataActivitySorbelPass_Cycling");
constexpr OnceMark kAnnouncement("UserDataActivitySorbelPass_DayIndex");
constexpr int kFewestLevels = 2; // a bar of progress leads from one level to the next
constexpr int kEnergyCap = 5, kPrivilegedEnergyCap = 8;

StrDataSorbelPass& pass = DataSorbelPass;

StrAwardBox readBox(const rapidjson::Value& level, const std::string& track) {
    std::string look, award;
    readField(level, track + "_box", look);
    readField(level, track + "_award", award);
    return StrAwardBox::withLook(look, award);
}

void addUnclaimed(dk::AwardList& awards, const std::string& flags, int levels,
                  StrAwardBox LevelAward::* box) {
    for (int i = 0; i < levels; ++i)
        if (i >= int(flags.size()) || flags[i] == '0')
            dk::splitAward((pass.levelAwards[i].*box).award, awards, true);
}

PassStatus statusOfMember() {
    if (pass.shownLevel == pass.levelCount()) {
        if (pass.shownGold == pass.maxGold) return PassStatus_Full;
        if (pass.shownGold < pass.gold) return PassStatus_NewLevel;
    } else if (pass.shownLevel < pass.level) {
        return PassStatus_NewLevel;
    }
    return pass.shownScore < pass.score ? PassStatus_NewScore : PassStatus_Running;
}

} // namespace

void UserDataActivitySorbelPass::parseActivityData(const rapidjson::Value& entry) {
    if (!GoodsDoubt::getInstance()->wantsEntry(pass)) return;
    const StrDataSorbelPass before = pass;
    int cycle = pass.cycling;
    readField(entry, "cycling", cycle);
    const bool sameCycle = cycle == pass.cycling;
    sameCycle ? pass.reset() : resetData(); // screens that are open end with their cycle
    const bool hasCycle = readField(entry, "cycling", pass.cycling);
    readField(entry, "limit_level", pass.limitLevel);
    readField(entry, "limit_join_time", pass.limitJoinTime);
    readField(entry, "iap_type", pass.iapType);
    readField(entry, "iap_id", pass.iapId);
    parseSorbelPassInfo(entry);
    parseUserInfo(member(entry, "user_data"));
    parseLastCyclingInfo(member(entry, "pre_user_data"));
    if (!hasCycle || pass.levelCount() < kFewestLevels || !compareLocalData()) {
        engine::logLine("The season pass doesn't start: no cycle, too few levels, or its row can't be read");
        return pass.reset();
    }
    if (sameCycle) keepUnshown(before);

    if (int seconds = 0; readField(entry, "left_time", seconds))
        startEventCountdown(pass.countdownId, seconds);
    checkAward();
    saveData();
    // A cycle that is over and settled must not count as taken: it would be thrown away and fetched again
    // every second.
    pass.valid = getStatus() != PassStatus_None || checkInActivityTime();
}

void UserDataActivitySorbelPass::parseSorbelPassInfo(const rapidjson::Value& entry) {
    for (const rapidjson::Value& element : elementsOf(entry, "level_award")) {
        LevelAward& award = pass.levelAwards.emplace_back();
        readField(element, "level", award.level);
        readField(element, "score", award.score);
        award.freeBox = readBox(element, "free");
        award.goldBox = readBox(element, "gold");
    }
    std::ranges::stable_sort(pass.levelAwards, {}, &LevelAward::level);

    const rapidjson::Value& goldBox = member(entry, "final_award");
    readField(goldBox, "level_score", pass.levelScore);
    readField(goldBox, "level_gold", pass.levelGold);
    readField(goldBox, "max_gold", pass.maxGold);
    readField(entry, "tips_level", pass.tipsLevel);
    readField(entry, "tips_gold", pass.tipsGold);
}

void UserDataActivitySorbelPass::parseUserInfo(const rapidjson::Value& userData) {
    readField(userData, "purchase_status", pass.purchased);
    readField(userData, "level", pass.level);
    readField(userData, "score", pass.score);
    readField(userData, "gold", pass.gold);
    readField(userData, "claim_gold_box", pass.goldBoxClaimed);
    pass.level = std::max(0, pass.level);
    std::string flags;
    if (readField(userData, "claim_free_flag", flags)) setLevelAwardClaimFlag(flags, true, true);
    if (readField(userData, "claim_gold_flag", flags)) setLevelAwardClaimFlag(flags, false, true);
}

// The server says how far the player came; what that is worth is taken from this cycle's table.
void UserDataActivitySorbelPass::parseLastCyclingInfo(const rapidjson::Value& preUserData) {
    int gold = 0, level = 0;
    bool purchased = false, boxClaimed = false;
    std::string freeFlags, goldFlags;
    readField(preUserData, "cycling", pass.preCycling);
    readField(preUserData, "gold", gold);
    readField(preUserData, "level", level);
    readField(preUserData, "purchase_status", purchased);
    readField(preUserData, "claim_gold_box", boxClaimed);
    readField(preUserData, "claim_free_flag", freeFlags);
    readField(preUserData, "claim_gold_flag", goldFlags);

    if (purchased && !boxClaimed) pass.preGold = std::max(0, gold);
    const int levels = std::clamp(level, 0, pass.levelCount());
    dk::AwardList awards;
    addUnclaimed(awards, freeFlags, levels, &LevelAward::freeBox);
    if (purchased) addUnclaimed(awards, goldFlags, levels, &LevelAward::goldBox);
    pass.preAwards = dk::mergeAward(awards);
    pass.preFreeFlags = pass.preGoldFlags = std::string(levels, '1');
}

// Within a cycle the further of the two copies holds.
bool UserDataActivitySorbelPass::compareLocalData() {
    const auto row =
        kPassRow.read({"cycling", "level", "score", "gold", "claim_free_flag", "claim_gold_flag"});
    if (row.failed) return false;
    if (row.isOfCycle(pass.cycling)) {
        std::tie(pass.level, pass.score) =
            std::max(std::pair(pass.level, pass.score), std::pair(row.num(1), row.num(2)));
        pass.gold = pass.level == pass.levelCount() ? std::max(pass.gold, row.num(3)) : 0;
        setLevelAwardClaimFlag(row.text(4), true, false);
        setLevelAwardClaimFlag(row.text(5), false, false);
    }
    refresuOldDataAll();
    if (pass.level == 0)
        pass.shownLevel = -1;
    else if (checkGuidance())
        recordGuidance();
    return true;
}

// The entry can come anew before a screen has shown what was bought or reached.
void UserDataActivitySorbelPass::keepUnshown(const StrDataSorbelPass& before) {
    pass.purchased |= before.purchased && thisDay.visit.passBought;
    pass.showPurchaseSuccess = before.showPurchaseSuccess;
    pass.showPurchaseClaim = before.showPurchaseClaim;
    const std::tuple shown(before.shownLevel, before.shownGold, before.shownScore);
    if (before.shownLevel > 0 && shown < std::tuple(pass.level, pass.gold, pass.score))
        std::tie(pass.shownLevel, pass.shownGold, pass.shownScore) = shown;
}

bool UserDataActivitySorbelPass::checkDataUpdateNow() {
    return pass.valid && !checkInActivityTime() && getStatus() == PassStatus_None;
}

// Everybody's privilege ends with the cycle.
void UserDataActivitySorbelPass::resetData() {
    pass.reset();
    for (auto& ranking : DataWorldRank.rankLists)
        for (RankCellInfo& row : ranking)
            row.passFrame = false;
    for (RankCellInfo& row : DataSorbelCup.rank_info)
        row.passFrame = false;
    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelPass_ResetData);
}

PassStatus UserDataActivitySorbelPass::getStatus() const {
    if (pass.preGold > 0) return PassStatus_GoldBoxLeft;
    if (!pass.preAwards.empty()) return PassStatus_AwardsLeft;
    if (CDataSave::getInstance()->getCurrentMaxUnlockLevel() < pass.limitLevel) return PassStatus_None;

    const int remaining = secondsLeft(pass.countdownId);
    if (remaining <= 0) {
        if (pass.purchased && !pass.goldBoxClaimed && pass.gold > 0) return PassStatus_GoldBoxLeft;
        return checkTipInfo() ? PassStatus_AwardsLeft : PassStatus_None;
    }
    if (pass.level > 0) return statusOfMember();
    if (remaining <= pass.limitJoinTime) return PassStatus_None;
    return kGuidance.last() < 0 ? PassStatus_CanJoinFirstTime : PassStatus_CanJoin;
}

bool UserDataActivitySorbelPass::checkCollecting() const {
    const PassStatus status = getStatus();
    return status == PassStatus_Running || status == PassStatus_NewScore || status == PassStatus_NewLevel;
}

int UserDataActivitySorbelPass::secondsToPlay() const {
    return secondsLeft(pass.countdownId);
}

bool UserDataActivitySorbelPass::checkInActivityTime() const {
    return secondsToPlay() > 0;
}

bool UserDataActivitySorbelPass::checkPrivilege() const {
    return pass.purchased && checkInActivityTime();
}

int UserDataActivitySorbelPass::checkEnergyMaxLimit() const {
    return checkPrivilege() ? kPrivilegedEnergyCap : kEnergyCap;
}

bool UserDataActivitySorbelPass::checkPostLayer() const {
    const PassStatus status = getStatus();
    if (status == PassStatus_CanJoin || status == PassStatus_CanJoinFirstTime)
        return kAnnouncement.isDueToday();
    return status == PassStatus_NewLevel;
}

void UserDataActivitySorbelPass::recordPostLayer() {
    kAnnouncement.recordToday();
}

bool UserDataActivitySorbelPass::checkGuidance() const {
    return kGuidance.last() == -1;
}

void UserDataActivitySorbelPass::recordGuidance() {
    kGuidance.record(pass.cycling);
}

void UserDataActivitySorbelPass::setLevelAwardClaimFlag(const std::string& flags, bool isFree,
                                                        bool overwrite) {
    for (size_t i = 0; i < pass.levelAwards.size(); ++i) {
        bool& claimed = isFree ? pass.levelAwards[i].freeClaimed : pass.levelAwards[i].goldClaimed;
        claimed = i < flags.size() && (flags[i] == '1' || (claimed && !overwrite));
    }
}

std::string UserDataActivitySorbelPass::getLevelAwardFlag(bool isFree) const {
    std::string flags;
    for (const LevelAward& award : pass.levelAwards)
        flags += (isFree ? award.freeClaimed : award.goldClaimed) ? '1' : '0';
    return flags;
}
