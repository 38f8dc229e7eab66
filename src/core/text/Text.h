#pragma once

#include <string>
#include <utility>
#include <vector>

// Text functions of the whole game. They keep no state and run on any thread.
namespace dk {

// Each appends the pieces of `text` to `out`. Empty pieces between separators count, one after the
// last separator does not; the number forms read them as 0. The separator is never empty.
void split(std::string text, std::vector<std::string>& out, const std::string& sep);
void split(std::string text, std::vector<int>& out, const std::string& sep);
void split(std::string text, std::vector<float>& out, const std::string& sep);
// Cuts at the first separator only. Without one, both outputs stay as they were.
void split(std::string text, std::string& first, std::string& rest, const std::string& sep);
std::string join(const std::vector<int>& numbers, const std::string& sep);

// An award text, "Gold=100+Goods_1=2", as a list of pairs in order of appearance.
using AwardList = std::vector<std::pair<std::string, float>>;
void splitAward(std::string award, AwardList& out, bool merge); // merge: equal keys are summed
std::string mergeAward(const AwardList& pairs);

std::string String2Upper(std::string text);
std::string replace_all_distinct(std::string text, const std::string& from, const std::string& to);
std::string randStr(int n); // capital letters for identities: no two devices get the same, seeded or not

char dec2hexChar(short v);
std::string url_encode(const std::string& text); // the eight characters that would end a parameter
// Base64 text with the three characters exchanged that an address does not carry.
std::string url_custom_encode(const std::string& text);
std::string url_custom_decode(const std::string& text);

// Packed form of request bodies, replies and long stored values. A text ends at its first zero byte.
// Both answer an empty text when they fail.
std::string strZipCompressBase64(const std::string& text);
std::string strZipUnCompressBase64(const std::string& text);

} // namespace dk
