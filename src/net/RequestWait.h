#pragma once

#include <functional>
#include <memory>

#include "net/RequestKinds.h"

enum class RequestEnd {
    Answered, // with status 200; what the answer said, the reader's message or record tells
    Failed,   // no connection, or another status
    NotSent,  // no address, no network, no login, or nothing to send
    Dropped,  // the account changed meanwhile
};

// Whoever covers the screen for a request holds one of these, and so always hears its end:
//
//     pass->claimAllAward();
//     m_wait.start(RequestNet_SorbelPass_AllAward, [this](RequestEnd end) { uncover(); ... });
//
// The wait ends with its owner; the request and what it grants don't.
class RequestWait {
public:
    using Ended = std::function<void(RequestEnd)>;

    RequestWait() = default;
    RequestWait(const RequestWait&) = delete;
    RequestWait& operator=(const RequestWait&) = delete;

    // Waits for the newest request of the kind that is under way, in place of an earlier wait. `ended` runs
    // once, after the reply has been read and its messages posted. When none is under way it runs in the
    // next frame with NotSent, and the answer is false.
    bool start(RequestNetEnum kind, Ended ended);
    void cancel() { m_ended.reset(); }
    bool waiting() const { return m_ended && *m_ended; }

private:
    std::shared_ptr<Ended> m_ended;
};
