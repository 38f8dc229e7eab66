#pragma once

// Which of the two scenes with the player's progress is on the screen. Each scene sets its own when it
// enters and clears it when it leaves.
inline bool G_SceneInStage = false; // the map
inline bool G_SceneInGame = false;  // a level

inline bool G_HadEnterGame = false; // the home scene has been shown since the start

inline int festivalStyel = 0; // 1 in a build whose pack has the festive pictures
