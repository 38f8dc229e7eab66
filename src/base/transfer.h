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
    // What counts as failed: so long without data, so long in all, a longer body.
    int silentSeconds = 60;
    int wholeSeconds = 90;
    int64_t mostBytes = 32 << 20;

    // On the network thread: the body piece by piece (false gives up), how much there is, and its end (false:
    // it couldn't be kept, which counts as no answer).
    std::function<bool(std::string_view)> receive;
    std::function<void(int64_t received, int64_t total)> progress;
    std::function<bool()> complete;
    // Once, on the game thread, never inside startTransfer. Status -1: no answer.
    std::function<void(int status, const std::string& error)> done;

    bool take(std::string_view piece) {
        m_taken += static_cast<int64_t>(piece.size());
        return m_taken <= mostBytes && receive(piece);
    }

private:
    int64_t m_taken = 0;
};

void startTransfer(std::unique_ptr<Transfer> transfer);

} // namespace engine
