#pragma once

#include <functional>

#include "ui/Kit.h"

// What the player is told when the save can't be written, as on a full phone.
namespace ui {

// Asked before a level, a video or an award begins that couldn't be kept. False: the player has been told why
// it doesn't.
bool hasRoomToSave(Node* screen);

// Runs `then` as soon as `store` answers true. If that isn't at once, a notice covers the screen meanwhile.
void onceStored(Node* screen, std::function<bool()> store, Call then);

} // namespace ui
