#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include <rapidjson/document.h>

// Reading JSON that came from outside. The reader's own accessors abort on a wrong type, and an empty
// object often arrives as []: these answer the default instead.
namespace engine::json {

using Value = rapidjson::Value;
using Document = rapidjson::Document;

// False, with a line in the log that names `what`, when the text is broken.
bool parse(std::string_view text, Document& document, std::string_view what);

// A member or element; a shared null value when `object` has none. Never fails.
const Value& member(const Value& object, std::string_view key);
const Value& element(const Value& array, size_t index);
size_t size(const Value& array); // 0 for all that is no array

// To be walked; nothing when the value is of another kind.
std::span<const Value> elements(const Value& array);
Value::ConstObject members(const Value& object);

// Numbers also from texts of whole numbers, texts also from numbers, flags also from numbers.
int toInt(const Value& value, int otherwise = 0);
int64_t toInt64(const Value& value, int64_t otherwise = 0);
double toDouble(const Value& value, double otherwise = 0);
bool toBool(const Value& value, bool otherwise = false);
std::string toText(const Value& value, std::string_view otherwise = "");

int getInt(const Value& object, std::string_view key, int otherwise = 0);
int64_t getInt64(const Value& object, std::string_view key, int64_t otherwise = 0);
double getDouble(const Value& object, std::string_view key, double otherwise = 0);
bool getBool(const Value& object, std::string_view key, bool otherwise = false);
std::string getText(const Value& object, std::string_view key, std::string_view otherwise = "");

std::string write(const Value& value); // compact

} // namespace engine::json
