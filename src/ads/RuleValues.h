#pragma once

#include <string>

#include "base/json.h"

// The values of an ad rule count only in their own JSON type: "2" is no number here, and 1 no flag. Each
// function leaves `field` as it is otherwise, and tells whether it has set it.

inline bool readRuleValue(const engine::json::Value& object, const char* key, int& field) {
    const engine::json::Value& value = engine::json::member(object, key);
    if (value.IsInt()) field = value.GetInt();
    return value.IsInt();
}

inline bool readRuleValue(const engine::json::Value& object, const char* key, bool& field) {
    const engine::json::Value& value = engine::json::member(object, key);
    if (value.IsBool()) field = value.GetBool();
    return value.IsBool();
}

inline bool readRuleValue(const engine::json::Value& object, const char* key, std::string& field) {
    const engine::json::Value& value = engine::json::member(object, key);
    if (value.IsString()) field = engine::json::toText(value);
    return value.IsString();
}
