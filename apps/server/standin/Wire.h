#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "standin/Json.h"

// The form in which requests and replies travel, written a second time from the server's point of view.
namespace standin {

// The pairs of a request. A key that comes twice has its last value.
class Query {
public:
    Query() = default;
    explicit Query(std::string_view pairs); // "a=1&b=2"

    bool has(std::string_view key) const { return m_values.contains(key); }
    std::string text(std::string_view key) const;
    int number(std::string_view key, int otherwise = 0) const { return Json(text(key)).number(otherwise); }
    Json json(std::string_view key) const { return Json::parse(text(key)); }

private:
    std::map<std::string, std::string, std::less<>> m_values;
};

// Deflated and in Base64, as avatars are sent; "" when it is broken.
std::string packText(std::string_view text);
std::string unpackText(std::string_view packed);

std::string packRequest(std::string_view query);
std::optional<Query> unpackRequest(std::string_view body);
std::string packReply(std::string_view body);
std::string unpackReply(const std::string& body); // a plain one stays as it is

// The six digits that prove a key for one second. The login key is written in Base32, a device id is not.
std::string oneTimeCode(std::string_view key, int64_t second);
std::string fromBase32(std::string_view text);
std::string newLoginKey();

} // namespace standin
