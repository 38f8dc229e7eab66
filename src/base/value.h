#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// What a property list holds: a text, a number, a flag, a list or a dictionary. Reading converts and
// falls back to a default, so a file with a missing or odd entry still gives a value.
class Value {
public:
    using List = std::vector<Value>;
    using Map = std::map<std::string, Value, std::less<>>;

    Value() = default;
    Value(bool value)
        : m_value(value) {}
    Value(int value)
        : m_value(static_cast<double>(value)) {}
    Value(double value)
        : m_value(value) {}
    Value(std::string value)
        : m_value(std::move(value)) {}
    Value(const char* value)
        : m_value(std::string(value)) {}
    Value(List value)
        : m_value(std::move(value)) {}
    Value(Map value)
        : m_value(std::move(value)) {}

    bool isNull() const { return std::holds_alternative<std::monostate>(m_value); }
    bool toBool(bool otherwise = false) const;
    int toInt(int otherwise = 0) const;
    double toDouble(double otherwise = 0) const;
    std::string toText(std::string_view otherwise = "") const;
    const List& list() const; // empty when it is none
    const Map& map() const;
    const Value& operator[](std::string_view key) const; // a null value when missing

private:
    std::variant<std::monostate, bool, double, std::string, List, Map> m_value;
};

// Reads the XML form of property lists. Null, with a line in the log that names `what`, when broken.
Value parsePlist(std::string_view text, std::string_view what);
Value readPlist(std::string_view fileName);

} // namespace engine
