#pragma once

#include "ui/Kit.h"

// For a player who has never connected: the button under a level's ranking moves up, and gets a badge with
// the gold that connecting earns and a hint so far below it.
void offerConnectReward(ui::Ui<Node> button, float hintBelow);
