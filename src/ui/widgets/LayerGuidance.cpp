/*
 * Leads through a list of steps by changing drawing order. startStep gives the last targets their
 * old global z back, lifts the new ones over the shade, then sets the hint, hand and touch area. A
 * press on the area goes through onClickBtn to nextStep, and a number past the list makes the
 * layer leave. onExit returns what is still lifted and passes the finish call to the running
 * scene.
 */
#include "ui/widgets/LayerGuidance.h"

#include "gamedata/SorbelMatchCommon.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr float kTargetZ = 10, kHandZ = 11, kHintZ = 13; // global
constexpr TextStyle kHint{.size = 80, .color = 0x9E431AFF};
constexpr float kHintMargins = 200;

} // namespace

bool LayerGuidance::init(std::vector<GuidanceInfo> allSteps, Call onFinish) {
    setName("LayerGuidance");
    m_steps = std::move(allSteps);
    m_onFinish = std::move(onFinish);
    SorbelMatchCommon::addTouchSwallow(this);

    const Ui self{this};
    self.shade(150);
    m_hintPanel = self.slice("free_floor_bg1.png", {70, 70, 4, 4}, {}).named("hint").shown(false);
    m_hand = self.group().named("hand").shown(false);
    const auto bob = [](float scale, float by) {
        return together({scaleTo(0.5f, scale), moveBy(0.5f, {0, by})});
    };
    // The two moves cancel out, -20 and +20, so the hand doesn't drift however long it bobs.
    m_hand.picture("common_shou.png").anchor(0, 1)->run(forever(steps({bob(1.2f, -20), bob(1, 20)})));
    UiUtils::deepGlobalZOrder(m_hand, kHandZ);
    return true;
}

void LayerGuidance::onExit() {
    renewLastTargets();
    if (Node* scene = engine::Stage::scene(); scene && m_onFinish)
        play(scene, {std::exchange(m_onFinish, {})});
    m_steps.clear();
    Layer::onExit();
}

void LayerGuidance::startStep(int number) {
    m_curStep = number;
    if (size_t(number) >= m_steps.size()) return stop();
    const GuidanceInfo& step = m_steps[number];
    // Must come before the lifting: a target that both steps share would otherwise be noted with
    // the lifted z of 10 as its own.
    renewLastTargets();
    upCurTargets(step);
    refreshHint(step);
    m_hand.shown(step.handPosition != kNoHand).at(step.handPosition).rotated(step.handRotation);
    refreshTouchRect(step);
    if (step.beginAction) play(this, {step.beginAction});
}

void LayerGuidance::renewLastTargets() {
    for (const auto& [node, z] : std::exchange(m_lifted, {}))
        UiUtils::deepGlobalZOrder(node, z);
}

// All are noted before any is lifted: one target may lie within another.
void LayerGuidance::upCurTargets(const GuidanceInfo& step) {
    for (Node* target : step.targets)
        if (target) m_lifted.emplace_back(target, target->globalZ());
    for (Node* target : step.targets)
        UiUtils::deepGlobalZOrder(target, kTargetZ);
}

void LayerGuidance::refreshHint(const GuidanceInfo& step) {
    m_hintPanel.shown(!step.hintText.empty())->removeChildren();
    if (step.hintText.empty()) return;
    // Laid out at twice the width and shown at half scale: a full line at hintWidth 600 flows in
    // 1200, and the panel becomes 600 + 200 = 800 wide.
    const auto label = m_hintPanel.add(createRichLabel(2 * step.hintWidth, {{step.hintText, kHint}}));
    const Size size = label.scale(0.5f).centred()->contentSize() * 0.5f;
    m_hintPanel.at(step.hintPosition).sized({size.width + kHintMargins, size.height + kHintMargins});
    UiUtils::deepGlobalZOrder(m_hintPanel, kHintZ);
}

void LayerGuidance::refreshTouchRect(const GuidanceInfo& step) {
    // The old area goes even if the new step has none, or its touches would still end steps.
    if (m_touchArea) std::exchange(m_touchArea, nullptr)->leaveParent();
    if (step.touchRect.size.width == 0) return;
    m_touchArea =
        Ui{this}.touchArea(step.touchRect.size, {}).named("touchArea").at(step.touchRect.origin).z(3);
    m_touchArea->AddTouchEventListener([this](Ref*, WbxButton::TouchEventType event) {
        if (event == WbxButton::BEGAN) onClickBtn();
    });
    if (step.touchDelay <= 0) return;
    m_touchArea->m_bEnable = false;
    // Played on the area itself, so the unlocking ends with it if the next step comes sooner.
    play(m_touchArea, {step.touchDelay, [this] { m_touchArea->m_bEnable = true; }});
}

// The layer leaves with its last step, and its actions end with it; so that step's own is called at once.
void LayerGuidance::onClickBtn() {
    const Ptr<Node> alive(this);
    // A copy, since an action that takes the layer away empties m_steps through onExit.
    if (const Call endAction = m_steps[m_curStep].endAction) {
        if (size_t(m_curStep) + 1 < m_steps.size())
            play(this, {endAction});
        else
            endAction();
    }
    nextStep();
}
