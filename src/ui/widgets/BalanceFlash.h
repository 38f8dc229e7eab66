#pragma once

#include "ui/Kit.h"

struct BalanceFlash {
    float scale = 1; // of the number, unless it gets too wide
    float widest = 1000;
    int firstFrame = 12; // of 28; 1: the long one
    Vec2 at{0.5f, 0.5f}; // the flash; the sparks are centred
    float sparksScale = 1;
};

// A balance that is told anew: its number is away while a flash plays over `box`, and pops back among sparks.
void flashBalance(ui::Ui<Node> box, ui::Ui<ui::Label> count, const BalanceFlash& look = {});
