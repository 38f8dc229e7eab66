#pragma once

#include "level/screens/end/FailWarningLayer.h"

// The balloon would lose its grade.
class LayerLuckyBalloonFail : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();
    bool init() override;
};

// What the level has gathered for the cooking would be lost.
class LayerCookingFail : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();
    bool init() override;
};

// The win would have completed a level of the season pass, or a step of its gold.
class LayerSorbelPassFail : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();
    bool init() override;

private:
    void makeProgress(ui::Ui<Node> holder);
};

// The fairy of the chase would keep her run, not be caught, or be out of reach.
class LayerChaseFail : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();
    bool init() override;

private:
    void showHerRun();
    void showMissedAward();
    void showLostGift();
    void addFairy(Vec2 place);
};
