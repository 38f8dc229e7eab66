/*
 * Merges the text files of each language into one table and writes it as a list for the game, with
 * further files for the lines of stories. English is read first because its texts fill the gaps of
 * the other tables. A broken file or two different texts for one key make writeTexts() fail, while
 * a missing translation is merely logged.
 */
#include "pack.h"

#include <algorithm>
#include <map>
#include <optional>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"

namespace fs = std::filesystem;
namespace json = engine::json;
using engine::Files;

namespace {

constexpr const char* kLanguages[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

struct Text {
    std::string text, file;
};
using Table = std::map<std::string, Text>;

// All files of one language. Two may have a key, as long as they agree on its text.
std::optional<Table> readLanguage(const fs::path& folder) {
    Table table;
    bool agreed = true;
    for (const std::string& name : Files::list(folder.string())) {
        const std::string file = folder / name;
        json::Document document;
        if (!json::parse(Files::readText(file), document, file) || !document.IsObject()) return {};
        for (const auto& [key, value] : document.GetObject()) {
            const Text text{json::toText(value), file};
            // emplace() keeps an entry that is already there, so this is the first text seen for
            // the key, or the one just added. Both a new key and a repeated equal text pass the
            // next test.
            const auto& [known, first] = *table.emplace(json::toText(key), text).first;
            if (first.text == text.text) continue;
            engine::logLine("%s: \"%s\" has another text in %s", file.c_str(), known.c_str(),
                            first.file.c_str());
            // Reading goes on, so that one run reports all conflicts of the language.
            agreed = false;
        }
    }
    return agreed ? std::optional(table) : std::nullopt;
}

// The game reads a list with one member per object.
std::string toFile(const Table& table) {
    json::Document list(rapidjson::kArrayType);
    for (const auto& [key, text] : table) {
        json::Value entry(rapidjson::kObjectType);
        // StringRef does not copy, so the table must stay unchanged until the list is written
        // below.
        entry.AddMember(rapidjson::StringRef(key.c_str()), rapidjson::StringRef(text.text.c_str()),
                        list.GetAllocator());
        list.PushBack(entry, list.GetAllocator());
    }
    return json::write(list);
}

// "StoryGarden.1_1" is line 1_1 of that story, whose lines have a file of their own besides.
bool writeStories(const Table& table, const std::string& language, const fs::path& pack) {
    std::map<std::string, Table> stories;
    for (const auto& [key, text] : table)
        if (const size_t dot = key.find('.'); key.starts_with("Story") && dot != std::string::npos)
            stories[key.substr(0, dot)][key.substr(dot + 1)] = text;
    return std::ranges::all_of(stories, [&](const auto& story) {
        const std::string file = pack / (story.first + "_MultiLanguage_" + language + ".json");
        return Files::write(file, toFile(story.second));
    });
}

// The game shows these in English.
void tellWhatLacks(const std::string& language, const Table& table, const Table& english) {
    std::string lacking;
    for (const auto& [key, text] : english)
        if (!table.contains(key)) lacking += " " + key;
    if (!lacking.empty()) engine::logLine("texts: %s lacks%s", language.c_str(), lacking.c_str());
}

} // namespace

bool writeTexts(const fs::path& folder, const fs::path& pack) {
    const std::optional<Table> english = readLanguage(folder / "EN");
    if (!english) return false;
    for (const std::string language : kLanguages) {
        std::optional<Table> table = readLanguage(folder / language);
        if (!table) return false;
        // This must come before the insertion, after which nothing would be lacking.
        tellWhatLacks(language, *table, *english);
        // insert() leaves existing keys alone, so translations win over English. The stories are
        // taken from the filled table and have no gaps either.
        table->insert(english->begin(), english->end());
        const std::string file = pack / ("Config_MultiLanguage_" + language + ".json");
        if (!Files::write(file, toFile(*table)) || !writeStories(*table, language, pack)) return false;
    }
    return true;
}
