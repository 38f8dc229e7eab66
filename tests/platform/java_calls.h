#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/java.h"
#include "platform/JavaEntries.h"

// The latest calls of the Java methods whose name begins with `method`, each as "first, second".
inline std::vector<std::string> callsOf(std::string_view method) {
    std::vector<std::string> lines;
    for (const auto& call : engine::JavaTable::calls()) {
        if (!call.method.starts_with(method)) continue;
        std::string line;
        for (size_t i = 0; i < call.arguments.size(); ++i) {
            line += i ? ", " : "";
            if (const auto* text = std::get_if<std::string>(&call.arguments[i])) line += *text;
            if (const auto* number = std::get_if<int>(&call.arguments[i])) line += std::to_string(*number);
        }
        lines.push_back(line);
    }
    return lines;
}

// A Java side of which only the network is left.
inline void loseJavaMethods() {
    engine::JavaTable::clear();
    engine::JavaTable::set("com/sorbelmatch/app/AppActivity", "isNetworkAvailable", "()I",
                           [](const auto&) { return 1; });
}

// Google Play names this price for everything, and tells the game that it has.
inline void nameAllPrices(const std::string& price) {
    engine::JavaTable::set("org/IapGooglePlay", "GetLocalizePrice", "(Ljava/lang/String;)Ljava/lang/String;",
                           [price](const auto&) { return price; });
    JavaEntries::RequestProductSuccess();
}
