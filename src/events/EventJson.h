#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/json.h"

// Reading what the server says about an event. Each readField answers whether the key was there with the
// field's type; otherwise the field keeps its value.
bool readField(const rapidjson::Value& object, std::string_view key, int& field);
bool readField(const rapidjson::Value& object, std::string_view key, bool& field); // also an integer, 0 is no
bool readField(const rapidjson::Value& object, std::string_view key, std::string& field);
// A list is replaced; elements of another type are left out.
bool readField(const rapidjson::Value& object, std::string_view key, std::vector<int>& field);
bool readField(const rapidjson::Value& object, std::string_view key, std::vector<std::string>& field);

// The elements of an array; none when the key is missing or holds something else.
std::span<const rapidjson::Value> elementsOf(const rapidjson::Value& object, std::string_view key);
