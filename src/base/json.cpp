#include "base/json.h"

#include <cmath>
#include <limits>
#include <optional>
#include <utility>
#include <vector>

#include <rapidjson/error/en.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "base/log.h"
#include "base/misfits.h"
#include "base/text_bytes.h"

namespace engine::json {

namespace {

const Value kNothing;
thread_local uint64_t s_misfits = 0;

std::string_view textOf(const Value& value) {
    return {value.GetString(), value.GetStringLength()};
}

bool isEmpty(const Value& value) {
    return (value.IsArray() && value.Empty()) || (value.IsObject() && value.ObjectEmpty());
}

template <class Number>
Number numberOr(Number otherwise, const Value& value, std::optional<Number> number) {
    return fits(value, number.has_value()) ? *number : otherwise;
}

} // namespace

bool fits(const Value& value, bool usable) {
    const bool missing = value.IsNull() || (value.IsString() && value.GetStringLength() == 0);
    if (!usable && !missing) ++s_misfits;
    return usable;
}

Misfits::Misfits()
    : m_before(s_misfits) {}

bool Misfits::any() const {
    return s_misfits != m_before;
}

bool parse(std::string_view text, Document& document, std::string_view what) {
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    // The iterative parser needs no stack, however deep a text nests.
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    if (!document.HasParseError()) return true;
    logLine("JSON \"%.*s\": %s (at byte %zu)", static_cast<int>(what.size()), what.data(),
            rapidjson::GetParseError_En(document.GetParseError()), document.GetErrorOffset());
    document.SetNull();
    return false;
}

const Value& member(const Value& object, std::string_view key) {
    if (!object.IsObject()) {
        fits(object, isEmpty(object));
        return kNothing;
    }
    const Value name(rapidjson::StringRef(key.data() ? key.data() : "", key.size()));
    const auto found = object.FindMember(name);
    return found == object.MemberEnd() ? kNothing : found->value;
}

const Value& element(const Value& array, size_t index) {
    return index < size(array) ? array[static_cast<rapidjson::SizeType>(index)] : kNothing;
}

size_t size(const Value& array) {
    if (array.IsArray()) return array.Size();
    fits(array, isEmpty(array));
    return 0;
}

std::span<const Value> elements(const Value& array) {
    const size_t length = size(array);
    return length == 0 ? std::span<const Value>() : std::span(array.Begin(), length);
}

Value::ConstObject members(const Value& object) {
    static const Value kNone(rapidjson::kObjectType);
    fits(object, object.IsObject() || isEmpty(object));
    return object.IsObject() ? object.GetObject() : kNone.GetObject();
}

int toInt(const Value& value, int otherwise) {
    const int64_t number = toInt64(value, otherwise);
    const bool small = number >= std::numeric_limits<int>::min() && number <= std::numeric_limits<int>::max();
    return fits(value, small) ? static_cast<int>(number) : otherwise;
}

int64_t toInt64(const Value& value, int64_t otherwise) {
    constexpr double kTooBig = 9.2e18;
    if (value.IsInt64()) return value.GetInt64();
    if (value.IsNumber() && std::abs(value.GetDouble()) < kTooBig)
        return static_cast<int64_t>(value.GetDouble());
    return numberOr(otherwise, value, value.IsString() ? wholeNumber(textOf(value)) : std::nullopt);
}

double toDouble(const Value& value, double otherwise) {
    if (value.IsNumber()) return value.GetDouble();
    return numberOr(otherwise, value, value.IsString() ? anyNumber(textOf(value)) : std::nullopt);
}

bool toBool(const Value& value, bool otherwise) {
    if (value.IsBool()) return value.GetBool();
    return toDouble(value, otherwise) != 0;
}

std::string toText(const Value& value, std::string_view otherwise) {
    if (value.IsString()) return std::string(textOf(value));
    if (value.IsInt64()) return std::to_string(value.GetInt64());
    return fits(value, value.IsNumber()) ? numberText(value.GetDouble()) : std::string(otherwise);
}

int getInt(const Value& object, std::string_view key, int otherwise) {
    return toInt(member(object, key), otherwise);
}

int64_t getInt64(const Value& object, std::string_view key, int64_t otherwise) {
    return toInt64(member(object, key), otherwise);
}

double getDouble(const Value& object, std::string_view key, double otherwise) {
    return toDouble(member(object, key), otherwise);
}

bool getBool(const Value& object, std::string_view key, bool otherwise) {
    return toBool(member(object, key), otherwise);
}

std::string getText(const Value& object, std::string_view key, std::string_view otherwise) {
    return toText(member(object, key), otherwise);
}

// With a list of its own in place of the stack, as what was parsed may nest to any depth.
std::string write(const Value& value) {
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    std::vector<std::pair<const Value*, rapidjson::SizeType>> open; // and how much of it is written
    const auto begin = [&](const Value& next) {
        if (!next.IsObject() && !next.IsArray()) return next.Accept(writer);
        open.emplace_back(&next, 0);
        return next.IsObject() ? writer.StartObject() : writer.StartArray();
    };
    for (bool good = begin(value); good && !open.empty();) {
        const Value& holder = *open.back().first;
        const rapidjson::SizeType index = open.back().second++;
        if (index == (holder.IsObject() ? holder.MemberCount() : holder.Size())) {
            good = holder.IsObject() ? writer.EndObject() : writer.EndArray();
            open.pop_back();
        } else if (holder.IsObject()) {
            const auto entry = holder.MemberBegin() + index;
            good = begin(entry->name) && begin(entry->value);
        } else {
            good = begin(holder[index]);
        }
    }
    return {text.GetString(), text.GetSize()};
}

} // namespace engine::json
