#pragma once

#include <map>
#include <string>
#include <vector>

// The tuning values of the board: rule variants, durations, speeds, scores. They are read once, before
// the first level, and only read from then on. Tuning.inc is the one table of them.

#define TUNING_MODEL(type, variable, key, builtIn, shippedA, shippedB) inline type variable = builtIn;
#define TUNING_MODEL_A(type, variable, key, builtIn, shippedA) inline type variable = builtIn;
#define TUNING(type, variable, key, builtIn, shipped) inline type variable = builtIn;
#include "board/config/Tuning.inc"

// The cells that bombs hit, as offsets from their own: column, row, column, row...
inline std::vector<int> Cof_Match_Bomb_Range;
inline std::vector<int> Cof_Match_BombWithBomb_Range;
// Seconds that the level driver waits after a mission of this MissionTypeEnum is complete.
inline std::map<int, float> Cof_CompleteMissionDelayTimeInfo;
// The weight of each PiecesEffectType when remaining moves turn into specials.
inline std::map<int, int> Cof_StepToEffectWeight;

// Reads the document "MatchThreeConfig.yaml". A value that is missing or wrong is logged and taken from
// the shipped ones; false when there was any.
bool Cof_SetConfigData(const std::string& text);

// The values that the game ships with, without a document: for tools and tests.
void Cof_SetShippedConfig();
