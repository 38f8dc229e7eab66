/*
 * Fills the global text table for one language and writes whole numbers with commas.
 * refreshLanguage() empties the table, reads English, then lays the chosen language over it, so a
 * key without a translation still shows English.
 */
#include "gamedata/Texts.h"

#include "base/files.h"
#include "base/json.h"
#include "base/utf.h"
#include "core/text/Text.h"

namespace json = engine::json;

std::map<std::string, MultiLanguageData> DataMultiLanguage;
int Texts::CurLanguage = 0;

namespace {

// In the order of Texts::Language, which starts at 1: DE is 8 and finds its suffix at index 7.
constexpr const char* kSuffixes[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

// A list of objects with one member each. What is empty or can't be read leaves the text that is there.
void readTexts(int language) {
    const std::string file = std::string("Config_MultiLanguage_") + kSuffixes[language - 1] + ".json";
    json::Document document;
    if (!json::parse(engine::Files::readText(file), document, file)) return;
    for (const json::Value& entry : json::elements(document)) {
        if (!entry.IsObject() || entry.ObjectEmpty()) continue;
        const auto& member = *entry.MemberBegin();
        const std::string text = dk::replace_all_distinct(json::toText(member.value), "\\n", "\n");
        if (!text.empty()) DataMultiLanguage[json::toText(member.name)].text = text;
    }
}

} // namespace

void Texts::refreshLanguage(Language language) {
    CurLanguage = language >= EN && language <= TH ? language : EN;
    engine::writesJapanese = CurLanguage == JP;
    DataMultiLanguage.clear();
    readTexts(EN);
    if (CurLanguage != EN) readTexts(CurLanguage);
}

std::string Texts::int2String(int number) {
    std::string text = std::to_string(number);
    const int sign = number < 0 ? 1 : 0;
    // Stops before the sign: "-123" starts at 1 and gets no comma, "-1234567" gets them at 5 and
    // 2.
    for (int at = static_cast<int>(text.size()) - 3; at > sign; at -= 3)
        text.insert(static_cast<size_t>(at), ",");
    return text;
}
