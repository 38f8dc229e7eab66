/*
 * Checks how the tuning globals are filled from the YAML document: what it changes, how the model
 * picks a section, and what holds when values are broken or absent. The tests edit the document's
 * text, load it with Cof_SetConfigData and look at the globals or the log. The globals are shared
 * by the whole process, so each test loads a configuration before it reads them.
 */
#include "board/config/Tuning.h"
#include "apps/folders.h"

#include "base/files.h"
#include "base/log.h"

#include <sstream>

#include <gtest/gtest.h>

namespace {

// Every scalar by its key, and the lists, as text.
std::string allValues() {
    std::ostringstream out;
// Tuning.inc expands to one output line per entry through these three macros, which must be
// defined before the include. A scalar added there is compared without a change here.
#define TUNING_MODEL(type, variable, key, builtIn, shippedA, shippedB) out << key << ' ' << variable << '\n';
#define TUNING_MODEL_A(type, variable, key, builtIn, shippedA) out << key << ' ' << variable << '\n';
#define TUNING(type, variable, key, builtIn, shipped) out << key << ' ' << variable << '\n';
#include "board/config/Tuning.inc"
    for (const int offset : Cof_Match_Bomb_Range)
        out << offset << ' ';
    for (const int offset : Cof_Match_BombWithBomb_Range)
        out << offset << ' ';
    out << '\n';
    for (const auto& [mission, seconds] : Cof_CompleteMissionDelayTimeInfo)
        out << mission << ':' << seconds << ' ';
    for (const auto& [effect, weight] : Cof_StepToEffectWeight)
        out << effect << ':' << weight << ' ';
    return out.str();
}

std::string document() {
    return engine::Files::readText(inProject("resources/MatchThreeConfig.yaml"));
}

// Changes only the first occurrence. If the part is missing, replace throws std::out_of_range on
// npos after the failed expectation, so no test goes on with an unedited document.
std::string replaced(std::string text, const std::string& part, const std::string& with) {
    const size_t at = text.find(part);
    EXPECT_NE(at, std::string::npos) << part;
    return text.replace(at, part.size(), with);
}

// Drops the scalars whose keys start with Time_ and the one line with colons, which holds both
// maps. The bomb ranges have no colon and stay in the comparison.
std::string withoutTimes(const std::string& values) {
    std::istringstream lines(values);
    std::string kept;
    for (std::string line; std::getline(lines, line);)
        if (!line.starts_with("Time_") && line.find(':') == std::string::npos) kept += line + '\n';
    return kept;
}

// Its times are fitted to the screen's shows.
TEST(Tuning, thePacksDocumentHasTheBuiltInRulesWithoutFish) {
    Cof_SetShippedConfig();
    Cof_MatchSquare = 1;
    Cof_StepToEffectFish = 0;
    const std::string expected = withoutTimes(allValues());
    // Undoes the two changes made above, so the document has to bring those values itself.
    Cof_SetShippedConfig();
    ASSERT_TRUE(Cof_SetConfigData(document()));
    EXPECT_EQ(withoutTimes(allValues()), expected);
    EXPECT_EQ(Cof_JellyCakeBombMatchWaitTime, 2.5f);
    EXPECT_EQ(Cof_CompleteMissionDelayTimeInfo.at(24), 2.6f);
    EXPECT_EQ(Cof_Match_Bomb_Range.size(), 2u * 8);
    EXPECT_EQ(Cof_Match_BombWithBomb_Range.size(), 2u * 24);
}

TEST(Tuning, readsTheSectionOfItsModelOnly) {
    EXPECT_TRUE(Cof_SetConfigData(replaced(document(), "Option_GameModel: 1", "Option_GameModel: 7")));
    EXPECT_EQ(Cof_DropModel, 2);
    EXPECT_EQ(Cof_VerticalDropMaxSpeed, 2000);
    EXPECT_EQ(Cof_SlantDropSpeed, 0) << "model B has no slides of this kind";
}

struct BrokenDocument {
    const char* part;
    const char* with;
    const char* key;
};

TEST(Tuning, aBrokenValueIsLoggedAndTheRestHolds) {
    // The list cases turn 16 entries into 17, one too many, and 18 with a word among them. Both
    // times the whole list is refused and the built-in one stays.
    const BrokenDocument cases[] = {
        {"Base_TileWidth: 116", "", "Base_TileWidth"},
        {"Base_TileWidth: 116", "Base_TileWidth: wide", "Base_TileWidth"},
        {"Option_NeedCombineProcess: true", "Option_NeedCombineProcess: 1", "Option_NeedCombineProcess"},
        {"Option_Model_A:", "Option_Model_C:", "Option_DropModel"},
        {"Match_Bomb_Range:\n  [", "Match_Bomb_Range:\n  [ 5,", "Match_Bomb_Range"},
        {"Match_Bomb_Range:\n  [", "Match_Bomb_Range:\n  [ 5, far,", "Match_Bomb_Range"},
    };
    for (const BrokenDocument& broken : cases) {
        // Without this, a key logged by an earlier case could satisfy the check below.
        engine::clearLog();
        const std::string text = replaced(replaced(document(), broken.part, broken.with),
                                          "Score_ItemEgg: 400", "Score_ItemEgg: 401");
        EXPECT_FALSE(Cof_SetConfigData(text)) << broken.key;
        EXPECT_TRUE(engine::logHas(broken.key));
        EXPECT_EQ(Cof_TileWidth, 116);
        EXPECT_TRUE(Cof_NeedCombineProcess);
        EXPECT_EQ(Cof_Match_Bomb_Range.size(), 16u);
        EXPECT_EQ(Cof_Score_ItemEgg, 401) << "values after the broken one are read";
    }
    // The cases above leave the score at 401, so 400 shows that even unreadable or empty text puts
    // the built-in values back.
    for (const char* none : {"{ not: [ yaml", ""}) {
        EXPECT_FALSE(Cof_SetConfigData(none));
        EXPECT_EQ(Cof_TileWidth, 116);
        EXPECT_EQ(Cof_Score_ItemEgg, 400);
        EXPECT_EQ(Cof_Match_Bomb_Range.size(), 16u);
    }
}

TEST(Tuning, listsMayBeLeftOut) {
    const std::string text = document();
    // Cuts the document off at its first list. An absent list ends up empty and is no error,
    // whereas a broken one keeps its built-in values.
    EXPECT_TRUE(Cof_SetConfigData(text.substr(0, text.find("Match_Bomb_Range:"))));
    EXPECT_TRUE(Cof_Match_Bomb_Range.empty());
    EXPECT_TRUE(Cof_CompleteMissionDelayTimeInfo.empty());
}

} // namespace
