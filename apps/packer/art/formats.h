#pragma once

#include "script.h"

// Pieces of the text files that the engine reads.
namespace art {

// JSON. Members and elements each end in a comma; object() and array() drop the last one.
inline std::string inQuotes(const std::string& name) {
    return "\"" + replaced(name, "\"", "") + "\"";
}
inline std::string member(const std::string& key, const std::string& value) {
    return inQuotes(key) + ":" + value + ",";
}
inline std::string member(const std::string& key, double value) {
    return member(key, toText(value));
}
inline std::string object(const std::string& members) {
    return "{" + members.substr(0, members.size() - 1) + "}";
}
inline std::string array(const std::string& elements) {
    return "[" + elements.substr(0, elements.size() - 1) + "]";
}

inline std::string propertyList(const std::string& entries) {
    return "<?xml version=\"1.0\"?>\n<plist version=\"1.0\"><dict>\n" + entries + "</dict></plist>\n";
}

} // namespace art
