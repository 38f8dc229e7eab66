/*
 * Drops a chest, opens it and presents the goods, on times counted from init: the chest lands at
 * 0.3 s, sparks and light come at 1.1, the goods from 1.5, and touches claim from 2. claim goes
 * the other way: the lid closes while goods and captions shrink, then the chest shrinks and the
 * display leaves.
 */
#include "popups/awards/PopupLayerTreasureBox.h"

#include "popups/awards/AwardStage.h"

using namespace ui;

namespace {

constexpr int kOpenSound = 74;
constexpr float kSeconds = 0.3f, kReveal = 1.1f, kClosingLid = 0.5f;

} // namespace

bool PopupLayerTreasureBox::init(const std::string& award, const std::string& hint, Call callback,
                                 Node* target) {
    makeStage("PopupLayerTreasureBox", kStageSheet, std::move(callback), target);
    makeCaptions(hint, kHint.sized(80), {750, 350}, 0, -590);

    resourceLoad("", "spine_ui_starawardbox_big_#0.webp");
    m_box =
        m_panel.skeleton("spine_ui_starawardbox_big").named("box").scale(0.8f).at(0, VisibleRect::top().y);
    play(m_box, {ease(SineIn, moveTo(kSeconds, {0, -300})), [this] { perform(m_box, "open"); },
                 [] { playSound(kOpenSound); }});

    const Awards awards = awardsOf(award);
    const RowLengths lengths = halved(awards.size(), 6);
    const bool oneRow = lengths.size() == 1;
    // Level with the row if there is one, and with the lower of two: 650 less the step of 310 is
    // 340.
    m_light = stageLight(m_panel).at(0, oneRow ? 440 : 340);
    m_awards = awardRows(m_panel, AwardPage_TreasureBox, awards,
                         {lengths, {0, oneRow ? 440.0f : 650.0f}, {kAwardStep, 310}}, 1);

    play(this, {kReveal, [this] { boxSparks(m_panel, {-50, 0}, 500, 3); }, [this] { lightUp(m_light); }});
    growCaptions(kReveal, kSeconds);
    growAwards(1.5f, kSeconds);
    claimOnTouchAfter(2);
    return true;
}

void PopupLayerTreasureBox::claim() {
    perform(m_box, "close");
    // Waits for the lid to close before shrinking.
    play(m_box, {kClosingLid, scaleTo(kSeconds, 0)});
    perform(m_light, "out");
    shrinkAwards(kSeconds);
    for (Node* caption : std::initializer_list<Node*>{m_hint, m_claimTitle}) // the sparkle stays to the end
        caption->run(ease(BackIn, scaleTo(kSeconds, 0)));
    // 0.8 s, just when the chest has shrunk to nothing; leaving sooner would cut that off.
    leaveAfter(kClosingLid + kSeconds);
}
