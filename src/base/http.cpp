#include "base/http.h"

#include <deque>
#include <memory>
#include <mutex>

#include "base/transfer.h"

namespace engine {

namespace {

struct Sending {
    HttpRequest request;
    HttpClient::Completion completion;
};

void start(Sending sending, std::function<void()> afterwards) {
    auto response = std::make_shared<HttpResponse>();
    response->request = sending.request;
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(sending.request);
    transfer->receive = [response](std::string_view piece) {
        response->body.append(piece);
        return true;
    };
    transfer->done = [response, completion = std::move(sending.completion),
                      afterwards = std::move(afterwards)](int status, const std::string& error) {
        response->ok = status != -1;
        response->status = status;
        response->error = error;
        if (!response->ok) response->body.clear();
        if (completion) completion(*response);
        if (afterwards) afterwards();
    };
    startTransfer(std::move(transfer));
}

// The requests that go out one after the other; the first one is under way.
class OrderedQueue {
public:
    static OrderedQueue& instance() {
        static auto* queue = new OrderedQueue(); // outlives the threads that send
        return *queue;
    }

    void add(Sending sending) {
        {
            std::lock_guard lock(m_mutex);
            m_queue.push_back(std::move(sending));
            if (m_queue.size() > 1) return;
        }
        startFirst();
    }

private:
    void startFirst() {
        Sending first;
        {
            std::lock_guard lock(m_mutex);
            first = std::move(m_queue.front());
        }
        start(std::move(first), [this] { next(); });
    }

    void next() {
        {
            std::lock_guard lock(m_mutex);
            m_queue.pop_front();
            if (m_queue.empty()) return;
        }
        startFirst();
    }

    std::mutex m_mutex;
    std::deque<Sending> m_queue;
};

} // namespace

void HttpClient::send(HttpRequest request, Completion completion) {
    start({std::move(request), std::move(completion)}, {});
}

void HttpClient::sendInOrder(HttpRequest request, Completion completion) {
    OrderedQueue::instance().add({std::move(request), std::move(completion)});
}

std::string urlEncode(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    static constexpr std::string_view plain = "-_.~";
    std::string out;
    out.reserve(text.size());
    for (const unsigned char c : text) {
        const bool letter = (c | 0x20) >= 'a' && (c | 0x20) <= 'z';
        if (letter || (c >= '0' && c <= '9') || plain.find(static_cast<char>(c)) != plain.npos) {
            out += static_cast<char>(c);
        } else {
            out += '%';
            out += digits[c >> 4];
            out += digits[c & 15];
        }
    }
    return out;
}

} // namespace engine
