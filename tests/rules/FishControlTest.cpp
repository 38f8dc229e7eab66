/*
 * Tests how a fish picks the cell it flies to and how that cell is kept for it. find() runs one
 * search on the present board and returns the cell, the mission it serves and the number of random
 * draws, which the set-ups arrange so that one answer is right. Other tests keep one FishControl
 * across several searches, because fixed targets are used up and reservations last from one fish
 * to the next. Reservations are states in the pool and end by the clock of the task control, which
 * a test has to advance itself.
 */
#include "board/match/FishControl.h"
#include "base/random.h"
#include "board/match/RoundControls.h"
#include "board_kit.h"

#include <functional>
#include <set>
#include <utility>

namespace {

class FishControlTest : public EngineTest {
protected:
    struct Found {
        CoordinateInt cell;
        MissionTypeEnum mission;
        int draws; // taken from the board's stream
    };

    // What a fish without a cell of its own finds on this board.
    Found find(FishFlyInfo flight = {}, const std::vector<CoordinateInt>& exclusions = {}) {
        pool->setTotalMoveLine();
        FishControl fish(pool.get());
        // The search writes its answer into flight, which is a copy, so nothing of it reaches the
        // caller except through Found.
        const int draws = stepsOf([&] { fish.findTargetPos(flight, exclusions); }, 7);
        return {{flight.targetColumn, flight.targetRow}, flight.missionType, draws};
    }

    void ask(MissionTypeEnum mission, int count = 1) {
        pool->missionTargets[mission] = count;
        pool->missionCollected[mission] = 0;
    }
};

// On each board one cell is the answer, whatever is drawn. The number of draws is part of the rule: it
// decides everything that is drawn later in the game.
TEST_F(FishControlTest, eachAimFindsItsCell) {
    struct Case {
        const char* what;
        std::function<void()> setUp;
        CoordinateInt cell;
        MissionTypeEnum mission;
        int draws;
    };
    const Case cases[] = {
        {"the last ice cake",
         [&] {
             ask(MissionIceCake);
             addElement(4, 4, EleIceCake);
         },
         {4, 4},
         MissionIceCake,
         1},
        {"a mission that is done counts for nothing",
         [&] {
             ask(MissionHardStone);
             pool->missionCollected[MissionHardStone] = 1;
             addElement(1, 1, EleHardStone);
         },
         {1, 1},
         MissionNone,
         2},
        {"chocolate of either kind",
         [&] {
             ask(MissionChocolate);
             addElement(3, 3, EleWhiteChoc);
         },
         {3, 3},
         MissionChocolate,
         2},
        {"an egg where no yellow piece is left",
         [&] {
             ask(MissionYellow);
             // The yellow piece is a gift and is passed over, so the search turns to the egg.
             addPieces(5, 5, PiecesYellow, EffectGift);
             addElement(6, 6, EleEgg, 3);
         },
         {6, 6},
         MissionYellow,
         1},
        {"the ice that hides a bear",
         [&] {
             ask(MissionBearBottomIce);
             // The bear is placed at (2, 5) but also lies under (2, 4). The ice cake on that
             // second cell is what hides it.
             addElement(2, 5, EleBearBottomIce, 1, 1);
             addElement(2, 4, EleIceCake);
         },
         {2, 4},
         MissionBearBottomIce,
         1},
        {"honey with a bear in it",
         [&] {
             ask(MissionBearInHoney);
             addElement(1, 1, EleBearInHoney);
             addElement(2, 2, EleBearInHoney);
             addElement(2, 2, EleHoney);
         },
         {2, 2},
         MissionBearInHoney,
         1},
        {"coins on a coin level",
         [&] {
             pool->setCoinLevel(true);
             ask(MissionRed);
             // The coin is chosen although a red piece is asked for and lies on the board.
             addPieces(1, 1, PiecesRed);
             addPieces(2, 2, PiecesCoin);
         },
         {2, 2},
         MissionCoin,
         1},
        {"a collectable under a cover",
         [&] {
             ask(MissionCollectA);
             addPieces(3, 5, PiecesCollectA);
             addElement(3, 5, EleVine);
         },
         {3, 5},
         MissionCollectA,
         1},
        {"the obstacle below a collectable before other pieces",
         [&] {
             ask(MissionCollectA);
             // The text runs from the top, so the dot is (0, 1), which the lollipop then fills.
             // The pieces marked 1 above it lie nearer to the top piece, yet the obstacle is
             // chosen.
             draw({"8", "1", "1", ".", "1"});
             addPieces(0, 1, PiecesLollipop);
         },
         {0, 1},
         MissionCollectA,
         2},
        {"a collectable at the end of its way, with nothing to slide to",
         [&] {
             ask(MissionCollectB);
             addPieces(3, 0, PiecesCollectB);
             addPieces(8, 8, PiecesRed);
         },
         {8, 8},
         MissionNone,
         // The collectable, its slides, both empty lists, no obstacle kind, the whole board.
         6},
        {"what a curtain collects, but not from under it",
         [&] {
             // The curtain spans (0, 8) to (1, 7), which rules out the red piece in its corner.
             // The other red one comes before the snow cake, which no mission asks for.
             addCurtain(0, 8, 2, 2, PiecesRed, 3);
             addPieces(0, 8, PiecesRed);
             addPieces(4, 4, PiecesRed);
             addElement(1, 1, EleSnowCake);
         },
         {4, 4},
         MissionNone,
         1},
        {"a part of a potion that still has its colour",
         [&] {
             ask(MissionPotion);
             // Red is the third colour. The first two belong to (3, 3) and (4, 3), so the third is
             // the left part of the lower row.
             addElement(3, 3, ElePotion, 1, PiecesColourless, PiecesColourless, PiecesRed, PiecesColourless);
         },
         {3, 2}, // colours go along the upper row, then along the lower one
         MissionPotion,
         1},
        {"any cell without an item in place of the piece",
         [&] {
             for (int column = 0; column < 9; ++column)
                 for (int row = 0; row < 9; ++row)
                     if (column != 7 || row != 2) pool->removeTile(column, row);
         },
         {7, 2},
         MissionNone,
         3},
        {"nowhere",
         [&] {
             for (int column = 0; column < 9; ++column)
                 for (int row = 0; row < 9; ++row)
                     pool->removeTile(column, row);
         },
         NoCell, MissionNone, 3},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        startOver();
        each.setUp();
        const Found found = find();
        EXPECT_EQ(found.cell, each.cell);
        EXPECT_EQ(found.mission, each.mission);
        EXPECT_EQ(found.draws, each.draws);
    }
}

TEST_F(FishControlTest, whatGivesNothingIsNoAim) {
    for (const auto& [mission, element, level] : {std::tuple{MissionCat, EleCatNest, 1},
                                                  {MissionBearInHoney, EleBearInHoney, 1},
                                                  {MissionYellow, EleEgg, 3}}) {
        SCOPED_TRACE(element);
        startOver();
        ask(mission);
        auto* item = addElement(4, 4, element, level);
        // The nest at level 1 and the bear without honey are no aims as they stand. The egg is
        // one, as an earlier case shows, until it is frozen.
        if (element == EleEgg) static_cast<ItemEgg*>(item)->setFreezeRound(1);
        EXPECT_EQ(find().mission, MissionNone);
    }
    // Not even when any cell would do.
    for (const MyElement element : {EleChocMachine, EleMagicBox, EleRocketShell, EleMushroom}) {
        SCOPED_TRACE(element);
        startOver();
        // A whole row of the element and a collectable in the bottom row are there to be found,
        // and the search must pass over them all for the red piece.
        for (int column = 0; column < 9; ++column)
            addElement(column, 4, element);
        addPieces(4, 0, PiecesCollectA);
        addPieces(7, 7, PiecesRed);
        EXPECT_EQ(find().cell, (CoordinateInt{7, 7}));
    }
}

TEST_F(FishControlTest, jamIsCarriedOnlyByAFishThatHasSome) {
    ask(MissionJam, 5);
    for (int column = 0; column < 9; ++column)
        for (int row = 0; row < 9; ++row) {
            addPieces(column, row, column == 8 && row > 6 ? PiecesLollipop : PiecesRed);
            // Three cells stay without jam: a red piece at (8, 6) and lollipops at (8, 7) and (8,
            // 8). Once (8, 6) and (8, 8) are excluded, (8, 7) is what remains.
            if (column < 8 || row < 6) addElement(column, row, EleJam);
        }
    EXPECT_NE(find().mission, MissionJam);
    const Found found = find({.fromJam = true});
    EXPECT_EQ(found.cell, (CoordinateInt{8, 6})) << "the only cell that can take jam";
    EXPECT_EQ(found.mission, MissionJam);
    EXPECT_EQ(find({.fromJam = true}, {{8, 6}, {8, 8}}).cell, (CoordinateInt{8, 7})) << "else one that can't";
}

TEST_F(FishControlTest, moreUrgentMissionsComeFirst) {
    ask(MissionRed);
    ask(MissionSnowCake);
    ask(MissionLamp);
    addPieces(0, 0, PiecesRed);
    addElement(1, 1, EleSnowCake);
    addElement(2, 2, EleLamp);
    pool->setTotalMoveLine();
    std::set<MissionTypeEnum> seen;
    FishControl fish(pool.get());
    // Twenty seeds give both missions of equal rank the chance to be drawn, while the red one must
    // not turn up once. Each search gets a new flight, so no answer is carried into the next.
    for (uint32_t seed = 0; seed < 20; ++seed) {
        engine::Random::seed(seed);
        FishFlyInfo flight;
        fish.findTargetPos(flight, {});
        seen.insert(flight.missionType);
    }
    EXPECT_EQ(seen, (std::set{MissionSnowCake, MissionLamp})) << "equals in any order, the colour after them";

    // The same board now gives the colour, since the highest priority goes before the usual ranks.
    pool->setMissionMaxPriority(MissionRed);
    EXPECT_EQ(find().mission, MissionRed);
}

TEST_F(FishControlTest, aLevelSendsAFishToItsFixedCellOnce) {
    const Pieces* fish = addPieces(1, 1, PiecesRed, EffectFish);
    const Pieces* astray = addPieces(2, 1, PiecesRed, EffectFish);
    const Pieces* plain = addPieces(3, 1, PiecesRed);
    addElement(8, 8, EleSnowCake);
    const auto code = [](int column, int row) { return MatchDataPool::getEncodeColumnRow(column, row); };
    // The first entry is a good one. The second leads to column 9, while the columns run from 0 to
    // 8, and the third starts from a piece that is no fish.
    pool->fishFixedTargets = {
        {code(1, 1), code(5, 5)}, {code(2, 1), code(9, 3)}, {code(3, 1), code(5, 5)}, {-5, 900}};
    FishControl control(pool.get());
    // Pieces and fixed targets are in place before this call. The searches below name a fish by
    // its id and not by its cell.
    control.readyAfterInitChessBoard();
    const auto targetOf = [&](const Pieces* piece) {
        FishFlyInfo flight{.piecesID = static_cast<int64_t>(piece->getObjUUID())};
        // (5, 5) is excluded, and still the first search returns it, so a fixed target overrides
        // the exclusions. The second search for the same fish finds it used up and goes to the
        // snow cake.
        control.findTargetPos(flight, {{5, 5}});
        return CoordinateInt{flight.targetColumn, flight.targetRow};
    };
    const CoordinateInt snow{8, 8};
    EXPECT_EQ(targetOf(fish), (CoordinateInt{5, 5}));
    EXPECT_EQ(targetOf(fish), snow);
    EXPECT_EQ(targetOf(astray), snow) << "its cell lies off the board";
    EXPECT_EQ(targetOf(plain), snow);
}

TEST_F(FishControlTest, targetsAreReservedUntilTheFishLands) {
    auto& fish = *control->getFishControl();
    const auto isReserved = [&](int column, int row) {
        return pool->getExistStateAtColumnRow(column, row, StateStrikeTarget);
    };
    addElement(0, 8, EleJellyCake);
    addElement(3, 8, EleSafeBox, 5);
    fish.strikeTargetPos(1, 8, 0.6f);
    // The safe box placed at (3, 8) covers two by two cells, and a strike at (4, 7) reserves all
    // four of them.
    fish.strikeTargetPos(4, 7, 0.6f);
    EXPECT_TRUE(isReserved(1, 8));
    EXPECT_FALSE(isReserved(0, 8)) << "each part of a jelly cake takes its own hits";
    for (const auto& [column, row] : {CoordinateInt{3, 8}, {4, 8}, {3, 7}, {4, 7}})
        EXPECT_TRUE(isReserved(column, row));

    TaskControl* tasks = GameDirector::getInstance()->getTaskControl();
    tasks->update(0.5f);
    EXPECT_TRUE(isReserved(3, 8));
    // 0.5 and 0.2 make 0.7 seconds, past the 0.6 given to strikeTargetPos. The task frees the
    // other three cells of the box but leaves the struck one.
    tasks->update(0.2f);
    EXPECT_FALSE(isReserved(3, 8) || isReserved(4, 8) || isReserved(3, 7));
    EXPECT_TRUE(isReserved(4, 7)) << "given back by the one that strikes it";

    // With every cell taken, fish double up.
    startOver();
    addPieces(2, 2, PiecesRed);
    // The first pass reserves the cell of the only piece, and the second must return it again
    // instead of finding nothing.
    for (int i = 0; i < 2; ++i) {
        FishFlyInfo flight;
        fish.findTargetPos(flight, {});
        EXPECT_EQ((CoordinateInt{flight.targetColumn, flight.targetRow}), (CoordinateInt{2, 2}));
        fish.strikeTargetPos(2, 2, 0.6f);
    }
}

} // namespace
