#include "gamedata/DataGame.h"

#include "base/settings.h"
#include "platform/PlatformInterface.h"
#include "ui/UiUtils.h"

namespace {

struct DeviceLanguage {
    const char* code;
    UiUtils::Language language;
};
constexpr DeviceLanguage kDeviceLanguages[] = {
    {"ZH-HANS", UiUtils::ZH_CN}, {"ZH-HANT", UiUtils::TW}, {"ZH", UiUtils::TW}, {"ES", UiUtils::ES},
    {"FR", UiUtils::FR},         {"PT", UiUtils::PT},      {"IT", UiUtils::IT}, {"DE", UiUtils::DE},
    {"JA", UiUtils::JP},         {"TH", UiUtils::TH},
};

UiUtils::Language languageOfDevice() {
    const std::string code = PlatformInterface::getLanguage();
    for (const DeviceLanguage& entry : kDeviceLanguages) {
        if (code == entry.code) return entry.language;
    }
    return UiUtils::EN;
}

} // namespace

void CDataGame::loadMultiLanguageConfig() {
    const int chosen = engine::Settings::getInt("SelectLanguageKey");
    UiUtils::refreshLanguage(chosen != 0 ? UiUtils::Language(chosen) : languageOfDevice());
}
