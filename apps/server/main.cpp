// The stand-in for the game's three services, on the loopback address, until it is interrupted.
//
//     server [--port N] [--books FILE] [--resources DIR] [--events all|NAME]...
//
// Without --books it forgets everything when it ends. Events that are not named follow their calendar.

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "apps/folders.h"
#include "front/HttpFront.h"
#include "standin/Server.h"

namespace {

struct Options {
    int port = 8642;
    std::string books;
    std::string resources = inProject("resources");
    std::vector<std::string> events;
};

bool read(int argc, char** argv, Options& options) {
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string_view name = argv[i];
        const char* value = argv[i + 1];
        if (name == "--port")
            options.port = std::atoi(value);
        else if (name == "--books")
            options.books = value;
        else if (name == "--resources")
            options.resources = std::filesystem::absolute(value);
        else if (name == "--events")
            options.events.push_back(value);
        else
            return false;
    }
    return argc % 2 == 1;
}

void serve(const Options& options) {
    sigset_t ends; // blocked before the front's threads start, so that only this one hears them
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    standin::Server server(options.resources, options.books);
    server.runEvents(options.events);
    const standin::HttpFront front(server, options.port);
    std::printf("Listening at %s\n", front.address().c_str());
    std::fflush(stdout);
    int heard = 0;
    sigwait(&ends, &heard);
}

} // namespace

int main(int argc, char** argv) {
    Options options;
    if (!read(argc, argv, options)) {
        std::fprintf(stderr, "server [--port N] [--books FILE] [--resources DIR] [--events all|NAME]...\n");
        return 2;
    }
    try {
        serve(options);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
    return 0;
}
