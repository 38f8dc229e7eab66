/*
 * Gives award popups their shared steps: build the stage, add captions, grow them in, take one
 * touch, shrink and leave. The timed steps do not wait for each other, so the caller has to fit
 * the delays together. makeStage() comes first, as its panel carries the captions, and
 * makeCaptions() before whatever changes or moves them.
 */
#include "popups/awards/AwardDisplay.h"

#include "gamedata/AppRecords.h"
#include "popups/awards/AwardStage.h"

using namespace ui;

void AwardDisplay::makeStage(Name name, Name sheet, Call callback, Node* target) {
    makeFrame({.name = name, .sheet = sheet});
    m_maskLayer.opacity(200);
    makePanel(Size{}).named("panel");
    m_callback = std::move(callback);
    m_target = target;
}

// Over another popup, it leaves what waits to that one.
void AwardDisplay::onEnter() {
    if (DataCommon.modalLayers > 0) setNeedNotificationWhenExit(false);
    PopupLayerBase::onEnter();
}

void AwardDisplay::makeCaptions(const std::string& hint, const TextStyle& style, Size box, int lineHeight,
                                float y) {
    m_hint = m_panel.field(plain(hint), style, box, lineHeight).named("labHint").at(0, y);
    m_claimNode = m_panel.group().named("claimNode").at(0, -760).z(2);
    m_claimTitle = claimPrompt(m_claimNode);
}

void AwardDisplay::setBtnTitle(const std::string& text) {
    m_claimTitle->setString(text);
}

void AwardDisplay::growCaptions(float after, float seconds) {
    growIn(m_hint, after, seconds);
    growIn(m_claimNode, after, seconds);
}

void AwardDisplay::growAwards(float after, float seconds) {
    for (Node* award : m_awards)
        growIn(award, after, seconds);
}

void AwardDisplay::claimOnTouchAfter(float seconds) {
    // The handler is set only after the delay, so an earlier touch does not reach onClickButton()
    // through it.
    play(this, {seconds, [this] {
                    m_touchListener->began = [this](Touch*, Event*) { return onClickButton(), true; };
                }});
}

void AwardDisplay::onClickButton() {
    // The exchange sets the flag and gives its old value, so a second touch does not claim again.
    if (!std::exchange(m_claimed, true)) claim();
}

void AwardDisplay::shrinkAwards(float seconds) {
    for (Node* award : m_awards)
        award->run(scaleTo(seconds, 0));
}

void AwardDisplay::shrinkAll(float seconds) {
    shrinkAwards(seconds);
    for (Node* caption : {m_hint, m_claimNode})
        caption->run(scaleTo(seconds, 0));
}

void AwardDisplay::leaveAfter(float seconds) {
    // Runs beside the shrinking, not after it: a delay shorter than the shrink time cuts that off.
    // The callback is started before the popup removes itself.
    play(this, {seconds, [this] { runOnTarget(m_callback); }, removeSelf()});
}

void AwardDisplay::runOnTarget(const Call& call) const {
    // Played on the target, as an action on this popup would end with its removal. Without a call
    // or a target nothing runs.
    if (call && m_target) play(m_target, {call});
}
