#include "tests/platform/phone_test.h"

namespace {

std::string textOf(const engine::JavaArgument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    if (const auto* number = std::get_if<int>(&argument)) return std::to_string(*number);
    if (const auto* number = std::get_if<double>(&argument)) return std::to_string(*number);
    return "?";
}

} // namespace

std::vector<std::string> PhoneTest::javaCalls() {
    std::vector<std::string> result;
    for (const auto& call : engine::JavaTable::calls()) {
        std::string line = call.method + "(";
        for (size_t i = 0; i < call.arguments.size(); ++i)
            line += (i ? ", " : "") + textOf(call.arguments[i]);
        result.push_back(line + ")");
    }
    engine::JavaTable::clearCalls();
    return result;
}
