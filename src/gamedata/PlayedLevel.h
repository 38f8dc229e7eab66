#pragma once

#include <map>

// The level that is played or about to be: set when it is opened, read by everything that happens in it.
inline int Play_StageType = 1; // a StageTypeEnum
inline int Play_LevelID = 1;
inline int Play_DailyMapID = 1;                 // of a daily challenge
inline std::map<int, int> Play_ElementTypeList; // how many of each element code its board holds

// What the map scene shows when it enters.
inline int DefaultShow_StageType = 1; // which of the maps: a StageTypeEnum
inline int DefaultShow_LevelID = 0;   // 0: the highest unlocked one

inline int Times_Reborn = 0;     // continues offered in this level, the one being prepared included
inline int Times_RebornNoAd = 0; // number of the continue offer in use; a continue by video doesn't raise it

// What the offers on the map know of the levels before.
enum ChallengeResult : int { ChallengeResult_None, ChallengeResult_Won, ChallengeResult_Lost };
inline int g_ChallengeResult = ChallengeResult_None; // of the last level
inline int ControlRechargetPost = 0;                 // losses since the map last thought of an offer
