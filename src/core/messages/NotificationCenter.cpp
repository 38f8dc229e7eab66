/*
 * Calls the callbacks registered under a name, or all of them, and lets them register, unregister
 * or destroy observers meanwhile. Leaving only clears the active flag of an entry; removeNow
 * erases it once the outermost call has ended, so that the iterators of walks under way stay
 * valid. An observer enters the shared map in its constructor and leaves it, under every name, in
 * its destructor.
 */
#include "core/messages/NotificationCenter.h"

#include <algorithm>

#include "core/Singleton.h"

namespace Common {

Observer::Observer(const std::string& name, Callback callback)
    : m_callback(std::move(callback)) {
    NotificationCenter::getInstance()->registerObserver(name, this);
}

Observer::~Observer() {
    NotificationCenter::getInstance()->forget(this);
}

NotificationCenter* NotificationCenter::getInstance() {
    return Singleton<NotificationCenter>::getInstance();
}

// Passes over entries that have left but are not erased yet, so an observer can register again
// under the same name during a call.
NotificationCenter::Entries::iterator NotificationCenter::find(const std::string& name,
                                                               const Observer* observer) {
    const auto [begin, end] = m_entries.equal_range(name);
    const auto found = std::find_if(begin, end, [&](const Entries::value_type& entry) {
        return entry.second.active && entry.second.observer == observer;
    });
    return found == end ? m_entries.end() : found;
}

bool NotificationCenter::registerObserver(std::string name, Observer* observer) {
    if (name.empty() || !observer || find(name, observer) != m_entries.end()) return false;
    m_entries.emplace(std::move(name), Entry{true, observer});
    return true;
}

void NotificationCenter::unregisterObserver(const std::string& name, Observer* observer) {
    const auto entry = find(name, observer);
    if (entry == m_entries.end()) return;
    entry->second.active = false;
    removeNow();
}

void NotificationCenter::forget(const Observer* observer) {
    for (auto& [name, entry] : m_entries)
        if (entry.observer == observer) entry.active = false;
    removeNow();
}

void NotificationCenter::removeNow() {
    if (m_calls > 0) return; // the walk under way still stands on them, and tidies up when it ends
    std::erase_if(m_entries, [](const Entries::value_type& entry) { return !entry.second.active; });
}

void NotificationCenter::notify(const std::string& name, const void* data) {
    call(m_entries.lower_bound(name), Notification, name, data);
}

void NotificationCenter::broadcast(const void* data) {
    call(m_entries.begin(), Broadcast, "", data);
}

void NotificationCenter::call(Entries::iterator begin, MsgType type, const std::string& name,
                              const void* data) {
    ++m_calls;
    // Inserting leaves the iterators of a multimap valid and puts equal keys last, so an observer
    // registered under this name during the walk is still called by it.
    for (auto entry = begin; entry != m_entries.end(); ++entry) {
        // For a name that nobody registered, lower_bound gives a later key, and the walk ends here
        // at once.
        if (type == Notification && entry->first != name) break;
        if (!entry->second.active) continue;
        const Observer::Callback callback = entry->second.observer->m_callback; // outlives its observer
        if (callback) callback(type, name, const_cast<void*>(data));
    }
    --m_calls;
    removeNow();
}

} // namespace Common
