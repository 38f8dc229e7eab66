/*
 * Hands each text to the Java class AndroidBuglyMediation through one helper, with a macro writing
 * the public methods.
 */
#include "core/kit/BuglyMediation.h"

#include "core/JavaSide.h"

namespace {

void tell(const char* method, const char* missing, const std::string& text) {
    JavaMethod{APP_PACKAGE "AndroidBuglyMediation", method, "(Ljava/lang/String;)V", missing}.call({text});
}

} // namespace

// The method's name also serves as the Java method's name, so the two must be renamed together.
#define TELLS(method)                                                                                        \
    void BuglyMediation::method(const std::string& text) {                                                   \
        tell(#method, "AndroidBuglyMediation-" #method " error", text);                                      \
    }
TELLS(SetUserId)
TELLS(LogError)
TELLS(LogWarn)
TELLS(LogInfo)
TELLS(LogDebug)
TELLS(LogVerbose)
