/*
 * Runs the game in a desktop window, against a server that lives in the same process. main() reads
 * the options and looks for a display, and play() then builds everything in order: folders, lock,
 * file roots, settings, server, HTTP front, service addresses, platform, application. The server
 * and its front are locals declared before the application, so they outlive it. Failures thrown on
 * the way end in main(), which prints them and returns 1, while a bad command line gives 2.
 */
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include <fcntl.h>
#include <sys/file.h>

#include "app/GameApplication.h"
#include "app/StartUp.h"
#include "apps/folders.h"
#include "base/files.h"
#include "base/settings.h"
#include "base/timers.h"
#include "front/HttpFront.h"
#include "net/BuildAddresses.h"
#include "options.h"
#include "platform/DesktopJava.h"
#include "standin/Server.h"
#include "storage/SkipLevels.h"

using namespace engine;

namespace {

// A variable that is set but empty counts as no display.
bool hasDisplay() {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"})
        if (const char* value = std::getenv(name); value && *value) return true;
    return false;
}

// Looks once per frame until the data is loaded, then skips and ends its own timer, so the skip
// happens once. The watcher is static because the timer is tied to it and has to go on after this
// function returns.
void skipToLevelOnceLoaded(int level) {
    static const Ptr<Node> watcher = make<Node>();
    Timers::everyFrame(watcher.get(), [level](float) {
        if (!G_DataLoadComplete) return;
        skipToLevel(level);
        Timers::stopAll(watcher.get());
    });
}

// Two games would overwrite each other's settings. The lock ends with the process.
void claimHome(const std::string& home) {
    // The descriptor is deliberately left open, since closing it would give up the lock. Only a
    // lock held elsewhere stops the game; a lock file that cannot be opened does not.
    const int file = open((home + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::runtime_error(
            "The game is already open. To play two at once, give one a --home of its own.");
}

int play(const Options& options) {
    // Comes before the lock, whose file is created in the home folder.
    Files::makeFolders(options.home + "/phone");
    claimHome(options.home);
    Files::setPackageRoot(inBuild("pack/"));
    Files::setWritablePath(options.home + "/phone");
    Settings::reload();

    standin::Server server(inProject("resources"), options.home + "/server.sqlite");
    server.runEvents(options.events);
    if (options.offline) server.setFault(standin::Fault::down());
    const standin::HttpFront front(server);
    setServiceAddresses({front.address(), front.address() + "/country", front.address() + "/update"});

    DesktopJava::install({.height = options.height, .network = !options.offline});
    DesktopJava::onCloseApp([] { App::get()->quit(); });
    skipToLevelOnceLoaded(options.level);
    GameApplication application;
    return application.run({.title = "Sorbel Match", .width = options.width, .height = options.height});
}

} // namespace

int main(int count, char** words) {
    const std::optional<Options> options = Options::read(count, words);
    if (!options) return 2;
    if (!hasDisplay()) {
        std::fputs("There is no display for a window. The levels can be played in the terminal:\n"
                   "  cmake --build build/release --target levelplay && build/release/levelplay\n",
                   stderr);
        return 1;
    }
    try {
        return play(*options);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
