#include "popups/guide/PopupLayerActGuide.h"

#include "popups/guide/NewGuideLayer.h"

using namespace ui;

bool PopupLayerActGuide::init() {
    makeFrame({.name = "PopupLayerActGuide"});
    makePanel(VisibleRect::getVisibleSize()).named("bgpanel");
    m_maskLayer.shown(false); // each step dims the screen itself
    auto* taps = engine::listenForTouches(m_panel, true, [this](Touch*, Event*) { return m_ready; });
    taps->ended = [this](Touch*, Event*) { m_stepIndex < m_steps.size() ? nextGuide() : finish(); };
    return true;
}

void PopupLayerActGuide::addGuideInfos(std::vector<GuideInfo> steps, Call atEnd, BackKey backKey) {
    m_steps = std::move(steps);
    m_endCallback = std::move(atEnd);
    m_backKey = backKey;
}

void PopupLayerActGuide::nextGuide() {
    constexpr float kDeafSeconds = 0.1f;
    m_ready = false;
    engine::Input::cancelTouches(); // a second finger must not skip a step
    if (m_guideLayer) std::exchange(m_guideLayer, nullptr)->closeLayer();
    play(this, {[this] { showStep(); }, kDeafSeconds, [this] { m_ready = true; }});
}

void PopupLayerActGuide::showStep() {
    if (m_stepIndex >= m_steps.size()) return;
    const GuideInfo& step = m_steps[m_stepIndex++];
    m_guideLayer = self().add(make<NewGuideLayer>(), -1);
    m_guideLayer->hideSkipButton();
    m_guideLayer->addHighLightRegion(step.sprite.get(), step.highlightPos);
    m_guideLayer->addTextWithPanel(step.text, step.textPos);
    if (step.showArrow) m_guideLayer->addArrowTips(step.arrowPos);
}

void PopupLayerActGuide::handleBackPress() {
    m_backKey == BackKey::Finishes ? finish() : PopupLayerBase::handleBackPress();
}

// The end action comes when the guide has gone, and only if the screen is still there.
void PopupLayerActGuide::finish() {
    if (m_endCallback) play(parent(), {std::move(m_endCallback)});
    leaveParent();
}
