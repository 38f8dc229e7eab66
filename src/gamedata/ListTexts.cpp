/*
 * Converts between texts such as "9=1+10=2" and lists of pairs. The public overloads fix the types
 * of key and value and pass on to one template for each direction, while small overloads of
 * convert and toText handle the single parts. Order and duplicates are kept both ways.
 */
#include <cstdlib>

#include "core/text/Text.h"
#include "gamedata/SorbelMatchCommon.h"

namespace {

void convert(const std::string& text, int& value) {
    // Text that doesn't begin with a number gives 0, and "12abc" gives 12. The number has to fit
    // an int.
    value = std::atoi(text.c_str());
}
void convert(std::string& text, std::string& value) {
    // Empties the source, which parse can afford because it doesn't use the piece again.
    value = std::move(text);
}

template <class Key, class Number>
void parse(std::string text, std::vector<std::pair<Key, Number>>& out, const std::string& itemSep,
           const std::string& kvSep) {
    std::vector<std::string> items;
    dk::split(std::move(text), items, itemSep);
    for (std::string& item : items) {
        std::string key, value;
        dk::split(std::move(item), key, value, kvSep);
        // Appends to the list without clearing it, so a caller that reuses one has to empty it
        // first. With "+" and "=", "9=1+10=2" adds (9, 1) and (10, 2).
        auto& pair = out.emplace_back();
        convert(key, pair.first);
        convert(value, pair.second);
    }
}

std::string toText(int key) {
    return std::to_string(key);
}
// Returns the key itself without a copy; the reference is valid as long as the pair.
const std::string& toText(const std::string& key) {
    return key;
}

template <class Key>
std::string wrap(const std::vector<std::pair<Key, int>>& pairs, const std::string& itemSep,
                 const std::string& kvSep) {
    std::string text;
    for (const auto& [key, value] : pairs) {
        // The first pair is known by its address, not its value, because keys may repeat and an
        // equal key further on still needs its separator. An empty list never enters the loop, so
        // front() isn't called on it.
        if (&key != &pairs.front().first) text += itemSep;
        text += toText(key) + kvSep + std::to_string(value);
    }
    return text;
}

} // namespace

void SorbelMatchCommon::parseConfigData(std::string text, std::vector<std::pair<int, int>>& out,
                                        std::string itemSep, std::string kvSep) {
    parse(std::move(text), out, itemSep, kvSep);
}

void SorbelMatchCommon::parseConfigData(std::string text,
                                        std::vector<std::pair<std::string, std::string>>& out,
                                        std::string itemSep, std::string kvSep) {
    parse(std::move(text), out, itemSep, kvSep);
}

void SorbelMatchCommon::parseConfigData(std::string text, std::vector<std::pair<std::string, int>>& out,
                                        std::string itemSep, std::string kvSep) {
    parse(std::move(text), out, itemSep, kvSep);
}

std::string SorbelMatchCommon::wrapConfigData(const std::vector<std::pair<int, int>>& pairs,
                                              std::string itemSep, std::string kvSep) {
    return wrap(pairs, itemSep, kvSep);
}

std::string SorbelMatchCommon::wrapConfigData(const std::vector<std::pair<std::string, int>>& pairs,
                                              std::string itemSep, std::string kvSep) {
    return wrap(pairs, itemSep, kvSep);
}
