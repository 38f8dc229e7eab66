/*
 * Checks how points and mission progress are worked out, by calling the two controls directly on
 * pieces, chains and items laid out by hand. The controls write their results into the pool they
 * share with the test, and the tests read them there: the score, the score and mission records,
 * the collected numbers and the statistics. Since that pool lasts for a whole test, the tables of
 * cases have to clear pieces, items and records before the next case starts.
 */
#include "board_kit.h"
#include "level/MissionControl.h"
#include "level/ScoreControl.h"

namespace {

// Scores and missions on a bare board: no level, no driver.
class BareBoard : public BoardTest {
protected:
    // Points of the last operation.
    int points() {
        // Reading sets the score back to 0, so this may be called once for each operation; a
        // second call would answer 0.
        const int gained = pool->getCurrentScore();
        pool->setCurrentScore(0);
        return gained;
    }

    // Both controls point to the pool of the base class, which is built before these fields and
    // destroyed after them.
    CommonScoreControl score{pool.get()};
    MissionControl missions{pool.get()};
};

MatchInfoDef hitBy(MatchTypeEnum type, MatchWayEnum way = MatchWayNormal,
                   EffectSwapEnum swap = EffectSwapNone) {
    MatchInfoDef hit;
    hit.matchType = type;
    hit.matchWay = way;
    hit.effectSwapType = swap;
    return hit;
}

TEST_F(BareBoard, ChainsScoreByLengthTurnAndSpecials) {
    struct Case {
        int length;
        PiecesEffectType created;
        PiecesEffectType carried;
        int matchCount;
        int points;
    };
    // The match count multiplies a chain: three plain pieces give 30 at count 1 and 90 at count 3.
    // Five with a new colour special give 70, so 140 at count 2. The 290 fits 250 for the carried
    // bomb, its points in the next test, plus 2 times 20 for the two plain pieces; the bomb's part
    // is not multiplied.
    const Case cases[] = {
        {3, EffectNone, EffectNone, 1, 30},     {3, EffectNone, EffectNone, 3, 90},
        {4, EffectVertical, EffectNone, 1, 50}, {5, EffectColor, EffectNone, 2, 140},
        {3, EffectNone, EffectBomb, 2, 290},
    };
    for (const Case& one : cases) {
        MatchChain chain;
        for (int i = 0; i < one.length; ++i)
            chain.addPieces(addPieces(i, 0, PiecesRed, i == 1 ? one.carried : EffectNone));
        if (one.created != EffectNone) {
            // The new special is one of the chain's own pieces, changed after it was added, so the
            // chain keeps its length.
            chain.getPiecesList()[0]->changePiecesEffect(one.created);
            chain.setCombineEffectPieces(chain.getPiecesList()[0]);
        }
        score.normalMatchGetScore(one.matchCount, &chain, {});
        EXPECT_EQ(points(), one.points) << one.length << " pieces, chain " << one.matchCount;
        // Goes through a copy of the list, so the loop stays valid even if deleting a piece
        // changes the chain.
        for (Pieces* used : std::vector(chain.getPiecesList()))
            pool->deletePieces(used);
    }
}

TEST_F(BareBoard, HitsScoreByWhatMadeThem) {
    struct Case {
        PiecesType kind;
        PiecesEffectType effect;
        MatchInfoDef hit;
        int points;
    };
    // The same bomb gives 20 for a plain red piece, 250 for one that carries a bomb and 0 for a
    // fish. What made the hit matters too: a plain red piece is worth 15 to a line, 10 to a cross
    // and 35 to a bomb swapped with a line.
    const Case cases[] = {
        {PiecesRed, EffectNone, hitBy(MatchTypeBomb), 20},
        {PiecesRed, EffectNone, hitBy(MatchTypeHorizontal), 15},
        {PiecesRed, EffectNone, hitBy(MatchTypeHorizontal, MatchWayCross), 10},
        {PiecesRed, EffectNone, hitBy(MatchTypeNormal), 0},             // scored with its chain
        {PiecesRed, EffectBomb, hitBy(MatchTypeSwap, MatchWaySwap), 0}, // scored with the swap
        {PiecesRed, EffectBomb, hitBy(MatchTypeBomb), 250},
        {PiecesRed, EffectFish, hitBy(MatchTypeBomb), 0},
        {PiecesRed, EffectNone, hitBy(MatchTypeHorizontal, MatchWayNormal, EffectSwapBombWithLine), 35},
        {PiecesWalnut, EffectNone, hitBy(MatchTypeColor), 250},
        {PiecesCollectA, EffectNone, hitBy(MatchTypeBomb), 10000},
    };
    for (const Case& one : cases) {
        Pieces* struck = addPieces(4, 4, one.kind, one.effect);
        score.singlePiecesMatchGetScore(one.hit, struck);
        EXPECT_EQ(points(), one.points)
            << one.kind << " with " << one.effect << " hit by " << one.hit.matchType;
        pool->deletePieces(struck);
    }
    score.itemMatchGetScore(hitBy(MatchTypeBomb), addElement(1, 1, EleIceCake, 2), 1, 1, 2);
    EXPECT_EQ(points(), 2 * 2 * Cof_Score_ItemIceCake);
    // Never more for the hit.
    score.itemMatchGetScore(hitBy(MatchTypeBomb), addElement(2, 1, EleEgg, 3), 2, 1, 1);
    // Neither the egg's level of 3 nor the bomb multiplies its score.
    EXPECT_EQ(points(), Cof_Score_ItemEgg);
    // Only when it is broken.
    score.itemMatchGetScore(hitBy(MatchTypeBomb), addElement(3, 1, EleLamp, 2), 3, 1, 1);
    EXPECT_EQ(points(), 0);
}

TEST_F(BareBoard, ASwapOfSpecialsIsShownAtItsLeftPiece) {
    Pieces* first = addPieces(5, 2, PiecesRed, EffectColor);
    Pieces* second = addPieces(4, 2, PiecesBlue, EffectColor);
    // The right piece is passed first, so a record that just took the first argument would show
    // column 5.
    score.swapEffectGetScore(EffectSwapColorWithColor, first, second);
    EXPECT_EQ(points(), 5000);
    // Stops the test if there is no record, because the next line reads the first one.
    ASSERT_EQ(pool->scoreRecords.size(), 1u);
    EXPECT_EQ(pool->scoreRecords[0].column, 4);
}

TEST_F(BareBoard, ProgressStopsAtTheTargetAndStatisticsGoOn) {
    pool->missionTargets = {{MissionRed, 10}, {MissionLine, 5}};
    // Red lacks just 1 of its 10, so no more than 1 may be counted, even with the double box on
    // the piece's cell.
    pool->missionCollected = {{MissionRed, 9}, {MissionLine, 0}};
    addElement(3, 3, EleDoubleBox, 1);
    Pieces* red = addPieces(3, 3, PiecesRed, EffectHorizontal);

    EXPECT_TRUE(missions.completeNormalPiecesCollectMission(red, nullptr, MatchWayNormal));
    ASSERT_EQ(pool->missionRecords.size(), 2u); // the colour, then the line
    EXPECT_EQ(pool->missionRecords[0].units[0].count, 1);
    EXPECT_EQ(pool->missionRecords[1].units[0].missionType, MissionLine);
    // A target that is reached is not reported at once: the time Cof_CompleteMissionDefault has to
    // pass in update() first. The answer then becomes true although the line mission is still
    // short of its 5.
    EXPECT_FALSE(missions.handleComplete());
    missions.update(Cof_CompleteMissionDefault);
    EXPECT_TRUE(missions.handleComplete());

    // With red at its target the call answers false and the collected number stays at 10, while
    // the statistic still rises from 1 to 2.
    EXPECT_FALSE(missions.completeNormalPiecesCollectMission(red, nullptr, MatchWayNormal));
    EXPECT_EQ(pool->missionCollected[MissionRed], 10);
    EXPECT_EQ(pool->statistics[StatisticRed], 2);

    red->changePiecesEffect(EffectGift); // what is in the box counts, not the box
    missions.completeNormalPiecesCollectMission(red, nullptr, MatchWayNormal);
    EXPECT_EQ(pool->statistics[StatisticRed], 2);
}

TEST_F(BareBoard, UnitsOfAChainFlyFromItsSpecial) {
    // A target of 10 leaves room for all units, so the limit can't hide a wrong count.
    pool->missionTargets = {{MissionRed, 10}};
    MatchChain chain;
    for (int column = 0; column < 4; ++column)
        chain.addPieces(addPieces(column, 0, PiecesRed));
    // One of the four pieces resisted, so three units are left. They all start from column 2,
    // where the special is, and not from their own columns.
    chain.getPiecesList()[3]->setChainMatchBeResist(true);
    chain.setCombineEffectPieces(chain.getPiecesList()[2]);
    missions.completeNormalPiecesCollectMissionWithChain(&chain);
    ASSERT_EQ(pool->missionRecords.size(), 1u);
    EXPECT_TRUE(pool->missionRecords[0].fromSpecial);
    ASSERT_EQ(pool->missionRecords[0].units.size(), 3u);
    for (const MissionUnit& unit : pool->missionRecords[0].units)
        EXPECT_EQ(unit.column, 2);
}

TEST_F(BareBoard, ItemsCountWithTheirLastLevel) {
    struct Case {
        MyElement element;
        int level;
        MissionTypeEnum mission; // that it counts for, if any
        int option = 0;
    };
    // The level is the one left after the hit. A snow cake counts at 0 and not at 1, but chocolate
    // counts at 1 already, and a fly counts at 2 and at 1, each time for another mission.
    const Case cases[] = {
        {EleSnowCake, 1, MissionNone},
        {EleSnowCake, 0, MissionSnowCake},
        {EleChocolate, 1, MissionChocolate},
        {EleWhiteChoc, 1, MissionNone},
        {EleWhiteChoc, 0, MissionChocolate},
        {EleFly, 2, MissionFlyLevel2},
        {EleFly, 1, MissionFly},
        {EleColourStone, 0, MissionColourStone, 3},
    };
    for (const Case& one : cases) {
        // Every mission in the range is open with a target of 1, so an item that counted for a
        // wrong one would leave a record too. This relies on the numbers from MissionRed to
        // MissionCoin.
        for (int mission = MissionRed; mission <= MissionCoin; ++mission) {
            pool->missionTargets[mission] = 1;
            pool->missionCollected[mission] = 0;
        }
        // Records pile up in the pool; without this the size checked below would include those of
        // earlier cases.
        pool->missionRecords.clear();
        ItemBase* struck = addElement(4, 4, one.element, one.level, one.option);
        missions.completeItemMatchMission(struck, 4, 4);
        ASSERT_EQ(pool->missionRecords.size(), one.mission == MissionNone ? 0u : 1u) << one.element;
        if (one.mission != MissionNone) {
            EXPECT_EQ(pool->missionRecords[0].units[0].missionType, one.mission);
            // The option is 3 for the colour stone and 0 for the rest, and it has to reach the
            // record unchanged.
            EXPECT_EQ(pool->missionRecords[0].units[0].extra1, one.option);
        }
        pool->deleteItem(struck);
    }
}

} // namespace
