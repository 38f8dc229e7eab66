/*
 * Checks the colour change of chameleon pieces, which picesChameleon carries out for the whole
 * board in one call. Each test limits the allowed colours, places a chameleon, makes the call and
 * looks at the colour, the return value or the posted effect message.
 */
#include "board_kit.h"

namespace {

class ChameleonTest : public EngineTest {};

// Becoming a 4 would complete 444 with the two neighbours, and staying red would be no change.
// Green must come out for every seed from 1 to 19, so luck cannot pass the test.
TEST_F(ChameleonTest, changesToAColourThatMakesNoRun) {
    for (uint64_t seed = 1; seed < 20; ++seed) {
        startOver();
        allowColors({PiecesRed, PiecesBlue, PiecesGreen, PiecesBalloon});
        MatchDataPool::setChessBoardSeed(seed);
        draw({"144"});
        Pieces* chameleon = pool->getPiecesWithPos(0, 0);
        chameleon->changePiecesEffect(EffectChameleon);
        ASSERT_TRUE(control->picesChameleon());
        ASSERT_EQ(chameleon->getPiecesType(), PiecesGreen);
    }
}

// With red as the only allowed colour the piece keeps it under both rules, yet the call still
// reports a change and posts the effect.
TEST_F(ChameleonTest, withoutAnotherColourItKeepsItsOwn) {
    for (const int rule : {1, 2}) {
        SCOPED_TRACE(rule);
        startOver();
        Cof_ChameleonType = rule;
        allowColors({PiecesRed});
        Pieces* chameleon = addPieces(0, 0, PiecesRed, EffectChameleon);
        EXPECT_TRUE(control->picesChameleon());
        EXPECT_EQ(chameleon->getPiecesType(), PiecesRed);
        EXPECT_EQ(countPosted(MsgTypeChameleonEffect), 1);
    }
}

// The first call picks the other colour; from then on the piece alternates between the two,
// although a third is allowed. The call also sets the match bonus back to 0.
TEST_F(ChameleonTest, theOtherRuleGoesBackAndForth) {
    Cof_ChameleonType = 1;
    allowColors({PiecesRed, PiecesBlue, PiecesGreen});
    control->setMatchBonus(3);
    Pieces* chameleon = addPieces(0, 0, PiecesRed, EffectChameleon);
    control->picesChameleon();
    const PiecesType other = chameleon->getPiecesType();
    EXPECT_NE(other, PiecesRed);
    EXPECT_EQ(control->getMatchBonus(), 0);
    for (const PiecesType expected : {PiecesRed, other, PiecesRed}) {
        control->picesChameleon();
        EXPECT_EQ(chameleon->getPiecesType(), expected);
    }
}

TEST_F(ChameleonTest, restsUnderACurtain) {
    allowColors({PiecesRed, PiecesBlue});
    addPieces(0, 0, PiecesRed, EffectChameleon);
    addCurtain(0, 0, 1, 1, PiecesRed, 5);
    EXPECT_FALSE(control->picesChameleon());
    EXPECT_EQ(countPosted(MsgTypeChameleonEffect), 0);
}

} // namespace
