/*
 * Checks the parts of the board model by hand-made objects, without a scene or a running level.
 * Pieces and items are put into a state, hit or asked, and then compared with the rule; cells,
 * swaps and chains are built from them. The tuning values are globals, so the tests that depend on
 * them set them first and rely on no earlier test.
 */
#include "board/config/Tuning.h"
#include "board/items/Items.h"
#include "board/model/Cells.h"
#include "board/model/Pieces.h"

#include <memory>

#include <gtest/gtest.h>

namespace {

std::unique_ptr<Pieces> makePieces(PiecesType kind, PiecesEffectType effect = EffectNone) {
    auto piece = std::make_unique<Pieces>();
    // The kind comes before the effect, because the kind decides whether the effect is taken, and
    // the effect may in turn change the kind.
    piece->setPiecesType(kind);
    piece->changePiecesEffect(effect);
    return piece;
}

// A color effect makes a red piece colourless; a vertical one does so with setting 2 but not with
// 1, while a chameleon keeps its red even then. Walnut and coin refuse the effect and keep their
// kind; the balloon takes the bomb.
TEST(Pieces, takeEffectsByTheirKind) {
    struct {
        PiecesType kind;
        PiecesEffectType asked;
        int effectWithColor;
        PiecesType newKind;
        PiecesEffectType effect;
    } cases[] = {
        {PiecesRed, EffectColor, 1, PiecesColourless, EffectColor},
        {PiecesRed, EffectVertical, 1, PiecesRed, EffectVertical},
        {PiecesRed, EffectVertical, 2, PiecesColourless, EffectVertical},
        {PiecesRed, EffectChameleon, 2, PiecesRed, EffectChameleon},
        {PiecesWalnut, EffectBomb, 1, PiecesWalnut, EffectNone},
        {PiecesCoin, EffectColor, 1, PiecesCoin, EffectNone},
        {PiecesBalloon, EffectBomb, 1, PiecesBalloon, EffectBomb},
    };
    for (const auto& c : cases) {
        // Set before the piece is made, since the effect is applied in makePieces.
        Cof_EffectWithColor = c.effectWithColor;
        const auto piece = makePieces(c.kind, c.asked);
        EXPECT_EQ(piece->getPiecesType(), c.newKind) << c.kind << " with " << c.asked;
        EXPECT_EQ(piece->getPiecesEffectType(), c.effect) << c.kind << " with " << c.asked;
    }
}

TEST(Pieces, onlyObstaclesWithLevelsKeepOne) {
    for (const PiecesType kind : {PiecesLollipop, PiecesWalnut, PiecesBrittle, PiecesCoin, PiecesRed}) {
        const auto piece = makePieces(kind);
        piece->changePiecesLevel(3);
        // Coin and red stay at 0 when asked for level 3; the other three keep it.
        EXPECT_EQ(piece->getItemLevel(), kind == PiecesCoin || kind == PiecesRed ? 0 : 3) << kind;
    }
}

TEST(Pieces, aReferenceEndsWithItsPiece) {
    // Without this the first number would depend on how many pieces earlier tests had made.
    MatchUUIDCreator::getInstance()->clearUUID();
    auto piece = makePieces(PiecesRed);
    const PiecesRef held = piece.get();
    EXPECT_EQ(held.getID(), 1u);
    EXPECT_EQ(held, piece.get());
    // The next level counts from 1 again; the old piece goes after the new one has come.
    MatchUUIDCreator::getInstance()->clearUUID();
    const auto successor = makePieces(PiecesBlue);
    // Both pieces have had the number 1 by now. The end of the old one must leave the new one
    // reachable, or the lookup below would give null.
    piece.reset();
    EXPECT_EQ(PiecesRef(successor.get()).get(), successor.get());
    EXPECT_EQ(PiecesRef(), nullptr);
}

// The piece drops by a slant but moves left. With model 1 that isn't straight; with model 2 it is,
// and there a diagonal direction makes the difference.
TEST(Pieces, straightMovesByRefillModel) {
    const auto piece = makePieces(PiecesRed);
    piece->setDropType(DropTypeSlantLeft);
    piece->setMoveDirection(DirectionLeft);
    Cof_DropModel = 1;
    EXPECT_FALSE(piece->isMoveStraight());
    Cof_DropModel = 2;
    EXPECT_TRUE(piece->isMoveStraight());
    piece->setMoveDirection(DirectionDownRight);
    EXPECT_FALSE(piece->isMoveStraight());
}

TEST(Items, theBaseHit) {
    Cof_SetShippedConfig();
    ItemHardStone stone(3);
    // A hit of 1 takes the stone from 3 to 2 and starts its recovery, for the time set in the
    // tuning.
    EXPECT_TRUE(stone.itemMatchDecreaseLevel(1, nullptr));
    EXPECT_EQ(stone.getItemLevel(), 2);
    EXPECT_EQ(stone.getMatchRecoverState(), MatchRecovering);
    EXPECT_EQ(stone.getMatchRecoverTime(), Cof_MatchTime_ItemHardStone);
    // Cleared by hand, so that the check after the next hit shows that a last hit starts no
    // recovery.
    stone.setMatchRecoverState(MatchRecoverNone);
    // A hit far above the level stops at 0 rather than going below, and puts the stone into
    // matching. A further hit is then refused.
    EXPECT_TRUE(stone.itemMatchDecreaseLevel(999, nullptr));
    EXPECT_EQ(stone.getItemLevel(), 0);
    EXPECT_EQ(stone.getMatchState(), MatchStateMatching);
    EXPECT_EQ(stone.getMatchRecoverState(), MatchRecoverNone);
    EXPECT_FALSE(stone.itemMatchDecreaseLevel(1, nullptr));

    ItemMarshmallowNet net;
    net.setItemLevel(2);
    net.itemMatchDecreaseLevel(1, nullptr);
    EXPECT_EQ(net.getMatchRecoverState(), MatchRecoverNone) << "it has no recover time";
}

TEST(Items, aBlockHasOneLevelAndOneState) {
    Cof_SetShippedConfig();
    // The first corner has no other to point to and holds the level for the whole block. The other
    // three are made with level 1, yet they answer 3, because they ask the first.
    ItemMultiLink reality(ItemTypeSafeBox, 3, nullptr, CornerTopLeft);
    ItemMultiLink second(ItemTypeSafeBox, 1, &reality, CornerTopRight);
    ItemMultiLink third(ItemTypeSafeBox, 1, &reality, CornerBottomRight);
    ItemMultiLink fourth(ItemTypeSafeBox, 1, &reality, CornerBottomLeft);
    // The pointer given above leads from a part to the first; this gives the first its way back to
    // the parts, in the order in which the lists below name them.
    for (ItemMultiLink* part : {&second, &third, &fourth})
        reality.addLinkedObject(part);

    EXPECT_EQ(third.getItemLevel(), 3);
    // Set on one corner, the new level is seen on the first.
    third.setItemLevel(2);
    EXPECT_EQ(reality.getItemLevel(), 2);
    EXPECT_EQ(fourth.getLinkedObject(), (std::vector<ItemMultiLink*>{&second, &third, &fourth}));
    // This list starts with the first corner, while the linked ones leave it out, whichever corner
    // is asked.
    EXPECT_EQ(fourth.getAllObject(), (std::vector<ItemMultiLink*>{&reality, &second, &third, &fourth}));

    // Called on a part, it still brings all four into matching, with the same time.
    second.allIntoMatching();
    for (const ItemMultiLink* part : reality.getAllObject()) {
        EXPECT_EQ(part->getMatchState(), MatchStateMatching);
        EXPECT_EQ(part->getMatchProcessTime(), Cof_MatchTime_ItemSafeBox);
    }
}

// A cell whose items it owns.
class CellTest : public testing::Test {
protected:
    // Gives the item back in its own type, so that a test can go on using it after the cell has
    // taken it.
    template <class Item>
    Item* add(Item* item) {
        cell.addItem(item);
        return item;
    }
    MatchItem cell;
};

TEST_F(CellTest, layersTakeOneItemEach) {
    ItemBase* const cake = add(new ItemIceCake(1));
    ItemBase* const honey = add(new ItemHoney(2));
    auto* const brick = new ItemIceBrick(1);
    // The brick isn't in the cell yet, so there is nothing to remove; null is refused in the same
    // way.
    EXPECT_FALSE(cell.removeItem(brick));
    EXPECT_FALSE(cell.removeItem(nullptr));
    EXPECT_EQ(cell.getTopOrderItem(), honey);
    EXPECT_TRUE(cell.removeItem(honey));
    // A removed item belongs to the caller again, who has to delete it.
    delete honey;
    add(brick);
    EXPECT_EQ(cell.getWholeItems(), (std::vector<ItemBase*>{cake, brick}));
    EXPECT_TRUE(cell.isHaveForbidPiecesNormalMatch());
    // At level 0 the brick no longer forbids a match, but as long as it lies in the cell it still
    // counts as a cover.
    brick->setItemLevel(0);
    EXPECT_FALSE(cell.isHaveForbidPiecesNormalMatch());
    EXPECT_TRUE(cell.isHaveOverCoverPieces());

    std::vector<ItemBase*> carried;
    cell.removeAwayWithTransBoard(carried);
    EXPECT_EQ(carried, (std::vector<ItemBase*>{cake, brick}));
    EXPECT_TRUE(cell.isNotAnyOrderItem());
    // The items were handed out with the cell left empty; putting them back lets the cell free
    // them at its end.
    cell.addItems(carried);
}

// The box lies over the stone. Without a piece, or with one that moves, it answers null and also
// keeps the tap from the stone. With a resting piece it answers itself, and once it is matching
// the tap goes through to the stone.
TEST_F(CellTest, aTapFindsWhatIsIdle) {
    ItemBase* const stone = add(new ItemHardStone(1));
    ItemIceBox* const box = add(new ItemIceBox(1));
    EXPECT_EQ(cell.getClickRespondItemAtColumnRow(0, 0), nullptr) << "the box's piece is gone";
    const auto piece = makePieces(PiecesRed);
    box->setAttachPieces(piece.get());
    EXPECT_EQ(cell.getClickRespondItemAtColumnRow(0, 0), box);
    piece->setDropState(DropStateMoving);
    EXPECT_EQ(cell.getClickRespondItemAtColumnRow(0, 0), nullptr);
    box->setMatchState(MatchStateMatching);
    EXPECT_EQ(cell.getClickRespondItemAtColumnRow(0, 0), stone);
}

TEST(Swaps, kindsOfSpecialSwaps) {
    const auto red = makePieces(PiecesRed);
    const auto line = makePieces(PiecesRed, EffectVertical);
    const auto color = makePieces(PiecesRed, EffectColor);
    const auto bottle = makePieces(PiecesRed, EffectChameleon);
    MatchSwap plain(color.get(), red.get());
    EXPECT_TRUE(plain.isColorEffectWithNormalPieces());
    EXPECT_FALSE(plain.isColorEffectWithNormalEffect());
    // The line comes first here and the color second, so the order of the two doesn't matter to
    // the kind.
    EXPECT_TRUE(MatchSwap(line.get(), color.get()).isColorEffectWithNormalEffect());
    EXPECT_TRUE(MatchSwap(color.get(), color.get()).isColorEffectWithColorEffect());
    EXPECT_FALSE(MatchSwap(line.get(), red.get()).isDoubleClickEffect());
    // A swap without a second piece stands for a double click, which a line effect accepts and the
    // color and chameleon effects don't.
    EXPECT_TRUE(MatchSwap(line.get(), nullptr).isDoubleClickEffect());
    EXPECT_FALSE(MatchSwap(color.get(), nullptr).isDoubleClickEffect());
    EXPECT_FALSE(MatchSwap(bottle.get(), nullptr).isDoubleClickEffect());
    plain.isForceSwap = true;
    // A copy starts without the mark, although the original has it.
    EXPECT_FALSE(MatchSwap(plain).isForceSwap);
}

TEST(Chains, scoreAndBurstHaveTheirCell) {
    // Owns the pieces for the whole test, since a chain is given bare pointers. The list may grow,
    // as only the owners move and not the pieces.
    std::vector<std::unique_ptr<Pieces>> pieces;
    const auto chainOf = [&](std::vector<CoordinateInt> cells) {
        MatchChain chain;
        chain.setChainPiecesType(PiecesBalloon);
        for (const CoordinateInt& cell : cells) {
            pieces.push_back(makePieces(PiecesBalloon));
            pieces.back()->setColumn(cell.column);
            pieces.back()->setRow(cell.row);
            pieces.back()->setMatchState(MatchStateMatching);
            chain.addPieces(pieces.back().get());
        }
        return chain;
    };
    // A row shows its score at the lowest column, here 2, even when that piece wasn't added first.
    // A column shows it at the highest row, here 5, and an empty chain has no cell.
    EXPECT_EQ(chainOf({{4, 5}, {2, 5}, {3, 5}}).getShowScorePos(), (CoordinateInt{2, 5}));
    EXPECT_EQ(chainOf({{4, 3}, {4, 4}, {4, 5}}).getShowScorePos(), (CoordinateInt{4, 5}));
    EXPECT_EQ(chainOf({}).getShowScorePos(), NoCell);

    MatchChain chain = chainOf({{4, 5}, {2, 5}, {3, 5}});
    // Without a mark the second piece of the list is the target; a piece marked as combined first
    // takes its place. In a chain of another kind there is none.
    EXPECT_EQ(chain.getTargetBalloonPieces(), chain.getPiecesList()[1]);
    chain.getPiecesList()[2]->setCombineFirst(true);
    EXPECT_EQ(chain.getTargetBalloonPieces(), chain.getPiecesList()[2]);
    chain.setChainPiecesType(PiecesRed);
    EXPECT_EQ(chain.getTargetBalloonPieces(), nullptr);
}

} // namespace
