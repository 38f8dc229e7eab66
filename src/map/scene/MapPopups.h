#pragma once

#include <string>

#include "engine/names.h"
#include "gamedata/ConfigRecords.h"

enum PopupLayerEnum : int;
enum ShareDialogEnum : int;

// What the maps and the overlay open over the map. Nothing happens while the map is not on the screen.

void showOnMap(PopupLayerEnum type);
void addToMap(Node* popup);
void openLevelOnMap(int level, StageTypeEnum type); // the pre-level popup
void openNewestLevelOnMap(); // that of the level to play next; waiting popups are dropped

// An award that has been granted, over the whole screen. Stores that allow it offer to share the news.
void showAwardOnMap(const std::string& award, ShareDialogEnum share, bool worthSharing = true);

// False when the current endless level can't be played, after showing why: it needs a newer app, or the
// downloaded list doesn't reach that far.
bool passEndlessGate();
void openEndlessLevelOnMap(); // its pre-level popup, behind that gate

void showPopupsDueOnMap(bool afterNewLevel); // the chain of the map's entry
