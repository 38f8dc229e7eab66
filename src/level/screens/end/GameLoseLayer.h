#pragma once

#include "level/screens/end/GameResultLayer.h"

// The last popup of a lost level. With it the loss counts: the energy is taken and the treat drops. It shows
// what was missing, and leads to another try or to the map.
class GameLoseLayer : public GameResultLayer {
public:
    static GameLoseLayer* create(int level, int score, bool movesLeft) {
        return engine::make<GameLoseLayer>(level, score, movesLeft);
    }
    bool init(int level, int score, bool movesLeft);

    void intoAnimate(ui::Call then) override;
    void outAnimate(ui::Call then) override;
    void layerClose() override;

private:
    using GameResultLayer::init;

    void initUI(int score);
    void replayCallback();
    Vec2 overScreen(float panelShare) const;

    ui::Ui<ui::Skeleton> m_bubble;
};
