/*
 * Carries out HTTP transfers, either over the network or from answers that a test has scripted.
 * startTransfer offers a transfer to the script first; without one it goes to a single thread that
 * drives all transfers through one curl multi handle. That thread calls take, progress and
 * complete itself, while done is called in a function handed to post(). A scripted answer goes
 * through the same callbacks in the same order, but all of them from posted functions.
 */
#include "base/transfer.h"

#include <algorithm>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include <curl/curl.h>

#include "base/clock.h"
#include "base/frame.h"
#include "base/log.h"

namespace engine {

namespace {

// Returning fewer bytes than were given makes curl end the transfer with a write error.
size_t onBody(char* data, size_t size, size_t count, void* context) {
    auto* transfer = static_cast<Transfer*>(context);
    return transfer->take({data, size * count}) ? size * count : 0;
}

void finish(std::shared_ptr<Transfer> transfer, int status, std::string error) {
    post([transfer = std::move(transfer), status, error = std::move(error)] {
        transfer->done(status, error);
    });
}

// A transfer with what curl needs beside it until it ends.
struct Running {
    // Curl keeps pointers to this object, its error text, its headers and the request's body. It
    // therefore stays at one address on the heap until close() has cleaned up the handle.
    std::unique_ptr<Transfer> transfer;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    curl_off_t moved = 0; // bytes in both directions
    double movedAt = Clock::runTime();
    const double startedAt = movedAt;
    const char* givenUp = nullptr; // the reason

    ~Running() { curl_slist_free_all(headers); }
};

// Curl calls this also while nothing moves, which is how silence is noticed. A result other than 0
// ends the transfer, and reason() then reports givenUp.
int onProgress(void* context, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t sent) {
    auto* running = static_cast<Running*>(context);
    const double now = Clock::runTime();
    if (received + sent != running->moved) {
        running->moved = received + sent;
        running->movedAt = now;
        if (running->transfer->progress && received > 0) running->transfer->progress(received, total);
    }
    // Silence counts from the last byte in either direction, the whole time from the start. With
    // 20 silent seconds allowed and the last byte at second 5, the transfer is given up after
    // second 25.
    if (now - running->movedAt > running->transfer->silentSeconds)
        running->givenUp = "the server fell silent";
    else if (now - running->startedAt > running->transfer->wholeSeconds)
        running->givenUp = "the server takes too long";
    return running->givenUp ? 1 : 0;
}

CURL* makeHandle(Running& running) {
    CURL* handle = curl_easy_init();
    const HttpRequest& request = running.transfer->request;
    for (const std::string& header : request.headers)
        running.headers = curl_slist_append(running.headers, header.c_str());

    // Lets close() find the Running that belongs to a handle.
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &running);
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, running.error);
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // Redirects are followed, so the protocols they may lead to are limited separately.
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
    // Signals for timeouts don't go with transfers outside the main thread.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, running.headers);
    if (request.method == HttpRequest::Method::Post) {
        curl_easy_setopt(handle, CURLOPT_POST, 1L);
        // The size is given because the body may contain zeros. Curl doesn't copy the body, which
        // stays in the request.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    // Fractions of a second are dropped, and 0 means curl's own default.
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, static_cast<long>(running.transfer->connectSeconds));
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, onBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, running.transfer.get());
    // Curl leaves onProgress uncalled unless this is switched off.
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, onProgress);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, &running);
    return handle;
}

// The thread that talks to servers. It starts with the first transfer and ends with the process;
// what is under way then is dropped without an answer.
class Network {
public:
    static Network& instance() {
        static Network network;
        return network;
    }

    void start(std::unique_ptr<Transfer> transfer) {
        {
            std::lock_guard lock(m_mutex);
            m_waiting.push_back(std::move(transfer));
        }
        // Ends the wait in curl_multi_poll. If the thread isn't waiting just then, its next wait
        // returns at once, so the transfer isn't left for up to a second.
        curl_multi_wakeup(m_multi);
    }

private:
    Network() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        // Comes last, as the thread uses the multi handle from its first round.
        m_thread = std::thread([this] { run(); });
    }

    ~Network() {
        {
            std::lock_guard lock(m_mutex);
            m_ending = true;
        }
        curl_multi_wakeup(m_multi);
        // The thread takes its handles out of the multi handle before it ends, so the clean-up
        // must wait for it.
        m_thread.join();
        curl_multi_cleanup(m_multi);
    }

    void run() {
        while (takeWaiting()) {
            int active = 0;
            curl_multi_perform(m_multi, &active);
            collectFinished();
            curl_multi_poll(m_multi, nullptr, 0, 1000, nullptr);
        }
        // Their callbacks may hold nodes, which must not die here.
        static auto* abandoned = new std::vector<std::unique_ptr<Running>>();
        for (CURL* handle : m_handles)
            abandoned->push_back(close(handle));
    }

    bool takeWaiting() {
        std::vector<std::unique_ptr<Transfer>> taken;
        {
            std::lock_guard lock(m_mutex);
            if (m_ending) return false;
            taken.swap(m_waiting);
        }
        // The handles are made after the lock is released, so start() doesn't wait for curl.
        for (auto& transfer : taken) {
            auto* running = new Running{std::move(transfer)};
            CURL* handle = makeHandle(*running);
            m_handles.push_back(handle);
            curl_multi_add_handle(m_multi, handle);
        }
        return true;
    }

    void collectFinished() {
        int left = 0;
        while (CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURL* handle = message->easy_handle;
            // The message is no longer valid once close() has removed the handle, so result and
            // status are read before.
            const CURLcode result = message->data.result;
            long status = 0;
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
            // run() closes what is left in this list at the end, and a handle may be closed just
            // once.
            std::erase(m_handles, handle);
            const std::unique_ptr<Running> running = close(handle);
            const auto& complete = running->transfer->complete;
            // A status such as 404 is an answer too. complete() is asked only after curl has
            // succeeded; if it refuses, the transfer ends with -1.
            const bool answered = result == CURLE_OK && status > 0 && (!complete || complete());
            finish(std::move(running->transfer), answered ? static_cast<int>(status) : -1,
                   answered ? "" : reason(*running, result));
        }
    }

    static std::string reason(const Running& running, CURLcode result) {
        // Comes first because curl itself would only say that a callback had aborted the transfer.
        if (running.givenUp) return running.givenUp;
        if (result == CURLE_OK) return "the answer could not be kept";
        return *running.error ? running.error : curl_easy_strerror(result);
    }

    std::unique_ptr<Running> close(CURL* handle) {
        Running* running = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &running);
        curl_multi_remove_handle(m_multi, handle);
        // Must come before the Running is freed, since the handle still points into it.
        curl_easy_cleanup(handle);
        return std::unique_ptr<Running>(running);
    }

    // Guards m_waiting and m_ending, which other threads touch too.
    std::mutex m_mutex;
    std::vector<std::unique_ptr<Transfer>> m_waiting;
    bool m_ending = false;

    CURLM* m_multi = nullptr;
    std::vector<CURL*> m_handles; // of the thread, like all below run()
    std::thread m_thread;
};

// The answers that a test has set.
class ScriptedNetwork {
public:
    static ScriptedNetwork& instance() {
        static auto* network = new ScriptedNetwork(); // outlives the threads that send
        return *network;
    }

    void add(HttpClient::Script rule) {
        std::lock_guard lock(m_mutex);
        m_rules.push_back(std::move(rule));
    }

    void clear() {
        std::lock_guard lock(m_mutex);
        m_rules.clear();
        m_sent.clear();
    }

    std::vector<HttpRequest> sent() {
        std::lock_guard lock(m_mutex);
        return m_sent;
    }

    // Whether there is a script at all; it takes the transfer over then.
    bool answers(std::unique_ptr<Transfer>& transfer) {
        // Stands when no rule matches, and is answered as "no connection".
        HttpClient::Script found{.status = -1};
        {
            std::lock_guard lock(m_mutex);
            if (m_rules.empty()) return false;
            m_sent.push_back(transfer->request);
            const std::string& url = transfer->request.url;
            auto rule =
                std::ranges::find_if(m_rules, [&](const auto& r) { return url.find(r.urlPart) != url.npos; });
            // The first matching rule wins, in the order of adding. It is copied so that choose
            // can run without the lock and may itself add rules.
            if (rule != m_rules.end()) found = *rule;
        }
        if (found.choose) found = found.choose(transfer->request);
        // A request that is never answered still appears in sent(); its transfer is destroyed
        // without a call to done.
        if (found.delayFrames != HttpClient::kNever) answerLater(std::move(transfer), std::move(found));
        return true;
    }

private:
    static void answerLater(std::shared_ptr<Transfer> transfer, HttpClient::Script rule) {
        post([transfer = std::move(transfer), rule = std::move(rule)]() mutable {
            // With delayFrames = 2 the first two posted calls count down and post again, and the
            // third answers.
            if (rule.delayFrames-- > 0)
                answerLater(std::move(transfer), std::move(rule));
            else
                answer(*transfer, rule);
        });
    }

    static void answer(Transfer& transfer, const HttpClient::Script& rule) {
        if (rule.status == -1) {
            transfer.done(-1, "no connection");
            return;
        }
        const std::string body = rule.answer ? rule.answer(transfer.request) : rule.body;
        // The whole body is reported in one go, before it is taken.
        if (transfer.progress) transfer.progress(static_cast<int64_t>(body.size()), body.size());
        const bool taken = transfer.take(body) && (!transfer.complete || transfer.complete());
        transfer.done(taken ? rule.status : -1, taken ? "" : "the answer was not accepted");
    }

    std::mutex m_mutex;
    std::vector<HttpClient::Script> m_rules;
    std::vector<HttpRequest> m_sent;
};

} // namespace

void startTransfer(std::unique_ptr<Transfer> transfer) {
    // The network thread is not even started as long as a script answers.
    if (!ScriptedNetwork::instance().answers(transfer)) Network::instance().start(std::move(transfer));
}

void HttpClient::script(Script rule) {
    ScriptedNetwork::instance().add(std::move(rule));
}

void HttpClient::clearScript() {
    ScriptedNetwork::instance().clear();
}

std::vector<HttpRequest> HttpClient::sent() {
    return ScriptedNetwork::instance().sent();
}

} // namespace engine
