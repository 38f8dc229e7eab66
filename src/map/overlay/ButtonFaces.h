#pragma once

#include "map/overlay/SideButton.h"

// The side buttons that show more than a row of the table can say: its `dress` and `update` functions.
namespace overlay {

void dressShare(SideButton& side);
void dressEndlessTreasure(SideButton& side);
void dressPiggyBank(SideButton& side);
void dressSorbelPass(SideButton& side);
void dressSorbelCup(SideButton& side);

void updateSorbelTreatIcon(SideButton& side);
void updatePiggyBank(SideButton& side);
void updateCooking(SideButton& side);
void updateJigsaw(SideButton& side);
void updateChase(SideButton& side);
void updateEndlessTreasure(SideButton& side);
void updateSorbelPass(SideButton& side);
void updateSorbelCup(SideButton& side);

// The emblems' own nodes, which bounce when points land in them.
inline constexpr char kPassEmblem[] = "ndSorbelPass", kCupEmblem[] = "ndSorbelCup";

engine::ProgressSprite* passRing(const SideButton& pass);
int passLevelNeed(int level);               // at least 1
float passRingPercent(int score, int need); // the ring's ends lie under the plate

} // namespace overlay
