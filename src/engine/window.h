#pragma once

#include <string>

struct SDL_Window;

namespace engine {

class App;
struct GLContextAttributes;

// The system's window with its OpenGL ES 2 context. Its touches and keys go to Input, its other events to
// the app.
class Window {
public:
    Window() = default;
    ~Window();
    Window(const Window&) = delete;

    // False, with a log line, when there is no window. One without a context is still a window.
    bool open(const std::string& title, int width, int height, bool headless,
              const GLContextAttributes& asked);
    bool hasContext() const { return m_context != nullptr; }
    void show(); // what was drawn
    // Whether show() waits for a screen whose rhythm is 60 pictures a second or a multiple of it.
    bool keepsTime() const { return m_keepsTime; }
    void handleEvents(App& app);

private:
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_keepsTime = false;
};

} // namespace engine
