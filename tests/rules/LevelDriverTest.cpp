/*
 * Plays turns and whole games and checks what the driver charges, refuses, reports and ends with.
 * The calls on player carry the game on until the turn is back or the game is over, while a swap
 * or booster called on director() only begins and needs player.run() or frames() to finish.
 * messages.ids keeps the ids in the order they were sent, so tests that compare them clear it
 * first. In missionLimit the first number is the seconds, the second the moves, and the other
 * three are the scores for the stars.
 */
#include "level_kit.h"

#include "level/PiecesOperateControl.h"

namespace {

using LevelDriver = LevelTest;

TEST_F(LevelDriver, ASwapWithoutAMatchGoesBackAndIsFree) {
    start(drawn());
    const std::string before = boardText(pool());
    messages.ids.clear();
    EXPECT_FALSE(player.swap({4, 0}, {4, 1}));
    // The swap message comes twice, once for the way there and once for the way back.
    EXPECT_EQ(messages.ids, (std::vector<int>{MsgTypeOperateAccepted, MsgTypeSwapPieces, MsgTypeSwapPieces}));
    EXPECT_EQ(boardText(pool()), before);
    EXPECT_EQ(director().getRemainStep(), 20);
}

TEST_F(LevelDriver, ASwapWithAMatchCostsAMoveAndGivesTheTurnBack) {
    start(drawn());
    messages.ids.clear();
    EXPECT_TRUE(player.swap({2, 0}, {2, 1}));
    EXPECT_EQ(director().getRemainStep(), 19);
    // Only lower bounds are certain here, since the refill is random and may match again.
    EXPECT_GE(director().getCurrentScore(), 30);
    EXPECT_GE(pool().missionCollected[MissionRed], 3);
    EXPECT_EQ(messages.count(MsgTypeStepConsume), 1);
    EXPECT_EQ(messages.count(MsgTypeNewTurn), 1);
}

// Nothing outside the window matches, so a square that reaches out of it must not cost the move.
TEST_F(LevelDriver, ASwapForASquareThatIsHalfOutOfSightIsFree) {
    Cof_MatchSquare = 2;
    LevelText level(9, 18);
    // Two colours alternate like a chequerboard, so no two neighbours are equal and nothing
    // matches by chance.
    for (int cell = 0; cell < 9 * 18; ++cell)
        level.piece(cell % 9, cell / 9, PiecesType(2 + (cell % 9 + cell / 9) % 2));
    // The swap would bring the red from (3, 8) to (4, 8) and complete a square with (5, 8), (4, 9)
    // and (5, 9). But the window ends at row 8, so the lower half of the square is the only part
    // that counts.
    for (const CoordinateInt& red : {CoordinateInt{3, 8}, {5, 8}, {4, 9}, {5, 9}})
        level.piece(red.column, red.row, PiecesRed);
    start(level.with("focus", "[4,4,4,13]"));
    EXPECT_FALSE(player.swap({3, 8}, {4, 8})) << player.getError();
    EXPECT_EQ(director().getRemainStep(), 20);
}

TEST_F(LevelDriver, RefusedSwapsAreSilentOrShown) {
    start(drawn().element(0, 0, "49,1,1")); // a fence on the right side of the corner
    struct Case {
        int column1, row1, column2, row2;
        bool shown;
    };
    // The order of the two cells matters: a start outside the board has no piece and is ignored,
    // while a target outside it is accepted and answered with a message that the way is blocked.
    const Case cases[] = {
        {0, 0, 2, 0, false},  // not beside each other
        {-1, 0, 0, 0, false}, // no piece to move
        {0, 0, -1, 0, true},  // over the edge
        {0, 0, 1, 0, true},   // through the fence
    };
    for (const Case& one : cases) {
        messages.ids.clear();
        director().trySwapPieces(one.column1, one.row1, one.column2, one.row2);
        const std::vector<int> shown{MsgTypeOperateAccepted, MsgTypePiecesSwapBeObstruct};
        EXPECT_EQ(messages.ids, one.shown ? shown : std::vector<int>{})
            << one.column1 << " to " << one.column2;
    }
}

TEST_F(LevelDriver, TheForcedSwapStaysAndIsFree) {
    start(drawn());
    const Pieces* moved = director().piecesAtColumnRow(4, 0);
    // The same swap finds no match and goes back when the player makes it, so staying there is due
    // to the booster alone.
    director().useForceSwapItem(4, 0, 4, 1);
    player.run();
    EXPECT_EQ(director().piecesAtColumnRow(4, 1), moved);
    EXPECT_EQ(director().getRemainStep(), 20);
}

TEST_F(LevelDriver, MovesLeftOverBecomeSpecialsThatFire) {
    // The swap uses one move of four, which leaves three to turn into specials at 2500 points
    // each. The third star is set too high to reach, so the result has two.
    start(drawn().with("mission", "[1,3]").with("missionLimit", "[0,4,1,2,1000000]"));
    messages.ids.clear();
    int scoreAtComplete = 0;
    std::vector<CoordinateInt> specials, points; // where they became so, and where their points rose
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id == MsgTypeMissionAllComplete) scoreAtComplete = director().getCurrentScore();
        if (id == MsgTypeStepToEffect) specials.push_back(static_cast<Pieces*>(msg->data)->getCell());
        if (id != MsgTypeScoreUpdate) return;
        for (const RecordScore& gain : *static_cast<MsgScoreUpdate*>(msg)->records)
            if (gain.score == 2500) points.push_back({gain.column, gain.row});
    };
    player.swap({2, 0}, {2, 1});
    ASSERT_TRUE(player.isOver());
    // Equal lists mean that the points rise at the cell of each new special and in the same order.
    EXPECT_EQ(points, specials);
    EXPECT_EQ(messages.count(MsgTypeLevelWon), 1);
    EXPECT_EQ(messages.count(MsgTypeMissionAllComplete), 1);
    EXPECT_EQ(messages.count(MsgTypeStepToEffect), 3);
    const MsgGameOver& result = player.getResult();
    EXPECT_TRUE(result.win);
    EXPECT_EQ(result.stars, 2);
    EXPECT_EQ(result.remainSteps, 3);
    EXPECT_GE(result.score, scoreAtComplete + 3 * 2500);
    const auto first = [this](MsgDispatchType id) { return std::ranges::find(messages.ids, id); };
    EXPECT_LT(first(MsgTypeLevelWon), first(MsgTypeMissionAllComplete));
    EXPECT_LT(first(MsgTypeMissionAllComplete), first(MsgTypeGameOver));
}

TEST_F(LevelDriver, TheLastMoveCanWinAndAWinHasAStar) {
    // The first star needs 900000 points, far more than one move brings. A win is raised to that
    // score, and scoreBeforeRaise keeps what was really earned.
    start(drawn().with("mission", "[1,3]").with("missionLimit", "[0,1,900000,900001,900002]"));
    player.swap({2, 0}, {2, 1});
    ASSERT_TRUE(player.isOver());
    EXPECT_TRUE(player.getResult().win);
    EXPECT_EQ(player.getResult().stars, 1);
    EXPECT_EQ(player.getResult().score, 900000);
    EXPECT_GT(player.getResult().scoreBeforeRaise, 0);
}

TEST_F(LevelDriver, ALossByMovesCanBeContinued) {
    start(drawn().with("mission", "[1,500]").with("missionLimit", "[0,1,1,2,3]"));
    player.swap({2, 0}, {2, 1});
    ASSERT_TRUE(player.isOver());
    EXPECT_FALSE(player.getResult().win);
    // The score is enough for stars, but a lost level gives none.
    EXPECT_EQ(player.getResult().stars, 0);
    ASSERT_TRUE(director().checkHaveRebornCondition());
    director().increaseStepToContinue(5);
    EXPECT_EQ(director().getGameMatchState(), GameState::PlayerTurn);
    EXPECT_EQ(director().getRemainStep(), 5);
}

TEST_F(LevelDriver, ALevelThatCannotBeWonAnyMoreOffersNoContinue) {
    start(drawn().with("mission", "[11,5]")); // chocolate is asked for, and there is none
    // The level is over before any move, since no chocolate can come from a board without it. For
    // the same reason more moves would not help, and increaseStepToContinue leaves the driver
    // idle.
    ASSERT_TRUE(player.isOver());
    EXPECT_FALSE(director().checkHaveRebornCondition());
    director().increaseStepToContinue(5);
    EXPECT_EQ(director().getGameMatchState(), GameState::Idle);
}

TEST_F(LevelDriver, ATimedLevelIsPlayedWhileTimeRemains) {
    start(drawn().with("missionLimit", "[20,0,1,2,3]").with("mission", "[1,500]"));
    EXPECT_TRUE(player.swap({2, 0}, {2, 1}));
    EXPECT_LT(director().getRemainTime(), 20);
    // frames counts in seconds, so 21 is more than the 20 that the level allows.
    frames(21); // the player thinks too long
    ASSERT_TRUE(player.isOver());
    EXPECT_FALSE(player.getResult().win);
    director().increaseTimeToContinue(10);
    EXPECT_EQ(director().getGameMatchState(), GameState::PlayerTurn);
}

TEST_F(LevelDriver, MovesAreWorthThreeSecondsEachWhereTimeCounts) {
    start(drawn().with("missionLimit", "[20,0,1,2,3]").with("mission", "[1,500]"));
    const float left = director().getRemainTime();
    director().increaseStep(5);
    // Five moves become 15 seconds, and the counter of moves stays at 0.
    EXPECT_EQ(director().getRemainTime(), left + 15);
    EXPECT_EQ(director().getRemainStep(), 0);
}

TEST_F(LevelDriver, ACoinLevelIsWonWhenItsTimeIsUp) {
    // No coin is collected, so the win comes from the time running out and not from reaching the
    // 500.
    start(drawn().with("missionLimit", "[20,0,1,2,3]").with("mission", "[44,500]"));
    ASSERT_FALSE(player.isOver());
    frames(25); // with the pause that celebrates
    ASSERT_TRUE(player.isOver());
    EXPECT_TRUE(player.getResult().win);
}

TEST_F(LevelDriver, TheSceneMaySetTheMoves) {
    ASSERT_TRUE(director().loadLevelData(drawn().without("missionLimit").text(), {}));
    // The level text has no limits here, so they must be set after loading and before gameStart,
    // or the game would start without moves.
    director().resetStepLimit(2);
    director().resetStarScore(1, 2, 3);
    director().gameStart();
    player.run();
    EXPECT_TRUE(player.swap({2, 0}, {2, 1}));
    EXPECT_EQ(director().getRemainStep(), 1);
}

TEST_F(LevelDriver, BoostersActInThePlayersTurnOnly) {
    start(drawn());
    std::vector<std::pair<int, int>> bombs{{EffectBomb, 2}};
    ASSERT_TRUE(director().randomChangeToEffectPieces(bombs, nullptr));
    // The driver empties the list when it takes the order and leaves it alone when it refuses. The
    // caller can tell from it what was used.
    EXPECT_TRUE(bombs.empty());
    EXPECT_EQ(director().getGameMatchState(), GameState::Delay);
    std::vector<std::pair<int, int>> more{{EffectBomb, 1}};
    EXPECT_FALSE(director().randomChangeToEffectPieces(more, nullptr));
    EXPECT_EQ(more.size(), 1u);

    player.run();
    messages.ids.clear();
    director().useShuffleItem();
    // The first shuffle already ends the player's turn, so the second is ignored.
    director().useShuffleItem();
    EXPECT_EQ(messages.count(MsgTypeShuffle), 1);
    player.run();
    EXPECT_EQ(director().getRemainStep(), 20);
}

TEST_F(LevelDriver, HammerAndCrossAreFreeAndTheBoardFillsUpAgain) {
    start(drawn().piece(2, 2, 8));
    messages.ids.clear();
    director().useHammerItem(2, 2);
    director().useCrossMatchItem(2, 2);
    director().useCrossMatchItem(-1, 7);
    EXPECT_EQ(messages.count(MsgTypeOperateAccepted), 0) << "a collectable, and no cell at all";
    // player.run isn't called yet, so the two pieces are still moving when the hammer comes down
    // on one of them. It is refused, and the swap goes on.
    director().trySwapPieces(4, 0, 4, 1);
    director().useHammerItem(4, 0);
    EXPECT_EQ(director().getGameMatchState(), GameState::PlayerTurn) << "a piece on its way";
    player.run();

    // Uses a booster twice on one cell and returns true if just the first use was accepted and the
    // piece that stood there is gone.
    const auto strike = [&](void (GameDirector::*use)(int, int), int column, int row) {
        messages.ids.clear();
        const Pieces* target = director().piecesAtColumnRow(column, row);
        // The id is noted beforehand because the strike destroys the piece, and target must not be
        // read after that.
        const ObjectId id = target->getObjUUID();
        (director().*use)(column, row);
        (director().*use)(column, row); // the turn is over
        player.run();
        EXPECT_EQ(director().getGameMatchState(), GameState::PlayerTurn);
        // The cross clears a row and a column, so both are checked for gaps along their five
        // cells.
        for (int each = 0; each < 5; ++each)
            EXPECT_TRUE(director().piecesAtColumnRow(column, each) &&
                        director().piecesAtColumnRow(each, row));
        return messages.count(MsgTypeOperateAccepted) == 1 && !director().getPiecesWithID(id);
    };
    EXPECT_TRUE(strike(&GameDirector::useHammerItem, 0, 4));
    EXPECT_TRUE(strike(&GameDirector::useCrossMatchItem, 4, 4));
    EXPECT_EQ(director().getRemainStep(), 20);
}

TEST_F(LevelDriver, TheSceneMayLeaveFromInsideAMessage) {
    messages.onMsg = [](int id, MsgBase*) {
        // exitGame runs while the driver is still sending this message. Afterwards director()
        // returns another driver, so a reference kept from before must not be used.
        if (id == MsgTypeGameOver) director().exitGame();
    };
    start(drawn().with("mission", "[1,3]").with("missionLimit", "[0,1,1,2,3]"));
    player.swap({2, 0}, {2, 1});
    EXPECT_TRUE(player.isOver());
    EXPECT_EQ(director().piecesAtColumnRow(0, 0), nullptr); // a new driver without a level
}

// A replay in the middle of a cascade, with a swap still on its way, starts like the first play.
TEST_F(LevelDriver, AReplayStartsAfresh) {
    const LevelText level = LevelText().element(4, 4, "57,1").element(4, 2, "25,1").with("focus", "[4,4]");
    // Plays one turn with a player of its own and a fixed seed. The signature stands for how that
    // turn went, so anything left over from an earlier game would change it.
    const auto firstTurn = [&] {
        LevelPlayer one;
        EXPECT_TRUE(one.start(level.text(), 7) && one.playTurn()) << one.getError();
        return one.getSignature();
    };
    const uint64_t fresh = firstTurn();
    // Breaks off after 1, 7, 13 and so on up to 37 frames, to catch the swap, the match and the
    // fall at different stages.
    for (int frame = 1; frame < 40; frame += 6) {
        const MatchSwap* swap = director().randomSwapOnce();
        ASSERT_TRUE(swap);
        const CoordinateInt from = swap->firstPieces->getCell();
        const CoordinateInt to = swap->secondPieces->getCell();
        director().trySwapPieces(from.column, from.row, to.column, to.row);
        frames(static_cast<float>(frame) * LevelPlayer::FrameTime);
        EXPECT_EQ(firstTurn(), fresh) << "left after " << frame << " frames";
    }
}

TEST_F(LevelDriver, SameSeedSameGame) {
    const std::string level = LevelText().text();
    const auto play = [&](uint64_t seed) {
        LevelPlayer one;
        EXPECT_TRUE(one.start(level, seed) && one.playToEnd()) << one.getError();
        return one.getSignature();
    };
    EXPECT_EQ(play(5), play(5));
    // Different seeds must differ, or a signature that never changes would pass the check above.
    EXPECT_NE(play(5), play(6));
}

} // namespace
