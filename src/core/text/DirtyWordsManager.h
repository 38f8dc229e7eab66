#pragma once

#include <map>
#include <string>
#include <vector>

// The words that a nickname must not contain, whatever their case, also inside other words. One with a space
// on either side is forbidden only by itself: it is part of somebody's name.
class DirtyWordsManager {
public:
    static DirtyWordsManager* getInstance(); // with the words of the package

    void loadData(const std::string& fileName);    // adds a file's words, one a line
    bool checkWord(const std::string& text) const; // false when a forbidden word is in it

private:
    std::map<size_t, std::vector<std::string>> m_words; // by length
};
