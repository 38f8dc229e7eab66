/*
 * Lists pictures of login, account, ranking and the screens for minors. Most rows only open a
 * popup and perhaps tap through it; others put answers or records in place first, as the popups
 * are to show those. Rows with a fourth entry say themselves how they are closed, and the rest
 * leave that to the gallery test.
 */
#include "core/PopupLayerEnum.h"
#include "core/Screens.h"
#include "gamedata/AppRecords.h"
#include "social/AntiAddictionManager.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

// The taps are made in order, so a later one may name something that an earlier one has brought
// up, as ranking_friends does with the button inside SocialLoginLayer. The lambda keeps its own
// copy of the list.
auto popup(PopupLayerEnum type, std::vector<const char*> taps = {}) {
    return [=](Game& game) {
        game.open(type);
        for (const char* name : taps)
            game.tap(name, 2.5);
    };
}

auto overlay(SocialLoginState state) {
    return [state](Game& game) {
        screens().showSocialLoginLayer(state);
        game.run(1);
    };
}

void oddRanking(Game& game) {
    // Each row strains something else: a name of 200 wide letters with numbers just below the
    // limit of a signed 32-bit integer (2,147,483,647), then quotes, an ampersand and %s that must
    // come out as plain text, then a picture name that isn't packed, an empty one, and a long name
    // in Japanese.
    DataWorldRank.rankLists[0] = {
        {std::string(200, 'W'), "head_icon_99.png", 2'000'000'000, 2'000'000'000, true},
        {"\"Tom\" & 'Jerry' 🎉%s", "head_icon_2.png", 900, 12, false},
        {"🎉 👍🏽", "not packed", 800, 0, false},
        {"A name of many words that goes on and on and on and on", "", 700, 0, true},
        {"名前がとても長いプレイヤーです", "head_icon_4.png", 600, 0, false}};
    // One place after the five rows above, so none of them is the player's own.
    DataWorldRank.selfRanks[0] = 6;
    game.open(PopupLayerEnum_WorldRank);
}

auto forMinor(PopupLayerEnum type) {
    return [type](Game& game) {
        // Set before opening, so that the popup finds them. Both allowances are partly used: 1675
        // of 5400 in time and 15000 of 20000 in money.
        AntiAddictionManager::getInstance()->setAnswers(
            {.userType = 1, .maxTime = 5400, .leftTime = 3725, .maxAmount = 20000, .leftAmount = 5000});
        game.open(type);
    };
}

auto registered(bool ok, double thenSeconds) {
    return [=](Game& game) {
        // forMinor returns a function, which is called at once: the form has to be open before the
        // answer to it arrives.
        forMinor(PopupLayerEnum_AntiAddictionRegist)(game);
        AntiAddictionManager::getInstance()->Callback_regist(ok);
        game.run(thenSeconds);
    };
}

void confirm(Game& game) {
    game.tap("confirmBtn");
}

// A refused registration is closed as the untouched form is, while a confirmed one leads on to
// btnLogin and needs the longer wait of 2 seconds.
const Rows kRows{
    {"login_offer", {}, popup(PopupLayerEnum_SocialLogin)},
    {"login_connecting", {}, overlay(SocialLoginState_Connecting), noWayOut},
    {"login_success", {}, overlay(SocialLoginState_Success)},
    {"login_lost", {}, overlay(SocialLoginState_ConnectionLost)},
    {"login_disconnected", {}, overlay(SocialLoginState_Disconnected)},
    {"login_invitation", {}, popup(PopupLayerEnum_LoginPost)},
    {"login_logout", {}, popup(PopupLayerEnum_LogoutConfirm)},
    {"login_share", {}, popup(PopupLayerEnum_Share)},
    {"login_like_us", {}, popup(PopupLayerEnum_CompleteLevelTips)},
    {"account_profile", {}, popup(PopupLayerEnum_SettingPlayerInfo)},
    {"account_feedback", {}, popup(PopupLayerEnum_Feedback, {"submitBtn"})},
    {"account_delete_warning", {}, popup(PopupLayerEnum_DeleteAccountTip)},
    {"account_delete_confirm", {}, popup(PopupLayerEnum_DeleteAccountConfirm)},
    {"ranking_world", {.level = 40}, popup(PopupLayerEnum_WorldRank)},
    {"ranking_stars", {.level = 140, .events = {"pass"}}, popup(PopupLayerEnum_WorldRank, {"pageButton_1"})},
    {"ranking_odd_names", {.level = 40, .events = {"pass"}}, oddRanking},
    {"ranking_no_friends", {.level = 40}, popup(PopupLayerEnum_WorldRank, {"typeButton_1"})},
    {"ranking_friends",
     {.level = 40},
     popup(PopupLayerEnum_WorldRank, {"typeButton_1", "connectButton", "SocialLoginLayer/confirmBtn"})},
    {"minors_form", {}, forMinor(PopupLayerEnum_AntiAddictionRegist), noWayOut},
    {"minors_form_refused", {}, registered(false, 0.5), noWayOut},
    {"minors_form_confirm", {}, registered(true, 2), [](Game& game) { game.tap("btnLogin"); }},
    {"minors_time_left", {}, forMinor(PopupLayerEnum_AntiAddictionAfterLogin), confirm},
    {"minors_time_over", {}, forMinor(PopupLayerEnum_AntiAddictionTimeOut), confirm},
    {"minors_spending", {}, forMinor(PopupLayerEnum_AntiAddictionBeforePurchase)},
};

} // namespace
} // namespace gallery
