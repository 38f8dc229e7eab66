#include "events/pass/UserDataActivitySorbelPass.h"

#include <algorithm>
#include <cstdlib>

#include "gamedata/ActivityManager.h"
#include "gamedata/DebugSwitches.h"
#include "storage/AwardKinds.h"
#include "storage/Transaction.h"

namespace {

StrDataSorbelPass& pass = DataSorbelPass;

int reachedLevels() {
    return std::min(pass.level, pass.levelCount());
}

// Answers the points that are left behind the last level.
int climbLevels(int points) {
    int total = wholeAmount(double(pass.score) + points);
    while (pass.level < pass.levelCount() && total >= pass.levelAwards[pass.level].score)
        total = wholeAmount(double(total) - pass.levelAwards[pass.level++].score);
    const bool atTheTop = pass.level == pass.levelCount();
    pass.score = atTheTop ? 0 : total;
    return atTheTop ? total : 0;
}

void fillGoldBox(int points) {
    if (points <= 0 || pass.gold >= pass.maxGold) return;
    pass.score = wholeAmount(double(pass.score) + points);
    if (pass.levelScore <= 0) return;
    const int steps = pass.score / pass.levelScore;
    pass.gold = std::min(pass.maxGold, wholeAmount(pass.gold + double(steps) * pass.levelGold));
    pass.score = pass.gold == pass.maxGold ? pass.levelScore : pass.score % pass.levelScore; // a full bar
}

void addAmount(dk::AwardList& list, const std::string& key, float amount) {
    const auto known = std::ranges::find(list, key, &dk::AwardList::value_type::first);
    if (known == list.end())
        list.emplace_back(key, amount);
    else
        known->second += amount;
}

} // namespace

int UserDataActivitySorbelPass::tryChallenge(StageTypeEnum type, int level) {
    return m_challengeScore = checkChallengeScore(type, level);
}

int UserDataActivitySorbelPass::checkChallengeScore(StageTypeEnum type, int level) const {
    if (!checkCollecting()) return 0;
    return ActivityManager::getInstance()->checkCollectCount(type, level) *
           (Debug::DoubleCollect.isOn() ? 2 : 1);
}

bool UserDataActivitySorbelPass::checkChallengeInfo(int& points, bool& doubled) const {
    points = m_challengeScore;
    return doubled = false;
}

bool UserDataActivitySorbelPass::addScore(int points) {
    if (points <= 0 || pass.level == 0) return false;
    Transaction::restoreIfUndone(pass);
    refresuOldDataAll();
    if (pass.level < pass.levelCount()) points = climbLevels(points);
    if (pass.level == pass.levelCount()) fillGoldBox(points);
    checkAward();
    saveData();
    return true;
}

bool UserDataActivitySorbelPass::refresuOldDataAll() {
    const bool behind =
        pass.shownLevel != pass.level || pass.shownScore != pass.score || pass.shownGold != pass.gold;
    pass.shownLevel = pass.level;
    pass.shownScore = pass.score;
    pass.shownGold = pass.gold;
    return behind;
}

bool UserDataActivitySorbelPass::refresuOldDataStep() {
    if (pass.shownLevel == -1) {
        pass.level = 1;
        pass.score = pass.gold = 0;
        refresuOldDataAll();
        checkAward();
        saveData();
    }
    if (pass.shownLevel > pass.levelCount()) return false;
    if (pass.shownLevel < reachedLevels()) {
        ++pass.shownLevel;
        pass.shownScore = pass.shownLevel == pass.level ? pass.score : 0;
        return true;
    }
    const bool newGold = pass.shownLevel == pass.levelCount() && pass.shownGold < pass.gold;
    if (!newGold && pass.shownScore >= pass.score) return false;
    if (newGold) pass.shownGold = pass.gold;
    pass.shownScore = pass.score;
    return true;
}

void UserDataActivitySorbelPass::checkAward() {
    pass.levelFreeAward.clear();
    pass.levelGoldAward.clear();
    for (int i = 0; i < reachedLevels(); ++i) {
        const auto& level = pass.levelAwards[i];
        if (!level.freeClaimed) dk::splitAward(level.freeBox.award, pass.levelFreeAward, true);
        if (!level.goldClaimed) dk::splitAward(level.goldBox.award, pass.levelGoldAward, true);
    }
    pass.levelAllAward = pass.levelFreeAward;
    if (!pass.purchased) return;
    for (const auto& [key, amount] : pass.levelGoldAward)
        addAmount(pass.levelAllAward, key, amount);
}

const StrAwardBox* UserDataActivitySorbelPass::getAwardBox(int index, bool isFree) const {
    if (index < 0 || index >= pass.levelCount()) return nullptr;
    return isFree ? &pass.levelAwards[index].freeBox : &pass.levelAwards[index].goldBox;
}

int UserDataActivitySorbelPass::getWaitClaimGold() const {
    return pass.preGold != 0 ? pass.preGold : pass.gold;
}

std::string UserDataActivitySorbelPass::getWaitClaimLeveAward() const {
    return pass.preAwards.empty() ? getLevelAllAwardStr() : pass.preAwards;
}

// Gift boxes stay whole, plain awards are summed up. The first level's award comes with the purchase.
std::vector<StrAwardBox> UserDataActivitySorbelPass::getGoldAwardBoxs() const {
    dk::AwardList sums = {{"Gold", float(pass.gold)}, {"EnergyTime", 0.f}};
    std::vector<StrAwardBox> gifts;
    for (int i = 1; i < reachedLevels(); ++i) {
        const StrAwardBox& box = pass.levelAwards[i].goldBox;
        if (box.boxType != 0) {
            gifts.push_back(box);
            continue;
        }
        std::string key, number;
        dk::split(box.award, key, number, "=");
        const double amount = std::atof(number.c_str());
        addAmount(sums, key,
                  float(key == "Gold" || key.starts_with("Goods_") ? wholeAmount(amount) : amount));
    }

    std::vector<StrAwardBox> boxes;
    const auto take = [&](const auto& wanted) {
        for (const auto& [key, amount] : sums)
            if (wanted(key, amount)) boxes.push_back({.award = dk::mergeAward({{key, amount}})});
    };
    take([](const std::string& key, float amount) {
        return (key == "Gold" || key == "EnergyTime") && amount > 0;
    });
    boxes.insert(boxes.end(), gifts.begin(), gifts.end());
    take([](const std::string& key, float) { return key.starts_with("Unlimit_Goods_"); });
    take([](const std::string& key, float) { return key.starts_with("Goods_"); });
    return boxes;
}
