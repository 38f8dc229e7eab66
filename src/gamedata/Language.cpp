/*
 * Sets the language of the texts: the player's stored choice if there is one, otherwise that of
 * the device, with English as the fallback.
 */
#include "gamedata/DataGame.h"

#include "base/settings.h"
#include "gamedata/Texts.h"
#include "platform/PlatformInterface.h"

namespace {

struct DeviceLanguage {
    const char* code;
    Texts::Language language;
};
constexpr DeviceLanguage kDeviceLanguages[] = {
    {"ZH-HANS", Texts::ZH_CN}, {"ZH-HANT", Texts::TW}, {"ZH", Texts::TW}, {"ES", Texts::ES},
    {"FR", Texts::FR},         {"PT", Texts::PT},      {"IT", Texts::IT}, {"DE", Texts::DE},
    {"JA", Texts::JP},         {"TH", Texts::TH},
};

Texts::Language languageOfDevice() {
    const std::string code = PlatformInterface::getLanguage();
    for (const DeviceLanguage& entry : kDeviceLanguages) {
        // The whole code has to match, in upper case, so "ES-MX" or "es" would end in English.
        if (code == entry.code) return entry.language;
    }
    return Texts::EN;
}

} // namespace

void CDataGame::loadMultiLanguageConfig() {
    // 0 counts as no choice, so a language with that value can't be chosen through this setting.
    const int chosen = engine::Settings::getInt("SelectLanguageKey");
    Texts::refreshLanguage(chosen != 0 ? Texts::Language(chosen) : languageOfDevice());
}
