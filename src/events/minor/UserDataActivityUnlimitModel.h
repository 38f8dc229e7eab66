#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

class StrDataUnlimitModel : public EventRecord<StrDataUnlimitModel> {
public:
    int countdown = 0;
    int stageLevel = 0;  // the next one to play
    int stageTrophy = 0; // levels won
    int stageStar = 0;
    bool localLoaded = false; // the player's row was read
    bool needUpdate = false;  // more levels need a newer app
};

extern StrDataUnlimitModel DataUnlimitModel;

// What a level of the endless mode is made of.
struct UnlimitLevelInfo {
    int normalLevel = 0; // the map level whose board is played
    int subStep = 0;     // moves taken off
    int difficulty = 0;  // 0: not a hard one
};

// How far a number of stars fills the endless row of treasure boxes.
struct TreasureBoxInfo {
    int boxesDone = 0;
    int need = 0; // the rest is about the box that is being filled
    int starsInBox = 0;
    std::string award;
};

// The endless mode: levels behind the last one of the map, each a map level made harder. The server sends
// them a few at a time; their stars fill treasure boxes.
class UserDataActivityUnlimitModel {
public:
    static UserDataActivityUnlimitModel* getInstance() {
        return Singleton<UserDataActivityUnlimitModel>::getInstance();
    }

    void loadLocalData();                                 // the player's progress, once for each account
    int parseActivityData(const rapidjson::Value& entry); // answers the player's stars

    bool checkOpenUnlimitModel() const;
    void tryUpdateLevel();                 // has the list fetched again when few levels are left
    bool checkToUnlimitLevelLayer() const; // the greeting is due
    void recordToUnlimitLevelLayer();
    bool checkChallengeLevel() const; // the level being played is an endless one

    int transNormalLevel(int level) const; // -1: the server hasn't sent this level, and it can't be played
    int getSubStep(int level) const;
    int getDifficulty(int level) const;

    // Both grant the box that the stars fill.
    void challengeSuccess(int stars);
    void addStar(int stars);

    static TreasureBoxInfo transTreasureBoxInfo(int stars);
    TreasureBoxInfo getPreTreasureBoxInfo() const { return transTreasureBoxInfo(m_recordStar); }
    TreasureBoxInfo getCurTreasureBoxInfo() const { return transTreasureBoxInfo(DataUnlimitModel.stageStar); }
    void recordGetStar() { m_recordStar = DataUnlimitModel.stageStar; }

private:
    UnlimitLevelInfo levelInfo(int level) const;

    std::vector<UnlimitLevelInfo> m_levels;
    int m_startLevel = 0; // of the first of them
    int m_recordStar = 0; // what the map's box has shown
};
