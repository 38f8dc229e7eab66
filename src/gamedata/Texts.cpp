#include "gamedata/Texts.h"

#include "base/files.h"
#include "base/json.h"
#include "base/utf.h"
#include "core/text/Text.h"

namespace json = engine::json;

std::map<std::string, MultiLanguageData> DataMultiLanguage;
int Texts::CurLanguage = 0;

namespace {

constexpr const char* kSuffixes[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

} // namespace

void Texts::refreshLanguage(Language language) {
    CurLanguage = language >= EN && language <= TH ? language : EN;
    engine::writesJapanese = CurLanguage == JP;
    const std::string file = std::string("Config_MultiLanguage_") + kSuffixes[CurLanguage - 1] + ".json";

    DataMultiLanguage.clear();
    json::Document document;
    if (!json::parse(engine::Files::readText(file), document, file)) return;
    // A list of objects with one member each.
    for (const json::Value& entry : json::elements(document)) {
        if (!entry.IsObject() || entry.ObjectEmpty()) continue;
        const auto& text = *entry.MemberBegin();
        DataMultiLanguage[json::toText(text.name)].text =
            dk::replace_all_distinct(json::toText(text.value), "\\n", "\n");
    }
}

std::string Texts::int2String(int number) {
    std::string text = std::to_string(number);
    const int sign = number < 0 ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > sign; at -= 3)
        text.insert(static_cast<size_t>(at), ",");
    return text;
}
