#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/http.h"

namespace engine {

// One exchange with a server: what requests and downloads have in common. A thread of its own runs
// them all at once, or the script that a test has set answers in place of the network.
struct Transfer {
    HttpRequest request;
    int connectSeconds = 30;
    int silentSeconds = 60; // without data, before it counts as failed

    // On the network thread: the body piece by piece (false gives up), and how much there is.
    std::function<bool(std::string_view)> receive;
    std::function<void(int64_t received, int64_t total)> progress;
    // Once, on the game thread, never inside startTransfer. Status -1: no answer.
    std::function<void(int status, const std::string& error)> done;
};

void startTransfer(std::unique_ptr<Transfer> transfer);

} // namespace engine
