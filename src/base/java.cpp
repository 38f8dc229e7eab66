#include "base/java.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <type_traits>
#include <unordered_map>

#include "base/log.h"
#include "base/utf.h"

namespace engine {

namespace {

// The Java machine with the loader that finds the app's classes. Set once, before any call.
struct Machine {
    std::mutex mutex;
    std::atomic<JavaVM*> vm = nullptr;
    jobject loader = nullptr;
    jmethodID loadClass = nullptr;
    std::unordered_map<std::string, jclass> classes;
};

Machine& machine() {
    static auto* machine = new Machine(); // Java threads may call while the process ends
    return *machine;
}

// Ties a native thread to the machine until the thread ends.
struct ThreadTie {
    JavaVM* vm = nullptr;
    ~ThreadTie() {
        if (vm) vm->DetachCurrentThread();
    }
};

JNIEnv* environment(JavaVM* vm) {
    JNIEnv* env = nullptr;
    if (vm->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION_1_6) == JNI_OK) return env;
    thread_local ThreadTie tie;
    if (vm->AttachCurrentThreadAsDaemon(reinterpret_cast<void**>(&env), nullptr) != JNI_OK) return nullptr;
    tie.vm = vm;
    return env;
}

bool clearException(JNIEnv* env) {
    if (!env->ExceptionCheck()) return false;
    env->ExceptionClear();
    return true;
}

// Local references live as long as this.
class LocalFrame {
public:
    LocalFrame(JNIEnv* env, int references)
        : m_env(env) {
        m_open = env->PushLocalFrame(references) == 0;
        if (!m_open) clearException(env);
    }
    ~LocalFrame() {
        if (m_open) m_env->PopLocalFrame(nullptr);
    }
    explicit operator bool() const { return m_open; }

private:
    JNIEnv* m_env;
    bool m_open;
};

// Through the app's loader: the plain look-up of a native thread sees only the system's classes.
jclass findClass(JNIEnv* env, const std::string& classPath) {
    Machine& java = machine();
    {
        std::lock_guard lock(java.mutex);
        auto known = java.classes.find(classPath);
        if (known != java.classes.end()) return known->second;
    }
    jclass found = nullptr;
    if (java.loader) {
        std::string dotted = classPath;
        for (char& c : dotted)
            if (c == '/') c = '.';
        found =
            static_cast<jclass>(env->CallObjectMethod(java.loader, java.loadClass, textToJava(env, dotted)));
    } else {
        found = env->FindClass(classPath.c_str());
    }
    if (clearException(env) || !found) return nullptr;

    std::lock_guard lock(java.mutex);
    jclass& kept = java.classes[classPath];
    if (!kept) kept = static_cast<jclass>(env->NewGlobalRef(found));
    return kept;
}

jobjectArray textsToJava(JNIEnv* env, const std::vector<std::string>& texts) {
    jobjectArray array =
        env->NewObjectArray(static_cast<jsize>(texts.size()), findClass(env, "java/lang/String"), nullptr);
    for (size_t i = 0; array && i < texts.size(); ++i) {
        jstring text = textToJava(env, texts[i]);
        env->SetObjectArrayElement(array, static_cast<jsize>(i), text);
        clearException(env);
        env->DeleteLocalRef(text);
    }
    return array;
}

jobject mapToJava(JNIEnv* env, const JavaMap& map) {
    jclass type = findClass(env, "java/util/HashMap");
    jmethodID put = env->GetMethodID(type, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    jobject result = env->NewObject(type, env->GetMethodID(type, "<init>", "()V"));
    for (const auto& [key, value] : map) {
        LocalFrame frame(env, 4);
        if (!result || !frame) break;
        env->CallObjectMethod(result, put, textToJava(env, key), textToJava(env, value));
        clearException(env);
    }
    return result;
}

jvalue argumentToJava(JNIEnv* env, const JavaArgument& argument) {
    jvalue value{};
    std::visit(
        [&](const auto& given) {
            using Given = std::decay_t<decltype(given)>;
            if constexpr (std::is_same_v<Given, std::string>)
                value.l = textToJava(env, given);
            else if constexpr (std::is_same_v<Given, int>)
                value.i = given;
            else if constexpr (std::is_same_v<Given, bool>)
                value.z = given;
            else if constexpr (std::is_same_v<Given, double>)
                value.d = given;
            else if constexpr (std::is_same_v<Given, JavaMap>)
                value.l = mapToJava(env, given);
            else
                value.l = textsToJava(env, given);
        },
        argument);
    return value;
}

JavaResult invoke(JNIEnv* env, jclass type, jmethodID method, char result, const jvalue* arguments) {
    switch (result) {
    case 'V':
        env->CallStaticVoidMethodA(type, method, arguments);
        return {};
    case 'I':
        return static_cast<int>(env->CallStaticIntMethodA(type, method, arguments));
    case 'Z':
        return env->CallStaticBooleanMethodA(type, method, arguments) == JNI_TRUE;
    default: {
        auto text = static_cast<jstring>(env->CallStaticObjectMethodA(type, method, arguments));
        return env->ExceptionCheck() ? std::string() : textFromJava(env, text);
    }
    }
}

std::optional<JavaResult> callMachine(JavaVM* vm, const std::string& classPath, const std::string& method,
                                      const std::string& signature,
                                      const std::vector<JavaArgument>& arguments) {
    JNIEnv* env = environment(vm);
    if (!env) return std::nullopt;
    LocalFrame frame(env, static_cast<int>(arguments.size()) + 8);
    if (!frame) return std::nullopt;

    jclass type = findClass(env, classPath);
    jmethodID id = type ? env->GetStaticMethodID(type, method.c_str(), signature.c_str()) : nullptr;
    if (clearException(env) || !id) return std::nullopt;

    std::vector<jvalue> values;
    for (const JavaArgument& argument : arguments)
        values.push_back(argumentToJava(env, argument));
    JavaResult result = invoke(env, type, id, signature[signature.find(')') + 1], values.data());
    if (clearException(env)) {
        logLine("Java: %s.%s ended in an exception", classPath.c_str(), method.c_str());
        return std::nullopt;
    }
    return result;
}

// What JavaTable keeps.
struct Table {
    std::mutex mutex;
    std::unordered_map<std::string, JavaTable::Method> methods;
    std::deque<JavaTable::Call> calls;
};

Table& table() {
    static auto* table = new Table();
    return *table;
}

std::string tableKey(std::string_view classPath, std::string_view method, std::string_view signature) {
    return std::string(classPath).append(1, '.').append(method).append(signature);
}

std::optional<JavaResult> callTable(JavaTable::Call call) {
    constexpr size_t kKeptCalls = 10000; // a game on the desktop runs for hours
    JavaTable::Method function;
    {
        std::lock_guard lock(table().mutex);
        auto found = table().methods.find(tableKey(call.classPath, call.method, call.signature));
        if (found != table().methods.end()) function = found->second;
        table().calls.push_back(call);
        if (table().calls.size() > kKeptCalls) table().calls.pop_front();
    }
    if (!function) return std::nullopt;
    return function(call.arguments);
}

} // namespace

std::optional<JavaResult> callJavaMethod(std::string_view classPath, std::string_view method,
                                         std::string_view signature, std::vector<JavaArgument> arguments) {
    if (JavaVM* vm = machine().vm)
        return callMachine(vm, std::string(classPath), std::string(method), std::string(signature),
                           arguments);
    return callTable(
        {std::string(classPath), std::string(method), std::string(signature), std::move(arguments)});
}

bool callJavaVoid(std::string_view classPath, std::string_view method, std::string_view signature,
                  std::vector<JavaArgument> arguments) {
    return callJavaMethod(classPath, method, signature, std::move(arguments)).has_value();
}

std::string textFromJava(JNIEnv* env, jstring text) {
    if (!text) return "";
    std::u16string units(env->GetStringLength(text), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    return toUtf8(units);
}

jstring textToJava(JNIEnv* env, std::string_view text) {
    const std::u16string units = toUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
}

void attachJavaMachine(JavaVM* vm, std::string_view anyAppClass) {
    JNIEnv* env = environment(vm);
    if (!env) return;
    LocalFrame frame(env, 8);
    jclass app = env->FindClass(std::string(anyAppClass).c_str());
    if (clearException(env) || !app) {
        logLine("Java: the app's class %s is missing", std::string(anyAppClass).c_str());
    } else {
        jmethodID getLoader = env->GetMethodID(env->FindClass("java/lang/Class"), "getClassLoader",
                                               "()Ljava/lang/ClassLoader;");
        machine().loadClass = env->GetMethodID(env->FindClass("java/lang/ClassLoader"), "loadClass",
                                               "(Ljava/lang/String;)Ljava/lang/Class;");
        jobject loader = env->CallObjectMethod(app, getLoader);
        if (!clearException(env)) machine().loader = env->NewGlobalRef(loader);
    }
    machine().vm = vm;
}

void JavaTable::set(std::string_view classPath, std::string_view method, std::string_view signature,
                    Method function) {
    std::lock_guard lock(table().mutex);
    table().methods[tableKey(classPath, method, signature)] = std::move(function);
}

void JavaTable::clear() {
    std::lock_guard lock(table().mutex);
    table().methods.clear();
    table().calls.clear();
}

std::vector<JavaTable::Call> JavaTable::calls() {
    std::lock_guard lock(table().mutex);
    return {table().calls.begin(), table().calls.end()};
}

void JavaTable::clearCalls() {
    std::lock_guard lock(table().mutex);
    table().calls.clear();
}

} // namespace engine
