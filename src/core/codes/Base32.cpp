/*
 * Turns bytes into Base32 text and back, in two styles. The secret pair works without padding and
 * stops at the given capacity, leaving out the closing NUL when the output is full. The other pair
 * uses padded groups of eight characters for five bytes and checks no capacity, so the caller
 * sizes the output with the matching length function, which counts the NUL. The padded encoder
 * builds its groups with the secret encoder.
 */
#include "core/codes/Base32.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";
constexpr size_t kGroupText = 8, kGroupBytes = 5;

int valueOf(char character) { // -1 outside the alphabet
    if (character >= 'A' && character <= 'Z') return character - 'A';
    if (character >= 'a' && character <= 'z') return character - 'a';
    if (character >= '2' && character <= '7') return character - '2' + 26;
    return -1;
}

// These three digits aren't in the alphabet, so reading them as look-alike letters can't clash
// with a real character.
int typedValueOf(char character) {
    switch (character) {
    case '0':
        return valueOf('O');
    case '1':
        return valueOf('L');
    case '8':
        return valueOf('B');
    default:
        return valueOf(character);
    }
}

// How many bytes a group of eight characters holds, by its padding.
size_t bytesInGroup(const char* group) {
    // Seven characters carry 35 bits, so four whole bytes; five carry 25, so three; four carry 20,
    // so two; two carry 10, so one.
    if (group[7] != '=') return 5;
    if (group[5] != '=') return 4;
    if (group[4] != '=') return 3;
    if (group[2] != '=') return 2;
    return 1;
}

} // namespace

int base32DecodeSecret(const char* text, unsigned char* out, int capacity) {
    uint32_t pending = 0;
    int bits = 0, count = 0;
    for (; count < capacity && *text; ++text) {
        if (std::strchr(" \t\r\n-", *text)) continue;
        const int value = typedValueOf(*text);
        if (value < 0) return -1;
        pending = pending << 5 | value;
        bits += 5;
        if (bits < 8) continue;
        bits -= 8;
        // "MY" gives 12 and 24, so pending is 408 with 10 bits; dropping the 2 spare bits leaves
        // 102, an 'f'. Bits written earlier are still above these and fall away in the cast.
        out[count++] = static_cast<unsigned char>(pending >> bits);
    }
    if (count < capacity) out[count] = 0;
    return count;
}

int base32EncodeSecret(const unsigned char* data, int length, char* out, int capacity) {
    if (length < 0 || length > 1 << 28) return -1;
    const int64_t bits = length * 8ll;
    int count = 0;
    for (int64_t bit = 0; bit < bits && count < capacity; bit += 5) {
        const int64_t byte = bit / 8;
        const unsigned pair = data[byte] << 8 | (byte + 1 < length ? data[byte + 1] : 0);
        // Two neighbouring bytes hold any five-bit slice: at bit 5 the shift is 6, at bit 7 it is
        // 4. Zeros fill in past the last byte.
        out[count++] = kAlphabet[pair >> (11 - bit % 8) & 31];
    }
    if (count < capacity) out[count] = '\0';
    return count;
}

size_t base32EncodeGetLength(size_t n) {
    return (n + kGroupBytes - 1) / kGroupBytes * kGroupText + 1;
}

size_t base32Encode(char* out, const void* data, size_t n) {
    if (!out || !data) return 0;
    const auto* bytes = static_cast<const unsigned char*>(data);
    size_t count = 0;
    for (size_t at = 0; at < n; at += kGroupBytes, count += kGroupText) {
        std::fill_n(out + count, kGroupText, '=');
        // The group needs its own buffer, as the encoder's closing NUL would overwrite the first
        // '=' of a short group.
        char group[kGroupText + 1];
        const int used = base32EncodeSecret(bytes + at, static_cast<int>(std::min(kGroupBytes, n - at)),
                                            group, sizeof group);
        std::copy_n(group, used, out + count);
    }
    out[count] = '\0';
    return count;
}

size_t base32DecodeGetLength(size_t n) {
    return n % kGroupText ? 0 : n / kGroupText * kGroupBytes + 1;
}

size_t base32Decode(void* out, const char* text, size_t n) {
    if (!out || !text || n % kGroupText) return 0;
    auto* bytes = static_cast<unsigned char*>(out);
    size_t count = 0;
    for (const char* group = text; group < text + n; group += kGroupText) {
        uint64_t bits = 0;
        for (size_t i = 0; i < kGroupText; ++i) {
            const int value = valueOf(group[i]);
            // Padding counts as zero bits and can't start before the third character, since one
            // byte already needs two.
            if (value < 0 && (group[i] != '=' || i < 2)) return 0;
            bits = bits << 5 | std::max(value, 0);
        }
        const size_t used = bytesInGroup(group);
        for (size_t i = 0; i < used; ++i)
            bytes[count++] = static_cast<unsigned char>(bits >> (32 - 8 * i));
    }
    bytes[count] = 0;
    return count;
}

int cyoBase32Validate(const char* text, size_t n) {
    constexpr size_t kLongestPadding = 6;
    if (n % kGroupText) return -1;
    const std::string_view all(text, n);
    // For text of nothing but '=', npos + 1 wraps to 0, so all of it counts as padding and is
    // refused as too long.
    const size_t used = all.find_last_not_of('=') + 1;
    if (n - used > kLongestPadding) return -2;
    return std::all_of(text, text + used, [](char character) { return valueOf(character) >= 0; }) ? 0 : -2;
}
