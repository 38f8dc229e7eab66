/*
 * Runs every level in resources/levels through LevelPlayer with the shipped config. The first test
 * only starts each level, gathers in sets what its opening board and missions use, and then walks
 * the enum ranges for gaps. The second plays each level to its end with several seeds and folds
 * the results into one number, which has to match the one kept in signature.txt.
 */
#include "apps/folders.h"
#include "level_kit.h"

#include "base/files.h"

#include <set>

namespace {

// The levels of resources/levels, taken together, use everything that the rules know.
TEST(LevelSet, ShowsEveryElementAndEveryMission) {
    Cof_SetShippedConfig();
    std::set<int> items;
    std::set<int> pieces;
    std::set<int> effects;
    std::set<int> missions;
    int timed = 0;
    int oversize = 0;
    for (const std::string& name : engine::Files::list(inProject("resources/levels"))) {
        SCOPED_TRACE(name);
        LevelPlayer player;
        ASSERT_TRUE(player.start(engine::Files::readText(inProject("resources/levels/" + name)), 1))
            << player.getError();
        // The pool and the board size are reached through globals, so they are read while this
        // player's game is the current one.
        const MatchDataPool& pool = *GameDirector::getInstance()->getMatchDataPool();
        for (int column = 0; column < TotalNumColumns; ++column)
            for (int row = 0; row < TotalNumRows; ++row) {
                for (const ItemBase* item : pool.getItems(column, row)->getWholeItems())
                    items.insert(item->getItemType());
                if (const Pieces* piece = pool.getPiecesWithPos(column, row)) {
                    pieces.insert(piece->getPiecesType());
                    effects.insert(piece->getPiecesEffectType());
                }
            }
        for (const auto& [mission, target] : pool.missionTargets)
            missions.insert(mission);
        // A comparison adds 1 or 0, so these two count levels.
        timed += pool.getMissionLimitType() == MissionLimitTime;
        oversize += TotalNumRows > 9;
    }
    // Starts at 1, so kind 0 is not asked for.
    for (int kind = 1; kind < ItemTypeCount; ++kind)
        EXPECT_TRUE(items.contains(kind)) << "item " << kind;
    for (int kind = 0; kind < PiecesTypeCount; ++kind)
        EXPECT_TRUE(pieces.contains(kind) || kind == PiecesClear) << "piece " << kind; // nothing makes 7
    for (int effect = EffectNone; effect <= EffectGift; ++effect)
        EXPECT_TRUE(effects.contains(effect)) << "effect " << effect;
    for (int mission = MissionRed; mission <= MissionCoin; ++mission)
        EXPECT_TRUE(missions.contains(mission)) << "mission " << mission;
    EXPECT_GE(timed, 1);
    EXPECT_GE(oversize, 1);
}

// The games of "levelplay --bench". A commit that changes the number in signature.txt says why.
TEST(LevelSet, PlaysAsWrittenDown) {
    constexpr uint64_t GamesOfEachLevel = 5;
    Cof_SetShippedConfig();
    uint64_t signature = 0;
    for (const std::string& name : engine::Files::list(inProject("resources/levels"))) {
        const std::string document = engine::Files::readText(inProject("resources/levels/" + name));
        for (uint64_t seed = 1; seed <= GamesOfEachLevel; ++seed) {
            LevelPlayer player;
            ASSERT_TRUE(player.start(document, seed) && player.playToEnd())
                << name << ": " << player.getError();
            // The factor makes order matter: signatures 2 and 3 give 65, but 3 and 2 give 95. The
            // files must therefore be listed in the same order each time. Overflow just wraps, as
            // the type is unsigned.
            signature = signature * 31 + player.getSignature();
        }
    }
    // Sixteen hex digits, the newline and the closing zero take 18 of the 20 characters. The
    // newline is compared too, so signature.txt has to end with one.
    char line[20];
    std::snprintf(line, sizeof line, "%016llx\n", static_cast<unsigned long long>(signature));
    EXPECT_EQ(line, engine::Files::readText(inProject("tests/rules/signature.txt")));
}

} // namespace
