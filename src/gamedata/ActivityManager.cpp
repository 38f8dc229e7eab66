#include "gamedata/ActivityManager.h"

#include <algorithm>

#include "base/settings.h"
#include "base/timers.h"
#include "core/time/TimeRecover.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "net/NetDataActivity2.h"
#include "net/ServerDataManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

using engine::Settings;

namespace {

constexpr EventRow kTreat("activity_sorbeltreat");

void storeTreat() {
    const StrDataSorbelTreat& treat = DataSorbelTreat;
    kTreat.write({{"cycling", treat.cycle}, {"stage", treat.stage}, {"in_level", treat.in_treat_level}});
}

// Older versions kept the stage in the settings, for all accounts of the device. The first one to ask takes
// it.
struct TreatOfDevice {
    static constexpr char kCycle[] = "SorbelTreat_Key_Cycle", kStage[] = "SorbelTreat_Key_Level",
                          kInLevel[] = "SorbelTreat_Tag";

    static int take(int cycle) {
        const bool counts = Settings::getInt(kCycle) == cycle && !Settings::getBool(kInLevel);
        const int stage = counts ? Settings::getInt(kStage) : 0;
        for (const char* key : {kCycle, kStage, kInLevel})
            Transaction::settle(key, {});
        return stage;
    }
};

bool isRunning(int countdown) {
    return TimeRecover::getInstance()->getRemainTime(countdown) > 0;
}

} // namespace

ActivityManager::~ActivityManager() {
    engine::Timers::stopAll(this);
}

void ActivityManager::start() {
    engine::Timers::everyFrame(this, [this](float dt) { update(dt); });
}

void ActivityManager::update(float) {
    updateSpin();
    updateCLRankAward();
}

// --- The daily prize wheel ---

void ActivityManager::updateSpin() {
    if (isRunning(DataSpin.resetCountdown)) return;
    if (DataSpin.spinEnable && DataSpin.state == 0) DataSpin.state = 1;
}

bool ActivityManager::checkSpinEnable() const {
    return DataSpin.spinEnable;
}

// --- The collected-line contest and its redeem phase ---

bool ActivityManager::checkCollectedLineEnable() const {
    if (isRunning(DataCollectedLine.countdown)) return true;
    return isRunning(DataRedeemWithCL.countdown) && DataRedeemWithCL.receive_enable == 1 &&
           DataRedeemWithCL.count < DataRedeemWithCL.collect_target;
}

void ActivityManager::increaseCollectedLine(int n) {
    if (n <= 0 || !checkCollectedLineEnable()) return;

    const bool contest = isRunning(DataCollectedLine.countdown);
    StrDataCollected& record = contest ? DataCollectedLine : DataRedeemWithCL;
    Transaction lines(CDataSave::getInstance()->getSqliteDataSave());
    Transaction::restoreIfUndone(record);
    record.count = wholeAmount(double(record.count) + n);
    CDataSave::getInstance()->updateActivityInfoInDB(record);
    uploadCollectedLine(record);
    lines.commit();
}

void ActivityManager::uploadCollectedLine(const StrDataCollected& record) {
    if (&record == &DataRedeemWithCL)
        uploadEventData(RequestNet_UpLoadRedeemCL);
    else if (record.attendingAward == 1) // without it the player has not joined
        uploadEventData(RequestNet_UpLoadCollectedLine);
}

void ActivityManager::claimCollectedLineAttendingAward() {
    StrDataCollected& contest = DataCollectedLine;
    if (contest.attendingAward == 1) return;
    CDataSave* save = CDataSave::getInstance();
    save->claimOnce("Goods_3=1", true, AwardFrom_CollectedLineAttendingAward, contest, [&] {
        contest.attendingAward = 1;
        save->updateActivityInfoInDB(contest);
    });
}

void ActivityManager::claimCollectedLineRankAward(int period, const std::string& award) {
    StrDataCollected& contest = DataCollectedLine;
    const bool claimed = period == contest.period && contest.rankAward == 1;
    if (claimed || award.empty()) return;
    CDataSave* save = CDataSave::getInstance();
    save->claimOnce(award, false, AwardFrom_CollectedLineRankAward, contest,
                    [&] { save->closeContest(period); });
}

// No list names the contest before the latest, whose end the player may have missed. Each is asked about once
// a visit, since a server may never settle one.
void ActivityManager::findMissedContest() {
    m_missedContest = 0;
    const CDataSave& save = *CDataSave::getInstance();
    if (!save.getSqliteDataSave()) return;
    save.getSqliteDataSave()->execSQL(
        "SELECT period FROM activityinfo "
        "WHERE userid = ? AND actid = ? AND period <> ? AND count > 0 AND rankaward = 0 ORDER BY period",
        {save.getPlayerID(), StrDataCollected::kContest, DataCollectedLine.period},
        [this](const Common::Row& row) {
            if (!thisDay.visit.answeredContests.contains(row.num(0))) m_missedContest = row.num(0);
        });
}

// Once the contest's own time is up, asks the server for the player's rank award, and then for those of
// earlier ones.
void ActivityManager::updateCLRankAward() {
    StrDataCollected& contest = DataCollectedLine;
    if (contest.rankAwardRequest == StrDataCollected::Sent) return;
    const bool open = contest.rankAwardRequest == StrDataCollected::NotAsked ||
                      contest.rankAwardRequest == StrDataCollected::Failed;
    const bool due = open && contest.loaded && contest.count > 0 && contest.rankAward == 0 &&
                     !isRunning(contest.countdown);
    if (!due && m_missedContest == 0) {
        m_rankAwardPause = {};
        return;
    }
    if (!m_rankAwardPause.isOver()) return;
    m_rankAwardPause.begin();
    const int period = due ? contest.period : m_missedContest;
    const int result = ServerDataManager::getInstance()->requestNetData(RequestNet_GetCollectedLineAward,
                                                                        {{"period", std::to_string(period)}});
    if (due && result == ServerDataManager::Sent) contest.rankAwardRequest = StrDataCollected::Sent;
}

// --- The treat: wins in a row raise its level ---

bool ActivityManager::checkSorbelTreatEnable() const {
    return isRunning(DataSorbelTreat.countdown) &&
           CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= DataSorbelTreat.requiredLevel;
}

void ActivityManager::loadSorbelTreat(int cycle) {
    StrDataSorbelTreat& treat = DataSorbelTreat;
    const auto row = kTreat.read({"cycling", "stage", "in_level"});
    if (row.failed) return treat.reset();
    const bool lost = row.num(2) != 0 && !treat.in_treat_level; // the app was closed during the level
    treat.cycle = cycle;
    treat.stage = row.isOfCycle(cycle) && !lost ? row.num(1) : 0;

    Transaction whole(CDataSave::getInstance()->getSqliteDataSave());
    if (!row.found) treat.stage = TreatOfDevice::take(cycle);
    storeTreat();
    whole.commit();
}

int ActivityManager::getSorbelTreatCurrentLevel() const {
    return checkSorbelTreatEnable() ? DataSorbelTreat.stage : 0;
}

void ActivityManager::recordSorbelTreatTag() {
    DataSorbelTreat.in_treat_level = true;
    storeTreat();
}

bool ActivityManager::existSorbelTreatTag() const {
    return DataSorbelTreat.in_treat_level;
}

void ActivityManager::deleteSorbelTreatTag() {
    DataSorbelTreat.in_treat_level = false;
    storeTreat();
}

void ActivityManager::tryUpgradeSorbelTreat() {
    DataSorbelTreat.stage = std::min(DataSorbelTreat.stage + 1, DataSorbelTreat.maxLevel);
    deleteSorbelTreatTag();
}

void ActivityManager::tryDowngradeSorbelTreat() {
    DataSorbelTreat.stage = 0;
    deleteSorbelTreatTag();
}

// --- Events that collect points from wins ---

int ActivityManager::checkCollectCount(StageTypeEnum stageType, int level) {
    constexpr int kNormal = 1, kHard = 3;
    if (stageType == StageType_Unlimit)
        return UserDataActivityUnlimitModel::getInstance()->getDifficulty(level) != 0 ? kHard : kNormal;
    if (stageType != StageType_Normal || level != CDataSave::getInstance()->getCurrentMaxUnlockLevel())
        return 0;
    return CDataGame::getInstance()->getStageConfig(level, StageType_Normal)->difficult == 1 ? kHard
                                                                                             : kNormal;
}

std::vector<int> ActivityManager::checkCollectActivitys() const {
    std::vector<int> activities;
    if (UserDataActivitySorbelPass::getInstance()->checkCollecting())
        activities.push_back(NetDataActivity2::SorbelPass);
    if (UserDataActivitySorbelCup::getInstance()->getStatus() == CupStatus_Running)
        activities.push_back(NetDataActivity2::SorbelCup);
    return activities;
}
