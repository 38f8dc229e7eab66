/*
 * Shows goods that come out of a box, or without one, with light, ribbon, captions and rows all
 * timed from one reveal. claim then takes one of two ways. With no reply to wait for, it goes
 * straight to hideAnimation; otherwise it sets m_waiting and runs the claim callback, and
 * handleMessage ends the wait, with hideAnimation or with an error.
 */
#include "popups/awards/PopupLayerBoxAward.h"

#include "core/Constants.h"
#include "popups/awards/AwardStage.h"
#include "ui/Sounds.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;

namespace {

constexpr int kLastBox = 19;
constexpr float kSeconds = 0.3f;
constexpr float kRevealWithBox = 1.5f, kRevealWithout = 0.4f;

} // namespace

PopupLayerBoxAward* PopupLayerBoxAward::create(int boxKind, const std::string& award, const std::string& hint,
                                               Call claimCallback, Call closeCallback, Node* target,
                                               std::string replyName) {
    // init runs in here, before the two members below are set. That is early enough, since they
    // are read in claim and handleMessage, and init lets touches claim only after 2.5 s.
    PopupLayerBoxAward* display = create(boxKind, award, hint, std::move(closeCallback), target);
    display->m_claimCallback = std::move(claimCallback);
    display->m_replyName = std::move(replyName);
    return display;
}

bool PopupLayerBoxAward::init(int boxKind, const std::string& award, const std::string& hint, Call callback,
                              Node* target) {
    makeStage("PopupLayerBoxAward", kStageSheet, std::move(callback), target);
    // Kinds below 1 or above 19 show no box. The goods then come after 0.4 s, and the sound that
    // the opening box would make is played by a timer.
    const bool hasBox = boxKind > 0 && boxKind <= kLastBox;
    const float reveal = hasBox ? kRevealWithBox : kRevealWithout;

    const auto light = stageLight(m_panel).at(0, 180);
    const auto ribbon = stageRibbon(m_panel).at(0, 606).z(1).scale(0).shown(hasBox);
    makeCaptions(hint, kHint.sized(76), {880, 350}, 53, -560);
    if (hasBox)
        boxAnimation(boxKind);
    else
        play(this, {reveal, [] { playSound(kGiftSound); }});

    const Awards awards = awardsOf(award);
    const RowLengths lengths = halved(awards.size(), 5);
    const Vec2 first{0, lengths.size() == 1 ? 180.0f : 360.0f};
    m_awards = awardRows(m_panel, AwardPage_BoxAward, awards, {lengths, first, {kAwardStep, 310}}, 1);

    // Also runs without a box, when the ribbon is hidden, because this sequence lights the light.
    // The ribbon starts at scale 0, so the first half second of the pulse is what brings it in.
    play(ribbon, {reveal, [light] { lightUp(light); }, ribbonPulse()});
    growCaptions(reveal, kSeconds);
    growAwards(reveal + kSeconds, kSeconds);
    claimOnTouchAfter(2.5f);
    return true;
}

void PopupLayerBoxAward::boxAnimation(int kind) {
    m_box = stageBox(m_panel, kind).named("box").at(0, VisibleRect::top().y);
    const auto open = [this, kind] {
        if (kind < kFirstCube)
            perform(m_box, "Animations1", "Animations2");
        else
            perform(m_box, filled("open_%d", kind - kFirstCube));
        playSound(kGiftSound);
    };
    play(m_box, {ease(SineIn, moveTo(kSeconds, {0, -150})), open});
    // The box has landed and begun to open after 0.3 s; the sparks come at 1.5 s, together with
    // the reveal.
    play(this, {kRevealWithBox, [this] { boxSparks(m_panel, {-50, 0}, 200, 3); }});
}

void PopupLayerBoxAward::claim() {
    // Needs the callback, a living target and a reply name; if one is missing, the display just
    // closes. The flag is set before the callback runs, so a reply sent from within it is not
    // lost.
    m_waiting = m_claimCallback && m_target && !m_replyName.empty();
    if (!m_waiting) return hideAnimation();
    beginWait(this);
    runOnTarget(m_claimCallback);
}

void PopupLayerBoxAward::handleMessage(std::string, dk::MessageBase* msg) {
    // Compares the name in the payload, not the first argument. A reply before the claim, or a
    // second one, is dropped.
    if (!m_waiting || !msg || msg->name != m_replyName) return;
    m_waiting = false;
    endWait(this);
    // Only the presence of data counts; its content isn't read.
    if (msg->data) return hideAnimation();
    showExceptionLayer(this, ExceptionState_Data);
    // Leaves without hideAnimation, so a failed claim doesn't post Msg_Common_GetAward.
    leaveParent();
}

void PopupLayerBoxAward::hideAnimation() {
    if (m_box) m_box->run(scaleTo(kSeconds, 0));
    shrinkAll(kSeconds);
    leaveAfter(kSeconds);
    dk::MessageCenter::getInstance()->postMessage(Msg_Common_GetAward);
}
