#pragma once

#include <array>

#include "level/screens/end/GameResultLayer.h"

// The last popup of a won level: its stars and score, and the ways to the map and into the next level.
class GameWinLayer : public GameResultLayer {
public:
    static inline bool s_bDestory = false; // it has begun to leave

    // The last number, the score when the missions were complete, isn't shown.
    static GameWinLayer* create(int level, int stars, int score, int) {
        return engine::make<GameWinLayer>(level, stars, score);
    }
    bool init(int level, int stars, int score);

    void onEnter() override;
    void onExit() override;
    void handleMessage(std::string name, dk::MessageBase* message) override;
    void intoAnimate(ui::Call then) override;
    void outAnimate(ui::Call then) override;
    void layerClose() override;
    void handleBackPress() override { layerClose(); }

private:
    using GameResultLayer::init;

    void initUI(int stars, int score);
    void makeStars(int earned);
    void makeRateButtons();
    void arrange();
    void playStarAnimate(float delay);
    void landStar(int index, float delay);
    void nextLevelCallback();
    void onClickBtnRateLevel(bool liked);

    ui::Ui<WbxButton> m_closeButton, m_nextButton, m_shareButton;
    std::array<ui::Ui<Node>, 3> m_stars; // in the order in which they are earned: left, right, middle
};
