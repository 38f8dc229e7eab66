/*
 * Splits and joins lists and award texts, replaces and encodes characters, and packs texts with
 * zlib and base64. The list forms of split and splitAward share eachPiece, which cuts a text and
 * hands over each piece in order; splitAward then cuts a piece once more at its "=". The two
 * custom address codings share one character exchange, run in opposite directions.
 */
#include "core/text/Text.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <cstdlib>
#include <string_view>

#include <zlib.h>

#include "base/base64.h"
#include "base/inflate.h"
#include "base/random.h"

namespace dk {

namespace {

// The text is a copy because a closing separator is added where it lacks one, so that the loop
// finds the last piece like the others: "a,,b" becomes "a,,b," and gives "a", "" and "b". An empty
// text gives no piece at all.
template <class Visit>
void eachPiece(std::string text, const std::string& sep, Visit visit) {
    if (text.empty()) return;
    if (std::string(1, text.back()) != sep) text += sep;
    size_t begin = 0;
    for (size_t end; (end = text.find(sep, begin)) != std::string::npos; begin = end + sep.size())
        visit(text.substr(begin, end - begin));
}

std::string awardText(const std::string& key, float value) {
    // Periods of time are written with their fraction.
    if (key.starts_with("Unlimit_Goods_") || key.starts_with("EnergyTime"))
        return key + "=" + std::to_string(value);
    // Clamped as a double, which holds both int limits exactly; a float would round INT_MAX up,
    // out of the range of int. The fraction is cut off, so 2.9 is written as 2.
    return key + "=" + std::to_string(static_cast<int>(std::clamp<double>(value, INT_MIN, INT_MAX)));
}

// A character found at some place in `from` becomes the one at that place in `to`, which must be
// at least as long. With the two sets below, "a+b/c=" becomes "a.b(c)". Base64 text contains none
// of "().", so the way back is exact.
std::string mapCharacters(std::string text, std::string_view from, std::string_view to) {
    for (char& character : text)
        if (const size_t at = from.find(character); at != std::string_view::npos) character = to[at];
    return text;
}

constexpr std::string_view kBase64Characters = "/=+";
constexpr std::string_view kAddressCharacters = "().";

} // namespace

void split(std::string text, std::vector<std::string>& out, const std::string& sep) {
    eachPiece(std::move(text), sep, [&](std::string piece) { out.push_back(std::move(piece)); });
}

void split(std::string text, std::vector<int>& out, const std::string& sep) {
    eachPiece(std::move(text), sep,
              [&](const std::string& piece) { out.push_back(std::atoi(piece.c_str())); });
}

void split(std::string text, std::vector<float>& out, const std::string& sep) {
    eachPiece(std::move(text), sep,
              [&](const std::string& piece) { out.push_back(static_cast<float>(std::atof(piece.c_str()))); });
}

// Only the first separator counts: "a=b=c" with "=" gives "a" and "b=c".
void split(std::string text, std::string& first, std::string& rest, const std::string& sep) {
    const size_t cut = text.find(sep);
    if (cut == std::string::npos) return;
    first = text.substr(0, cut);
    rest = text.substr(cut + sep.size());
}

std::string join(const std::vector<int>& numbers, const std::string& sep) {
    std::string text;
    for (const int number : numbers)
        text += (text.empty() ? "" : sep) + std::to_string(number);
    return text;
}

// When merging, a key is also looked for among the pairs that `out` held before the call.
// "Gold=100+Goods_1=2+Gold=50" into an empty list gives Gold 150 and Goods_1 2; without merging,
// three pairs.
void splitAward(std::string award, AwardList& out, bool merge) {
    eachPiece(std::move(award), "+", [&](std::string piece) {
        std::string key, number;
        split(std::move(piece), key, number, "=");
        const float value = static_cast<float>(std::atof(number.c_str()));
        const auto known =
            merge ? std::find_if(out.begin(), out.end(), [&](const auto& pair) { return pair.first == key; })
                  : out.end();
        if (known != out.end())
            known->second += value;
        else
            out.emplace_back(std::move(key), value);
    });
}

// Writes pairs in list order and sums nothing; equal keys must have been merged by splitAward.
std::string mergeAward(const AwardList& pairs) {
    std::string text;
    for (const auto& [key, value] : pairs) {
        if (!text.empty()) text += "+";
        text += awardText(key, value);
    }
    return text;
}

std::string String2Upper(std::string text) {
    // toupper is defined only for values of unsigned char, and a plain char may be negative.
    for (char& character : text)
        character = static_cast<char>(std::toupper(static_cast<unsigned char>(character)));
    return text;
}

std::string replace_all_distinct(std::string text, const std::string& from, const std::string& to) {
    std::string replaced;
    size_t begin = 0;
    // The search goes on behind the match in the original text, so what was put in is never
    // replaced again: "a" to "aa" turns "aba" into "aabaa". `from` must not be empty, or the
    // search would stay in place.
    for (size_t at; (at = text.find(from, begin)) != std::string::npos; begin = at + from.size())
        replaced.append(text, begin, at - begin).append(to);
    return replaced.append(text, begin);
}

std::string randStr(int n) {
    std::string letters;
    for (int i = 0; i < n; ++i) {
        uint32_t random = 0;
        // Fresh entropy for each letter, so no seed can make the sequence repeat.
        engine::Random::entropy(&random, sizeof random);
        letters += static_cast<char>('A' + random % 26);
    }
    return letters;
}

char dec2hexChar(short v) {
    return v >= 0 && v < 16 ? "0123456789ABCDEF"[v] : '\0';
}

std::string url_encode(const std::string& text) {
    // The percent sign belongs to the set, so one in the text cannot be mistaken for the start of
    // a code. "a&b" becomes "a%26b"; bytes outside the set pass unchanged.
    constexpr std::string_view kReserved = " #%&+/=?";
    std::string encoded;
    for (const char character : text) {
        if (kReserved.find(character) == std::string_view::npos) {
            encoded += character;
            continue;
        }
        encoded += '%';
        encoded += dec2hexChar(static_cast<short>(character >> 4));
        encoded += dec2hexChar(static_cast<short>(character & 15));
    }
    return encoded;
}

std::string url_custom_encode(const std::string& text) {
    return mapCharacters(text, kBase64Characters, kAddressCharacters);
}

std::string url_custom_decode(const std::string& text) {
    return mapCharacters(text, kAddressCharacters, kBase64Characters);
}

std::string strZipCompressBase64(const std::string& text) {
    const std::string plain = text.c_str();
    // The largest size that packing can need, so the buffer suffices. compress takes it as the
    // capacity and overwrites it with the bytes used.
    uLongf size = compressBound(plain.size());
    std::vector<Bytef> packed(size);
    const auto* bytes = reinterpret_cast<const Bytef*>(plain.data());
    if (compress(packed.data(), &size, bytes, plain.size()) != Z_OK) return "";
    return base64_encode(packed.data(), static_cast<unsigned>(size));
}

std::string strZipUnCompressBase64(const std::string& text) {
    return engine::inflated(base64_decode(text)).value_or("").c_str();
}

} // namespace dk
