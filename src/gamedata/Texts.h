#pragma once

#include <map>
#include <string>

struct MultiLanguageData {
    std::string text; // a file's "\n" is a line break here
};

// All texts of the current language, by key. An unknown key gives "".
extern std::map<std::string, MultiLanguageData> DataMultiLanguage;

// The language that the game speaks, and how it writes numbers.
class Texts {
public:
    enum Language : int { EN = 1, ZH_CN, TW, ES, FR, PT, IT, DE, JP, TH };

    static int CurLanguage; // 0 until the first refreshLanguage

    // Makes a language current and loads its texts; English for an unknown one. Labels that stand on the
    // screen keep theirs until the screen applies them again.
    static void refreshLanguage(Language language);

    static std::string int2String(int number); // "1,234,567"
};
