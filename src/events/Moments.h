#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

enum StageTypeEnum : int;
enum StatisticTypeEnum : int;

// What the moments of a level tell the events of all families. The order within a moment is behaviour. They
// stand here as a level meets them; but for the first, they are about the level of gamedata/PlayedLevel.h.
namespace Moments {

// --- The start ---

void levelChosen(StageTypeEnum type, int level); // the player has pressed the start button
void boardBuilt();                               // before the HUD, which asks what the level collects
void levelStarts();
void targetsShown(); // never for a level that only asks for a score

// What treat, balloon and offline steps bring into the level, in this order: "Goods_1" are colour pieces,
// "Goods_2" single moves, "Goods_9" bombs and "Goods_10" line pieces. Once, at the player's first turn.
using StartGoods = std::vector<std::pair<std::string, int>>;
StartGoods firstTurn();

void statisticsGathered(const std::map<StatisticTypeEnum, int>& counts); // in one frame

// --- The end. Those of a win belong into the transaction that stores it ---

void gameOver(); // won or lost, before all below

void mapLevelWon(int stars, bool firstTime); // after the save has completed it, and with what that answered
bool nineLevelWon(int stars, int score);     // true: the garden has a new level to unlock
void endlessLevelWon(int stars);
void anyLevelWon(); // after one of the three, and for the other kinds too

// What the bonus has added to that win. New: the first one of a map level, or an endless one.
void bonusOver(int starsBefore, int stars, int score, bool isNew);

void giveUp();    // in a warning, and again before the popup of the loss: twice does no harm
void levelLost(); // that popup opens

} // namespace Moments
