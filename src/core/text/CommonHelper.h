#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace Common {

// Conversions between numbers and texts, and small tests of texts, for the stores, ciphers and logs
// of this room. Pure functions, but for String2WString.
class CommonHelper {
public:
    static std::string Int2String(int value);
    static std::string Long2String(long value);
    static std::string Double2String(double value); // six decimals
    static std::string Float2String(float value);
    static std::string Bool2String(bool value); // "1" or "0"

    static int String2Int(const std::string& text);
    static long String2Long(const std::string& text);
    static double String2Double(const std::string& text);
    static float String2Float(const std::string& text);
    static bool String2Bool(const std::string& text); // digits only, and above 0

    static bool IsDigit(const std::string& text); // nothing but digits, points and minus signs
    // Exactly n digits after the point, cut or filled up; "" for a text that is no number.
    static std::string ClipFloatString(const std::string& text, int n);
    // Widened by a point and zeros; "" for a text that is no number.
    static std::string ClipIntString(const std::string& text, int width);
    static size_t GenBufferSize(size_t n, size_t unit); // n rounded up to whole units, at least one

    static std::string String2Hex(const std::string& bytes); // upper case
    static std::string String2Upper(std::string text);
    static bool MD5StringVerify(const std::string& a, const std::string& b); // equal but for the case
    static std::string StringReplace(const std::string& text, const std::string& from, const std::string& to);
    static std::vector<std::string> StringSplit(const std::string& text, const std::string& sep);
    static bool match(const char* text, const char* pattern); // extended regular expression, anywhere

    // Changes the locale of the whole process for the time of the call.
    static std::wstring String2WString(const std::string& text);
};

} // namespace Common
