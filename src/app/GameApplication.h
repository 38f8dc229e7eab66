#pragma once

#include "app/GameScreens.h"
#include "engine/app.h"

// The game as the engine sees it: its launch, and what it does when it leaves the screen and comes back.
class GameApplication : public engine::App {
public:
    static constexpr char kViewName[] = "quillmere";

    bool onLaunch() override;
    void onEnterBackground() override;
    void onEnterForeground() override;

private:
    GameScreens m_screens;
};

// Nests the requests to stop the frames: only the outermost pair acts.
class EngineLoopControl {
public:
    static EngineLoopControl* getInstance();

    void stopAnimation();
    void startAnimation();

private:
    int m_stops = 0;
};
