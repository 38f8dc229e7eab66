/*
 * Reads the level documents into memory, writes some of them out again as loose files, and copies
 * the resources that no other step takes up. An empty list from readLevels() means failure, and it
 * must not be passed on to writeLevelFiles(), which divides by the number of levels.
 */
#include "pack.h"

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"

namespace fs = std::filesystem;
namespace json = engine::json;
using engine::Files;

namespace {

constexpr int kInstantLevels = 4;
constexpr int kStageFiles = 100;

bool readJson(const fs::path& file, json::Document& document) {
    return json::parse(Files::readText(file.string()), document, file.string());
}

// The text is copied into the owner's allocator, so the value does not depend on the string's
// lifetime.
json::Value copy(const std::string& text, json::Document& owner) {
    return json::Value(text.c_str(), rapidjson::SizeType(text.size()), owner.GetAllocator());
}

} // namespace

std::vector<Level> readLevels(const fs::path& folder) {
    std::vector<Level> levels;
    for (const std::string& name : Files::list(folder.string())) {
        json::Document document;
        if (fs::path(name).extension() != ".json") continue;
        // One broken document discards all levels, so that a partial list is never taken for a
        // whole one.
        if (!readJson(folder / name, document)) return {};
        Level& level = levels.emplace_back();
        level.name = fs::path(name).stem();
        level.document = json::write(document);
        for (int i = 0; i < 3; ++i) {
            // The three scores are the elements 2, 3 and 4 of the list.
            level.stars[i] = json::toInt(json::element(json::member(document, "missionLimit"), i + 2));
        }
    }
    if (levels.empty()) engine::logLine("packer: no level in %s", folder.c_str());
    return levels;
}

// Levels outside of the database: four that start at once, and those from which the developers' routine
// builds the table stageconfig.
bool writeLevelFiles(const fs::path& pack, const std::vector<Level>& levels) {
    fs::create_directories(pack / "InstantLevel");
    fs::create_directories(pack / "stagedata");
    for (int n = 1; n <= kInstantLevels; ++n) {
        // With fewer levels than files they start over: of three levels, file 4 takes (4 - 1) % 3
        // = 0, the first.
        const Level& level = levels[(n - 1) % levels.size()];
        json::Document file(rapidjson::kObjectType);
        auto& allocator = file.GetAllocator();
        // The document goes in as a string, so a reader has to parse it a second time.
        file.AddMember("data", copy(level.document, file), allocator);
        file.AddMember("star1", level.stars[0], allocator);
        file.AddMember("star2", level.stars[1], allocator);
        file.AddMember("star3", level.stars[2], allocator);
        file.AddMember("seed", "0", allocator);
        const fs::path path = pack / "InstantLevel" / ("Level_" + std::to_string(n) + ".json");
        if (!Files::write(path.string(), json::write(file))) return false;
    }
    for (int n = 1; n <= kStageFiles; ++n) {
        const fs::path path = pack / "stagedata" / ("maps" + std::to_string(n) + ".json");
        if (!Files::write(path.string(), levels[(n - 1) % levels.size()].document)) return false;
    }
    return true;
}

bool copyRest(const fs::path& resources, const fs::path& pack) {
    for (const std::string& name : Files::list(resources.string())) {
        // These folders are turned into other files, copied elsewhere or left out on purpose; a
        // new folder with a step of its own belongs here too.
        if (name == "data" || name == "levels" || name == "stages" || name == "texts" || name == "stories" ||
            name == "art")
            continue;
        std::error_code error;
        // Existing folders are merged, but a file that is already in the pack counts as an error,
        // since overwriting is not asked for.
        fs::copy(resources / name, pack / name, fs::copy_options::recursive, error);
        if (error) {
            engine::logLine("packer: %s: %s", name.c_str(), error.message().c_str());
            return false;
        }
    }
    return true;
}
