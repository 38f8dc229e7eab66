#pragma once

#include "core/PopupLayerEnum.h"
#include "engine/names.h"
#include "gamedata/ConfigRecords.h"

// What the maps and the overlay open over the map. Nothing happens while the map is not on the screen.

void showOnMap(PopupLayerEnum type);
void addToMap(Node* popup);
void openLevelOnMap(int level, StageTypeEnum type); // the pre-level popup

// The pre-level popup of the current endless level, or why it can't be played: it needs a newer app, or the
// downloaded list doesn't reach that far.
void openEndlessLevelOnMap();

void showPopupsDueOnMap(bool afterNewLevel); // the chain of the map's entry
