#include "events/minor/DataStory.h"

#include <iterator>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"

namespace json = engine::json;

std::string DataStory::textOf(const BaseDialoguesInfo& line) const {
    if (!line.text.empty()) return line.text;
    const auto text = storyTexts.find(line.id);
    return text == storyTexts.end() ? "" : text->second;
}

rapidjson::Document DataStory::readList(const std::string& fileName) {
    json::Document list;
    if (json::parse(engine::Files::readText(fileName), list, fileName) && !list.IsArray())
        engine::logLine("%s holds no list", fileName.c_str());
    if (!list.IsArray()) list.SetArray();
    return list;
}

void DataStory::loadTexts(const std::string& story, int language) {
    constexpr const char* kEndings[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

    if (language < 1 || language > std::ssize(kEndings)) language = 0;
    if (language == storyLanguage) return;
    storyLanguage = language;
    storyTexts.clear();
    if (language == 0) return;

    const json::Document list = readList(story + "_MultiLanguage_" + kEndings[language - 1] + ".json");
    for (const json::Value& entry : list.GetArray()) {
        if (!entry.IsObject() || entry.ObjectEmpty()) continue;
        const auto& [key, text] = *entry.MemberBegin();
        if (text.IsString()) storyTexts[key.GetString()] = text.GetString();
    }
}
