#pragma once

#include <string>
#include <vector>

#include "base/names.h"
#include "core/Singleton.h"
#include "core/time/GrowingPause.h"
#include "gamedata/ConfigRecords.h"

class StrDataCollected;

// Three events are too small for a class each, and have their rules here: the daily wheel, the collected-line
// contest and the treat. Its state lives in the event records, the settings and the save.
class ActivityManager : public Ref {
public:
    static ActivityManager* getInstance() { return Singleton<ActivityManager>::getInstance(); }

    void start();
    void update(float dt);

    void updateSpin();
    bool checkSpinEnable() const;

    bool checkCollectedLineEnable() const;
    void increaseCollectedLine(int n);
    void uploadCollectedLine(const StrDataCollected& record);
    void claimCollectedLineAttendingAward();
    void claimCollectedLineRankAward(int period, const std::string& award);
    void updateCLRankAward();
    void findMissedContest(); // the latest but the listed one whose award is still to come

    bool checkSorbelTreatEnable() const;
    void loadSorbelTreat(int cycle); // the player's stage, once the list of events has named the cycle
    int getSorbelTreatCurrentLevel() const;
    void recordSorbelTreatTag();
    bool existSorbelTreatTag() const;
    void deleteSorbelTreatTag();
    void tryUpgradeSorbelTreat();
    void tryDowngradeSorbelTreat();

    int checkCollectCount(StageTypeEnum stageType, int level); // event points for winning this level
    std::vector<int> checkCollectActivitys() const;            // numbers of the second activity list

private:
    friend class Singleton<ActivityManager>;
    ActivityManager() = default;
    ~ActivityManager() override;

    GrowingPause m_rankAwardPause; // between requests for the rank award
    int m_missedContest = 0;       // the period of an earlier one to ask about; 0: none
};
