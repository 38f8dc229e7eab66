#pragma once

#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

// The banner that opens a level: it rises with what the level asks for, and sends the icons to their places
// in the HUD. No touch passes until the HUD, which then starts the play, has removed it.
class ShowTargetLayer : public ControlResourceLayer {
public:
    static constexpr char kName[] = "ShowTargetLayer";

    bool init() override;

private:
    void initUI();
    void appearWithAnimate();
    void targetFlyAnimate();

    ui::Ui<ui::Sprite> m_banner;
    ui::Ui<ui::Label> m_scoreLabel; // on a level without missions
    std::vector<Node*> m_icons;     // their tags are the mission types
};
