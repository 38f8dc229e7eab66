/*
 * Starts single effects on a hand-made board and compares the pieces they strike with drawn
 * pictures, or checks the pieces, flags and messages that remain. Each test sets up its board
 * first, because startOver and startFilled wipe it, then starts an effect through the match
 * control and runs frames. During those frames the hit messages arrive in receiveMsg, which marks
 * their cells in the shared picture. Tests that loop over a table repeat this for each case, so
 * the picture has to be cleared each time.
 */
#include "board_kit.h"
#include "level/elements/JellyCakeControl.h"

#include <functional>
#include <set>

namespace {

using Picture = std::vector<std::string>;

// A full board on which one effect unfolds, without a refill. The pictures show which pieces it hits.
class StrikesTest : public EngineTest {
protected:
    // Clears the picture as well, because startOver drops only the list of message ids and marks
    // of an earlier case would stay.
    void startFilled() {
        startOver();
        hit = Picture(9, std::string(9, '.'));
        fill();
    }

    Pieces* replace(int column, int row, PiecesType kind, PiecesEffectType effect = EffectNone) {
        pool->deletePieces(at(column, row));
        return addPieces(column, row, kind, effect, 2);
    }

    // The base class has to get the message too, or countPosted would miss it. The picture has its
    // upper row first: a hit in row 8 marks index 0, one in row 0 marks index 8. A board larger
    // than nine by nine would not fit.
    void receiveMsg(int id, MsgBase* msg) override {
        EngineTest::receiveMsg(id, msg);
        if (id != MsgTypePiecesMatch) return;
        const auto [column, row] = static_cast<MsgPiecesMatch*>(msg)->pieces->getCell();
        hit[static_cast<size_t>(8 - row)][static_cast<size_t>(column)] = 'x';
    }

    // Three seconds are about 150 frames; whatever is still pending after them fails the test.
    void expectSound() {
        run(3);
        expectRest();
    }

    Picture hit = Picture(9, std::string(9, '.'));
};

TEST_F(StrikesTest, eachEffectHitsItsCells) {
    const Picture none(9, std::string(9, '.'));
    // Rows are counted from the bottom, so an entry for row 2 replaces index 6. Rows that are not
    // named expect no hits.
    const auto rows = [&](std::vector<std::pair<int, const char*>> lines) {
        Picture picture = none;
        for (const auto& [row, line] : lines)
            picture[static_cast<size_t>(8 - row)] = line;
        return picture;
    };
    const auto magicStone = [&](int column, int row, DirectionTypeEnum direction) {
        pool->deletePieces(at(column, row));
        auto* stone = addElement<ItemMagicStone>(column, row, EleMagicStone, 1, direction);
        MatchInfoDef info;
        control->itemIntoMatchStart(stone, info);
    };
    const auto rocketShell = [&](PlaceTypeEnum place) {
        pool->deletePieces(at(0, 0));
        control->eleStrikeMatch_RocketShell(addElement<ItemRocketShell>(0, 0, EleRocketShell, 1, place));
    };
    // A stone reaches two cells to each side, three in the next line ahead and one beyond.
    // Pointing up from (1, 1) it hits (0, 1), (2, 1) and (3, 1), then (0, 2) to (2, 2), then (1,
    // 3); (-1, 1) lies off the board.
    const struct {
        const char* name;
        // Called only after startFilled, so that each use of at inside finds a piece of the
        // current board.
        std::function<void()> start;
        Picture hit;
    } cases[] = {
        {"line from the edge",
         [&] { control->effectHorizontalPiecesMatch(0, 2, EffectSwapNone, MatchWayNone); },
         rows({{2, ".xxxxxxxx"}})},
        {"bomb in the corner", [&] { control->effectBombPiecesMatch(8, 0); },
         rows({{1, ".......xx"}, {0, ".......x."}})},
        {"balloon", [&] { control->createBalloonBombMatch(at(1, 1), 0); },
         rows({{2, "xxx......"}, {1, "x.x......"}, {0, "xxx......"}})},
        {"stone pointing up", [&] { magicStone(1, 1, DirectionTypeUp); },
         rows({{3, ".x......."}, {2, "xxx......"}, {1, "x.xx....."}})},
        {"stone pointing left", [&] { magicStone(4, 4, DirectionTypeLeft); },
         rows({{6, "....x...."}, {5, "...xx...."}, {4, "..xx....."}, {3, "...xx...."}, {2, "....x...."}})},
        {"rocket along the row", [&] { rocketShell(PlaceTypeRow); }, rows({{0, ".xxxxxxxx"}})},
        {"bears under ice, a falling piece",
         [&] {
             // The piece counts as moving only during the single frame below. It is passed over
             // there, while columns 0 and 2 are hit, and it must not be hit later either.
             at(1, 0)->setDropState(DropStateMoving);
             for (int column = 0; column < 3; ++column)
                 control->increaseWaitBearBottomIceMatchPos({column, 0});
             frame();
             at(1, 0)->setDropState(DropStateNone);
         },
         rows({{0, "x.x......"}})},
        {"magic box",
         [&] {
             // Both targets are marked before the strike starts. One is given with the UUID of its
             // piece, the other with -1, and both have to be hit.
             pool->increaseStateAtColumnRow(3, 3, StateStrikeTarget, 1);
             pool->increaseStateAtColumnRow(5, 3, StateStrikeTarget, 1);
             control->eleStrikeMatch_MagicBox(
                 {{{3, 3}, static_cast<int64_t>(at(3, 3)->getObjUUID())}, {{5, 3}, -1}});
         },
         rows({{3, "...x.x..."}})},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        startFilled();
        one.start();
        expectSound();
        EXPECT_EQ(hit, one.hit);
    }
}

TEST_F(StrikesTest, magicStonesInACircleComeToRest) {
    startOver();
    // Each stone reaches the next: (2, 2) pointing right hits (3, 3), which points up and hits (1,
    // 3), which points down and hits (2, 2) again. With three stones, a fourth start proves that
    // the circle has closed.
    auto* stone = addElement<ItemMagicStone>(2, 2, EleMagicStone, 1, DirectionTypeRight);
    addElement(3, 3, EleMagicStone, 1, DirectionTypeUp);
    addElement(1, 3, EleMagicStone, 1, DirectionTypeDown);
    control->itemIntoMatchStart(stone, {});
    run(2);
    EXPECT_GT(countPosted(MsgTypeMagicStoneBombStart), 3) << "the first one goes off again";
    run(120);
    expectSound();
}

// The line runs from column 4 to both sides, each half for itself. A lollipop is hit and ends its
// half, so 11L1O1111 spares columns 0 and 1, unless the way is MatchWayCross. Jam is carried
// outwards: J in column 3 covers 0 to 3 but nothing on the right. A snow cake lets the line pass
// but stops the jam, and a hole is passed as well.
TEST_F(StrikesTest, whatStopsALineAndItsJam) {
    // One row with the line's origin in the middle: L lollipop, J piece on jam, S snow cake, # hole.
    const struct {
        const char* row;
        const char* hit;
        const char* jam;
        int broken; // halves
        MatchWayEnum way = MatchWayNone;
    } cases[] = {
        {"1111O1111", "xxxx.xxxx", ".........", 0},
        {"11L1O1111", "..xx.xxxx", ".........", 1},
        {"11L1O1L11", "xxxx.xxxx", ".........", 0, MatchWayCross},
        {"111JO1111", "xxxx.xxxx", "xxxx.....", 0},
        {"11SJO1#1J", "xx.x.x.xx", "...x....x", 0},
        {"J1L1O1111", "..xx.xxxx", "x........", 1},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.row);
        startOver();
        hit = Picture(9, std::string(9, '.'));
        for (int column = 0; column < 9; ++column) {
            const char sign = one.row[column];
            if (sign == '#') {
                pool->removeTile(column, 0);
                continue;
            }
            if (sign == 'S') {
                addElement(column, 0, EleSnowCake, 3);
                continue;
            }
            // Neighbouring columns get different kinds, so the row has no match of its own; the
            // digits in the drawing are not kinds here.
            addPieces(column, 0, sign == 'L' ? PiecesLollipop : PiecesType(1 + column % 5), EffectNone, 3);
            if (sign == 'J') addElement(column, 0, EleJam);
        }
        control->effectHorizontalPiecesMatch(4, 0, EffectSwapNone, one.way);
        expectSound();
        EXPECT_EQ(countPosted(MsgTypeLineMatchBroken), one.broken);
        std::string jam(9, '.');
        for (int column = 0; column < 9; ++column)
            if (pool->getItems(column, 0)->isHaveFixedItem(EleJam)) jam[static_cast<size_t>(column)] = 'x';
        EXPECT_EQ(hit.back(), one.hit);
        EXPECT_EQ(jam, one.jam);
    }
}

TEST_F(StrikesTest, colorPiecesOfOneFrameTakeTwoColors) {
    draw({"1212", "4143"});
    addElement(3, 1, EleHoney, 2); // over a yellow piece: out of reach
    for (const int column : {6, 8})
        addPieces(column, 0, PiecesColourless, EffectColor);
    MatchInfoDef info;
    info.matchType = MatchTypeSingle;
    // Both are queued before the one frame, so they choose in the same frame. Red has three
    // pieces. Blue has two, but yellow only one in reach because of the honey, so the second
    // choice is blue.
    for (const int column : {6, 8})
        control->tryMakePiecesMatch(at(column, 0), info);
    frame();
    EXPECT_TRUE(pool->colorAimedFlags[PiecesRed]) << "three of them";
    EXPECT_TRUE(pool->colorAimedFlags[PiecesBlue]) << "two of them";
    expectSound();
    EXPECT_EQ(std::ranges::count(pool->colorAimedFlags, true), 0);
    std::set<int> left;
    for (int column = 0; column < 9; ++column)
        for (int row = 0; row < 9; ++row)
            if (at(column, row)) left.insert(at(column, row)->getPiecesType());
    EXPECT_EQ(left, (std::set<int>{PiecesYellow, PiecesOrange}));
}

TEST_F(StrikesTest, aimedPiecesMayMatchByThemselves) {
    draw({"11211", "34134", "43543"});
    addPieces(8, 8, PiecesColourless, EffectColor);
    MatchInfoDef info;
    control->tryMakePiecesMatch(at(8, 8), info);
    // Red leads with five pieces against four each of kinds 3 and 4, so this frame aims at red
    // before the swap below.
    frame();
    // What was swapped into the row only now: the reds are held, so they must wait for the combine frame.
    pool->performSwap(at(2, 2), at(2, 1));
    run(0.2f);
    EXPECT_EQ(at(2, 2)->getMatchState(), MatchStateNone);
    run(0.6f);
    ASSERT_NE(at(2, 2), nullptr);
    expectSound();
    int specials = 0;
    // Only row 2 is searched, so the colour piece at (8, 8) cannot be counted as the new one.
    for (int column = 0; column < 5; ++column)
        if (const Pieces* piece = at(column, 2)) specials += piece->getPiecesEffectType() == EffectColor;
    EXPECT_EQ(specials, 1) << "the row of five made one";
}

TEST_F(StrikesTest, aPlainPieceWhoseColorIsTakenStaysInPlay) {
    startFilled();
    // Taken before the replacement, which touches only (4, 4), so the pointer can show later that
    // this very piece survived.
    Pieces* plain = at(5, 4);
    // The driver leaves the swap without a colour when another colour effect already aims at it.
    control->increaseEffectSwapWaitMatch(
        std::make_unique<MatchSwap>(replace(4, 4, PiecesColourless, EffectColor), plain));
    expectSound();
    EXPECT_EQ(at(5, 4), plain);
    EXPECT_EQ(at(4, 4), nullptr);
}

TEST_F(StrikesTest, aJellyBurstClearsTheZoneButItsOwnKind) {
    GameDirector::getInstance()->createControlWithElement(EleJellyCake);
    startFilled();
    // Each anchor is the upper left cell of a two by two block: (2, 5) covers columns 2 and 3 in
    // rows 5 and 4. No pieces are left there, so the picture has dots in both blocks, and the
    // state of the second cake needs its own check.
    const std::pair<int, int> anchors[] = {{2, 5}, {6, 1}};
    for (const auto& [column, row] : anchors) {
        for (const CoordinateInt& part : {CoordinateInt{0, 0}, {1, 0}, {1, -1}, {0, -1}})
            pool->deletePieces(at(column + part.column, row + part.row));
        addElement(column, row, EleJellyCake);
    }
    auto* cake = static_cast<ItemJellyCake*>(pool->getItems(2, 5)->getPiecesOrderItem());
    control->increaseDelayMatch(std::make_unique<JellyCakeBombMatchDelay>(2, 5, cake, 0.0f));
    run(1);
    const Picture all{"xxxxxxxxx", "xxxxxxxxx", "xxxxxxxxx", "xx..xxxxx", "xx..xxxxx",
                      "xxxxxxxxx", "xxxxxxxxx", "xxxxxx..x", "xxxxxx..x"};
    EXPECT_EQ(hit, all);
    EXPECT_EQ(pool->getItems(6, 1)->getPiecesOrderItem()->getMatchRecoverState(), MatchRecoverNone);
}

TEST_F(StrikesTest, aSpecialTappedTwiceFires) {
    startFilled();
    Pieces* line = replace(4, 4, PiecesRed, EffectHorizontal);
    EXPECT_FALSE(control->tryClickEffectPiecesMatch(line)) << "only where specials have no colour";
    // This does not leak into other tests, as the fixture's constructor loads the shipped tuning
    // again.
    Cof_EffectWithColor = 2;
    EXPECT_FALSE(control->tryClickEffectPiecesMatch(at(0, 0)));
    EXPECT_FALSE(control->tryClickEffectPiecesMatch(replace(8, 8, PiecesColourless, EffectColor)));
    EXPECT_TRUE(control->tryClickEffectPiecesMatch(line));
    EXPECT_FALSE(control->tryClickEffectPiecesMatch(line)) << "it waits already";
    expectSound();
    // The tapped piece is matched too, so column 4 is marked, unlike in the lines started directly
    // from the match control.
    EXPECT_EQ(hit[4], "xxxxxxxxx");
}

} // namespace
