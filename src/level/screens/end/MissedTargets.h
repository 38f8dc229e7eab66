#pragma once

#include "ui/Kit.h"

// How a popup of a lost level shows what was missing. Heights are shares of its panel's.
struct MissedTargetsLook {
    float rowY;
    float step; // from icon to icon, in widths of one
    int countSize;
    int countOutline;
    float countScale;
    float markBelow; // in heights of the icon
    float scoreY;
    int scoreSize;
    float scoreMarkBelow;
};

// The level's targets, each with its count and a tick or a cross; or else the score, when only that fell
// short.
void showMissedTargets(ui::Ui<Node> panel, int score, const MissedTargetsLook& look);
