#pragma once

#include <string>

#include "engine/screen.h"
#include "engine/stage.h"

namespace engine {

// What the drawing surface is asked for.
struct GLContextAttributes {
    int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8, samples = 0;
};

// The program as the system sees it: its window, its frames, and the moments at which the system calls
// it. A game derives from it and overrides the hooks, which run on the game thread.
class App {
public:
    App();
    virtual ~App();
    static App* get(); // null without one

    virtual GLContextAttributes onGLContextAttributes() { return {}; }
    virtual bool onLaunch() { return true; } // false ends the program
    virtual void onEnterBackground() {}
    virtual void onEnterForeground() {}
    virtual void onTerminate() {}

    struct Window {
        std::string title;
        int width = 1080, height = 1920; // pixels
        bool shown = true;               // false draws into memory, without any screen
    };
    int run(const Window& window); // until it is closed; returns the exit code

    // The parts of run(), for the test kit.
    bool open(const Window& window);
    void frame(float dt); // one whole frame
    void close();
    void goToBackground();
    void comeToForeground();

    // While the loop stands nothing is drawn, timed or handed over. Stops do not nest.
    void stopLoop();
    void startLoop();
    bool loopStopped() const { return m_stopped; }

    void setTimeScale(float factor) { m_timeScale = factor; }
    float timeScale() const { return m_timeScale; }
    void setDrawing(bool on) { m_drawing = on; } // off: frames run without pictures
    void quit() { m_quit = true; }

private:
    void pumpEvents();

    Renderer* m_renderer = nullptr;
    void* m_window = nullptr;
    void* m_context = nullptr;
    double m_lastFrame = 0;
    float m_timeScale = 1;
    bool m_stopped = false, m_drawing = true, m_quit = false, m_background = false;
};

} // namespace engine
