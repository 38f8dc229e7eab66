#pragma once

#include <filesystem>
#include <string>
#include <vector>

// A document of resources/stages with the star scores of its "missionLimit".
struct Level {
    std::string name;     // of the file, without its ending
    std::string document; // compact
    int stars[3] = {};
};

// Each answers false, with a line in the log, when a source is missing or broken.
std::vector<Level> readLevels(const std::filesystem::path& folder); // in the order of their names
bool writeSaveTemplate(const std::filesystem::path& sql);
bool writeConfiguration(const std::filesystem::path& sqlFolder, const std::vector<Level>& levels);
bool writeLevelFiles(const std::filesystem::path& pack, const std::vector<Level>& levels);
bool writeTexts(const std::filesystem::path& folder, const std::filesystem::path& pack);
bool copyRest(const std::filesystem::path& resources, const std::filesystem::path& pack);
