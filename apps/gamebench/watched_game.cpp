/*
 * Runs the game while measuring its frames, disk waits, file reads and textures. Game calls the
 * overridden launch() and frame(), which time the base class's work; between the start and end of
 * watch(), frame() also adds to the Cost that m_cost points to. Drawing is kept out of those times
 * and done separately, except in shownFrame(). The peak of texture memory is kept for all frames,
 * watched or not.
 */
#include "watched_game.h"
#include "apps/folders.h"

#include <cstdlib>
#include <stdexcept>

#include <sys/syscall.h>
#include <unistd.h>

#include "base/files.h"
#include "base/java.h"
#include "engine/counters.h"
#include "engine/late_textures.h"
#include "engine/renderer.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "tests/rig/screens/level_play.h"

using namespace engine;

// Whoever waits for the disk in this program comes by here, SQLite too.

static thread_local int64_t t_diskWaits = 0;

// Takes the place of the C library's function, so it has to enter the kernel itself: calling fsync
// here would only call this again.
extern "C" int fsync(int file) {
    ++t_diskWaits;
    return static_cast<int>(syscall(SYS_fsync, file));
}

// Passed on to the function above, which counts it once.
extern "C" int fdatasync(int file) {
    return fsync(file);
}

namespace bench {

WatchedGame::WatchedGame(bool times)
    : m_times(times) {
    frameWidth = 1080;
    frameHeight = 1920;
    if (times) decoding = Textures::Decoding::Usual;
}

// Without a driver there is no drawing surface; loading a desktop's would take longer than the launch.
void WatchedGame::launch() {
    setenv("__EGL_VENDOR_LIBRARY_FILENAMES", "", 1);
    m_launchMs = milliseconds([this] { Game::launch(); });
    if (Renderer::context()) throw std::runtime_error("A graphics driver would be measured too.");
}

// Simulated time runs ahead of the threads that decode, so each frame waits for them.
void WatchedGame::frame(float seconds) {
    const Scene* before = scene();
    const double ms = milliseconds([&] { Game::frame(seconds); });
    // Outside the measured time, since waiting for the decoding threads is no work of the game
    // thread.
    LateTextures::takeAll();
    // A new scene is drawn at once, so that its first drawing is part of the build time.
    if (scene() != before) m_buildMs = ms + draw();
    m_mostTextureBytes = std::max(m_mostTextureBytes, counters.textureBytes);
    if (!m_cost) return;
    ++m_cost->frames;
    m_cost->ms += ms;
    m_cost->worstMs = std::max(m_cost->worstMs, ms);
    // After ms was taken, and needed for the draw calls read next.
    draw();
    m_cost->mostDrawCalls = std::max(m_cost->mostDrawCalls, kit().app().renderer().counters().drawCalls);
}

double WatchedGame::draw() {
    return milliseconds([this] { kit().picture(); });
}

double WatchedGame::shownFrame() {
    const double ms = milliseconds([this] {
        kit().app().setDrawing(true);
        // The base class's frame, not the override: that would wait for late textures and hide
        // when the last picture shows.
        Game::frame(1.0f / 60);
        kit().app().setDrawing(false);
    });
    m_mostTextureBytes = std::max(m_mostTextureBytes, counters.textureBytes);
    return ms;
}

Cost WatchedGame::watch(const std::function<void()>& play) {
    // Starts at minus the counters and adds them again at the end: 40 before and 55 after give 15.
    Cost cost{.fileReads = -Files::counters().reads,
              .diskWaits = -t_diskWaits,
              .statements = -Common::MySQLite::statements()};
    JavaTable::clearCalls();
    m_cost = &cost;
    play();
    m_cost = nullptr;
    cost.fileReads += Files::counters().reads;
    cost.diskWaits += t_diskWaits;
    cost.statements += Common::MySQLite::statements();
    cost.javaCalls = std::ssize(JavaTable::calls());
    return cost;
}

double WatchedGame::mostTextureMegabytes() const {
    return static_cast<double>(m_mostTextureBytes) / (1 << 20);
}

void WatchedGame::startWithAllEvents() {
    start({.level = kLevel, .events = {"all"}});
    UserDataActivitySorbelPass::getInstance()->recordGuidance(); // the back key doesn't end it
}

void WatchedGame::toQuietMap() {
    constexpr int kMostTries = 60;
    toMap();
    run(2);
    // Closing one popup may bring up the next, so this goes on until none is left, at most 60
    // times.
    for (int tries = 0; DataCommon.modalLayers > 0; ++tries) {
        if (tries == kMostTries) throw std::runtime_error("The map doesn't come to rest:\n" + dump());
        shows("PopupLayerStory/skip") ? tap("PopupLayerStory/skip", 2) : back(2);
    }
}

void WatchedGame::toFullBoard() {
    const std::string document = Files::readText(inProject("resources/stages/37_grand_feast.json"));
    rig::level::enterDocument(*this, document, kLevel);
    rig::level::awaitTurn(*this);
}

} // namespace bench
