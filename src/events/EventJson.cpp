/*
 * Reads typed fields out of JSON objects. Each overload looks up the key, checks the type and
 * writes the field only after that, so a default set by the caller survives a missing or unfitting
 * value.
 */
#include "events/EventJson.h"

#include "base/misfits.h"

using engine::json::fits, engine::json::member;

bool readField(const rapidjson::Value& object, std::string_view key, int& field) {
    const rapidjson::Value& value = member(object, key);
    // RapidJSON's IsInt() holds only for whole numbers within 32 bits: 2.5 and 3000000000 are
    // refused, and GetInt() is not reached with them.
    if (!fits(value, value.IsInt())) return false;
    field = value.GetInt();
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, bool& field) {
    const rapidjson::Value& value = member(object, key);
    if (!fits(value, value.IsBool() || value.IsInt())) return false;
    field = engine::json::toBool(value);
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, std::string& field) {
    const rapidjson::Value& value = member(object, key);
    if (!fits(value, value.IsString())) return false;
    field = value.GetString();
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, std::vector<int>& field) {
    if (const rapidjson::Value& list = member(object, key); !fits(list, list.IsArray())) return false;
    // Only after the check, so a missing list keeps the old elements, while an empty one clears
    // them and counts as read.
    field.clear();
    for (const rapidjson::Value& element : elementsOf(object, key))
        if (fits(element, element.IsInt())) field.push_back(element.GetInt());
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, std::vector<std::string>& field) {
    if (const rapidjson::Value& list = member(object, key); !fits(list, list.IsArray())) return false;
    field.clear();
    // From ["a", 5, "b"] come "a" and "b", and the answer is still true.
    for (const rapidjson::Value& element : elementsOf(object, key))
        if (fits(element, element.IsString())) field.emplace_back(element.GetString());
    return true;
}

// The span only points into the document, which must outlive it unchanged.
std::span<const rapidjson::Value> elementsOf(const rapidjson::Value& object, std::string_view key) {
    return engine::json::elements(member(object, key));
}
