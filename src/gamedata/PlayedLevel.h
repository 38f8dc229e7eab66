#pragma once

// The level that is played or about to be: set when it is opened, read by everything that happens in it.
inline int Play_StageType = 1; // a StageTypeEnum
inline int Play_LevelID = 1;
inline int Play_DailyMapID = 1; // of a daily challenge
