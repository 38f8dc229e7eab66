#pragma once

#include <cstdint>
#include <functional>

#include "ui/Kit.h"

// What the player is told when the phone has no room for the save.
namespace ui {

// Asked before a level, a video, an award or a purchase begins that couldn't be kept. False: the player has
// been told why it doesn't.
bool hasRoomToSave(Node* screen);

// Runs `store`, then `then`. When `store` answers false for want of room, a notice covers the screen until
// there is some, and `store` runs once more. A save that refuses for another reason holds nobody up.
void onceStored(Node* screen, std::function<bool()> store, Call then);

// Bytes that the game can still write. A test puts a full phone in its place.
extern std::function<uintmax_t()> roomLeft;

} // namespace ui
