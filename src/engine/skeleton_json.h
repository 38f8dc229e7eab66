#pragma once

#include <array>
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>

#include "base/json.h"
#include "engine/skeleton_data.h"

// The three readers of a skeleton's JSON file, and what they share.
namespace engine::skeleton_file {

void readSkins(const json::Value& skins, const Atlas& atlas, SkeletonData& data);
void readAnimations(const json::Value& file, SkeletonData& data);

// Pictures are known by number; a new name gets the next one.
int pictureName(SkeletonData& data, std::string_view name);

using json::getInt;
using json::getText;
using json::member;

inline float number(const json::Value& object, std::string_view key, float otherwise = 0) {
    return static_cast<float>(json::getDouble(object, key, otherwise));
}

inline std::vector<float> numbers(const json::Value& list) {
    std::vector<float> result;
    for (const json::Value& number : json::elements(list))
        result.push_back(static_cast<float>(json::toDouble(number)));
    return result;
}

template <class Visit>
void eachMember(const json::Value& object, Visit visit) {
    if (!object.IsObject()) return;
    for (const auto& entry : object.GetObject())
        visit(std::string_view(entry.name.GetString(), entry.name.GetStringLength()), entry.value);
}

template <class Visit>
void eachElement(const json::Value& list, Visit visit) {
    if (!list.IsArray()) return;
    for (const json::Value& element : list.GetArray())
        visit(element);
}

// "rrggbbaa"; a missing end counts as full.
inline std::array<float, 4> colour(const std::string& text) {
    std::array<float, 4> result{1, 1, 1, 1};
    for (size_t i = 0; i < 4 && text.size() >= i * 2 + 2; ++i)
        result[i] = static_cast<float>(std::strtol(text.substr(i * 2, 2).c_str(), nullptr, 16)) / 255;
    return result;
}

} // namespace engine::skeleton_file
