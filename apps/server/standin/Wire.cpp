/*
 * Turns queries and replies into the text that travels, and back. zlib deflates the text, Base64
 * makes it printable, and three signs are swapped for others that a form leaves alone. A request
 * puts the result behind a fixed prefix, a reply puts it into a JSON object, and unpacking takes
 * the same steps backwards until Query splits the pairs. Apart from that, newLoginKey() makes a
 * Base32 key, fromBase32() turns it into bytes, and oneTimeCode() hashes a key with a second.
 */
#include "standin/Wire.h"

#include <algorithm>

#include <openssl/hmac.h>
#include <zlib.h>

#include "base/base64.h"
#include "base/inflate.h"
#include "base/random.h"

namespace standin {

namespace {

constexpr std::string_view kPacked = "iscompress=1&data=";
constexpr std::string_view kBase64Signs = "/=+", kFormSigns = "().";
constexpr std::string_view kBase32 = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";

// Signs pair up by position, so both lists need the same length: "/" goes with "(", "=" with ")"
// and "+" with ".".
std::string swapSigns(std::string text, std::string_view from, std::string_view to) {
    for (char& sign : text)
        if (const size_t place = from.find(sign); place != from.npos) sign = to[place];
    return text;
}

} // namespace

Query::Query(std::string_view pairs) {
    while (!pairs.empty()) {
        const std::string_view pair = pairs.substr(0, pairs.find('&'));
        // The last pair has no "&" behind it, so min() keeps the cut inside the text: "a=1&b=2"
        // loses four characters, then three.
        pairs.remove_prefix(std::min(pair.size() + 1, pairs.size()));
        if (const size_t cut = pair.find('='); cut != pair.npos)
            m_values[std::string(pair.substr(0, cut))] = pair.substr(cut + 1);
    }
}

std::string Query::text(std::string_view key) const {
    const auto found = m_values.find(key);
    return found == m_values.end() ? "" : found->second;
}

std::string packText(std::string_view text) {
    // The bound covers text that does not shrink; compress() then writes the true length back into
    // size.
    uLongf size = compressBound(text.size());
    std::vector<unsigned char> packed(size);
    if (compress(packed.data(), &size, reinterpret_cast<const Bytef*>(text.data()), text.size()) != Z_OK)
        return "";
    return base64_encode(packed.data(), static_cast<unsigned>(size));
}

std::string unpackText(std::string_view packed) {
    return engine::inflated(base64_decode(std::string(packed))).value_or("");
}

std::string packRequest(std::string_view query) {
    return std::string(kPacked) + swapSigns(packText(query), kBase64Signs, kFormSigns);
}

std::optional<Query> unpackRequest(std::string_view body) {
    if (!body.starts_with(kPacked)) return std::nullopt;
    const std::string data(body.substr(kPacked.size()));
    if (data.find_first_of(kBase64Signs) != data.npos) return std::nullopt; // a form would spoil them
    const std::string pairs = unpackText(swapSigns(data, kFormSigns, kBase64Signs));
    // Broken data unpacks to "" just as an empty query does, so both are refused.
    return pairs.empty() ? std::nullopt : std::optional(Query(pairs));
}

std::string packReply(std::string_view body) {
    return Json({{"iscompress", 1}, {"data", swapSigns(packText(body), kBase64Signs, kFormSigns)}}).write();
}

std::string unpackReply(const std::string& body) {
    const Json reply = Json::parse(body);
    return reply.has("iscompress") ? unpackText(swapSigns(reply["data"].text(), kFormSigns, kBase64Signs))
                                   : body;
}

// RFC 4226 with the second as the counter. A key ends at its first zero byte.
std::string oneTimeCode(std::string_view key, int64_t second) {
    const std::string secret(key.substr(0, key.find('\0')));
    unsigned char counter[8], digest[EVP_MAX_MD_SIZE];
    // The highest byte goes first: second 1 becomes seven zero bytes and a 1.
    for (int i = 0; i < 8; ++i)
        counter[i] = static_cast<unsigned char>(static_cast<uint64_t>(second) >> (56 - 8 * i));
    unsigned size = 0;
    if (!HMAC(EVP_sha1(), secret.data(), static_cast<int>(secret.size()), counter, 8, digest, &size))
        return "none";

    uint32_t value = 0;
    // The low four bits of the last byte choose a start from 0 to 15, so the four bytes end at
    // index 18 at most, within SHA-1's 20.
    for (int i = 0; i < 4; ++i)
        value = value << 8 | digest[(digest[size - 1] & 15) + i];
    // The added million keeps leading zeros: 42 becomes 1000042, and without its first digit
    // "000042".
    return std::to_string((value & 0x7fffffff) % 1'000'000 + 1'000'000).substr(1);
}

std::string fromBase32(std::string_view text) {
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (const char letter : text) {
        // A letter brings five bits and a byte leaves once eight are there, so 32 letters give 20
        // bytes. Fewer than eight bits at the end are dropped.
        bits = bits << 5 | static_cast<uint32_t>(kBase32.find(letter) & 31);
        count += 5;
        if (count < 8) continue;
        count -= 8;
        bytes += static_cast<char>(bits >> count);
    }
    return bytes;
}

// A zero byte would cut the key short.
std::string newLoginKey() {
    std::string key(32, '\0');
    do {
        engine::Random::entropy(key.data(), key.size());
        for (char& letter : key)
            letter = kBase32[letter & 31];
    } while (fromBase32(key).find('\0') != std::string::npos);
    return key;
}

} // namespace standin
