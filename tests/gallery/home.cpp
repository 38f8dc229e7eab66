/*
 * Adds the rows of the home scene, once without an account and once for each of three networks,
 * and of the two consent popups.
 */
#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "storage/PlayerInfo.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

auto home(std::optional<SocialType> bound) {
    return [bound](Game& game) {
        engine::Settings::setDouble("RecordLoginPostTime", Common::Time::GetCurrentInSec());
        game.toHome();
        // The account is bound when the home scene is already up, so the 2 seconds below also give
        // the scene time to show it.
        if (bound) {
            game.save().setConnetedServer(*bound, true);
            game.save().getPlayerInfo().social_id = "4711";
        }
        game.run(2);
    };
}

const Rows kRows{
    {"home_unbound", {}, home({})},
    {"home_facebook", {}, home(SocialType_Facebook)},
    {"home_apple", {}, home(SocialType_Apple)},
    {"home_wechat", {}, home(SocialType_Wechat)},
    {"consent_short", {}, [](Game& game) { game.open(PopupLayerEnum_LicenseNew); }},
    {"consent_full",
     {},
     [](Game& game) { game.open(PopupLayerEnum_License); },
     [](Game& game) { game.tap("acceptButton"); }},
};

} // namespace
} // namespace gallery
