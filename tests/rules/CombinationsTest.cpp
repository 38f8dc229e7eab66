/*
 * Checks what a swap of two special pieces, or of a special and a plain one, does to a full board.
 * The play method builds the level, notes where each piece starts, clears the pictures and makes
 * the swap. While the level runs, messages arrive in receiveMsg, which marks the start cells of
 * the pieces they name. The tests then compare the marked pictures and the mission counts with
 * what the pair should give.
 */
#include "LevelText.h"

#include "board/config/Tuning.h"
#include "board/match/BoardCheck.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/play/LevelPlayer.h"

#include <algorithm>
#include <map>

#include <gtest/gtest.h>

namespace {

using Picture = std::vector<std::string>;

// Two pieces swapped in the middle of a drawn board, played by the real level driver until the board rests.
// The pictures show the cells that the combination hits; the swapped two are not among them.
class CombinationsTest : public testing::Test, private MsgDispatchDelegate {
protected:
    CombinationsTest() {
        Cof_SetShippedConfig();
        MsgDispatch::getInstance()->registMsgReceive(this);
    }
    // The dispatcher outlives the fixture and holds a pointer to it, so the fixture has to sign
    // off.
    ~CombinationsTest() override { MsgDispatch::getInstance()->removeMsgReceive(this); }

    static MatchDataPool& pool() { return *GameDirector::getInstance()->getMatchDataPool(); }

    // Five colours in slanting stripes: nothing matches, and each colour stands once in five cells.
    static int colorAt(int column, int row) { return 1 + (column + 2 * row) % 5; }

    void play(PiecesEffectType moved, PiecesEffectType other, const std::string& elements = {}) {
        LevelText level;
        level.with("mission", "[15,9,16,9,17,9,18,9,19,9,20,9,37,9]");
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                level.piece(column, row, colorAt(column, row));
        level.piece(3, 4, colorAt(3, 4), moved).piece(4, 4, colorAt(4, 4), other);
        if (!elements.empty()) level.element(4, 6, elements);
        ASSERT_TRUE(player.start(level.text(), 7)) << player.getError();
        // Pieces fall during play and new ones come in, so a hit is traced by the id of the piece
        // and not by the cell it is in at that moment. This has to be noted after the start and
        // before the swap.
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                startCells[pool().getPiecesWithPos(column, row)->getObjUUID()] = {column, row};
        // A test plays several pairs with one fixture, and marks of the previous pair must not
        // remain.
        hit = aimed = Picture(9, std::string(9, '.'));
        isFirstWave = true;
        ASSERT_TRUE(player.swap({3, 4}, {4, 4}));
        ASSERT_EQ(player.getError(), "");
        EXPECT_EQ(BoardCheck(pool()).findFaults(), "");
    }

    // The first normal match that brings chains ends the marking of hits for good, because from
    // then on falling pieces are making runs of their own. A normal match without chains leaves it
    // on.
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypePiecesNormalMatch)
            isFirstWave = isFirstWave && static_cast<MsgPiecesNormalMatch*>(msg)->chains.empty();
        if (id == MsgTypePiecesMatch && isFirstWave)
            mark(hit, static_cast<MsgPiecesMatch*>(msg)->pieces, 'x');
        if (id == MsgTypeColorWithNormalEffectMatchInProcess) {
            const auto* step = static_cast<MsgColorWithNormalEffectMatchInProcess*>(msg);
            // The value of the effect picks the sign, so the text has to follow the order of the
            // effect enum: f for fish, a bar for both line pieces, o for a bomb. A piece that has
            // not fired gets a dash, which a later step overwrites.
            const auto effect = static_cast<size_t>(step->pieces->getPiecesEffectType());
            mark(aimed, step->pieces, step->fired ? ".f||o*cg"[effect] : '-');
        }
    }

    // Pieces that were not there at the start are ignored. The first string is the top row, hence
    // 8 - row; a second mark on the same cell replaces the first.
    void mark(Picture& picture, const Pieces* piece, char sign) {
        const auto found = startCells.find(piece->getObjUUID());
        if (found == startCells.end()) return;
        const auto [column, row] = found->second;
        picture[static_cast<size_t>(8 - row)][static_cast<size_t>(column)] = sign;
    }

    LevelPlayer player;
    std::map<ObjectId, CoordinateInt> startCells;
    Picture hit;
    Picture aimed; // what became of the pieces of the colour
    // Stays false until play has given the pictures their size, so a message during the first
    // start cannot write into an empty one.
    bool isFirstWave = false;
};

// The patterns are centred on 4,4, the cell the moved piece lands in. The square covers columns
// and rows 2 to 6: 25 cells less the swapped two, so 23 marks. The order of the pair makes no
// difference to the shape.
TEST_F(CombinationsTest, eachPairHitsItsCells) {
    const Picture cross{"....x....", "....x....", "....x....", "....x....", "xxx..xxxx",
                        "....x....", "....x....", "....x....", "....x...."};
    const Picture wideCross{"...xxx...", "...xxx...", "...xxx...", "xxxxxxxxx", "xxx..xxxx",
                            "xxxxxxxxx", "...xxx...", "...xxx...", "...xxx..."};
    const Picture square{".........", ".........", "..xxxxx..", "..xxxxx..", "..x..xx..",
                         "..xxxxx..", "..xxxxx..", ".........", "........."};
    const Picture all{"xxxxxxxxx", "xxxxxxxxx", "xxxxxxxxx", "xxxxxxxxx", "xxx..xxxx",
                      "xxxxxxxxx", "xxxxxxxxx", "xxxxxxxxx", "xxxxxxxxx"};
    const struct {
        PiecesEffectType moved, other;
        MissionTypeEnum mission;
        const Picture& hit;
    } cases[] = {
        {EffectVertical, EffectHorizontal, MissionLineWithLine, cross},
        {EffectHorizontal, EffectHorizontal, MissionLineWithLine, cross},
        {EffectBomb, EffectVertical, MissionBombWithLine, wideCross},
        {EffectHorizontal, EffectBomb, MissionBombWithLine, wideCross},
        {EffectBomb, EffectBomb, MissionBombWithBomb, square},
        {EffectColor, EffectColor, MissionColorWithColor, all},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(std::to_string(one.moved) + " with " + std::to_string(one.other));
        play(one.moved, one.other);
        EXPECT_EQ(hit, one.hit);
        EXPECT_EQ(pool().missionCollected[one.mission], 1);
    }
}

// The colour is that of the plain piece, whichever of the two was moved: 3 when it starts at 4,4
// and 2 when it starts at 3,4. Unlike in the pictures above, the plain piece is itself hit, so its
// start cell is marked too.
TEST_F(CombinationsTest, aColorPieceTakesTheColorOfAPlainOne) {
    for (const bool colorMoves : {true, false}) {
        colorMoves ? play(EffectColor, EffectNone) : play(EffectNone, EffectColor);
        const int color = colorMoves ? colorAt(4, 4) : colorAt(3, 4);
        Picture expected(9, std::string(9, '.'));
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                if (colorAt(column, row) == color)
                    expected[static_cast<size_t>(8 - row)][static_cast<size_t>(column)] = 'x';
        EXPECT_EQ(hit, expected);
    }
}

// The marks show what the pieces of the colour had become when they fired, with the special of the
// swap itself among them. A piece that was aimed at but never fired would leave its dash and fail
// the comparison.
TEST_F(CombinationsTest, aColorPieceMakesItsColorSpecials) {
    const struct {
        PiecesEffectType special;
        char sign;
        MissionTypeEnum mission;
    } cases[] = {
        {EffectVertical, '|', MissionColorWithLine},
        {EffectHorizontal, '|', MissionColorWithLine},
        {EffectBomb, 'o', MissionColorWithBomb},
        {EffectFish, 'f', MissionColorWithFish},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.special);
        // A vine lies over one piece of the colour: it takes the hit, and the piece is let go.
        play(EffectColor, one.special, "16,2");
        Picture expected(9, std::string(9, '.'));
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                if (colorAt(column, row) == colorAt(4, 4))
                    expected[static_cast<size_t>(8 - row)][static_cast<size_t>(column)] = one.sign;
        EXPECT_EQ(aimed, expected);
        EXPECT_EQ(pool().missionCollected[one.mission], 1);
    }
}

} // namespace
