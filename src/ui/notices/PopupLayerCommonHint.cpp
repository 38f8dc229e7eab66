/*
 * Puts a text on a panel in the middle of the screen and slides that panel in and out.
 * appearWaitAndDisappear runs the whole course by itself, while after the other two ways in the
 * panel stays until one of the disappear methods is called. Both ways out end by taking the layer
 * off its parent.
 */
#include "ui/notices/PopupLayerCommonHint.h"

using namespace ui;

namespace {

constexpr Size kTextMargins{120, 100};
constexpr float kFadingSeconds = 0.448f;

} // namespace

bool PopupLayerCommonHint::init(const Text& text, const TextStyle& style) {
    setName("PopupLayerCommonHint");
    m_panel = Ui{this}.picture("single/target_bg.png").at(VisibleRect::center());
    m_panel.picture("new_scene_target_field.png").centred();
    const Size size = m_panel->contentSize();
    const Size box{size.width - kTextMargins.width, size.height - kTextMargins.height};
    m_txt = m_panel.field(text, style, box, style.size / 2).centred();
    return true;
}

Vec2 PopupLayerCommonHint::aboveScreen() const {
    return VisibleRect::top() + Vec2{0, m_panel->contentSize().height / 2};
}

Vec2 PopupLayerCommonHint::belowScreen() const {
    return VisibleRect::bottom() - Vec2{0, m_panel->contentSize().height / 2};
}

// Lifts the panel out of sight; the action brings it back.
ActionInterval* PopupLayerCommonHint::dropIn(float seconds) {
    // Has to be read before the panel is lifted, or the action would end where it began.
    const Vec2 home = m_panel->position();
    m_panel.at(aboveScreen());
    return ease(SineOut, ease(BackOut, moveTo(seconds, home)));
}

void PopupLayerCommonHint::appearWaitAndDisappear(float in, float wait, float out) {
    play(m_panel, {dropIn(in), wait, ease(SineIn, ease(BackIn, moveTo(out, aboveScreen()))),
                   [this] { leaveParent(); }});
}

void PopupLayerCommonHint::appearFromTop() {
    m_panel->run(dropIn(0.48f));
}

void PopupLayerCommonHint::appearFromBottom() {
    const Vec2 home = m_panel->position();
    // The panel is hidden as well as transparent during the wait of 0.3 seconds; show() then
    // brings it back for the slide and the fade.
    m_panel.opacity(0).at(belowScreen()).shown(false)->setPassOpacity(true);
    play(m_panel,
         {0.3, show(), together({ease(BackOut, moveTo(kFadingSeconds, home)), fadeIn(kFadingSeconds)})});
}

void PopupLayerCommonHint::disappearTo(Vec2 place, float delay) {
    m_panel->setPassOpacity(true);
    // The layer outlives the motion by a second: with a delay of 2 it leaves after 2 + 0.448 + 1 =
    // 3.448 seconds.
    play(m_panel, {delay, together({ease(BackOut, moveTo(kFadingSeconds, place)), fadeOut(kFadingSeconds)}),
                   1, [this] { leaveParent(); }});
}
