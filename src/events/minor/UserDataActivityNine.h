#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"
#include "storage/StageInfo.h"

class StrDataActivityNine : public EventRecord<StrDataActivityNine> {
public:
    int countdown = 0;
    int cycle = 0;
    int totalLevel = 20;
    int showLevel = 0;                                  // where the garden opens
    int lastStarGain = 0;                               // by the last win, until the garden has shown it
    std::vector<SStageInfo> levelProgress;              // of each unlocked level, from level 1
    std::vector<std::pair<int, std::string>> giftBoxes; // level and award
    std::vector<int> claimedGiftBoxes;                  // by level
    std::vector<int> shownStories;                      // by level
};

extern StrDataActivityNine DataActivityNine;

// The nine event: a garden with levels of its own, some of which carry a gift box or a story. Scores and
// stars are kept both here and by the server, and the better ones count.
class UserDataActivityNine {
public:
    static UserDataActivityNine* getInstance() { return Singleton<UserDataActivityNine>::getInstance(); }

    void loadPlayerActivityData(); // once the record holds what the server says

    bool checkEnable() const; // the button shows
    bool checkPostLayer() const;
    void recordPostLayer();
    void recordJoin();

    int maxUnlockLevel() const { return DataActivityNine.levelProgress.size(); }
    int maxVictoryLevel() const;
    int getStarWithLevel(int level) const;
    bool isOpen(int level) const; // winning it brings something: neither its event nor its cycle is over
    bool completeLevel(int level, int stars, int score); // true: the next level is unlocked now

    std::string getGiftContentWithLevel(int level) const; // empty: the level has no box
    bool getGiftBoxHadCliam(int level) const;
    int requestClaimGiftBox(int level); // a ServerDataManager::Result; the reply grants the award

    void recordShowStory();                                 // stores shownStories
    void showStoryLayer(int level, const std::string& tag); // its body lies with the story popup

    std::string getLevelDataWithJson() const; // "[[1,5200,3],[2,0,0]]"

private:
    void recordDataInDB();
    void uploadProgress();
    void markPassedStories();
};
