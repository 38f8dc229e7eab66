#pragma once

#include <memory>
#include <string>

#include "base/ref.h"
#include "engine/screen.h"
#include "engine/stage.h"

namespace engine {

class Image;
class Window;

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

    struct Options {
        std::string title;
        int width = 1080, height = 1920; // pixels; the system may give others
        bool headless = false;           // draws into memory
    };
    int run(const Options& options); // until the window is closed; returns the exit code

    // The parts of run(), for tests that drive the app by hand.
    bool open(const Options& options);
    void frame(float dt); // one whole frame
    void close();
    void goToBackground();
    void comeToForeground();
    void renewContext();  // after the surface was lost; the next frame has all its textures again
    Ptr<Image> picture(); // the present scene, drawn anew; null without a drawing surface

    // While the loop stands nothing is drawn, timed or handed over. Stops do not nest.
    void stopLoop() { m_stopped = true; }
    void startLoop();
    void quit() { m_quit = true; }

    void setTimeScale(float factor) { m_timeScale = factor; }
    void setDrawing(bool on) { m_drawing = on; } // off: frames run without pictures
    Renderer& renderer() { return *m_renderer; }

private:
    void draw();
    void drawWhole(); // with all its textures

    std::unique_ptr<Renderer> m_renderer;
    std::unique_ptr<Window> m_window;
    double m_lastFrame = 0;
    float m_timeScale = 1;
    bool m_stopped = false, m_drawing = true, m_quit = false, m_inBackground = false;
};

} // namespace engine
