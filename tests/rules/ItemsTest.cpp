/*
 * Puts single items on a bare board and calls their own methods, without a driver or a running
 * level. Two tables cover the common part: how many hits an item takes and where it ends, and
 * which kinds of strike reach it. The other tests follow the items with rules of their own, such
 * as the potion's colours, the gaps kept by a creator of pieces, and the timers. As no frames run
 * here, the tests themselves do what would otherwise happen between two hits, such as ending the
 * recover phase or emptying a queue.
 */
#include "tests/rules/board_kit.h"

namespace {

// One row of the table: an item of the given level takes four hits of strength count. A count of
// 999 is more than any level here, so it shows whether a kind loses everything at once or limits
// what one hit can take.
struct Hits {
    const char* name;
    MyElement element;
    int level;
    int count;
    std::string accepted; // of four hits: x counted, . ignored
    int levelLeft;
    MatchState state;
};

// Four hits in a row, each after the recover phase of the last.
TEST_F(BoardTest, howEachKindTakesHits) {
    // The ice cake goes 3, 2, 1, 0 and ignores the fourth hit, while the hard stone falls from 3
    // to 0 in one. The egg loses one level a hit even at 999 and stops at 1, where it waits to
    // hatch. Jelly bomb and fruit dish count upwards, 1 to 4, and still accept hits at 4. Level 0
    // alone doesn't mean that an item is breaking: black sorbel and jelly cake reach it with
    // MatchStateNone.
    const Hits cases[] = {
        {"ice cake", EleIceCake, 3, 1, "xxx.", 0, MatchStateMatching},
        {"hard stone at once", EleHardStone, 3, 999, "x...", 0, MatchStateMatching},
        {"marshmallow net", EleMarshmallowNet, 4, 1, "x...", 0, MatchStateMatching},
        {"black sorbel", EleBlackSorbel, 2, 999, "xx..", 0, MatchStateNone},
        {"mushroom", EleMushroom, 3, 1, "xx..", 1, MatchStateNone},
        {"magic stone", EleMagicStone, 3, 999, "xxx.", 1, MatchStateNone},
        {"mail box", EleMailBox, 1, 999, "xxxx", 1, MatchStateNone},
        {"fly", EleFly, 1, 999, "x...", 0, MatchStateMatching},
        {"fly that splits", EleFly, 3, 1, "x...", 3, MatchStateNone},
        {"ice box", EleIceBox, 2, 1, "xx..", 0, MatchStateMatching},
        {"jelly cake", EleJellyCake, 9, 999, "xx..", 0, MatchStateNone},
        {"jelly bomb", EleJellyBomb, 1, 999, "xxxx", 4, MatchStateNone},
        {"fruit dish", EleFruitDish, 1, 999, "xxxx", 4, MatchStateNone},
        {"safe box", EleSafeBox, 2, 999, "xx..", 0, MatchStateMatching},
        {"potion", ElePotion, 1, 999, "xxxx", 0, MatchStateMatching},
        {"collection creator", EleCollectionCreator, 5, 999, "xxx.", 1, MatchStateNone},
        {"egg", EleEgg, 3, 999, "xxx.", 1, MatchStateNone},
        {"rocket shell", EleRocketShell, 2, 999, "xx..", 1, MatchStateNone},
        {"magic box", EleMagicBox, 1, 1, "x...", 1, MatchStateNone},
        {"popping sorbel", ElePoppingSorbel, 2, 1, "....", 0, MatchStateNone},
        {"lamp", EleLamp, 2, 1, "xx..", 0, MatchStateMatching},
        {"cat nest", EleCatNest, 2, 1, "xx..", 0, MatchStateMatching},
        {"bear under ice", EleBearBottomIce, 1, 1, "x...", 1, MatchStateNone},
        {"fence", EleFence, 2, 1, "xx..", 0, MatchStateMatching},
    };
    for (const Hits& hits : cases) {
        makeBoard(9, 9);
        auto* const item = addElement(4, 4, hits.element, hits.level, 1);
        std::string accepted;
        for (int i = 0; i < 4; ++i) {
            // Without hit info there is no source colour and no match id, and the items must cope
            // with that.
            accepted += item->itemMatchDecreaseLevel(hits.count, nullptr) ? 'x' : '.';
            // Without this the next hit would fall into the recover phase of the last, and the
            // table would measure that instead.
            item->setMatchRecoverState(MatchRecoverNone);
        }
        EXPECT_EQ(accepted, hits.accepted) << hits.name;
        EXPECT_EQ(item->getItemLevel(), hits.levelLeft) << hits.name;
        EXPECT_EQ(item->getMatchState(), hits.state) << hits.name;
    }
}

// The answers stand in the order of the calls in the loop below, x for yes. "x....xxx" for a fly
// of level 2 means that it is struck only on its own cell, stops jam, draws fish and travels with
// its piece.
struct Answers {
    MyElement element;
    int level;
    // Struck on its cell; by a red match beside it; by a red line, a red and a blue colour effect beside it;
    // stops jam; preferred by fish; travels with the piece.
    std::string answers;
};

TEST_F(BoardTest, whatReachesEachKind) {
    // The level can change an answer: fish prefer a mushroom of level 2 but not one of level 1,
    // which further hits can't lower.
    const Answers cases[] = {
        {EleIceCake, 1, "x......."},
        {EleSnowCake, 1, "xx.xxxx."},
        {EleColourStone, 1, "xx.x.xx."},
        {EleMagicStone, 1, "xx...x.."},
        {EleBearInHoney, 1, "........"},
        {EleBlackSorbel, 1, "xx.xxxx."},
        {EleHardStone, 1, "x....xx."},
        {EleMushroom, 1, "xxxxxx.."},
        {EleMushroom, 2, "xxxxxxx."},
        {EleMailBox, 1, "xx.xxxx."},
        {EleChocolate, 1, "xxxxxxx."},
        {EleChocMachine, 1, ".....x.."},
        {EleMarshmallowLump, 1, "x.....x."},
        {EleMarshmallowNet, 1, "x.....x."},
        {EleJam, 1, "........"},
        {EleVine, 1, "x.....x."},
        {EleFly, 1, "xx.xxxxx"},
        {EleFly, 2, "x....xxx"},
        {EleIceBrick, 1, "xx.xxxx."},
        {EleHoney, 1, "xxxxxxx."},
        {EleIceBox, 1, "x....xxx"},
        {EleJellyCake, 1, "xx.xxxx."},
        {EleFruitDish, 1, "xxxxxx.."},
        {EleJellyBomb, 1, "xx...x.."},
        {EleSafeBox, 1, "x....x.."},
        {ElePotion, 1, "xx.x.x.."},
        {EleCollectionCreator, 1, "xx...x.."},
        {EleEgg, 1, "xx.xxx.."},
        {EleBearBottomIce, 1, "........"},
        {EleMagicBox, 1, "xx...x.."},
        {ElePoppingSorbel, 1, "xx.xxx.."},
        {EleRocketShell, 1, "xx...x.."},
        {EleLamp, 1, "xx.xxxx."},
        {EleCatNest, 1, "xx.xxxx."},
        {EleCat, 1, "........"},
        {EleFence, 1, "........"},
        {EleTransBoard, 1, "........"},
        {ElePiecesCreate, 1, "........"},
    };
    for (const Answers& expected : cases) {
        makeBoard(9, 9);
        // The last argument gives the coloured kinds their colour. So the colour stone and the
        // potion answer to a red effect beside them and not to a blue one.
        const auto* const item = addElement(4, 4, expected.element, expected.level, PiecesRed);
        std::string answers;
        for (const bool answer :
             {item->itemNeedEffectMatch(), item->itemNeedPiecesRoundMatch(PiecesRed),
              item->itemNeedEffectRoundMatch(MatchTypeVertical, PiecesRed),
              item->itemNeedEffectRoundMatch(MatchTypeColor, PiecesRed),
              item->itemNeedEffectRoundMatch(MatchTypeColor, PiecesBlue), item->getBreakJamSpread(),
              item->isFishFirstMatchTarget(), item->isAttachPieces()})
            answers += answer ? 'x' : '.';
        EXPECT_EQ(answers, expected.answers) << "element " << expected.element << " level " << expected.level;
    }
}

TEST_F(BoardTest, aPotionLosesTheColorThatHitsIt) {
    // The level given is 1, but a potion counts the colours it has left, so it starts at 4. Its
    // four parts share one level and one list of colours.
    auto* const potion = addElement<ItemPotion>(4, 4, ElePotion, 1, 1, 2, 3, 4);
    auto* const corner3 = static_cast<ItemPotion*>(potion->getAllObject()[2]);
    // Yellow is entry 1 of the list, so this strike empties that entry, whichever part it hits.
    // The second call has the same EliminateMatchID and is refused, or a match that touches two
    // parts would cost two levels.
    MatchInfoDef hit{.sourcePiecesType = PiecesYellow, .EliminateMatchID = 90};
    EXPECT_TRUE(corner3->itemMatchDecreaseLevel(1, &hit));
    EXPECT_FALSE(potion->itemMatchDecreaseLevel(1, &hit)) << "one strike, one level";
    EXPECT_EQ(potion->getItemLevel(), 3);
    EXPECT_EQ(potion->getPotionTypeList(),
              (std::array{PiecesRed, PiecesColourless, PiecesOrange, PiecesBlue}));

    // A hit without a colour, through this part, takes entry 3, though the part is number 2 in
    // getAllObject. The two orders are not the same.
    hit = {.EliminateMatchID = 91};
    corner3->itemMatchDecreaseLevel(1, &hit);
    EXPECT_EQ(potion->getPotionTypeList(),
              (std::array{PiecesRed, PiecesColourless, PiecesOrange, PiecesColourless}));
    // Red and orange are left, at 0 and 2. The potion draws a start from 0 to 3 and goes on from
    // there to the next colour left, past the end to 0 again: 1 and 2 lead to entry 2, 3 and 0 to
    // entry 0. Setting the seed twice lets the test see the same draw beforehand.
    MatchDataPool::setChessBoardSeed(1);
    const int start = MatchDataPool::RandomInt(0, 3);
    MatchDataPool::setChessBoardSeed(1);
    hit = {.EliminateMatchID = 92};
    corner3->itemMatchDecreaseLevel(1, &hit);
    EXPECT_EQ(potion->getPotionTypeList()[start == 1 || start == 2 ? 2 : 0], PiecesColourless);
    // This is the fourth strike that counts, so the level goes from 1 to 0 and all four parts
    // break together.
    hit = {.sourcePiecesType = PiecesPurple, .EliminateMatchID = 93};
    EXPECT_TRUE(potion->itemMatchDecreaseLevel(1, &hit)) << "a colour that it has not costs a level too";
    for (const ItemMultiLink* part : potion->getAllObject())
        EXPECT_EQ(part->getMatchState(), MatchStateMatching);
}

TEST_F(BoardTest, aCreatorSpacesOutWhatIsRare) {
    // The level of a creator is a set of flags for what it may drop, not a strength.
    auto* const creator = addElement<ItemPiecesCreate>(4, 8, ElePiecesCreate, DropColors | DropCollectables);
    EXPECT_TRUE(creator->checkCreateElementAvailaable(EleCollectA));
    EXPECT_FALSE(creator->checkCreateElementAvailaable(EleWalnut));
    EXPECT_FALSE(creator->checkCreateElementAvailaable(EleChocolate));
    EXPECT_FALSE(creator->checkCreateElementOnly(EleRed));
    creator->increaseCreateEleCount(10);
    // The gap of 3 counts from this request, so the 10 made before it don't help: after 2 more it
    // is still too early, after the third it is time. The gap holds for collectables as a group,
    // as asking for A holds back B.
    creator->requestCreateElement(EleCollectA, 3);
    creator->requestCreateElement(EleWalnut, 0);
    creator->increaseCreateEleCount(2);
    EXPECT_FALSE(creator->checkCreateElementAvailaable(EleCollectB));
    creator->increaseCreateEleCount(1);
    EXPECT_TRUE(creator->checkCreateElementAvailaable(EleCollectB));
    EXPECT_FALSE(creator->checkCreateElementAvailaable(EleWalnut));
    // The new flags replace the old ones, so walnuts are now the only thing this creator can drop.
    creator->setItemLevel(DropWalnuts);
    EXPECT_TRUE(creator->checkCreateElementOnly(EleWalnut));
    EXPECT_FALSE(creator->checkDropAvailable(DropCollectables));
}

TEST_F(BoardTest, livingItemsKeepTheirOwnTime) {
    auto* const egg = addElement<ItemEgg>(0, 0, EleEgg, 1);
    egg->itemMatchDecreaseLevel(1, nullptr);
    EXPECT_FALSE(egg->isBroodEnable()) << "its hit is still to be shown";
    // A hit waits in hitQueue until it has been shown, and the egg may hatch only once the queue
    // is empty.
    egg->hitQueue.clear();
    EXPECT_TRUE(egg->isBroodEnable());

    auto* const shell = addElement<ItemRocketShell>(1, 0, EleRocketShell, 1, PlaceTypeColumn);
    shell->itemMatchDecreaseLevel(1, nullptr);
    EXPECT_EQ(shell->getChargeState(), ChargeFiring);
    EXPECT_EQ(shell->getCutDownTime(), Cof_RocketShellWaitLuanchTime);
    EXPECT_TRUE(shell->decreaseCDTime(1));
    // The end of the wait is reported by a single call, so a caller that fires on true fires once.
    EXPECT_FALSE(shell->decreaseCDTime(1));

    auto* const lamp = addElement<ItemLamp>(2, 0, EleLamp, 2);
    lamp->itemMatchDecreaseLevel(1, nullptr);
    EXPECT_EQ(lamp->getRecoverCountDown(), 2);
    // tryUpgrade doesn't look at the countdown, which still stands at 2. Whoever calls it must see
    // to the waiting. The second call fails because the lamp is back at level 2, its highest.
    EXPECT_TRUE(lamp->tryUpgrade());
    EXPECT_FALSE(lamp->tryUpgrade());

    ItemCat cat;
    cat.intoHide();
    cat.decreaseHideRemainTime(0.1f);
    const float remaining = cat.getHideRemainTime();
    // A cat that is already hiding keeps its remaining time. If this call started the time afresh,
    // repeated calls would keep it hidden for ever.
    cat.intoHide();
    EXPECT_EQ(cat.getHideRemainTime(), remaining);

    // A bear of size 1 holds its own cell and one more: the cell below with direction 1, the cell
    // to the right with direction 0.
    EXPECT_EQ(addElement<ItemBearBottomIce>(3, 5, EleBearBottomIce, 1, 1)->getHoldPositionList(),
              (std::vector<CoordinateInt>{{3, 5}, {3, 4}}));
    EXPECT_EQ(addElement<ItemBearBottomIce>(3, 5, EleBearBottomIce, 1, 0)->getHoldPositionList(),
              (std::vector<CoordinateInt>{{3, 5}, {4, 5}}));
}

} // namespace
