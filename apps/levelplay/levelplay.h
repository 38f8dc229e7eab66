#pragma once

#include "level/play/LevelPlayer.h"

#include <cstdint>
#include <string>
#include <vector>

struct Options {
    std::vector<std::string> documents;
    uint64_t seed = 1;
    std::string swaps; // a file, or "-" for the terminal
    std::string tuning;
    bool playsItself = false;
    bool messages = false;
    bool bench = false;
    int games = 0;
    LevelPlayer::Skill skill = LevelPlayer::Skill::Good;
    int tune = 0;
};

inline constexpr const char* LevelFolder = "resources/levels/";

std::string readDocument(const std::string& path);
std::vector<std::string> listLevels(); // paths, in the order of their names

// Turn by turn, on the terminal: TurnByTurn.cpp
int playOnce(const Options& options);
int playByHand(const Options& options);

// Many games: Measure.cpp
int playGames(const Options& options);
int bench(const Options& options);
int tune(const Options& options);

int64_t allocationCount(); // since the start: Allocations.cpp
