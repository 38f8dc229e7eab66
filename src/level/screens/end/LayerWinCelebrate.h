#pragma once

#include <vector>

#include "engine/layer.h"
#include "ui/Kit.h"

// The fireworks for a win, before any popup comes. It ends with the last of them, or at a tap.
class LayerWinCelebrate : public engine::Layer {
public:
    bool init() override;
    void update(float dt) override;

private:
    void initUI();
    void addGirl();
    void addWords();
    void addTrophy();
    void celebrateOver();

    std::vector<Vec2> m_fireworks; // still to come, from the middle of the screen
    float m_untilFirework = 0;
    ui::Ui<Node> m_dark, m_girl;
    std::vector<Node*> m_falling; // what drops out of the screen at the end
    bool m_skippable = false;
    int m_soundId = 0;
};
