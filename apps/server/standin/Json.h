#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <list>
#include <string>
#include <string_view>
#include <vector>

namespace standin {

// A JSON value that is copied and changed like a number: offers, pages of the books and replies are made of
// it. Reading never fails: what is missing or of another type reads as 0, "" or an empty list.
//
//     Json reply = {{"status", 0}, {"row", Json::list({1, "two"})}};
//     reply["user"]["level"] = 7;
class Json {
public:
    struct Member;

    Json();
    Json(bool flag);
    template <std::integral Whole>
    Json(Whole number)
        : Json(Type::Whole, static_cast<int64_t>(number)) {}
    Json(double number); // always written with a fraction
    Json(const char* text);
    Json(std::string text);
    Json(std::initializer_list<Member> members);
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(Json other) noexcept;
    ~Json();

    static Json object();
    static Json list(std::vector<Json> items = {});
    static Json parse(std::string_view text); // null when it is broken
    std::string write() const;                // compact; members that are null are left out

    bool isNull() const { return m_type == Type::Null; }
    bool isText() const { return m_type == Type::Text; }
    bool isObject() const { return m_type == Type::Object; }
    int number(int otherwise = 0) const; // also of a flag, and of a text that is a number
    int64_t number64(int64_t otherwise = 0) const;
    double real(double otherwise = 0) const;
    bool flag() const { return number64() != 0; }
    std::string text(std::string_view otherwise = "") const; // also of a number

    // Objects. The changing form makes the member; references to other members stay good.
    const Json& operator[](std::string_view key) const;
    Json& operator[](std::string_view key);
    bool has(std::string_view key) const { return !(*this)[key].isNull(); }
    void erase(std::string_view key);
    void merge(const Json& other); // takes over each of its members
    const std::list<Member>& members() const { return m_members; }

    // Lists.
    const Json& at(int64_t index) const; // null beyond the ends
    void push(Json item);
    bool contains(const Json& item) const;
    const Json& find(std::string_view key, const Json& value) const; // the first object with that member
    int size() const { return static_cast<int>(m_items.size()); }
    std::vector<Json>& items();
    std::vector<Json>::const_iterator begin() const { return m_items.begin(); }
    std::vector<Json>::const_iterator end() const { return m_items.end(); }
    Json orList() const { return isNull() ? list() : *this; }

    bool operator==(const Json& other) const { return write() == other.write(); }

private:
    enum class Type { Null, Flag, Whole, Real, Text, List, Object };
    Json(Type type, int64_t whole);
    template <class Writer>
    void writeTo(Writer& writer) const;

    Type m_type = Type::Null;
    int64_t m_whole = 0;
    double m_real = 0;
    std::string m_text;
    std::vector<Json> m_items;
    std::list<Member> m_members;
};

struct Json::Member {
    std::string key;
    Json value;
};

} // namespace standin
