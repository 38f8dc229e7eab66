#pragma once

// Switches for testers and designers. All are off in the game as it ships; a build with TEST_BUILD has the
// debug panel, which sets some of the others.

#ifndef TEST_BUILD
#define TEST_BUILD 0
#endif

inline int Switch_Game_Test = TEST_BUILD;
inline bool Switch_Game_Log = false;       // more lines in the log
inline bool Switch_Game_UIEdit = false;    // the layout editor
inline bool Switch_SetNewMap = false;      // the tool that places the map's level buttons
inline bool Switch_AutoPlay = false;       // levels play themselves
inline bool Switch_ForceClose_Ads = false; // no ad is loaded or shown
inline bool Switch_Game_AlwaysAds = false; // ads are shown whatever their rules say
