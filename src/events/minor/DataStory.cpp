/*
 * Reads the text files of a story and picks the text for a line of dialogue. loadTexts fills
 * storyTexts for one language and sets the name under which textOf searches the game's own texts,
 * so it has to run before textOf.
 */
#include "events/minor/DataStory.h"

#include <iterator>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "gamedata/Texts.h"

namespace json = engine::json;

// The line's own text wins, then the story's if it is in the game's language, then the game's. A
// story text in another language is the last resort, better than an empty box.
std::string DataStory::textOf(const BaseDialoguesInfo& line) const {
    if (!line.text.empty()) return line.text;
    const auto own = storyTexts.find(line.id);
    const bool speaks = own != storyTexts.end() && storyLanguage == Texts::CurLanguage;
    const auto common = DataMultiLanguage.find(m_name + "." + line.id);
    if (!speaks && common != DataMultiLanguage.end()) return common->second.text;
    return own == storyTexts.end() ? "" : own->second;
}

rapidjson::Document DataStory::readList(const std::string& fileName) {
    json::Document list;
    if (json::parse(engine::Files::readText(fileName), list, fileName) && !list.IsArray())
        engine::logLine("%s holds no list", fileName.c_str());
    // Whatever went wrong, callers get an array and can loop over it without a check.
    if (!list.IsArray()) list.SetArray();
    return list;
}

void DataStory::loadTexts(const std::string& story, int language) {
    constexpr const char* kEndings[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

    // Set even when the texts are loaded already, because textOf builds its keys from it.
    m_name = story;
    // Languages count from 1, so 1 reads the "EN" file and 10 the "TH" one; any other number ends
    // as 0, with no texts.
    if (language < 1 || language > std::ssize(kEndings)) language = 0;
    if (language == storyLanguage) return;
    storyLanguage = language;
    storyTexts.clear();
    if (language == 0) return;

    const json::Document list = readList(story + "_MultiLanguage_" + kEndings[language - 1] + ".json");
    for (const json::Value& entry : list.GetArray()) {
        if (!entry.IsObject() || entry.ObjectEmpty()) continue;
        // Only the first member of an entry counts: its name is the line's id, its value the text.
        const auto& [key, text] = *entry.MemberBegin();
        if (text.IsString()) storyTexts[key.GetString()] = text.GetString();
    }
}
