#include "core/messages/MessageCenter.h"

#include <algorithm>
#include <optional>

#include "base/frame.h"
#include "base/log.h"
#include "core/Singleton.h"

namespace dk {

namespace {

struct WaitingPost {
    std::optional<std::string> target;
    std::string name;
    std::optional<MessageBase> message;

    void send() {
        MessageBase* msg = message ? &*message : nullptr;
        if (target)
            MessageCenter::getInstance()->postMessage(*target, name, msg);
        else
            MessageCenter::getInstance()->postMessage(name, msg);
    }
};

// Transactions belong to the thread that opened them, so the posts that wait for them do too.
struct Held {
    int depth = 0;
    std::vector<WaitingPost> posts;
};
thread_local Held t_held;

WaitingPost waitingPost(const std::string* target, const std::string& name, const MessageBase* msg) {
    WaitingPost post;
    if (target) post.target = *target;
    post.name = name;
    if (msg) post.message = *msg;
    return post;
}

bool ownsPayload(const MessageBase* msg) {
    return !msg || !msg->data || msg->owner;
}

} // namespace

MessageCenter* MessageCenter::getInstance() {
    return Singleton<MessageCenter>::getInstance();
}

void MessageCenter::destroyInstance() {
    Singleton<MessageCenter>::destroyInstance();
}

void MessageCenter::addObserver(MessageObserver* observer, std::string name) {
    const bool known = std::any_of(m_entries.begin(), m_entries.end(),
                                   [&](const Entry& entry) { return entry.observer == observer; });
    if (!known) m_entries.push_back({std::move(name), observer});
}

void MessageCenter::removeObserver(MessageObserver* observer) {
    for (Entry& entry : m_entries)
        if (entry.observer == observer) entry.observer = nullptr;
    tidy();
}

void MessageCenter::removeAllObservers() {
    for (Entry& entry : m_entries)
        entry.observer = nullptr;
    tidy();
}

void MessageCenter::tidy() {
    if (m_deliveries == 0) std::erase_if(m_entries, [](const Entry& entry) { return !entry.observer; });
}

void MessageCenter::postMessage(std::string name, MessageBase* msg) {
    post(nullptr, name, msg);
}

void MessageCenter::postMessage(std::string target, std::string name, MessageBase* msg) {
    post(&target, name, msg);
}

void MessageCenter::post(const std::string* target, const std::string& name, MessageBase* msg) {
    const bool gameThread = engine::onGameThread();
    if (!ownsPayload(msg) && (t_held.depth > 0 || !gameThread)) {
        // The payload is gone once the poster goes on. Here it can still be told at once; another
        // thread's can't be told at all.
        engine::logLine("message %s cannot wait: its payload has no owner", name.c_str());
        if (gameThread) return deliver(target, name, msg);
        msg = nullptr;
    }
    if (t_held.depth > 0)
        t_held.posts.push_back(waitingPost(target, name, msg));
    else if (gameThread)
        deliver(target, name, msg);
    else
        engine::post([waiting = waitingPost(target, name, msg)]() mutable { waiting.send(); });
}

// Whoever joins meanwhile is still reached. Who leaves keeps an empty place until the last delivery has
// ended, so that nobody behind is passed over.
void MessageCenter::deliver(const std::string* target, const std::string& name, MessageBase* msg) {
    ++m_deliveries;
    for (size_t i = 0; i < m_entries.size(); ++i) {
        MessageObserver* observer = m_entries[i].observer;
        if (observer && (!target || m_entries[i].name == *target)) observer->handleMessage(name, msg);
    }
    --m_deliveries;
    tidy();
}

void MessageCenter::hold() {
    ++t_held.depth;
}

void MessageCenter::release(bool happened) {
    if (--t_held.depth > 0) return;
    std::vector<WaitingPost> posts = std::exchange(t_held.posts, {});
    if (!happened) return;
    for (WaitingPost& post : posts)
        post.send();
}

} // namespace dk
