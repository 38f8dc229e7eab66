#include "events/EventJson.h"

using engine::json::member;

bool readField(const rapidjson::Value& object, std::string_view key, int& field) {
    const rapidjson::Value& value = member(object, key);
    if (value.IsInt()) field = value.GetInt();
    return value.IsInt();
}

bool readField(const rapidjson::Value& object, std::string_view key, bool& field) {
    const rapidjson::Value& value = member(object, key);
    if (!value.IsBool() && !value.IsInt()) return false;
    field = engine::json::toBool(value);
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, std::string& field) {
    const rapidjson::Value& value = member(object, key);
    if (value.IsString()) field = value.GetString();
    return value.IsString();
}

bool readField(const rapidjson::Value& object, std::string_view key, std::vector<int>& field) {
    if (!member(object, key).IsArray()) return false;
    field.clear();
    for (const rapidjson::Value& element : elementsOf(object, key))
        if (element.IsInt()) field.push_back(element.GetInt());
    return true;
}

bool readField(const rapidjson::Value& object, std::string_view key, std::vector<std::string>& field) {
    if (!member(object, key).IsArray()) return false;
    field.clear();
    for (const rapidjson::Value& element : elementsOf(object, key))
        if (element.IsString()) field.emplace_back(element.GetString());
    return true;
}

std::span<const rapidjson::Value> elementsOf(const rapidjson::Value& object, std::string_view key) {
    const rapidjson::Value& array = member(object, key);
    if (!array.IsArray()) return {};
    return {array.Begin(), array.Size()};
}
