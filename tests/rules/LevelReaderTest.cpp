/*
 * Checks how a level document becomes the contents of a MatchDataPool. LevelText supplies a plain
 * level, a test overrides single keys or cells, the loader reads the text, and the test then looks
 * at the pool. Trouble has two grades: a bad entry is dropped and levelFault stays empty, while a
 * text that cannot be a level at all fills levelFault. The previews take the same text but answer
 * in a map that the caller hands over.
 */
#include "LevelText.h"

#include "base/log.h"
#include "board/config/Tuning.h"
#include "board/items/Items.h"
#include "board/model/MatchDataPool.h"
#include "level/LevelDataLoader.h"
#include "level/play/BoardText.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace {

class LevelReader : public ::testing::Test {
protected:
    LevelReader() { Cof_SetShippedConfig(); }

    void load(const std::string& text) { loader.loadLevelFromDataString(text); }
    void load(const LevelText& level) { load(level.text()); }

    // Element and level of everything on a cell.
    std::string itemsAt(int column, int row) const {
        // Each entry ends in a space, as in "14:1 ", and a cell without items gives an empty
        // string.
        std::string text;
        for (const ItemBase* item : pool.getItems(column, row)->getWholeItems())
            text += std::to_string(item->getElementType()) + ":" + std::to_string(item->getItemLevel()) + " ";
        return text;
    }

    // The loader keeps the address of this pool, so the pool is declared first: it is built before
    // the loader and destroyed after it.
    MatchDataPool pool;
    LevelDataLoader loader{&pool};
};

TEST_F(LevelReader, VersionDecidesHowARecordIsRead) {
    struct Case {
        const char* version;
        const char* cell;
        const char* items;
    };
    // The same numbers split differently by version. In version 4 "16,2,1" is one vine of level 2
    // with its side; in version 3 the vine ends after "16,2", and "1,15" starts a new record.
    const Case cases[] = {
        {"1", "1,2", "1:15 "},            // old creators drop four kinds, whatever they say
        {"2", "1,2", "1:2 "},             //
        {"4", "16,2,1", "16:2 "},         // the vine's side is an option
        {"3", "16,2,1,15", "16:2 1:15 "}, // older vines have none, so a creator follows
        {"4", "38,1", "38:1 "},           //
        {"4", "38,2", "38:1 -3:1 "},      // a net lies over the lump
        {"4", "56,2,1", "56:2 -4:1 "},    // the nest and its cat
        {"4", "14,2,24,1", "14:2 24:1 "},
    };
    for (const Case& one : cases) {
        // Each case gets its own pool, so items of one version cannot show up in the next.
        MatchDataPool fresh;
        LevelDataLoader reader(&fresh);
        reader.loadLevelFromDataString(
            LevelText().with("eVersion", one.version).element(3, 3, one.cell).text());
        // Multisets leave the order of the items in a cell open but still notice an item that is
        // there twice.
        std::multiset<std::string> expected;
        std::istringstream words(one.items);
        for (std::string word; words >> word;)
            expected.insert(word);
        std::multiset<std::string> found;
        for (const ItemBase* item : fresh.getItems(3, 3)->getWholeItems())
            found.insert(std::to_string(item->getElementType()) + ":" + std::to_string(item->getItemLevel()));
        EXPECT_EQ(found, expected) << "version " << one.version << ", cell " << one.cell;
    }
}

TEST_F(LevelReader, SettingsReachTheBoardModel) {
    load(LevelText()
             .with("colorEnable", "[1,1,1,1,0,0,1]")
             .with("colorProbability", "[[0,1,1],[20,5,5],[10,3,3]]")
             .with("magicboxPriority", "[4,2,20,1,5,2]")
             .with("fixedDrop", R"({"12":[3,2,1,0],"012":[4,0],"x":[1,0],"900":[1,0]})")
             .with("randomElement", "[10,2,13,1,99,5]")
             .with("collectExpect", "[2,5]")
             .with("fenceMatchEnable", "2")
             .with("transmit", "[[1,2,3,8],[4,2,5,1,0],[1,1,1]]")
             .with("curtain", R"([{"x":1,"y":7,"w":3,"h":2,"t":4,"c":9}])")
             .with("missionLimit", "[60,20,1,2,3]")
             .with("chameleon", "[4,2]")
             .piece(0, 0, 0, 4)
             .piece(1, 0, 8)
             .piece(2, 0, 11, 2));
    EXPECT_EQ(pool.levelFault, "");
    // Five of the seven flags are 1, and the balloon counts as one of the colours.
    EXPECT_EQ(MatchDataPool::S_TotalColor, 5);
    EXPECT_TRUE(pool.enabledColors[PiecesBalloon]);
    // The rows are sorted by their first number, highest first, whatever their order in the
    // document.
    EXPECT_EQ(pool.colorWeights, (std::vector<std::vector<int>>{{20, 5, 5}, {10, 3, 3}, {0, 1, 1}}));
    // The flat list is read in pairs and sorted by the second number, lowest first; 4 and 5 share
    // the 2 and stay in the order 4, 5.
    EXPECT_EQ(pool.magicboxPriority, (std::vector<std::pair<int, int>>{{20, 1}, {4, 2}, {5, 2}}));
    // "x" is no number and 900 lies beyond the 81 cells of a 9 by 9 board, so neither leaves an
    // entry.
    ASSERT_EQ(pool.fixedDrop.size(), 1u); // two names for one cell: the later one counts
    EXPECT_EQ(pool.fixedDrop[12].front().first, 4);
    // The pair 99,5 is dropped because no effect has that code; the two before it hold.
    EXPECT_EQ(pool.randomEffectList,
              (std::vector<std::pair<int, int>>{{EffectHorizontal, 2}, {EffectColor, 1}}));
    // The place in the list gives the number of the collectable, counted from 1: the first is due
    // at move 2, the second at move 5.
    EXPECT_EQ(pool.collectExpect, (std::map<int, int>{{1, 2}, {2, 5}}));
    EXPECT_EQ(pool.getCollectMinNum(), 0); // read with the list, and not given
    EXPECT_FALSE(pool.getFenceMatchEnable());
    // An entry is the entrance cell, the exit cell and an optional flag for showing it. The exits
    // are 3,8 and 5,1, the second hidden by its 0, and the entry with three numbers is too short
    // to use.
    const auto& exits = pool.getElementList(EleTransmitOut);
    ASSERT_EQ(exits.size(), 2u); // lowest row first
    EXPECT_EQ(exits[0]->getRow(), 1);
    EXPECT_FALSE(static_cast<const ItemTransmit*>(exits[0])->getIsShowOnChessboard());
    // The curtain hangs from its upper left cell 1,7, three columns to the right and two rows
    // down, so 3,6 is its last cell and 4,6 lies just outside.
    EXPECT_TRUE(pool.isUnderCurtain(3, 6));
    EXPECT_FALSE(pool.isUnderCurtain(4, 6));
    // missionLimit begins with the seconds, then the moves.
    EXPECT_EQ(pool.getStepLimit(), 20);
    EXPECT_EQ(pool.getTimeLimit(), 60);
    EXPECT_EQ(pool.getChameleonNum(), 2);
    // Only the piece at 0,0 counts as having an effect: the 2 behind kind 11 is read as its level,
    // as the last check shows.
    EXPECT_EQ(pool.presetEffectCells.size(), 1u);
    EXPECT_EQ(pool.presetPiecesCells.size(), 3u);
    EXPECT_EQ(pool.collectOnBoard[MissionCollectA], 1);
    EXPECT_EQ(pool.getPiecesWithPos(2, 0)->getItemLevel(), 2);
}

TEST_F(LevelReader, PiecesWithoutRoomAreSkipped) {
    load(LevelText().piece(2, 2, 8).element(2, 2, "43,1").piece(3, 3, 1).element(3, 3, "2,1").piece(4, 4, 1));
    EXPECT_FALSE(pool.getPiecesWithPos(2, 2));
    // A piece that found no room must not be counted either, since this count stands for
    // collectables that are really on the board.
    EXPECT_EQ(pool.collectOnBoard[MissionCollectA], 0);
    EXPECT_FALSE(pool.getPiecesWithPos(3, 3));
    EXPECT_TRUE(pool.getPiecesWithPos(4, 4));
}

TEST_F(LevelReader, RefillRulesOfBothFormats) {
    load(LevelText()
             .with("eVersion", "2")
             .with("walnutMinNum_1", "2")
             .with("walnutMinNum_3", "1")
             .with("liqMinCount", "9"));
    ASSERT_EQ(pool.elementDropControl.size(), 1u);
    const ElementDropControlData& walnut = pool.elementDropControl[EleWalnut];
    // The older format has one key for each level, and the total is their sum: 2 of level 1 and 1
    // of level 3 make 3. liqMinCount has no effect in version 2.
    EXPECT_EQ(walnut.minCount, 3);
    EXPECT_EQ(walnut.levels, (std::vector<std::pair<int, int>>{{1, 2}, {3, 1}}));

    load(LevelText()
             .with("liqMinCount", "3")
             .with("liqMaxGap", "7")
             .with("iBoxMinCount", "2")
             .with("iBoxPro_2", "40")
             .with("PO_MinNum", "9"));
    // LevelText writes version 4 unless told otherwise. The walnut rule of the first load must be
    // gone, and PO_MinNum makes no rule of its own.
    ASSERT_EQ(pool.elementDropControl.size(), 2u);
    EXPECT_EQ(pool.elementDropControl[EleLollipop].maxGap, 7);
    // No key gives a chance for a level here, so level 1 gets the full 100.
    EXPECT_EQ(pool.elementDropControl[EleLollipop].levels, (std::vector<std::pair<int, int>>{{1, 100}}));
    EXPECT_EQ(pool.elementDropControl[EleIceBox].levels, (std::vector<std::pair<int, int>>{{2, 40}}));
}

TEST_F(LevelReader, AllOfItIsCountedWhenTheGameStarts) {
    LevelText level;
    level.with("mission", "[11,999,26,999,7,2]")
        .element(0, 0, "22,1")
        .element(1, 0, "22,1")
        .element(2, 0, "31,1");
    level.element(4, 0, "38,1").element(5, 0, "38,2");
    load(level);
    // Reading keeps the 999 as it stands; the counting waits for initGameStart, when the whole
    // board is in place.
    EXPECT_EQ(pool.missionTargets[MissionChocolate], 999);
    EXPECT_TRUE(pool.getIsCollectMission());
    pool.initGameStart();
    // Two elements of kind 22 and one of kind 31 make 3, and a lump counts with or without a net.
    EXPECT_EQ(pool.missionTargets[MissionChocolate], 3);
    EXPECT_EQ(pool.missionTargets[MissionMarshmallow], 2);
}

// Documents may come over the net: whatever is wrong in one is skipped, and the rest of it holds.
TEST_F(LevelReader, BadEntriesAreSkipped) {
    load(LevelText()
             .with("mission", "[1,20,\"2\",5,99,1,3]")
             .with("focus", "[4,4,40,4]")
             .with("skillFixedPos", "[-1,0,2,3,5]")
             .with("transmit", "[[0,0,9,9],[0,0,1,-1],7,[\"a\",0,0,0]]")
             .with("curtain", R"([{"x":8,"y":0,"w":5,"h":1},{"x":8,"w":2147483647,"h":1},3,{}])")
             .with("colorProbability", "[[],[0,1,1,1,1,1,1,1,1,1],\"x\",[5,1]]")
             .with("fishFixedTarget", "[[5],[500,1],[3,4]]")
             .with("chameleon", "\"often\"")
             .with("missionLimit", "[0,20,1]")
             .element(8, 4, "33,1")       // no room for the right half
             .element(2, 2, "14,1,14,3")  // two in one layer
             .element(3, 3, "28,40,1")    // a bear larger than the board
             .element(4, 4, "30,1,90,90") // a belt that leads off the board
             .element(5, 5, "14")         // cut off
             .piece(6, 6, 77)
             .piece(7, 6, 1, 50));
    EXPECT_EQ(pool.levelFault, "");
    // Of the pairs 1,20 and "2",5 and 99,1 only the first holds: one has a text for its kind, one
    // an unknown kind, and the last 3 has no partner.
    EXPECT_EQ(pool.missionTargets, (std::map<int, int>{{1, 20}}));
    EXPECT_EQ(pool.focusPoints.size(), 1u);
    // -1,0 is off the board and the 5 has no second number, which leaves 2,3.
    EXPECT_EQ(pool.skillFixedPos, (std::vector<CoordinateInt>{{2, 3}}));
    EXPECT_TRUE(pool.getElementList(EleTransmitIn).empty());
    // One width reaches past the right edge. The other is the largest int, so adding it to x 8 in
    // int would overflow, and a bounds check must not rest on that sum.
    EXPECT_TRUE(pool.getElementList(EleCurtain).empty());
    EXPECT_EQ(pool.colorWeights, (std::vector<std::vector<int>>{{5, 1}}));
    EXPECT_EQ(pool.fishFixedTargets, (std::vector<std::pair<int, int>>{{3, 4}}));
    EXPECT_EQ(itemsAt(2, 2), "14:1 ");
    // Items that need several cells are refused as a whole: not even the first cell keeps a part.
    for (const auto& [column, row] : {std::pair{8, 4}, {3, 3}, {4, 4}, {5, 5}})
        EXPECT_EQ(itemsAt(column, row), "") << column << ", " << row;
    EXPECT_EQ(pool.getPiecesWithPos(6, 6), nullptr);
    EXPECT_EQ(pool.getPiecesWithPos(7, 6), nullptr);
    EXPECT_TRUE(engine::logHas("\"transmit\""));
}

TEST_F(LevelReader, WhatCannotBeALevelIsRefused) {
    for (const char* text :
         {"", "[1,2]", "{\"column\":", R"({"column":100000,"row":100000})", R"({"row":-1})"}) {
        // A new pool for each text, so that a fault left by one cannot pass for the fault of the
        // next.
        MatchDataPool fresh;
        LevelDataLoader(&fresh).loadLevelFromDataString(text);
        EXPECT_NE(fresh.levelFault, "") << text;
        EXPECT_EQ(fresh.getPiecesWithPos(8, 8), nullptr); // an empty board stands all the same
    }
}

TEST_F(LevelReader, PreviewsNeedNoBoard) {
    LevelText level;
    level.with("mission", "[25,10,26,999,7,3]")
        .with("transmit", "[[0,0,1,1],[2,2,3,3]]")
        .with("giftRandomEle", "[22,1,5,22,2,5]")
        .with("coinMinCount", "2")
        .element(0, 0, "34,1")
        .element(1, 0, "34,1,38,1")
        .element(2, 0, "26,1")
        .piece(5, 5, 11)
        .piece(6, 5, 1, 7);
    std::map<int, int> elements;
    loader.loadElementTypeWithData(level.text(), elements);
    // The 9 creators are the top row that LevelText always draws, and the 3 collectables come from
    // the mission list. Two transmit pairs still give 1 for each end.
    EXPECT_EQ(elements, (std::map<int, int>{{EleTransmitIn, 1},
                                            {EleTransmitOut, 1},
                                            {ElePiecesCreate, 9},
                                            {EleCollectA, 3},
                                            {EleChocolate, 2},
                                            {EleChocMachine, 1},
                                            {EleGiftBox, 1},
                                            {EleJam, 2},
                                            {EleMarshmallowLump, 1},
                                            {EleWalnut, 1}}));
    std::map<int, int> missions;
    loader.loadMissionWithData(level.text(), missions);
    // Ten jams are wanted and two cells have some already, so 8 remain. The 999 becomes the one
    // lump on the board, and the 3 is taken as written.
    EXPECT_EQ(missions, (std::map<int, int>{{MissionJam, 8}, {MissionMarshmallow, 1}, {MissionCollectA, 3}}));
}

} // namespace
