#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace dk {

// What a post carries besides its name: a pointer whose meaning poster and observers of that name
// have agreed upon. It lives as long as the post, so observers keep nothing of it.
class MessageBase {
public:
    MessageBase() = default;
    explicit MessageBase(std::string messageName, void* payload = nullptr)
        : name(std::move(messageName))
        , data(payload) {}
    virtual ~MessageBase() = default;

    // A message that owns its payload, and so can wait for a commit or for the game thread.
    template <class T>
    static MessageBase owning(std::string messageName, T payload) {
        auto object = std::make_shared<T>(std::move(payload));
        MessageBase message(std::move(messageName), object.get());
        message.owner = std::move(object);
        return message;
    }

    std::string name;
    void* data = nullptr;
    std::shared_ptr<void> owner;
};

class MessageObserver {
public:
    virtual void handleMessage(std::string name, MessageBase* msg) = 0;

protected:
    ~MessageObserver() = default;
};

// The app-wide broadcast: every observer hears every name and picks those it handles. Observers are
// called on the game thread before the post returns, with two exceptions: a post from another thread
// is handed over to the game thread, and a post inside a database transaction waits for its commit.
class MessageCenter {
public:
    static MessageCenter* getInstance();
    static void destroyInstance();

    // An observer is held once. All observers of the game register with the empty name.
    void addObserver(MessageObserver* observer, std::string name);
    void removeObserver(MessageObserver* observer);
    void removeAllObservers();
    size_t observerCount() const { return m_entries.size(); } // between deliveries

    void postMessage(std::string name, MessageBase* msg = nullptr);
    void postMessage(std::string target, std::string name,
                     MessageBase* msg); // to those registered as `target`

    // Between the two, posts of this thread wait, in their order. The pairs nest; the outermost
    // release delivers what waits, or drops it when what it tells of did not happen.
    void hold();
    void release(bool happened = true);

private:
    struct Entry {
        std::string name;
        MessageObserver* observer; // null: it left during a delivery
    };

    void post(const std::string* target, const std::string& name, MessageBase* msg);
    void deliver(const std::string* target, const std::string& name, MessageBase* msg);
    void tidy();

    std::vector<Entry> m_entries;
    int m_deliveries = 0; // under way
};

inline void post(const char* name) {
    MessageCenter::getInstance()->postMessage(name);
}

} // namespace dk
