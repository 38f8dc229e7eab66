#pragma once

#include "ui/popup/PopupLayerBase.h"

class NewGuideLayer;

// Walks the player through an event's screen: each step lights one region and explains it, and a tap leads
// to the next. Make it with engine::make<>, add it to the screen at kOverScreen, give it its steps and call
// nextGuide().
class PopupLayerActGuide : public PopupLayerBase {
public:
    static constexpr int kOverScreen = 1000;

    // Places are those of the screen.
    struct GuideInfo {
        Ptr<ui::Sprite> sprite; // the shape of the region; it has no parent
        Vec2 highlightPos;
        std::string text; // a key
        Vec2 textPos;
        bool showArrow = false;
        Vec2 arrowPos;
    };
    enum class BackKey { Closes, Finishes }; // without the end action, or as the last tap would

    bool init() override;
    void addGuideInfos(std::vector<GuideInfo> steps, ui::Call atEnd, BackKey backKey = BackKey::Closes);
    void nextGuide();
    void handleBackPress() override;

private:
    void showStep();
    void finish();

    NewGuideLayer* m_guideLayer = nullptr;
    std::vector<GuideInfo> m_steps;
    size_t m_stepIndex = 0; // of the next one
    ui::Call m_endCallback;
    BackKey m_backKey = BackKey::Closes;
    bool m_ready = true; // for a tap
};
