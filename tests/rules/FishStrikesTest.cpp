/*
 * Follows fish from the strike to the landing on a board of 9 by 9 and checks what they clear,
 * carry and reserve. A test sets off a fish alone through strike() or with a second special piece
 * through swapSpecials(), lets time pass with run(), and reads the flights that receiveMsg()
 * keeps. Checks at set times tell the stages apart, from waiting and bursting to flying and
 * landing. expectRest() belongs at the end of a pass, since it moves the task clock ten seconds
 * on.
 */
#include "board/match/RoundControls.h"
#include "board_kit.h"

#include <set>
#include <utility>

namespace {

class FishStrikesTest : public EngineTest {
protected:
    Pieces* makeSpecial(int column, int row, PiecesEffectType effect) {
        at(column, row)->changePiecesEffect(effect);
        return at(column, row);
    }

    void strike(Pieces* piece) {
        MatchInfoDef info;
        info.matchWay = MatchWayHammer;
        control->tryMakePiecesMatch(piece, info);
    }

    // The first piece is the one that the player moved, and a combined fish starts from its cell.
    // The control takes ownership of the swap.
    void swapSpecials(Pieces* first, Pieces* second) {
        control->increaseEffectSwapWaitMatch(std::make_unique<MatchSwap>(first, second));
    }

    std::vector<CoordinateInt> emptyCells() const {
        std::vector<CoordinateInt> cells;
        // The cells are listed column by column and upwards within each, and an expected list must
        // keep to this order to compare equal.
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                if (!at(column, row)) cells.push_back({column, row});
        return cells;
    }

    void expectRest() {
        // Delayed tasks, such as the return of reserved cells, have to run out before the base
        // class checks that the board is at rest.
        GameDirector::getInstance()->getTaskControl()->update(10);
        EngineTest::expectRest();
    }

    void receiveMsg(int id, MsgBase* msg) override {
        EngineTest::receiveMsg(id, msg);
        // The next start message overwrites the flights, so they have to be read before another
        // fish sets off.
        if (id == MsgTypeFishStartFly) flights = static_cast<MsgFishStartFly*>(msg)->flights;
    }

    std::vector<FishFlyInfo> flights; // of the last fish
};

TEST_F(FishStrikesTest, aFishBurstsAroundItselfAndLandsWhereItHelps) {
    fill();
    pool->missionTargets[MissionSnowCake] = 1;
    pool->deletePieces(at(6, 6));
    addElement(6, 6, EleSnowCake);
    strike(makeSpecial(0, 0, EffectFish));
    run(0.1f);
    EXPECT_TRUE(pool->getExistStateAtColumnRow(6, 6, StateStrikeTarget));
    EXPECT_TRUE(pool->getExistStateAtColumnRow(1, 0, StateDropLocked));
    run(0.4f);
    // From the corner the burst reaches (0, 1) and (1, 0) but not the diagonal (1, 1). (6, 6) is
    // listed because the snow cake took the place of its piece.
    EXPECT_EQ(emptyCells(), (std::vector<CoordinateInt>{{0, 0}, {0, 1}, {1, 0}, {6, 6}}));
    EXPECT_TRUE(pool->getItems(6, 6)->isHavePiecesOrderItem()) << "the fish still flies";
    run(0.8f);
    EXPECT_FALSE(pool->getItems(6, 6)->isHavePiecesOrderItem());
    expectRest();
}

TEST_F(FishStrikesTest, aCombinedFishCarriesItsPartnersEffect) {
    struct Case {
        PiecesEffectType partner;
        MsgDispatchType message;
        MissionTypeEnum mission;
        CoordinateInt struck; // by what the fish carries, and by none of the others
    };
    const Case cases[] = {
        {EffectVertical, MsgTypeFishWithLineMatch, MissionFishWithLine, {6, 0}},
        {EffectHorizontal, MsgTypeFishWithLineMatch, MissionFishWithLine, {8, 6}},
        {EffectBomb, MsgTypeFishWithBombMatch, MissionFishWithBomb, {7, 7}},
    };
    for (const bool fishFirst : {true, false})
        for (const Case& each : cases) {
            SCOPED_TRACE(each.partner);
            startOver();
            fill();
            pool->missionTargets = {{MissionSnowCake, 1}, {each.mission, 1}};
            pool->missionCollected = {{MissionSnowCake, 0}, {each.mission, 0}};
            pool->deletePieces(at(6, 6));
            addElement(6, 6, EleSnowCake);
            Pieces* fish = makeSpecial(1, 1, EffectFish);
            Pieces* partner = makeSpecial(2, 1, each.partner);
            if (fishFirst)
                swapSpecials(fish, partner);
            else
                swapSpecials(partner, fish);
            run(0.3f);
            EXPECT_EQ(emptyCells(), (std::vector<CoordinateInt>{{6, 6}})) << "they wait";
            run(4);
            ASSERT_EQ(flights.size(), 1u);
            EXPECT_EQ(flights[0].originColumn, fishFirst ? 1 : 2) << "where the player moved the first piece";
            EXPECT_EQ(countPosted(each.message), 2);
            EXPECT_EQ(pool->missionCollected[each.mission], 1);
            // The partner's effect goes off at the target (6, 6). A vertical line clears (6, 0), a
            // horizontal one (8, 6) and a bomb (7, 7), and none of them reaches the cell of
            // another, so the one that is empty tells which effect was carried.
            for (const Case& other : cases)
                EXPECT_EQ(!at(other.struck.column, other.struck.row), other.partner == each.partner);
            expectRest();
        }
}

TEST_F(FishStrikesTest, doubleFishSendMoreToDifferentCells) {
    // A single fish becomes two when doubled, with or without a partner, but two fish combined
    // send 3 and, when doubled, 5.
    for (const auto& [partner, plain, doubled] : {std::tuple{EffectNone, 1u, 2u},
                                                  {EffectVertical, 1u, 2u},
                                                  {EffectBomb, 1u, 2u},
                                                  {EffectFish, 3u, 5u}})
        for (const bool isDouble : {false, true}) {
            SCOPED_TRACE(partner);
            startOver();
            fill();
            pool->setDoubleAmountFish(isDouble);
            Pieces* fish = makeSpecial(4, 4, EffectFish);
            if (partner == EffectNone)
                strike(fish);
            else
                swapSpecials(fish, makeSpecial(4, 5, partner));
            run(0.6f);
            std::set<std::pair<int, int>> cells;
            for (const FishFlyInfo& flight : flights)
                cells.emplace(flight.targetColumn, flight.targetRow);
            EXPECT_EQ(flights.size(), isDouble ? doubled : plain);
            EXPECT_EQ(cells.size(), flights.size());
            run(4);
            expectRest();
            if (partner == EffectFish) {
                // The burst empties the block of 3 by 3 around (4, 4), which includes the
                // partner's cell, and each landing empties one more: 9 + 3 = 12, or 9 + 5 = 14
                // when doubled.
                EXPECT_EQ(emptyCells().size(), 9 + flights.size()) << "all eight around it";
            }
        }
}

// A potion gives one level to each strike: every fish is one, and what a fish carries is part of its own.
TEST_F(FishStrikesTest, eachLandingIsAStrikeOfItsOwn) {
    const auto levelsLost = [&](PiecesEffectType partner) {
        startOver();
        // Doubling is on for the run without a partner, where two fish take two levels. With the
        // bomb one fish flies, and its landing and blast together take one.
        pool->setDoubleAmountFish(partner == EffectNone);
        pool->missionTargets[MissionPotion] = 1;
        const auto* potion = addElement(6, 6, ElePotion, 1, PiecesRed, PiecesYellow, PiecesBlue, PiecesGreen);
        Pieces* fish = addPieces(1, 1, PiecesRed, EffectFish);
        if (partner == EffectNone)
            strike(fish);
        else
            swapSpecials(fish, addPieces(2, 1, PiecesBlue, partner));
        run(4);
        expectRest();
        return 4 - potion->getItemLevel();
    };
    EXPECT_EQ(levelsLost(EffectNone), 2);
    EXPECT_EQ(levelsLost(EffectBomb), 1);
}

TEST_F(FishStrikesTest, aFishBringsItsJamAlong) {
    fill();
    addElement(4, 4, EleJam);
    pool->missionTargets[MissionJam] = 81;
    strike(makeSpecial(4, 4, EffectFish));
    run(2);
    ASSERT_EQ(flights.size(), 1u);
    EXPECT_TRUE(flights[0].fromJam);
    for (const CoordinateInt& cell :
         {CoordinateInt{4, 5}, {4, 3}, {3, 4}, {5, 4}, {flights[0].targetColumn, flights[0].targetRow}})
        EXPECT_TRUE(pool->getItems(cell.column, cell.row)->isHaveFixedItem(EleJam)) << cell;
    // The cell of the fish, its four neighbours and the target make 1 + 4 + 1 = 6.
    EXPECT_EQ(pool->getExistJamNum(), 6);
    expectRest();
}

// The two pieces of a combination stay on the board for half a second, open to whatever strikes there.
TEST_F(FishStrikesTest, aCombinationOutlivesItsPieces) {
    fill();
    Pieces* fish = makeSpecial(4, 4, EffectFish);
    Pieces* bomb = makeSpecial(4, 5, EffectBomb);
    swapSpecials(fish, bomb);
    frame();
    strike(fish);
    strike(bomb);
    // By now the struck pieces are gone, but neither strike has set off a fish or a bomb. The
    // combination still fires later, and just once.
    run(0.38f);
    EXPECT_EQ(at(4, 4), nullptr);
    EXPECT_EQ(countPosted(MsgTypeFishStartFly) + countPosted(MsgTypeBombMatch), 0);
    run(4);
    EXPECT_EQ(countPosted(MsgTypeFishStartFly), 1);
    EXPECT_EQ(countPosted(MsgTypeBombMatch), 1) << "the one that the fish carried";
    expectRest();
}

TEST_F(FishStrikesTest, aFishWithoutATargetStaysAway) {
    for (int column = 0; column < 9; ++column)
        for (int row = 0; row < 9; ++row)
            addElement(column, row, EleChocMachine);
    control->effectFishPiecesMatch(PiecesRed, 4, 4, 1);
    control->useRandomMatchProp();
    // With a machine in each cell neither call finds a target, so no flight is posted, and the
    // board must still come to rest without a landing.
    EXPECT_TRUE(flights.empty());
    run(1);
    expectRest();
}

} // namespace
