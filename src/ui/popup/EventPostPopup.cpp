/*
 * Builds an announcement from a Post, slides it in and lets a countdown close it when the event's
 * time is up.
 */
#include "ui/popup/EventPostPopup.h"

#include "ui/widgets/TextWell.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

void EventPostPopup::showPost(const Post& post) {
    const auto panel = makeFrame({.name = post.name,
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel",
                                  .title = post.title,
                                  .titleAt{535, 1655},
                                  .closeName = "closeBtn",
                                  .closeAt{975, 1625}});
    const auto time =
        countdownPanel(panel).at(516, 1450).label(plain(""), kCountdownText.sized(72)).at(250, 50);
    panel.picture(post.picture).at(530, 940);
    textWell(panel, {720, 160})
        .at(panel->contentSize().width / 2, 400)
        .field(post.words, {.shadow{0x963100FF, -10}}, {660, 300})
        .centred();
    // The click runs post.start and nothing else, so closing the popup is left to that call.
    panel.button("common_btn_green_1.png", post.start)
        .title(post.buttonTitle, post.buttonStyle, {242, 90})
        .named("startBtn")
        .at(515, 200);

    intoAnimate();
    // The time label was made empty; the countdown fills it from timeLeft.
    countdown(time, {.left = post.timeLeft, .atZero = [this] { layerClose(); }});
}
