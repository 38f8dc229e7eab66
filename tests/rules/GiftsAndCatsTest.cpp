// What comes out of gifts and creators, where cats hide, and the window of a large board.

#include "level_kit.h"

namespace {

class Gifts : public LevelTest {
protected:
    // Three reds match; the left one is a gift. Notes the element ids of what comes out of it.
    void openGift(LevelText level, const std::string& table) {
        start(level.piece(0, 0, PiecesRed, EffectGift).with("giftRandomEle", table));
        created.clear();
        messages.onMsg = [this](int id, MsgBase* msg) {
            if (id != MsgTypeGiftPiecesMatch) return;
            for (const BlockBase* block : *static_cast<MsgGiftPiecesMatch*>(msg)->blocks) {
                EXPECT_EQ(block->getCell(), (CoordinateInt{0, 0}));
                created.push_back(block->getBlockType() == BlockTypePieces
                                      ? static_cast<const Pieces*>(block)->getPiecesEffectType()
                                      : 100 + block->getElementType());
            }
        };
        matchReds();
        messages.onMsg = nullptr;
    }

    std::vector<int> created; // the effects of pieces, the element ids of items and 100
};

TEST_F(Gifts, OpenAsWhatTheTableGives) {
    struct Case {
        std::string table;
        std::vector<int> created;
    };
    const Case cases[] = {
        {"[10,1,3]", {EffectHorizontal}},
        {"[24,1,1]", {EffectNone, 100 + EleFly}},
        {"[24,1,5,12,1,0]", {EffectNone, 100 + EleFly}},
        {"[38,2,1]", {100 + EleMarshmallowLump, EffectNone, 100 + EleMarshmallowNet}},
        {"[48,3,1]", {EffectNone}},
        {"[15,2,1]", {100 + EleSnowCake}},
        {"[15,2,0]", {}}, // no weight: the cell fills up again
        {"[54,1,1]", {}}, // no room for it
        {"[28,1,1]", {}}, // nor for a bear
        {"[2,1,1]", {}},  // a hole is no gift
    };
    for (const Case& one : cases) {
        openGift(drawn(), one.table);
        EXPECT_EQ(created, one.created) << one.table;
        EXPECT_EQ(messages.count(MsgTypeGiftPiecesMatch), one.created.empty() ? 0 : 1) << one.table;
        EXPECT_TRUE(director().piecesAtColumnRow(0, 0) || item(0, 0, EleSnowCake)) << one.table;
    }
}

TEST_F(Gifts, ChocolateFromAGiftMustGoToo) {
    openGift(drawn().with("mission", "[11,999,1,900]").element(4, 3, "36,3").element(4, 4, "31,3"),
             "[31,3,1]");
    EXPECT_EQ(created, std::vector<int>{100 + EleWhiteChoc});
    EXPECT_EQ(pool().missionTargets[MissionChocolate], 2);
}

// Black pieces and eggs act only through their controls, though the level starts without any.
TEST_F(Gifts, WhatComesOutIsAlive) {
    openGift(drawn().with("mission", "[1,900]"), "[42,1,1]");
    ASSERT_TRUE(item(0, 0, EleBlackSorbel));
    hit(0, 0);
    idleMove();
    EXPECT_FALSE(item(0, 0, EleBlackSorbel));

    openGift(drawn().with("mission", "[1,900]"), "[25,1,1]");
    hit(0, 0);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeItemEggBrood), 1);
}

class Creatures : public LevelTest {};

TEST_F(Creatures, ACreatorSendsCollectablesToFreeMarkedCells) {
    LevelText level = LevelText().with("mission", "[1,900]").element(6, 5, "62,2");
    start(level.element(1, 1, "63,1").element(3, 1, "63,1").element(5, 0, "63,1,36,3"));
    std::vector<CoordinateInt> cells;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id != MsgTypeCollectionCreate) return;
        const auto& create = *static_cast<MsgCollectionCreate*>(msg);
        EXPECT_FALSE(create.created);
        EXPECT_TRUE(create.pieces->isMoveLocked() && create.pieces->isSwapLocked());
        cells.push_back(create.pieces->getCell());
    };
    for (int sent = 1; sent <= 2; ++sent) {
        auto* creator = static_cast<ItemCollectionCreator*>(item(6, 5, EleCollectionCreator));
        ASSERT_TRUE(creator);
        EXPECT_EQ(creator->getItemLevel(), 4);
        creator->setItemLevel(2);
        hit(7, 4);
        idleMove();
        EXPECT_EQ(pool().getElementCount(EleCollectA), sent);
        EXPECT_EQ(pool().collectOnBoard[MissionCollectA], sent);
    }
    EXPECT_FALSE(item(6, 5, EleCollectionCreator));
    ASSERT_EQ(cells.size(), 2u);
    EXPECT_NE(cells[0], cells[1]);
    for (const CoordinateInt& cell : cells)
        EXPECT_EQ(cell.row, 1); // the third one is covered
}

TEST_F(Creatures, ACatMovesFromNestToNestUntilNoneIsLeft) {
    start(LevelText().with("mission", "[39,1,1,900]").element(4, 4, "56,2,1").element(4, 5, "56,1,0"));
    hit(4, 4);
    idleMove();
    EXPECT_TRUE(item(4, 5, EleCat));
    hit(4, 5); // this nest breaks
    idleMove();
    EXPECT_TRUE(item(4, 4, EleCat));
    EXPECT_EQ(messages.count(MsgTypeCatAppear), 2);
    EXPECT_EQ(pool().missionCollected[MissionCat], 0);
    const int score = director().getCurrentScore();
    hit(4, 4);
    idleMove();
    EXPECT_EQ(pool().getElementCount(EleCat), 0);
    EXPECT_EQ(pool().missionCollected[MissionCat], 1);
    EXPECT_GE(director().getCurrentScore(), score + Cof_Score_ItemCat);
}

TEST_F(Creatures, TheWindowMovesOnOnceItHoldsNothingMoreToDo) {
    LevelText level(9, 18);
    for (int column = 0; column < 9; ++column)
        level.element(column, 8, "1,1");
    // The last mission stays open, so the level goes on in the last window.
    level.with("focus", "[4,4,4,13]").with("mission", "[10,3,17,1]");
    start(level.element(2, 2, "15,1").element(2, 13, "15,1").element(6, 13, "15,1"));
    EXPECT_EQ(MZ_EndRow, 8);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeChessboardFocusChange), 0);
    hit(2, 2);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeChessboardFocusChange), 1);
    EXPECT_EQ(MZ_StartRow, 9);
    EXPECT_EQ(MZ_EndRow, 17);
    hit(2, 13);
    hit(6, 13);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeChessboardFocusChange), 1);
    EXPECT_EQ(director().getGameMatchState(), GameState::PlayerTurn);
    EXPECT_TRUE(player.playTurn()) << player.getError();
}

// The next window doesn't show it, so nobody could ever bring it down.
TEST_F(Creatures, TheWindowWaitsForItsCollectable) {
    LevelText level(9, 18);
    for (int column = 0; column < 9; ++column)
        level.element(column, 8, "1,1");
    level.with("focus", "[4,4,4,13]").with("mission", "[10,1,7,1,17,1]");
    start(level.piece(6, 4, PiecesCollectA).element(2, 2, "15,1"));
    hit(2, 2);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeChessboardFocusChange), 0);
}

// The level wants one of the three cakes; the window has nothing more to give.
TEST_F(Creatures, AWindowWithMoreThanTheLevelWantsStillMovesOn) {
    LevelText level(9, 18);
    for (int column = 0; column < 9; ++column)
        level.element(column, 8, "1,1");
    level.with("focus", "[4,4,4,13]").with("mission", "[10,1,17,1]");
    start(level.element(2, 2, "15,1").element(4, 2, "15,1").element(6, 2, "15,1"));
    hit(2, 2);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeChessboardFocusChange), 1);
}

// Its owning part lies in the next window.
TEST_F(Creatures, ABlockAcrossTheEdgeOfTheWindowComesToRest) {
    LevelText level(9, 18);
    for (int column = 0; column < 9; ++column)
        level.element(column, 8, "1,1");
    start(level.with("focus", "[4,4,4,13]").with("mission", "[1,900]").element(4, 9, "59,2"));
    hit(4, 8);
    idleMove();
    ASSERT_TRUE(item(5, 8, EleSafeBox));
    EXPECT_EQ(item(5, 8, EleSafeBox)->getItemLevel(), 1);
    hit(5, 8);
    idleMove();
    EXPECT_FALSE(item(4, 9, EleSafeBox));
}

} // namespace
