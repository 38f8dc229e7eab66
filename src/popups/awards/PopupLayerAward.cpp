/*
 * Previews an award in a small panel, with a box picture, the goods in a row and a description if
 * there is one. The pieces get layout names first and are placed together by applyLayout. The
 * panel grows from scale 0 and shrinks back to it on leaving.
 */
#include "popups/awards/PopupLayerAward.h"

#include <algorithm>

#include "ui/awards/AwardRows.h"

using namespace ui;

namespace {

constexpr float kSeconds = 0.3f, kWidestRow = 820;

} // namespace

bool PopupLayerAward::init(const std::string& award, int boxType, const std::string& description) {
    const auto panel = makeFrame({.name = "PopupLayerAward",
                                  .sheet = "popup_award_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "popup_award_sweet"});
    m_hideSideButtons = false;
    m_openSoundId = kNoSound;

    // A type out of range gets the nearest picture: 0 shows the first, 7 the fourth.
    panel.picture(filled("popup_award_icon%d.png", std::clamp(boxType, 1, 4))).layout("boxSprite");
    const auto row = panel.add(UIAwardHorizontal::create(award)).layout("uiAwardHorizontal");
    makeCloseButton().named("closeButton").layout("closeButton");
    panel.field(plain(description), {.font = Font_TTF_FZCY, .size = 55}, {680, 150}, 38)
        .layout("describeLabel")
        .shown(!description.empty());
    applyLayout("PopupLayerAward");
    // Has to follow applyLayout, because the row's current scale goes into the fit; taken earlier,
    // it would miss any scale the layout sets.
    row.fit(kWidestRow, row->scale());
    intoAnimate();
    return true;
}

void PopupLayerAward::intoAnimate(Call then) {
    m_panel.scale(0);
    intoWith(ease(BackOut, scaleTo(kSeconds, 1)), std::move(then));
}

void PopupLayerAward::outAnimate(Call then) {
    outWith(ease(BackIn, scaleTo(kSeconds, 0)), std::move(then));
}
