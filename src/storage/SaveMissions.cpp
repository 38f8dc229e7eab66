/*
 * Runs the player's missions, from drawing them to trading a finished one for the next. Loading
 * reads the saved rows and draws new missions only if there are none. Play then raises counts in
 * memory, which saveMissionDataInDB writes later. A claim checks the counts against the configured
 * targets and passes the award on together with a call to changeMission, which puts another
 * mission in the same place. Since the targets may have changed after a mission was saved, its
 * counts are fitted to them on loading and before each check.
 */
#include "storage/DataSave.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace {

constexpr int kDifficulties = 3; // the player holds one mission of each

using Parts = std::vector<std::pair<DailyMissionType, int>>;

std::string progressText(const Parts& parts) {
    return SorbelMatchCommon::wrapConfigData(parts, "+", "=");
}

void begin(MissionData& mission, const MissionConfigData& config) {
    mission.missionid = config.id;
    // Copied for the kinds and their order; the numbers are targets, not progress, so they are set
    // to 0. Targets of 10 and 5 give counts of 0 and 0.
    mission.parts = config.targetList;
    for (auto& [kind, count] : mission.parts)
        count = 0;
    mission.progress = progressText(mission.parts);
}

// A mission that an update gave other targets starts on those anew; what it still asks for keeps its count.
void fitTargets(Parts& parts, const Parts& targets) {
    const auto sameKind = [](const auto& part, const auto& target) { return part.first == target.first; };
    // Only the kinds and their order are compared. A target that merely got another number needs
    // no change here, as the numbers are read from the configuration.
    if (parts.empty() || std::equal(parts.begin(), parts.end(), targets.begin(), targets.end(), sameKind))
        return;

    // From now on `parts` has the new kinds with target numbers, which the loop replaces with
    // counts. Counts A=4, B=2 under the targets B=5, C=3 become B=2, C=0.
    const Parts before = std::exchange(parts, targets);
    for (auto& part : parts) {
        const auto old = std::find_if(before.begin(), before.end(),
                                      [&](const auto& other) { return sameKind(other, part); });
        part.second = old == before.end() ? 0 : old->second;
    }
}

} // namespace

void CDataSave::loadMissionData() {
    m_missions.clear();
    const bool read = Common::loadTable(m_sqlite.get(), "mission", "SELECT * FROM mission WHERE playerid = ?",
                                        loadMissionDataCallfunc, {m_playerID});
    // A failed read also leaves the list empty. Drawing then would add new missions beside the
    // rows that are still in the table.
    if (!read || !m_missions.empty()) return;

    Transaction draw(getSqliteDataSave());
    for (int difficulty = 1; difficulty <= kDifficulties; ++difficulty) {
        const MissionConfigData* pick =
            CDataGame::getInstance()->randomFixedDifficultMission(difficulty, getCurrentMaxUnlockLevel(), 0);
        // A difficulty without a fitting mission is left out.
        if (!pick) continue;
        MissionData& mission = m_missions.emplace_back();
        mission.playerid = m_playerID;
        begin(mission, *pick);
        execSQL("INSERT INTO mission(playerid, missionid, progress, skiptimes) VALUES(?, ?, ?, 0)",
                {m_playerID, mission.missionid, mission.progress});
    }
    if (!m_missions.empty()) dk::MessageCenter::getInstance()->postMessage(Msg_UpdateMission);
    draw.commit();
}

int CDataSave::loadMissionDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    // The query is a SELECT *, so these numbers depend on the table's column order: player,
    // mission, progress, skipped times.
    MissionData mission{row.text(0), row.num(1), row.text(2), row.num(3), {}};
    SorbelMatchCommon::parseConfigData(mission.progress, mission.parts, "+", "=");
    const auto* config = CDataGame::getInstance()->getFixedIdMission(mission.missionid);
    // A mission that the configuration no longer has keeps its parts as saved.
    if (config) fitTargets(mission.parts, config->targetList);
    getInstance()->m_missions.push_back(std::move(mission));
    return 0;
}

MissionData* CDataSave::getFixedIDMission(int missionid) {
    const auto found = std::find_if(m_missions.begin(), m_missions.end(), [missionid](const auto& mission) {
        return mission.missionid == missionid;
    });
    // Points into m_missions, so it must not be kept once the list is loaded anew.
    return found == m_missions.end() ? nullptr : &*found;
}

// --- Progress ---

// In memory; the map writes the counts when it is built.
void CDataSave::completeMission(DailyMissionType kind, int n) {
    for (MissionData& mission : m_missions)
        for (auto& [partKind, count] : mission.parts)
            if (partKind == kind) count = wholeAmount(double(count) + n);
}

void CDataSave::saveMissionDataInDB() {
    Transaction write(getSqliteDataSave());
    for (MissionData& mission : m_missions) {
        // The text is made only here, so until then `progress` lags behind the counts.
        mission.progress = progressText(mission.parts);
        execSQL("UPDATE mission SET progress = ? WHERE playerid = ? AND missionid = ?",
                {mission.progress, m_playerID, mission.missionid});
    }
    write.commit();
}

bool CDataSave::isClaimable(MissionData& mission) const {
    const auto* config = CDataGame::getInstance()->getFixedIdMission(mission.missionid);
    if (!config) return false;
    // Changes the mission passed in, though the method is const. It also makes sure that the
    // comparison below, which takes no end for the targets, does not run past them.
    fitTargets(mission.parts, config->targetList);
    // Each part has to reach its target: 5 of 5 with 2 of 3 is not enough.
    return std::equal(mission.parts.begin(), mission.parts.end(), config->targetList.begin(),
                      [](const auto& part, const auto& target) { return part.second >= target.second; });
}

bool CDataSave::checMissionkExistReceive() {
    return std::any_of(m_missions.begin(), m_missions.end(),
                       [this](MissionData& mission) { return isClaimable(mission); });
}

// --- The next mission ---

void CDataSave::claimMissionAward(int missionid) {
    MissionData* mission = getFixedIDMission(missionid);
    if (!mission || !isClaimable(*mission)) return;
    // isClaimable has found the configuration, so the pointer is not null. The change of mission
    // goes along with the award, because a finished mission left in place could be claimed again.
    claimOnce(CDataGame::getInstance()->getFixedIdMission(missionid)->award, true, AwardFrom_MissionAward,
              [this, missionid] { changeMission(missionid, false); });
}

void CDataSave::changeMission(int missionid, bool skip) {
    Transaction change(getSqliteDataSave());
    for (size_t i = 0; i < m_missions.size(); ++i) {
        MissionData& mission = m_missions[i];
        if (mission.missionid != missionid) continue;

        // A mission that an update has removed is known by its place.
        CDataGame& game = *CDataGame::getInstance();
        const MissionConfigData* old = game.getFixedIdMission(missionid);
        // loadMissionData draws by rising difficulty, so the place tells it: index 2 stands for
        // difficulty 3.
        const int difficulty = old ? old->difficulty : int(i) + 1;
        const MissionConfigData* pick =
            game.randomFixedDifficultMission(difficulty, getCurrentMaxUnlockLevel(), missionid);
        if (!pick) pick = old; // the only one there is begins again
        // Neither a new mission nor the old one is configured, so this one stays as it is.
        if (!pick) continue;

        // Overwrites the mission's id. The UPDATE below therefore looks for the row by
        // `missionid`, which still has the old one.
        begin(mission, *pick);
        // Counts skips in a row; a claimed mission sets it back to 0.
        mission.skiptimes = skip ? mission.skiptimes + 1 : 0;
        execSQL("UPDATE mission SET missionid = ?, progress = ?, skiptimes = ? "
                "WHERE playerid = ? AND missionid = ?",
                {mission.missionid, mission.progress, mission.skiptimes, m_playerID, missionid});
    }
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateMission);
    change.commit();
}
