#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include <jni.h>

namespace engine {

using JavaMap = std::map<std::string, std::string>;
using JavaArgument = std::variant<std::string, int, bool, double, std::vector<std::string>, JavaMap>;
using JavaResult = std::variant<std::monostate, int, bool, std::string>; // monostate: void

// Calls a static method of the app's Java side, from any thread. `signature` is the JNI one and names
// the result. Empty when class or method is missing; no exception stays pending.
std::optional<JavaResult> callJavaMethod(std::string_view classPath, std::string_view method,
                                         std::string_view signature, std::vector<JavaArgument> arguments);

// The same with the result's type.
bool callJavaVoid(std::string_view classPath, std::string_view method, std::string_view signature,
                  std::vector<JavaArgument> arguments = {}); // whether the method was there
template <class T>
std::optional<T> callJava(std::string_view classPath, std::string_view method, std::string_view signature,
                          std::vector<JavaArgument> arguments = {}) {
    auto result = callJavaMethod(classPath, method, signature, std::move(arguments));
    if (!result || !std::holds_alternative<T>(*result)) return std::nullopt;
    return std::get<T>(std::move(*result));
}

// For entries that Java calls. Texts go through UTF-16: the UTF calls of JNI use an encoding of
// their own, in which emoji are not UTF-8.
std::string textFromJava(JNIEnv* env, jstring text);
jstring textToJava(JNIEnv* env, std::string_view text);

// Keeps the machine and the app's class loader, which native threads would not find; called when
// Java loads the library. `anyAppClass` is a class path of the app.
void attachJavaMachine(JavaVM* machine, std::string_view anyAppClass);

// Stands for the Java side where there is none: on the desktop and in tests.
class JavaTable {
public:
    using Method = std::function<JavaResult(const std::vector<JavaArgument>&)>;

    struct Call {
        std::string classPath, method, signature;
        std::vector<JavaArgument> arguments;
    };

    static void set(std::string_view classPath, std::string_view method, std::string_view signature,
                    Method function);
    static void clear();              // methods and recorded calls
    static std::vector<Call> calls(); // the latest, oldest first, also to missing methods
    static void clearCalls();
};

} // namespace engine
