// The texts of resources/texts, which English leads.

#include <algorithm>
#include <map>
#include <set>

#include <gmock/gmock.h>

#include "apps/folders.h"
#include "base/files.h"
#include "base/json.h"
#include "engine/testkit.h"
#include "gamedata/Texts.h"
#include "ui/nodes/Lettering.h"

using engine::Files;
namespace json = engine::json;

namespace {

using Table = std::map<std::string, std::string>;

constexpr std::pair<const char*, Texts::Language> kLanguages[] = {
    {"EN", Texts::EN}, {"ZH_CN", Texts::ZH_CN}, {"TW", Texts::TW}, {"ES", Texts::ES}, {"FR", Texts::FR},
    {"PT", Texts::PT}, {"IT", Texts::IT},       {"DE", Texts::DE}, {"JP", Texts::JP}, {"TH", Texts::TH}};

Table textsOf(const std::string& language) {
    Table texts;
    const std::string folder = inProject("resources/texts/" + language + "/");
    for (const std::string& file : Files::list(folder)) {
        json::Document document;
        EXPECT_TRUE(json::parse(Files::readText(folder + file), document, file));
        for (const auto& [key, text] : json::members(document))
            texts[json::toText(key)] = json::toText(text);
    }
    return texts;
}

std::vector<std::string> marks(std::string_view text, std::initializer_list<std::string_view> known) {
    std::vector<std::string> found;
    for (; !text.empty(); text.remove_prefix(1))
        for (const std::string_view mark : known)
            if (text.starts_with(mark)) found.emplace_back(mark);
    return found;
}

// The code fills "%d" and "%s" in their order, and looks for the others by name.
std::vector<std::string> filledInOrder(std::string_view text) {
    return marks(text, {"%d", "%s"});
}
std::vector<std::string> filledByName(std::string_view text) {
    std::vector<std::string> found = marks(text, {"[I]", "{0}", "{1}"});
    std::ranges::sort(found);
    return found;
}

// Names, and what these languages say like English.
const std::map<std::string, std::set<std::string>> kLikeEnglish = {
    {"all",
     {"OK", "VIP", "VIP plus", "Facebook", "WeChat", "Black Friday", "%s h %s min", "%s min %s s",
      "https://www.example.com/your-data", "© Sorbel Match. All rights reserved."}},
    {"DE",
     {"Hammer", "Level [I]", "Pause", "Shop", "Gold", "Champions", "Update", "Name", "Events", "Details",
      "Thanksgiving"}},
    {"FR", {"T-shirt", "Score", "Pause", "Stop", "Champions", "Missions", "E-mail"}},
    {"ES", {"Popular", "No"}},
    {"IT", {"No"}},
    {"PT", {"Popular", "E-mail"}},
};

bool maySay(const std::string& language, const std::string& key, const std::string& text) {
    if (key.starts_with("language_text_") || kLikeEnglish.at("all").contains(text)) return true;
    const auto own = kLikeEnglish.find(language);
    return own != kLikeEnglish.end() && own->second.contains(text);
}

} // namespace

TEST(Languages, SayAllThatEnglishSaysInTheirOwnWords) {
    const Table english = textsOf("EN");
    for (const auto& [language, number] : kLanguages) {
        if (number == Texts::EN) continue;
        const Table texts = textsOf(language);
        for (const auto& [key, text] : english) {
            const auto own = texts.find(key);
            if (own == texts.end()) {
                ADD_FAILURE() << language << " lacks " << key;
                continue;
            }
            EXPECT_TRUE(own->second != text || maySay(language, key, text))
                << language << " " << key << ": " << text;
        }
        for (const auto& [key, text] : texts)
            EXPECT_TRUE(english.contains(key)) << language << " has a text that nobody asks for: " << key;
    }
}

TEST(Languages, FillInTheSameValuesAsEnglish) {
    const Table english = textsOf("EN");
    for (const auto& [language, number] : kLanguages)
        for (const auto& [key, text] : textsOf(language)) {
            if (!english.contains(key)) continue;
            EXPECT_EQ(filledInOrder(text), filledInOrder(english.at(key))) << language << " " << key;
            EXPECT_EQ(filledByName(text), filledByName(english.at(key))) << language << " " << key;
        }
}

TEST(Languages, UseLettersThatTheirFontsHave) {
    engine::TestKit kit;
    Files::setPackageRoot(inBuild("pack"));
    Files::addSearchPath("fonts");
    constexpr uint32_t kBox = 0; // which a font draws for what it lacks
    for (const auto& [language, number] : kLanguages) {
        Texts::CurLanguage = number;
        for (const char* asked : {Font_TTF_INSANIBU, Font_TTF_FZCY, Font_SYS_ArialBoldMT})
            for (const auto& [key, text] : textsOf(language)) {
                engine::TextLayout drawn;
                engine::Font::get(ui::fontFor(asked))
                    ->layOut(ui::shownText(ui::plain(text), asked), 40, {}, drawn);
                EXPECT_EQ(std::ranges::count(drawn.glyphs, kBox, &engine::PlacedGlyph::index), 0)
                    << language << " " << key << " in " << asked;
            }
    }
}
