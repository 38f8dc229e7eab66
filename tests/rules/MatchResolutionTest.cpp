/*
 * Lets the round control resolve matches on small boards and checks what becomes of the matched
 * pieces, of what covers or adjoins them, and of score and messages. Most tests set up a board,
 * advance it with frame() or run(), and read the result from the pool. Others pass a single hit
 * straight to tryMakePiecesMatch, where the answer can be read before any frame. Tests with
 * several boards call startOver() in between, and pointers taken before it belong to the old
 * board.
 */
#include "board/match/RoundControls.h"
#include "board_kit.h"

#include <functional>

namespace {

class MatchResolutionTest : public EngineTest {
protected:
    // Fills in only type and way; the other fields keep their defaults. The way matters: later
    // tests show that MatchWayAuto gets past locks and covers that stop a normal hit.
    static MatchInfoDef hitBy(MatchTypeEnum type, MatchWayEnum way = MatchWayNormal) {
        MatchInfoDef info;
        info.matchType = type;
        info.matchWay = way;
        return info;
    }
};

TEST_F(MatchResolutionTest, eachShapeMakesItsSpecial) {
    struct Case {
        std::vector<std::string> board;
        PiecesEffectType effect;
    };
    const Case cases[] = {
        {{"111"}, EffectNone},
        {{"1111"}, EffectVertical},
        {{"1", "1", "1", "1"}, EffectHorizontal},
        {{"11111"}, EffectColor},
        {{"1..", "1..", "111"}, EffectBomb},
        {{"1....", "1....", "11111"}, EffectColor},
        {{"11", "11"}, EffectFish},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.board.front());
        // Needed for each case, or pieces left by the last shape could join the next one.
        startOver();
        draw(each.board);
        frame();
        int specials = 0;
        int left = 0;
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                if (const Pieces* piece = at(column, row); piece && piece->isMatchStateNone()) {
                    ++left;
                    // Adds 1 only if the piece has the expected effect and is still being
                    // combined, so a survivor of the wrong kind makes the two counts differ.
                    specials += piece->getPiecesEffectType() == each.effect && piece->getBeInCombining();
                }
        // The bool is 1 or 0: a plain run of three must leave nothing, and every other shape
        // exactly one piece.
        EXPECT_EQ(left, each.effect != EffectNone) << "all but the special are matched";
        EXPECT_EQ(specials, left);
    }
}

TEST_F(MatchResolutionTest, theSwappedPieceTakesTheSpecial) {
    draw({"1111"});
    addPieces(1, 1, PiecesLollipop, EffectNone, 2);
    control->setPiecesCombieFirst(at(2, 0));
    // Kept as a pointer to show later that the piece itself became the special and was not
    // replaced by a new one.
    const Pieces* swapped = at(2, 0);
    frame();
    EXPECT_EQ(swapped->getPiecesEffectType(), EffectVertical);
    // The mark is used up by the match, so it cannot draw the special of a later chain to this
    // piece.
    EXPECT_FALSE(swapped->getCombineFirst());
    EXPECT_EQ(at(1, 1)->getItemLevel(), 1) << "the obstacle beside the run loses a level";
    EXPECT_TRUE(pool->getHavePiecesObstacleMatched());

    // Long enough for the three matched pieces to be removed; only then may the control report
    // that it is complete.
    run(0.34f);
    for (const int column : {0, 1, 3})
        EXPECT_EQ(at(column, 0), nullptr);
    EXPECT_EQ(at(2, 0), swapped);
    EXPECT_TRUE(control->handleComplete());
}

TEST_F(MatchResolutionTest, inACascadeTheMovedPieceTakesIt) {
    draw({"1111"});
    // Two pieces of the run have just moved, but the one in column 1 is passed over because it
    // carries an effect, which leaves column 3.
    at(3, 0)->setMovedOverJust(true);
    at(1, 0)->setMovedOverJust(true);
    at(1, 0)->changePiecesEffect(EffectFish); // has an effect already
    frame();
    EXPECT_EQ(at(3, 0)->getPiecesEffectType(), EffectVertical);

    startOver();
    draw({"1111"});
    // Now all four carry an effect. No special is made, and none of the pieces is spared from the
    // match.
    for (int column = 0; column < 4; ++column)
        at(column, 0)->changePiecesEffect(EffectHorizontal);
    frame();
    for (int column = 0; column < 4; ++column)
        EXPECT_EQ(at(column, 0)->getMatchState(), MatchStateMatching) << "nobody can carry it";
}

TEST_F(MatchResolutionTest, withoutTheCombineProcessTheSpecialOutlivesItsChain) {
    Cof_NeedCombineProcess = false;
    draw({"1111"});
    auto* ice = addElement(1, 0, EleIceCake, 2);
    control->setPiecesCombieFirst(at(1, 0));
    frame();
    // With the combine process the special would still be combining after this frame. Without it
    // the piece is at rest at once, with its new effect.
    EXPECT_TRUE(at(1, 0)->isMatchStateNone());
    EXPECT_FALSE(at(1, 0)->getBeInCombining());
    EXPECT_EQ(at(1, 0)->getPiecesEffectType(), EffectVertical);
    EXPECT_EQ(ice->getItemLevel(), 1) << "what lies under the piece takes the hit all the same";
}

TEST_F(MatchResolutionTest, coversTakeTheHitOfAChain) {
    draw({"111"});
    for (int column = 0; column < 3; ++column)
        addElement(column, 0, EleVine, 2);
    // It lies beside the run, but keeps level 3: the vines take the hits, no piece is matched, and
    // so nothing reaches the neighbours.
    auto* snow = addElement(1, 1, EleSnowCake, 3);
    frame();
    for (int column = 0; column < 3; ++column) {
        EXPECT_TRUE(at(column, 0)->isMatchStateNone());
        // The vine is the top item of its cell; it goes from 2 to 1 and the piece below stays as
        // it was.
        EXPECT_EQ(pool->getItems(column, 0)->getTopOrderItem()->getItemLevel(), 1);
    }
    EXPECT_EQ(snow->getItemLevel(), 3);
}

TEST_F(MatchResolutionTest, chainsOfOneFrameCountOn) {
    draw({"222", "...", "111"});
    // Placed so that both runs touch it, the one in row 2 from above and the one in row 0 from
    // below. It still loses one level, from 5 to 4.
    auto* between = addElement(1, 1, EleSnowCake, 5);
    frame();
    EXPECT_EQ(control->getMatchBonus(), 2);
    EXPECT_EQ(between->getItemLevel(), 4) << "it still shows the hit of the first chain";
    // The bonus grows within the frame: the first chain counts 30 once, the second 30 twice, which
    // makes 90, plus one hit on the snow cake.
    EXPECT_EQ(pool->getCurrentScore(), 30 * 1 + 30 * 2 + Cof_Score_ItemSnowCake);
    // Two chains in one frame give one message, not two.
    EXPECT_EQ(countPosted(MsgTypePiecesNormalMatch), 1);
    frame();
    EXPECT_EQ(countPosted(MsgTypePiecesNormalMatch), 2) << "in every frame";
    control->prepareIntoNextTurn();
    EXPECT_EQ(control->getMatchBonus(), 0);
}

TEST_F(MatchResolutionTest, hitsOnSinglePieces) {
    Pieces* walnut = addPieces(0, 0, PiecesWalnut, EffectNone, 3);
    Pieces* gift = addPieces(2, 0, PiecesRed, EffectGift);
    Pieces* locked = addPieces(4, 0, PiecesRed);
    locked->increaseBeEffectMatchLock();

    control->tryMakePiecesMatch(walnut, hitBy(MatchTypeHorizontal));
    EXPECT_EQ(walnut->getItemLevel(), 2);
    EXPECT_TRUE(walnut->isMatchStateNone());
    // No frame has passed since the first hit, so the walnut is still recovering and this one is
    // lost: the level stays at 2, and the control is not complete either.
    control->tryMakePiecesMatch(walnut, hitBy(MatchTypeHorizontal));
    EXPECT_EQ(walnut->getItemLevel(), 2) << "it recovers first";
    EXPECT_FALSE(control->handleComplete());

    control->tryMakePiecesMatch(gift, hitBy(MatchTypeHorizontal));
    // A gift skips the matching state and is over at once. The next frame deletes it, so the local
    // pointer must not be used after that; the entry in giftPieces reads as null instead.
    EXPECT_EQ(gift->getMatchState(), MatchStateOver);
    ASSERT_EQ(pool->giftPieces.size(), 1u);
    frame();
    EXPECT_EQ(pool->giftPieces[0].get(), nullptr) << "the list must not hold on to a deleted piece";

    control->tryMakePiecesMatch(locked, hitBy(MatchTypeBomb));
    EXPECT_TRUE(locked->isMatchStateNone());
    // The lock turns away a normal bomb hit, but not an automatic one.
    control->tryMakePiecesMatch(locked, hitBy(MatchTypeBomb, MatchWayAuto));
    EXPECT_EQ(locked->getMatchState(), MatchStateMatching);
}

TEST_F(MatchResolutionTest, anAutomaticMatchGoesThroughTheCover) {
    Pieces* bomb = addPieces(3, 3, PiecesRed, EffectBomb);
    ItemBase* vine = addElement(3, 3, EleVine, 4);
    // The return value is what took the hit, here the vine and not the bomb below it.
    EXPECT_EQ(control->tryMakePiecesMatch(bomb, hitBy(MatchTypeBomb)), vine);
    EXPECT_TRUE(bomb->isMatchStateNone());
    // Gives the vine time to recover, as a hit that comes too early would not count.
    run(0.3f);
    EXPECT_EQ(vine->getItemLevel(), 3);
    // The normal hit took one level, from 4 to 3. The automatic one takes the remaining three
    // together and matches the bomb in the same call.
    control->tryMakePiecesMatch(bomb, hitBy(MatchTypeBomb, MatchWayAuto));
    EXPECT_EQ(vine->getItemLevel(), 0);
    EXPECT_EQ(bomb->getMatchState(), MatchStateMatching);
}

TEST_F(MatchResolutionTest, aTwoByTwoItemGoesAsOne) {
    auto* dish = addElement<ItemFruitDish>(3, 3, EleFruitDish);
    dish->setItemLevel(1);
    // The dish was added at (3, 3) and covers columns 3 and 4 of rows 3 and 2. The hit lands on
    // the opposite corner, and at level 1 it is the last one. The record is cleared at once, the
    // four cells only after the running time.
    control->itemIntoMatchStart(pool->getItems(4, 2)->getPiecesOrderItem(), hitBy(MatchTypeHorizontal));
    EXPECT_FALSE(pool->checkElementExistInRecord(EleFruitDish));
    run(0.6f);
    for (const CoordinateInt& cell : {CoordinateInt{3, 3}, {4, 3}, {4, 2}, {3, 2}})
        EXPECT_EQ(pool->getItems(cell.column, cell.row)->getPiecesOrderItem(), nullptr) << cell;
    EXPECT_TRUE(control->handleComplete());
}

TEST_F(MatchResolutionTest, besideAChain) {
    struct Case {
        const char* name;
        // A function rather than a block, because the block must be created after startOver() and
        // draw() have set up the board for its case.
        std::function<BlockBase*()> put; // above the middle of a red run
        int level;                       // after it
    };
    const Case cases[] = {
        {"lollipop", [&] { return addPieces(1, 1, PiecesLollipop, EffectNone, 3); }, 2},
        {"walnut", [&] { return addPieces(1, 1, PiecesWalnut, EffectNone, 3); }, 3},
        {"snow cake", [&] { return addElement(1, 1, EleSnowCake, 3); }, 2},
        {"stone of the colour", [&] { return addElement(1, 1, EleColourStone, 3, PiecesRed); }, 2},
        {"stone of another colour", [&] { return addElement(1, 1, EleColourStone, 3, PiecesBlue); }, 3},
        {"hard stone", [&] { return addElement(1, 1, EleHardStone, 3); }, 3},
        {"ice brick", [&] { return addElement(1, 1, EleIceBrick, 3); }, 2},
        {"large fly", [&] { return addElement(1, 1, EleFly, 2); }, 2},
        {"ice box", [&] { return addElement(1, 1, EleIceBox, 3); }, 3},
        {"snow cake behind a fence",
         [&] {
             addElement(1, 1, EleFence, 1, 2);
             pool->setExistFenceThisRound(true);
             // Returns the cake and not the fence, so the level compared is that of the block
             // behind it.
             return addElement(1, 1, EleSnowCake, 3);
         },
         3},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        startOver();
        draw({"111"});
        const BlockBase* block = each.put();
        frame();
        EXPECT_EQ(block->getItemLevel(), each.level);
        // One message for the fly and none for the others. The count must start from zero in every
        // case, or the ice box after the fly would still see 1.
        EXPECT_EQ(countPosted(MsgTypeFlyRoundHit), block->getElementType() == EleFly);
    }
}

TEST_F(MatchResolutionTest, besideAStrike) {
    struct Case {
        MatchTypeEnum strike;
        // A strike along a row breaks what is above the struck cell but not what is beside it in
        // the row; a strike along a column does the reverse. Fish and colour break both, a single
        // hit neither.
        bool above; // what is broken around the struck cell
        bool right;
        bool coin;
    };
    const Case cases[] = {
        {MatchTypeHorizontal, true, false, false}, {MatchTypeVertical, false, true, false},
        {MatchTypeFish, true, true, false},        {MatchTypeColor, true, true, true},
        {MatchTypeSingle, false, false, false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.strike);
        startOver();
        Pieces* struck = addPieces(4, 4, PiecesRed);
        const ItemBase* above = addElement(4, 5, EleChocolate, 2);
        const ItemBase* right = addElement(5, 4, EleChocolate, 2);
        // The coin lies directly below the struck piece, yet only the colour strike matches it.
        const Pieces* coin = addPieces(4, 3, PiecesCoin);
        const ItemBase* tagged = addElement(3, 4, EleChocolate, 2);
        // Must be set before the frame that works off the strike. It keeps the left neighbour at 2
        // even for the strikes that break the right one.
        control->setCBMatchTag(3, 4, CBMatchTagEffect); // struck itself in this frame
        control->tryMakePiecesMatch(struck, hitBy(each.strike));
        frame();
        EXPECT_EQ(above->getItemLevel(), each.above ? 1 : 2);
        EXPECT_EQ(right->getItemLevel(), each.right ? 1 : 2);
        EXPECT_EQ(!coin->isMatchStateNone(), each.coin);
        EXPECT_EQ(tagged->getItemLevel(), 2);
        EXPECT_FALSE(control->getCBMatchTagExist(3, 4, CBMatchTagEffect)) << "tags last one frame";
    }
}

TEST_F(MatchResolutionTest, theSpecialsLeftFireOneByOne) {
    pool->setMissionLimitType(MissionLimitSteps);
    pool->setRemainStep(2);
    EXPECT_TRUE(control->checkNeedIntoShowTime()) << "moves are left";
    // Moves left are reason enough for the show, but with no special on the board there is nothing
    // to start.
    EXPECT_FALSE(control->startMatchCouldAutoMatchPieces(true)) << "but no special";

    // Listed in the order of firing: the fish first although it is lowest, then the higher row,
    // and within row 5 the left one.
    const Pieces* order[] = {addPieces(5, 2, PiecesRed, EffectFish), addPieces(2, 8, PiecesRed, EffectBomb),
                             addPieces(1, 5, PiecesRed, EffectBomb),
                             addPieces(3, 5, PiecesRed, EffectHorizontal)};
    // By its place it would come before the bomb at (2, 8), but it is falling and is passed over
    // while others are ready.
    addPieces(0, 8, PiecesRed, EffectBomb)->setDropState(DropStateMoving);
    control->checkCouldAutoMatchPiecesIntoWait();
    ASSERT_TRUE(control->startMatchCouldAutoMatchPieces(true));
    for (const Pieces* piece : order) {
        EXPECT_TRUE(piece->isMatchStateNone());
        frame();
        EXPECT_EQ(piece->getMatchState(), MatchStateMatching);
        EXPECT_EQ(piece->getTag(), 0);
        // Skips the pause between two specials; otherwise the next frame would fire nothing.
        control->setAutoMatchTimeGap(0);
    }
    frame();
    // The gap is set again when a special fires, so a gap that stays 0 shows that nothing did.
    EXPECT_EQ(control->getAutoMatchTimeGap(), 0) << "the falling one is waited for";
    at(0, 8)->setDropState(DropStateNone);
    frame();
    EXPECT_EQ(control->getAutoMatchTimeGap(), Cof_AutoMatchTimeGap);
    EXPECT_EQ(at(0, 8)->getMatchState(), MatchStateMatching);
}

TEST_F(MatchResolutionTest, cellTasksWaitForTheirTime) {
    TaskControl tasks(pool.get());
    pool->increaseStateAtColumnRow(1, 1, StateStrikeTarget, 1);
    // The last argument true takes the state away, false puts it on. The times are exact binary
    // fractions, so two steps of 0.25 reach 0.5 without rounding.
    tasks.addTaskChangeState(0.25f, 1, 1, StateStrikeTarget, true);
    tasks.addTaskChangeState(0.5f, 2, 2, StateDropLocked, false);
    tasks.update(0.25f);
    EXPECT_FALSE(pool->getExistStateAtColumnRow(1, 1, StateStrikeTarget));
    EXPECT_FALSE(pool->getExistStateAtColumnRow(2, 2, StateDropLocked));
    // One task is done and the other still waits, so the control is not complete before the second
    // update.
    EXPECT_FALSE(tasks.handleComplete());
    tasks.update(0.25f);
    EXPECT_TRUE(pool->getExistStateAtColumnRow(2, 2, StateDropLocked));
    EXPECT_TRUE(tasks.handleComplete());
}

} // namespace
