#pragma once

// The pieces of the stage on which an award is presented. Each is made on a parent, for the caller to place.

#include "engine/widgets/check_box.h"
#include "ui/Kit.h"

class ControlResourceLayer;

namespace ui {

Ui<Skeleton> stageLight(const Parent& parent); // hidden until it is lit
void lightUp(Skeleton* light);

// "titleSprite". The left half is returned; it carries the right one and the title, and its place is the
// seam.
Ui<Sprite> stageRibbon(const Parent& parent);
ActionInterval* ribbonPulse(); // for ever

// The word "Claim" over a sparkle, in the middle of a button or on an empty node. Returns the word.
Ui<Label> claimPrompt(const Parent& holder);

// A closed gift box that breathes: 1 to 9 are wrapped ones, 10 to 19 cubes. Its texture leaves with the
// screen.
constexpr int kFirstCube = 10;
Ui<Skeleton> stageBox(const Parent& parent, int kind);
void boxSparks(const Parent& parent, Vec2 box, float puffAbove, int z); // when it bursts open

// The map's gift box falls into the middle of the screen, opens, and is gone once `opened` has been called.
Ui<Skeleton> dropGiftBox(ControlResourceLayer* screen, Call opened);

// "shareCheckBox" with its caption; ticked for a player who is bound to Facebook.
Ui<engine::CheckBox> shareCheckBox(const Parent& parent);
bool mayOfferSharing();  // not to those bound to another network
bool sharingIsOffered(); // and only on a store channel with Facebook

void growIn(Node* node, float after, float seconds); // from nothing to scale 1

} // namespace ui
