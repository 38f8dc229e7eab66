#pragma once

#include <string>
#include <utility>
#include <vector>

// Helpers that all screens and the player's data share: names of pictures, lists, the account on
// this device. Static functions only; one source file for each subject.
class SorbelMatchCommon {
public:
    // --- Lists of pairs as the configuration and the save write them: "1=3+2=0" ---

    // Appends the pairs of `text` to `out`; a number that can't be read is 0, an item without the
    // inner separator is an empty pair.
    static void parseConfigData(std::string text, std::vector<std::pair<int, int>>& out, std::string itemSep,
                                std::string kvSep);
    static void parseConfigData(std::string text, std::vector<std::pair<std::string, std::string>>& out,
                                std::string itemSep, std::string kvSep);
    static void parseConfigData(std::string text, std::vector<std::pair<std::string, int>>& out,
                                std::string itemSep, std::string kvSep);

    static std::string wrapConfigData(const std::vector<std::pair<int, int>>& pairs, std::string itemSep,
                                      std::string kvSep);
    static std::string wrapConfigData(const std::vector<std::pair<std::string, int>>& pairs,
                                      std::string itemSep, std::string kvSep);
};
