#include "engine/events.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace engine {

namespace {

struct Listener {
    std::string name;
    int priority;
    NamedEvents::Call call;
    bool removed = false;
};
std::vector<std::shared_ptr<Listener>> s_listeners; // by priority

} // namespace

void NamedEvents::listen(std::string_view name, int priority, Call call) {
    const auto place = std::find_if(s_listeners.begin(), s_listeners.end(), [priority](const auto& listener) {
        return listener->priority > priority;
    });
    s_listeners.insert(place, std::make_shared<Listener>(std::string(name), priority, std::move(call)));
}

void NamedEvents::dispatch(std::string_view name) {
    for (const auto& listener : std::vector(s_listeners))
        if (!listener->removed && listener->name == name) listener->call(name);
}

void NamedEvents::removeAll(std::string_view name) {
    std::erase_if(s_listeners, [name](const auto& listener) {
        if (listener->name == name) listener->removed = true;
        return listener->removed;
    });
}

} // namespace engine
