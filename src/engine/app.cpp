#include "engine/app.h"

#include <chrono>
#include <thread>

#include "base/clock.h"
#include "base/frame.h"
#include "base/log.h"
#include "base/settings.h"
#include "engine/audio.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/late_textures.h"
#include "engine/renderer.h"
#include "engine/window.h"

namespace engine {

namespace {

App* s_app = nullptr;
constexpr double kFrame = 1.0 / 60;

// Falls and wheels move per frame, so a faster screen must not bring more frames. The last moment of the
// wait is left to a screen that keeps time itself.
void waitForNextFrame(double lastFrame, bool screenKeepsTime) {
    constexpr double kLeftToScreen = 0.002;
    const double due = lastFrame + kFrame - (screenKeepsTime ? kLeftToScreen : 0);
    std::this_thread::sleep_for(std::chrono::duration<double>(due - Clock::runTime()));
}

} // namespace

App::App()
    : m_renderer(std::make_unique<Renderer>()) {
    s_app = this;
}

App::~App() {
    close();
    s_app = nullptr;
}

App* App::get() {
    return s_app;
}

bool App::open(const Options& options) {
    m_window = std::make_unique<Window>();
    Screen::setFrame(options.width, options.height);
    const GLContextAttributes attributes = onGLContextAttributes();
    const bool opened =
        m_window->open(options.title, options.width, options.height, options.headless, attributes);
    if (!opened) m_window = nullptr;
    if (opened && m_window->hasContext()) m_renderer->startContext();
    if (!opened && !options.headless) return false;
    if (!onLaunch()) return false;
    Stage::changeScene();
    m_lastFrame = Clock::runTime();
    return true;
}

int App::run(const Options& options) {
    if (!open(options)) return 1;
    while (!m_quit) {
        m_window->handleEvents(*this);
        waitForNextFrame(m_lastFrame, m_window->keepsTime());
        const double now = Clock::runTime();
        const auto dt = static_cast<float>(now - m_lastFrame);
        m_lastFrame = now;
        frame(dt);
    }
    goToBackground(); // where the game stores what it still holds
    close();
    return 0;
}

void App::frame(float dt) {
    if (m_stopped) return;
    dt *= m_timeScale;
    Stage::beginFrame();
    LateTextures::takeSome();
    runPosts();
    Input::dispatch();
    Stage::moveNodes(dt);
    runTimers(dt);
    Stage::changeScene();
    if (m_drawing) {
        draw();
        if (m_window && m_window->hasContext()) m_window->show();
    }
    endPool();
}

void App::draw() {
    m_renderer->begin(Screen::visible(), Screen::viewport());
    Stage::draw(*m_renderer);
    m_renderer->end();
}

void App::drawWhole() {
    do
        draw();
    while (LateTextures::takeAll());
}

void App::renewContext() {
    m_renderer->startContext();
    drawWhole();
    LateTextures::renew();
}

Ptr<Image> App::picture() {
    drawWhole();
    return m_renderer->readBack();
}

void App::close() {
    if (!m_window && !Stage::scene()) return;
    onTerminate();
    Stage::close();
    endPool();
    Settings::flush();
    Audio::close();
    m_renderer->endContext();
    m_window = nullptr;
}

void App::goToBackground() {
    if (m_inBackground) return;
    m_inBackground = true;
    Input::cancelTouches();
    onEnterBackground();
    Settings::flush();
}

void App::comeToForeground() {
    if (!m_inBackground) return;
    m_inBackground = false;
    onEnterForeground();
}

void App::startLoop() {
    m_stopped = false;
    m_lastFrame = Clock::runTime();
}

} // namespace engine
