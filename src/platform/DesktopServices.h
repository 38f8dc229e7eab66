#pragma once

#include <functional>

#include "base/java.h"
#include "platform/DesktopJava.h"

// The parts of the desktop's Java side, each in the source file of its name.
namespace desktop {

void installStore(const DesktopJava::Device& device);
void installAds();
void installFacebook(const DesktopJava::Device& device);

using Arguments = std::vector<engine::JavaArgument>;

// A method that answers nothing.
inline void onCall(const char* classPath, const char* method, const char* signature,
                   std::function<void(const Arguments&)> action) {
    engine::JavaTable::set(classPath, method, signature,
                           [action = std::move(action)](const Arguments& arguments) {
                               action(arguments);
                               return engine::JavaResult();
                           });
}

inline std::string textAt(const Arguments& arguments, size_t index) {
    return std::get<std::string>(arguments.at(index));
}

} // namespace desktop
