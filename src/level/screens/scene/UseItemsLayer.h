#pragma once

#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

class Spotlight;
enum UseItemEnum : int;

// The shade under which the player aims a booster: all is dark and deaf but the board's cells and
// the booster's own button.
class UseItemsLayer : public StatisticsLayer {
public:
    static UseItemsLayer* create(UseItemEnum type) { return engine::make<UseItemsLayer>(type); }
    bool init(UseItemEnum type);

    void setItemPos(Vec2 buttonInWorld);
    void startUseItem(); // the booster acts: nothing is left to see, and no touch passes

    bool getShieldTouch() const { return m_shieldTouch; }
    void setShieldTouch(bool on) { m_shieldTouch = on; }

private:
    using StatisticsLayer::init;
    void initUI(UseItemEnum type);
    void showStencilLayer();
    void initNewGuideUI();

    bool m_shieldTouch = false;
    Spotlight* m_spotlight = nullptr;
    ui::Ui<ui::Label> m_hint;
};
