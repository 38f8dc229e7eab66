#pragma once

#include "ui/Kit.h"

// Leads the player through a screen step by step: all is dark but the step's targets, with a hand and a
// hint. Its owner adds it and calls startStep(0); after the last step it removes itself.
class LayerGuidance : public engine::Layer {
public:
    static constexpr Vec2 kNoHand{-1, -1};

    struct GuidanceInfo {
        std::vector<ui::Weak<Node>> targets; // lifted over the dark, where they take touches too
        std::string hintText;                // as it is shown; without one there is no hint
        float hintWidth = 600;
        Vec2 hintPosition;
        Vec2 handPosition = kNoHand;
        float handRotation = 0;
        ui::Call beginAction, endAction; // the second only when the step ends by its touch area
        Rect touchRect;       // its origin is the area's MIDDLE. Without a width the owner calls nextStep
        float touchDelay = 0; // seconds in which the area is locked
    };

    // The running scene runs `onFinish` after the layer has left, so the owner may be gone by then.
    static LayerGuidance* create(std::vector<GuidanceInfo> steps, ui::Call onFinish = {}) {
        return ui::make<LayerGuidance>(std::move(steps), std::move(onFinish));
    }
    bool init(std::vector<GuidanceInfo> steps, ui::Call onFinish);
    void onExit() override;

    void startStep(int step);
    void nextStep() { startStep(m_curStep + 1); }
    int getCurStep() const { return m_curStep; }
    void stop() { leaveParent(); }

private:
    using Layer::init;
    void renewLastTargets();
    void upCurTargets(const GuidanceInfo& step);
    void refreshHint(const GuidanceInfo& step);
    void refreshTouchRect(const GuidanceInfo& step);
    void onClickBtn();

    std::vector<GuidanceInfo> m_steps;
    ui::Call m_onFinish;
    int m_curStep = 0;
    std::vector<std::pair<ui::Weak<Node>, float>> m_lifted; // with the global z that each had
    ui::Ui<ui::NineSlice> m_hintPanel;
    ui::Ui<Node> m_hand;
    ui::Ui<WbxButton> m_touchArea;
};
