/*
 * Shows a title, the granted goods and an OK button in a small panel. The button calls layerClose,
 * and outAnimate supplies the way out.
 */
#include "popups/awards/PopupLayerReward.h"

#include "ui/awards/AwardRows.h"

using namespace ui;

bool PopupLayerReward::init(const std::string& title, const std::string& award) {
    constexpr float kRoom = 790;
    makeFrame({.name = "PopupLayerReward", .panel = "single/game_reward_img_prize.png"});
    resourceLoad("", "game_reward_img_prize.webp");
    setNeedNotificationWhenExit(false);
    m_openSoundId = kNoSound;

    const float middle = m_panel->contentSize().width / 2;
    // A long title is first wrapped at the 790 that the goods may fill too, then fitted to its
    // limit.
    makeTitle(plain(title), {.font = Font_TTF_FZCY, .size = 45})->setMaxLineWidth(kRoom);
    m_title.fit(UiUtils::TitleLongLimit).at(middle, 620);
    m_panel.add(UIAwardHorizontal::create(award)).named("awardUI").fit(kRoom).at(middle, 450);
    m_panel.button("common_btn_green_1.png", [this] { layerClose(); })
        .title("currency_ok", kButtonText, {242, 90})
        .named("claimBtn")
        .at(middle, 160);

    m_panel.scale(0);
    intoWith(scaleTo(0.2f, 1));
    return true;
}

void PopupLayerReward::outAnimate(Call then) {
    // Swells to 1.1 before it collapses, 0.3 s in all.
    outWith(steps({scaleTo(0.15f, 1.1f), scaleTo(0.15f, 0)}), std::move(then));
}
