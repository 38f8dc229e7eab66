/*
 * Holds JSON values in memory and turns them from and into text. Parsing lets rapidjson build a
 * document and copies it into values of its own; writing walks those values recursively into a
 * rapidjson writer. A type tag says which of the fields counts, and the reading methods test it
 * and fall back to a default, whereas the changing ones first turn the value into the list or
 * object they need. Equality compares written text, so whatever writing leaves out does not count
 * there either.
 */
#include "standin/Json.h"

#include <algorithm>
#include <climits>

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "base/json.h"
#include "base/text_bytes.h"

namespace standin {

namespace {

constexpr int kDeepest = 32;
// Shared by the reading lookups, which return a reference and need something lasting to refer to
// when nothing is found.
const Json kNull;

std::string textOf(const rapidjson::Value& value) {
    return {value.GetString(), value.GetStringLength()};
}

Json copyOf(const rapidjson::Value& value, int depth) {
    if (value.IsBool()) return value.GetBool();
    // Whole numbers are tried first to keep them exact; those beyond the signed 64-bit range fall
    // through to a double.
    if (value.IsInt64()) return value.GetInt64();
    if (value.IsNumber()) return value.GetDouble();
    if (value.IsString()) return textOf(value);
    // The limit bounds the recursion: the root has depth 0, so a list or object at depth 33
    // becomes null, while plain values there are still copied.
    if (value.IsNull() || depth > kDeepest) return {};

    Json copy = value.IsArray() ? Json::list() : Json::object();
    if (value.IsArray()) {
        copy.items().reserve(value.Size());
        for (const auto& item : value.GetArray())
            copy.push(copyOf(item, depth + 1));
    } else {
        // When a name occurs twice, the later value replaces the earlier one.
        for (const auto& member : value.GetObject())
            copy[textOf(member.name)] = copyOf(member.value, depth + 1);
    }
    return copy;
}

} // namespace

Json::Json() = default;
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json::~Json() = default;

Json::Json(Type type, int64_t whole)
    : m_type(type)
    , m_whole(whole) {}

Json::Json(bool flag)
    : Json(Type::Flag, flag) {}

Json::Json(double number)
    : m_type(Type::Real)
    , m_real(number) {}

Json::Json(const char* text)
    : Json(std::string(text)) {}

Json::Json(std::string text)
    : m_type(Type::Text)
    , m_text(std::move(text)) {}

Json::Json(std::initializer_list<Member> members)
    : m_type(Type::Object)
    , m_members(members) {}

// By value, so that a part of this value can take its place.
Json& Json::operator=(Json other) noexcept {
    // The old contents end up in the parameter and die with it, so references to former items or
    // members must not be used after an assignment.
    m_type = other.m_type;
    m_whole = other.m_whole;
    m_real = other.m_real;
    m_text.swap(other.m_text);
    m_items.swap(other.m_items);
    m_members.swap(other.m_members);
    return *this;
}

// Needed because empty braces make a null, not an empty object.
Json Json::object() {
    return Json(Type::Object, 0);
}

Json Json::list(std::vector<Json> items) {
    Json list(Type::List, 0);
    list.m_items = std::move(items);
    return list;
}

Json Json::parse(std::string_view text) {
    rapidjson::Document document;
    // The iterative parser keeps its state off the call stack, so deeply nested text cannot
    // exhaust it before copyOf applies its limit.
    document.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseCommentsFlag>(text.data(), text.size());
    return document.HasParseError() ? Json() : copyOf(document, 0);
}

template <class Writer>
void Json::writeTo(Writer& writer) const {
    switch (m_type) {
    case Type::Null:
        writer.Null();
        break;
    case Type::Flag:
        writer.Bool(m_whole != 0);
        break;
    case Type::Whole:
        writer.Int64(m_whole);
        break;
    case Type::Real:
        writer.Double(m_real);
        break;
    case Type::Text:
        writer.String(m_text.data(), static_cast<unsigned>(m_text.size()));
        break;
    case Type::List:
        writer.StartArray();
        for (const Json& item : m_items)
            item.writeTo(writer);
        writer.EndArray();
        break;
    case Type::Object:
        writer.StartObject();
        for (const auto& [key, value] : m_members) {
            // Null members vanish, but nulls in a list are written, since dropping them would
            // shift the items behind.
            if (value.isNull()) continue;
            writer.Key(key.data(), static_cast<unsigned>(key.size()));
            value.writeTo(writer);
        }
        writer.EndObject();
        break;
    }
}

std::string Json::write() const {
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    writeTo(writer);
    return {text.GetString(), text.GetSize()};
}

int Json::number(int otherwise) const {
    // Limits instead of wrapping: 5000000000 reads as 2147483647.
    return static_cast<int>(std::clamp<int64_t>(number64(otherwise), INT_MIN, INT_MAX));
}

int64_t Json::number64(int64_t otherwise) const {
    if (m_type == Type::Whole || m_type == Type::Flag) return m_whole;
    // Casting a double outside the range of int64_t is undefined, hence the bounds just inside it.
    // The fraction is cut off, so -2.7 gives -2.
    if (m_type == Type::Real) return static_cast<int64_t>(std::clamp(m_real, -9e18, 9e18));
    return m_type == Type::Text ? engine::wholeNumber(m_text).value_or(otherwise) : otherwise;
}

double Json::real(double otherwise) const {
    if (m_type == Type::Real) return m_real;
    if (m_type == Type::Whole) return static_cast<double>(m_whole);
    return m_type == Type::Text ? engine::anyNumber(m_text).value_or(otherwise) : otherwise;
}

std::string Json::text(std::string_view otherwise) const {
    if (m_type == Type::Text) return m_text;
    return m_type == Type::Whole || m_type == Type::Real ? write() : std::string(otherwise);
}

const Json& Json::operator[](std::string_view key) const {
    for (const Member& member : m_members)
        if (member.key == key) return member.value;
    return kNull;
}

Json& Json::operator[](std::string_view key) {
    // Any other value, such as a text or a list, is lost here and replaced by an empty object.
    if (m_type != Type::Object) *this = object();
    for (Member& member : m_members)
        if (member.key == key) return member.value;
    return m_members.emplace_back(Member{std::string(key), {}}).value;
}

void Json::erase(std::string_view key) {
    m_members.remove_if([key](const Member& member) { return member.key == key; });
}

void Json::merge(const Json& other) {
    // Replaces whole values one level deep: a nested object is not merged but exchanged. A null in
    // the other object leaves the present member alone.
    for (const auto& [key, value] : other.m_members)
        if (!value.isNull()) (*this)[key] = value;
}

const Json& Json::at(int64_t index) const {
    return index >= 0 && index < size() ? m_items[static_cast<size_t>(index)] : kNull;
}

void Json::push(Json item) {
    items().push_back(std::move(item));
}

bool Json::contains(const Json& item) const {
    return std::find(begin(), end(), item) != end();
}

const Json& Json::find(std::string_view key, const Json& value) const {
    // Items without the key read as null there, so searching for a null value finds the first of
    // them.
    for (const Json& item : m_items)
        if (item[key] == value) return item;
    return kNull;
}

std::vector<Json>& Json::items() {
    // Like the changing operator[], this discards a value of another type, so push also works on a
    // fresh null.
    if (m_type != Type::List) *this = list();
    return m_items;
}

} // namespace standin
