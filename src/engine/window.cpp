/*
 * Opens an SDL window with its OpenGL context and passes SDL's events on to the engine. Mouse and
 * fingers become touches in screen points, keys and typed text go to Input, and changes of the
 * window or of the app's state go to Screen or App. open() must succeed before show() and
 * handleEvents(), which use the window it made.
 */
#include "engine/window.h"

#include <SDL.h>

#include "base/log.h"
#include "engine/app.h"
#include "engine/input.h"
#include "engine/renderer.h"

namespace engine {

namespace {

// The drawable size is in pixels and can be larger than the window's own size on a dense screen.
// The listener is Screen::setFrame at the opening and Screen::resizeFrame later.
void tellPixelSize(SDL_Window* window, void (*listener)(int width, int height)) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    listener(width, height);
}

// A screen of, say, 90 pictures a second would make every frame last for two of them.
bool hasEvenRhythm(SDL_Window* window) {
    SDL_DisplayMode mode{};
    if (SDL_GetWindowDisplayMode(window, &mode) != 0) return false;
    // 59 and 60 leave 0 and 1, as do 119 and 120; 90 leaves 31 and 144 leaves 25. An unknown rate
    // is 0 and would leave 1, so it is ruled out first.
    return mode.refresh_rate > 0 && (mode.refresh_rate + 1) % 60 <= 1; // many say 59
}

// A mouse counts as one finger. Its points come in window units, which can differ from pixels.
void mouse(Input::Phase phase, SDL_Window* window, int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Size frame = Screen::frame();
    // One factor serves both directions: a window 800 units wide with a frame of 1600 pixels gives
    // 2.
    const float toPixels = frame.width / static_cast<float>(width);
    Input::touch(phase, 0,
                 Screen::fromPixels(static_cast<float>(x) * toPixels, static_cast<float>(y) * toPixels));
}

// SDL gives a finger's place as a fraction of the window, so 0.5 on a frame 1080 wide is pixel
// 540. Ids are moved up by one because 0 is the mouse.
void finger(Input::Phase phase, const SDL_TouchFingerEvent& event) {
    const Size frame = Screen::frame();
    Input::touch(phase, 1 + static_cast<int>(event.fingerId),
                 Screen::fromPixels(event.x * frame.width, event.y * frame.height));
}

// Back and Home count when they are let go, so holding them down does not repeat them.
void keyUp(SDL_Keycode code) {
    if (code == SDLK_ESCAPE || code == SDLK_AC_BACK) Input::key(Key::Back);
    if (code == SDLK_AC_HOME) Input::key(Key::Home);
}

// SDL repeats this event while a key is held, so a held backspace goes on erasing.
void keyDown(SDL_Keycode code) {
    if (code == SDLK_BACKSPACE) Input::erase();
    if (code == SDLK_RETURN || code == SDLK_KP_ENTER) Input::enter();
}

void windowChanged(App& app, SDL_Window* window, Uint8 what) {
    if (what == SDL_WINDOWEVENT_SIZE_CHANGED) tellPixelSize(window, Screen::resizeFrame);
    if (what == SDL_WINDOWEVENT_MINIMIZED) app.goToBackground();
    if (what == SDL_WINDOWEVENT_RESTORED) app.comeToForeground();
}

} // namespace

Window::~Window() {
    // The context goes before the window it draws into.
    if (m_context) SDL_GL_DeleteContext(m_context);
    if (m_window) {
        SDL_DestroyWindow(m_window);
        // Matches the start in open(). A failed open() leaves no window and has already undone its
        // own start.
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
}

bool Window::open(const std::string& title, int width, int height, bool headless,
                  const GLContextAttributes& asked) {
    if (headless) {
        // The drivers are chosen when their subsystems start, so these hints have to come before
        // that.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    }
    // Otherwise SDL would also report each finger as a mouse, and one touch would arrive twice, as
    // id 0 and as the finger's own.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // Android's back button then arrives as a key, which keyUp() passes on, instead of closing the
    // activity.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        logLine("No window: %s", SDL_GetError());
        return false;
    }
    // SDL looks at the processor when it first needs to. Two threads that do so at once may find one without
    // SSE, for which there are no sounds.
    SDL_SIMDGetAlignment();
    // SDL reads these when it creates the window and the context; set later, they would have no
    // effect on them.
    const std::pair<SDL_GLattr, int> attributes[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, asked.red},
        {SDL_GL_GREEN_SIZE, asked.green},
        {SDL_GL_BLUE_SIZE, asked.blue},
        {SDL_GL_ALPHA_SIZE, asked.alpha},
        {SDL_GL_DEPTH_SIZE, asked.depth},
        {SDL_GL_STENCIL_SIZE, asked.stencil},
        {SDL_GL_MULTISAMPLESAMPLES, asked.samples},
    };
    for (const auto& [attribute, value] : attributes)
        SDL_GL_SetAttribute(attribute, value);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_window) {
        logLine("No window: %s", SDL_GetError());
        // The destructor does this only if there is a window.
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    m_context = SDL_GL_CreateContext(m_window);
    // Still a success for the caller, who can ask hasContext().
    if (!m_context) logLine("No drawing surface: %s", SDL_GetError());
    m_keepsTime = !headless && hasEvenRhythm(m_window);
    // With 1 the swap waits for the screen, with 0 it returns at once and the pace must come from
    // elsewhere. It applies to the current context, which the creation above has just set.
    SDL_GL_SetSwapInterval(m_keepsTime ? 1 : 0);
    tellPixelSize(m_window, Screen::setFrame);
    return true;
}

void Window::show() {
    SDL_GL_SwapWindow(m_window);
}

void Window::handleEvents(App& app) {
    using Phase = Input::Phase;
    SDL_Event event;
    // Takes all waiting events, not one a call, so that input does not lag behind the frames.
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            app.quit();
            break;
        case SDL_APP_DIDENTERBACKGROUND:
            app.goToBackground();
            break;
        case SDL_APP_WILLENTERFOREGROUND:
            app.comeToForeground();
            break;
        // SDL sends this when the graphics context was lost, and the textures in it with it.
        case SDL_RENDER_DEVICE_RESET:
            app.renewContext();
            break;
        case SDL_WINDOWEVENT:
            windowChanged(app, m_window, event.window.event);
            break;
        case SDL_FINGERDOWN:
            finger(Phase::Began, event.tfinger);
            break;
        case SDL_FINGERMOTION:
            finger(Phase::Moved, event.tfinger);
            break;
        case SDL_FINGERUP:
            finger(Phase::Ended, event.tfinger);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                mouse(Phase::Began, m_window, event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            // A mouse that moves without its left button held touches nothing.
            if (event.motion.state & SDL_BUTTON_LMASK)
                mouse(Phase::Moved, m_window, event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                mouse(Phase::Ended, m_window, event.button.x, event.button.y);
            break;
        case SDL_KEYUP:
            keyUp(event.key.keysym.sym);
            break;
        case SDL_KEYDOWN:
            keyDown(event.key.keysym.sym);
            break;
        case SDL_TEXTINPUT:
            // Letters come only from here; keyDown() leaves them alone, so none is entered twice.
            Input::text(event.text.text);
            break;
        default:
            break;
        }
    }
}

} // namespace engine
