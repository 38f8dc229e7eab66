#pragma once

#include <map>
#include <string>
#include <vector>

// What one scene leaves for the next: two records, and the few loose values that remain. A record is always
// made anew and whole, by one assignment that names what differs from a fresh one:
//
//     playedLevel = {.stageType = StageType_Daily, .levelID = 3};
//
// All of them tell of the present. Whatever may end after its screen has gone (a video's reward, a reply,
// a countdown) takes along the level and the result that it is about, and reads nothing here.

// The level that is played or about to be, and what the player brings into it. Whoever starts a level makes
// it; the level's scene takes the goods at the player's first turn. Leaving for the map and another account
// drop what was not taken.
struct PlayedLevel {
    int stageType = 1; // a StageTypeEnum
    int levelID = 1;
    int dailyMapID = 1;           // of a daily challenge
    bool arriveNextLevel = false; // its win popup leads straight into the next level

    std::map<int, int> selectedItems; // boosters that the player has chosen: goods type and count
    std::vector<int> limittimeGoods;  // those of them whose free time ran at the start, which makes them free
    std::string giftAddAward;         // of the video before the level: "Goods_9=1+Goods_10=1"
    int giftAddStep = 0;              // more moves

    void selectItemTakeInGame(int type, int count) { selectedItems[type] = count; }
    void recordLimittimeGoods(int type) { limittimeGoods.push_back(type); }
    void dropGoods() { *this = {.stageType = stageType, .levelID = levelID, .dailyMapID = dailyMapID}; }
};
inline PlayedLevel playedLevel;
inline const int& Play_StageType = playedLevel.stageType;
inline const int& Play_LevelID = playedLevel.levelID;
inline const int& Play_DailyMapID = playedLevel.dailyMapID;

// What the map shows when it enters. Whoever leads to another place of the map makes it: the start and the
// end of a level, the home screen, the way to another chapter, and a login that brings other levels.
struct ShownMap {
    int stageType = 1;                // which of the maps: a StageTypeEnum
    int levelID = 0;                  // stands in the middle; 0: the newest one
    bool needPlayLevelUnlock = false; // the way to a new level is still to be shown
    int chapter = 0;                  // whose pictures are loaded; 0: still to be done
};
inline ShownMap shownMap;
inline const int& DefaultShow_StageType = shownMap.stageType;
inline const int& DefaultShow_LevelID = shownMap.levelID;

// --- Loose values of the level that runs; its start resets them ---

inline std::map<int, int> Play_ElementTypeList; // how many of each element code its board holds
inline int Times_Reborn = 0;     // continues offered in this level, the one being prepared included
inline int Times_RebornNoAd = 0; // number of the continue offer in use; a continue by video doesn't raise it

// --- What the offers on the map know of the levels before ---

enum ChallengeResult : int { ChallengeResult_None, ChallengeResult_Won, ChallengeResult_Lost };
inline int g_ChallengeResult = ChallengeResult_None; // the last level's, from its win or lose page
