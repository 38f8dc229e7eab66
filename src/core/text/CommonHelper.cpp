/*
 * Turns numbers into texts and back with the standard library, and tests texts by the characters
 * they consist of. Upper-casing, replacing and splitting are passed on to the dk text functions.
 * The number parsers report no error: they read as far as a number goes and give 0 when the text
 * begins with none.
 */
#include "core/text/CommonHelper.h"

#include <algorithm>
#include <clocale>
#include <cstdlib>
#include <string_view>

#include <regex.h>

#include "core/text/Text.h"

namespace Common {

namespace {

bool onlyHas(const std::string& text, std::string_view characters) {
    return text.find_first_not_of(characters) == std::string::npos;
}

} // namespace

std::string CommonHelper::Int2String(int value) {
    return std::to_string(value);
}
std::string CommonHelper::Long2String(long value) {
    return std::to_string(value);
}
std::string CommonHelper::Double2String(double value) {
    return std::to_string(value);
}
std::string CommonHelper::Float2String(float value) {
    return std::to_string(value);
}
std::string CommonHelper::Bool2String(bool value) {
    return value ? "1" : "0";
}

int CommonHelper::String2Int(const std::string& text) {
    return std::atoi(text.c_str());
}
long CommonHelper::String2Long(const std::string& text) {
    return std::atol(text.c_str());
}
double CommonHelper::String2Double(const std::string& text) {
    return std::atof(text.c_str());
}
float CommonHelper::String2Float(const std::string& text) {
    return static_cast<float>(String2Double(text));
}
// An empty text passes the first test but reads as 0, so it is false; "-1" and "true" fail the
// first test.
bool CommonHelper::String2Bool(const std::string& text) {
    return onlyHas(text, "0123456789") && String2Int(text) > 0;
}

// Looks at the characters, not at their order: "1-2" and an empty text pass, "1e5" does not.
bool CommonHelper::IsDigit(const std::string& text) {
    return onlyHas(text, "-.0123456789");
}

std::string CommonHelper::ClipFloatString(const std::string& text, int n) {
    if (!IsDigit(text)) return "";
    const size_t point = std::min(text.rfind('.'), text.size());
    if (n == 0) return text.substr(0, point);
    std::string clipped = point == text.size() ? text + "." : text;
    // Cuts or fills without rounding: with n = 2, "2.999" has its point at 1 and is cut to 4
    // characters, "2.99", while "7." grows to "7.00".
    clipped.resize(point + 1 + n, '0');
    return clipped;
}

std::string CommonHelper::ClipIntString(const std::string& text, int width) {
    if (!IsDigit(text)) return "";
    std::string widened = text;
    // A text already wide enough is returned whole; "5" with width 4 becomes "5.00".
    if (widened.size() < static_cast<size_t>(width)) {
        widened += '.';
        widened.resize(width, '0');
    }
    return widened;
}

size_t CommonHelper::GenBufferSize(size_t n, size_t unit) {
    // The unit must not be 0. With units of 16, n = 17 gives 32 / 16 = 2 units, so 32; n = 0 gives
    // no unit and is raised to one, so 16.
    return std::max<size_t>((n + unit - 1) / unit, 1) * unit;
}

std::string CommonHelper::String2Hex(const std::string& bytes) {
    std::string text;
    // Unsigned, since a negative char would shift to a negative digit, for which dec2hexChar gives
    // a zero character.
    for (const unsigned char byte : bytes) {
        text += dk::dec2hexChar(byte >> 4);
        text += dk::dec2hexChar(byte & 15);
    }
    return text;
}

std::string CommonHelper::String2Upper(std::string text) {
    return dk::String2Upper(std::move(text));
}

bool CommonHelper::MD5StringVerify(const std::string& a, const std::string& b) {
    return String2Upper(a) == String2Upper(b);
}

std::string CommonHelper::StringReplace(const std::string& text, const std::string& from,
                                        const std::string& to) {
    return dk::replace_all_distinct(text, from, to);
}

std::vector<std::string> CommonHelper::StringSplit(const std::string& text, const std::string& sep) {
    std::vector<std::string> pieces;
    dk::split(text, pieces, sep);
    return pieces;
}

bool CommonHelper::match(const char* text, const char* pattern) {
    regex_t expression;
    // A pattern that does not compile counts as no match and leaves nothing to free.
    if (regcomp(&expression, pattern, REG_EXTENDED | REG_NOSUB) != 0) return false;
    const bool found = regexec(&expression, text, 0, nullptr, 0) == 0;
    regfree(&expression);
    return found;
}

std::wstring CommonHelper::String2WString(const std::string& text) {
    std::setlocale(LC_ALL, "chs");
    // Each wide character takes at least one byte of the text, so this size has room for the
    // ending zero too.
    std::wstring wide(text.size() + 1, L'\0');
    std::mbstowcs(wide.data(), text.c_str(), wide.size());
    std::setlocale(LC_ALL, "C");
    return wide.c_str();
}

} // namespace Common
