#pragma once

#include "engine/names.h"

// The last step from the popups before a level into it.

bool isLevelSceneRunning(); // they are shown for a replay

// Starts the level of gamedata/PlayedLevel.h: anew in the running level scene, which `popup` leaves first, or
// else in a new one.
void enterLevelFrom(Node* popup);
