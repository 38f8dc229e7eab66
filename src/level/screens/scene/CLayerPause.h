#pragma once

#include "ui/popup/PopupLayerBase.h"

// The popup of a paused level: switches for music, sounds and the idle hint, the way back into the level, and
// the way out of it.
class CLayerPause : public PopupLayerBase {
public:
    static CLayerPause* create() { return engine::make<CLayerPause>(); }
    bool init() override;

    void outAnimate(ui::Call then) override;
    void layerClose() override; // play goes on

private:
    void initUI();
    void initButtons();
    void initSwitches();
    void toggleSwitchAt(Vec2 point);
    void onClickBtnQuit();
};
