#pragma once

#include <functional>
#include <string_view>

namespace engine {

// Events by name, without data. Dispatching calls the listeners at once, the lowest priority first.
class NamedEvents {
public:
    using Call = std::function<void(std::string_view name)>;

    static void listen(std::string_view name, int priority, Call call);
    static void dispatch(std::string_view name); // harmless without listeners
    static void removeAll(std::string_view name);
};

} // namespace engine
