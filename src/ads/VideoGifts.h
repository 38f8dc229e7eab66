#pragma once

#include <string>

enum class AwardVideoPTType;

// What the videos of the daily gifts earn, and how a watched video is told to the statistics. Screens hand
// these to the ad controller as a video's reward, so they run also when the screen has gone.
namespace VideoGifts {

void countVideo();                     // one more in the player's life, with its milestones
void logVideo(AwardVideoPTType where); // in the game's own event log

// The gift before a level: 1 to 3, for a draw from 0 to 99.
int levelStartGiftFor(int draw);
int drawLevelStartGift(); // and keeps its goods for the next level's first turn

void doubleCheckIn(const std::string& award);
void grantShopEnergy(); // the energy shop's one unit, and the pause after it

// The free rewards, which the server books and its reply grants.
void claimFreeEnergy();
void claimFreeGold();
void loadVideoEnergyCD(); // the pause after an energy video outlasts a restart and a new rule

} // namespace VideoGifts
