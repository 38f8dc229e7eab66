/*
 * Loads the texts of one language into the shared table, replacing the whole of it.
 */
#include "ui/UiUtils.h"

#include "base/files.h"
#include "base/json.h"

namespace json = engine::json;

std::map<std::string, MultiLanguageData> DataMultiLanguage;
int UiUtils::CurLanguage = 0;

namespace {

constexpr const char* kSuffixes[] = {"EN", "ZH_CN", "TW", "ES", "FR", "PT", "IT", "DE", "JP", "TH"};

} // namespace

void UiUtils::refreshLanguage(Language language) {
    // Values outside EN to TH fall back to EN; kSuffixes must follow that order, with EN as 1.
    CurLanguage = language >= EN && language <= TH ? language : EN;
    const std::string file = std::string("Config_MultiLanguage_") + kSuffixes[CurLanguage - 1] + ".json";

    // Cleared before reading, so a file that can't be parsed leaves no texts of the former
    // language.
    DataMultiLanguage.clear();
    json::Document document;
    if (!json::parse(engine::Files::readText(file), document, file)) return;
    // A list of objects with one member each.
    for (size_t i = 0; i < json::size(document); ++i) {
        const json::Value& entry = json::element(document, i);
        if (!entry.IsObject() || entry.ObjectEmpty()) continue;
        const auto& text = *entry.MemberBegin();
        DataMultiLanguage[json::toText(text.name)].text = json::toText(text.value);
    }
}
