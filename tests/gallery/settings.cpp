#include "core/PopupLayerEnum.h"
#include "gamedata/AppRecords.h"
#include "platform/PlatformInterface.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

auto popup(PopupLayerEnum type, const char* thenTap = nullptr, int channel = IapChannel::GooglePlay) {
    return [=](Game& game) {
        G_IapChannel = channel;
        game.open(type);
        if (thenTap) game.tap(thenTap);
    };
}

auto forceUpdate(int mode) {
    return [mode](Game& game) {
        DataForceUpdate.mode = mode;
        game.open(PopupLayerEnum_ForceUpdate);
    };
}

auto tapping(const char* name) {
    return [name](Game& game) { game.tap(name); };
}

void speakFrench(Game& game) {
    game.open(PopupLayerEnum_SettingStage);
    game.tap("btnLanguage", 1.5);
    game.tap("language_text_fr", 1.5);
}

const Rows kRows{
    {"settings_main", {}, popup(PopupLayerEnum_SettingStage)},
    {"settings_with_deletion", {}, popup(PopupLayerEnum_SettingStage, "musicSwitch", IapChannel::AppStore)},
    {"settings_partner", {}, popup(PopupLayerEnum_SettingStage, nullptr, IapChannel::TaVik)},
    {"settings_help", {}, popup(PopupLayerEnum_SettingStage, "m_btnHowto")},
    {"settings_language", {}, popup(PopupLayerEnum_Language)},
    {"settings_in_french", {}, speakFrench},
    {"system_quit", {}, popup(PopupLayerEnum_ExitGame)},
    {"system_rate", {}, popup(PopupLayerEnum_Rate)},
    {"system_rate_gift", {}, popup(PopupLayerEnum_Rate, nullptr, IapChannel::TaVik)},
    {"system_fan_page", {}, popup(PopupLayerEnum_FanPagePost)},
    {"system_tracking", {}, popup(PopupLayerEnum_AppTrackingTransparency), tapping("btnContinue")},
    {"system_update", {}, popup(PopupLayerEnum_VersionUpdate)},
    {"system_update_advised", {}, forceUpdate(StrDataForceUpdate::Tips), tapping("closeBtn")},
    {"system_update_forced", {}, forceUpdate(StrDataForceUpdate::Force), noWayOut},
};

} // namespace
} // namespace gallery
