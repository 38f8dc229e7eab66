#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// Fetches files beside the game thread, ten at once. A file appears under its name only when it is
// complete. Progress and result arrive on the game thread.
class Downloader {
public:
    struct Job {
        std::string url;
        std::string path;
        std::string id;
    };
    struct Events {
        std::function<void(const Job&, int64_t received, int64_t total)> progress; // total 0: unknown
        std::function<void(const Job&)> success;
        std::function<void(const Job&, const std::string& reason)> error;
    };

    static void start(Job job, Events events);
};

} // namespace engine
