#include <algorithm>

#include "base/java.h"
#include "core/JavaSide.h"
#include "core/text/DirtyWordsManager.h"
#include "gamedata/Texts.h"
#include "tests/storage/save_test.h"

namespace {

TEST_F(SaveTest, choosesTheLanguage) {
    const struct {
        const char* device;
        int chosen, language;
    } cases[] = {{"DE", 0, Texts::DE}, {"ZH-HANS", 0, Texts::ZH_CN}, {"ZH", 0, Texts::TW},
                 {"JA", 0, Texts::JP}, {"de", 0, Texts::EN},         {"", 0, Texts::EN},
                 {"DE", 5, Texts::FR}, {"DE", 11, Texts::EN}};
    for (const auto& [device, chosen, language] : cases) {
        engine::JavaTable::set(AppActivity, "getLanguage", "()Ljava/lang/String;",
                               [device](const auto&) { return std::string(device); });
        engine::Settings::setInt("SelectLanguageKey", chosen);
        CDataGame::loadMultiLanguageConfig();
        EXPECT_EQ(Texts::CurLanguage, language) << device << chosen;
        EXPECT_FALSE(DataMultiLanguage["common.purchase.success"].text.empty());
    }
    for (const auto& [key, entry] : DataMultiLanguage)
        EXPECT_EQ(entry.text.find('\\'), std::string::npos) << key << " shows its line break's sign";
}

// Tables also come by update.
TEST_F(SaveTest, speaksEnglishWhereALanguagesTableLacksSomething) {
    const std::string package = folder.path + "package/";
    engine::Files::makeFolders(package);
    engine::Files::write(package + "Config_MultiLanguage_EN.json", R"([{"go":"Go"},{"stay":"Stay"}])");
    engine::Files::setPackageRoot(package);
    for (const auto& [table, go] : {std::pair{"", "Go"},
                                    {R"([{"go":"Los"},{"stay":")", "Go"},
                                    {R"({"go":"Los"})", "Go"},
                                    {R"([{"go":"Los"},{"stay":""},{},7,[]])", "Los"},
                                    {R"([{"go":"Los"},{"stay":null}])", "Los"}}) {
        if (*table) engine::Files::write(package + "Config_MultiLanguage_DE.json", table);
        Texts::refreshLanguage(Texts::DE);
        EXPECT_EQ(DataMultiLanguage["go"].text, go) << table;
        EXPECT_EQ(DataMultiLanguage["stay"].text, "Stay") << table;
    }
}

// Who deletes the account types a word. The box takes ten characters, and forgives small letters only where
// they have no accents.
TEST_F(SaveTest, asksForAWordThatCanBeTyped) {
    for (int language = Texts::EN; language <= Texts::TH; ++language) {
        engine::Settings::setInt("SelectLanguageKey", language);
        CDataGame::loadMultiLanguageConfig();
        const std::string word = DataMultiLanguage["text_confirm"].text;
        SCOPED_TRACE(word);
        EXPECT_EQ(DataMultiLanguage["delete_text_2"].text, word);
        const auto letters = std::ranges::count_if(word, [](char c) { return (c & 0xC0) != 0x80; });
        EXPECT_TRUE(letters > 0 && letters <= 10);
        // These begin the letters of Europe that have another case.
        EXPECT_TRUE(std::ranges::none_of(word, [](unsigned char c) { return c >= 0xC3 && c <= 0xD4; }));
    }
}

// Forbidden words are found inside others too.
TEST_F(SaveTest, refusesNobodysName) {
    const DirtyWordsManager& words = *DirtyWordsManager::getInstance();
    for (const char* name :
         {"Larsen", "Arsenio", "Marseille", "Matsushita", "Yoshito", "Akshita", "Scunthorpe", "Slutsky",
          "Cockburn", "Dickson", "Hancock", "Essex", "Cassandra", "Bassett"})
        EXPECT_TRUE(words.checkWord(name)) << name;
    for (const char* word : {"fuck", "xBastardx", "Shithead", "Shit", "a CUNT"})
        EXPECT_FALSE(words.checkWord(word)) << word;
}

} // namespace
