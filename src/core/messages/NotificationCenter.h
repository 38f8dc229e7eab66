#pragma once

#include <functional>
#include <map>
#include <string>

namespace Common {

enum MsgType { Notification = 0, Broadcast = 1 };

// A callback that listens for as long as it lives, under its name and those it is registered for later.
class Observer {
public:
    using Callback = std::function<void(MsgType, std::string, void*)>;

    Observer(const std::string& name, Callback callback);
    virtual ~Observer();
    Observer(const Observer&) = delete;
    Observer& operator=(const Observer&) = delete;

private:
    friend class NotificationCenter;

    Callback m_callback;
};

// Notifications by name, such as "spine_" and a skeleton's name once that is loaded. Observers may come
// and go while they are called.
class NotificationCenter {
public:
    static NotificationCenter* getInstance();

    // False for an empty name, no observer, or one already registered under that name.
    bool registerObserver(std::string name, Observer* observer);
    void unregisterObserver(const std::string& name, Observer* observer);

    void notify(const std::string& name, const void* data);   // in the order of registration
    void broadcast(const void* data);                         // to all, by name; the callbacks get no name
    void removeNow();                                         // forgets those that have unregistered
    size_t observerCount() const { return m_entries.size(); } // with those not yet forgotten

private:
    friend class Observer;

    struct Entry {
        bool active;
        Observer* observer;
    };
    using Entries = std::multimap<std::string, Entry>;

    void forget(const Observer* observer); // under every name
    Entries::iterator find(const std::string& name, const Observer* observer);
    void call(Entries::iterator begin, MsgType type, const std::string& name, const void* data);

    Entries m_entries;
    int m_calls = 0; // under way
};

} // namespace Common
