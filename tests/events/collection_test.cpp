/*
 * Plays the jigsaw, the line pieces and the cup from first showing to last award, with a look at
 * the pass where a win feeds it too. A win raises the counters in the Data objects and uploads
 * them; claims go out as requests and are judged by the message that comes back. Many tests use
 * earlierRun to leave state in the save and on the server, then start again to see what survived.
 * The jigsaw has to be announced with recordShowPostLayer before stars count, and the pass has to
 * be joined first as well.
 */
#include "tests/events/playing_test.h"

#include "base/settings.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "storage/PlayerInfo.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class CollectionTest : public PlayingTest {
protected:
    // An empty list offers nothing new; events offered by an earlier run go on.
    void begin(const std::vector<std::string>& events) { start({.level = 21, .events = events}); }

    // The announcement comes first because stars won before it are not counted. Far more stars are
    // added than the 16 pieces cost, and one piece is unlocked at a time, each after the reply to
    // the one before. A failed ASSERT in here leaves only this helper, and the calling test goes
    // on.
    void claimAllJigsawGifts() {
        jigsaw.recordShowPostLayer();
        jigsaw.addStar(999);
        for (int piece = 1; piece <= 16; ++piece) {
            ASSERT_TRUE(jigsaw.checkTipInfo());
            jigsaw.unlockPiece(piece);
            ASSERT_EQ(hear(Msg_Jigsaw_UnlockPiece), WithData);
        }
        for (int gift = 1; gift <= 8; ++gift) {
            jigsaw.claimGift(gift);
            ASSERT_EQ(hear(Msg_Jigsaw_ClaimGift), WithData);
        }
    }
    static int gold() { return save().getPlayerGold(); }
};

// --- All three ---

TEST_F(CollectionTest, WhatTheServerMissedIsKeptAndUploadedAtTheNextStart) {
    earlierRun([&] {
        begin({"jigsaw", "pieces", "cup"});
        jigsaw.recordShowPostLayer();
        server().setFault(Fault::down());
        // The argument is the number of line pieces collected in the level, which is why the next
        // start uploads a collectCount of 4.
        win(4);
    });
    begin({});
    EXPECT_EQ(server().heard(Kind::JigsawUpload).back().number("star"), 3);
    EXPECT_EQ(server().heard(Kind::PiecesUpload).back().number("collectCount"), 4);
    EXPECT_EQ(server().heard(Kind::CupUpload).back().number("score"), DataSorbelCup.score);
    EXPECT_EQ(cup.getStatus(), CupStatus_Running);
}

TEST_F(CollectionTest, WhatTheServerMissedReachesItAlsoWhileTheDiskIsFull) {
    earlierRun([&] {
        begin({"jigsaw", "pieces", "cup"});
        jigsaw.recordShowPostLayer();
        server().setFault(Fault::down());
        win(4);
    });
    // With both lists down, this start learns nothing of the events until the save has been made
    // read-only below.
    for (const Kind list : {Kind::FirstList, Kind::SecondList})
        server().setFault(list, Fault::down());
    begin({});
    // SQLite now refuses writes while reads still work, much as on a full disk. Counters that
    // depended on a successful write would stay at zero and runUntil would give up.
    save().execSQL("PRAGMA query_only = ON");
    server().clearFaults();
    EXPECT_TRUE(runUntil([] { return DataJigsaw.star > 0 && DataSorbelCup.score > 0; }));
    save().execSQL("PRAGMA query_only = OFF");
    settle();
    // Compared only after writing is possible again and the traffic has died down.
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(CollectionTest, WhatTheMapHasYetToShowOutlivesANewList) {
    begin({"jigsaw", "cup", "pass"});
    jigsaw.recordShowPostLayer();
    pass.refresuOldDataStep(); // joins
    // The uploads fail, so the server's list carries older values than the client. That makes the
    // new reading a real test for the differences between reached and shown.
    for (const Kind upload : {Kind::JigsawUpload, Kind::CupUpload, Kind::PassUpload})
        server().setFault(upload, Fault::down());
    win();
    // Each entry is progress that the player has won but not yet seen on the map. A new list may
    // neither swallow it nor, once it has been shown, bring it back.
    const auto unshown = [] {
        return std::array{DataJigsaw.star - DataJigsaw.shownStar, DataJigsaw.pendingStar,
                          DataSorbelCup.score - DataSorbelCup.previous_score,
                          DataSorbelPass.level - DataSorbelPass.shownLevel};
    };
    const auto readAnew = [this] {
        NetDataActivity::readAnew();
        NetDataActivity2::getInstance()->readAnew();
        settle();
    };
    const auto before = unshown();
    EXPECT_THAT(before, testing::Each(testing::Gt(0)));
    readAnew();
    EXPECT_EQ(unshown(), before);

    DataJigsaw.shownStar = DataJigsaw.star;
    DataJigsaw.pendingStar = 0;
    DataSorbelCup.previous_score = DataSorbelCup.score;
    DataSorbelPass.shownLevel = DataSorbelPass.level;
    readAnew();
    EXPECT_THAT(unshown(), testing::Each(0)) << "also when the server has yet to hear of it";
}

TEST_F(CollectionTest, AWinThatTheSaveRefusesCountsNowhere) {
    begin({"jigsaw", "pieces", "cup", "pass", "coin_tasks"});
    jigsaw.recordShowPostLayer();
    pass.refresuOldDataStep();
    settle();
    // Joining and starting may have caused uploads of their own; they are forgotten so that the
    // empty lists below speak of the win alone.
    server().forgetHeard();
    win(4, false);
    // The pass starts at level 1, so one is taken off to compare it with zero like the others.
    EXPECT_THAT((std::array{DataJigsaw.star, DataActivityCollectPiece.collectCount, DataSorbelCup.score,
                            DataSorbelPass.level - 1, DataActivitySorbelCoinTask.levelCoins}),
                testing::Each(0));
    for (const Kind upload : {Kind::JigsawUpload, Kind::PiecesUpload, Kind::CupUpload, Kind::PassUpload})
        EXPECT_THAT(server().heard(upload), IsEmpty());
}

TEST_F(CollectionTest, FailedClaimsGrantNothingAndSaySo) {
    begin({"jigsaw", "pieces", "cup"});
    const int before = gold();
    for (const Fault& fault : failures()) {
        // The five claims are under way together, so a failure of one must not swallow the message
        // of another.
        for (const Kind kind :
             {Kind::JigsawLight, Kind::JigsawGift, Kind::JigsawHead, Kind::PiecesClaim, Kind::CupAward})
            server().setFault(kind, fault);
        // True tells only that a request was sent, which is why it holds although each of them is
        // going to fail.
        ASSERT_TRUE(jigsaw.unlockPiece(1) && jigsaw.claimGift(2) && jigsaw.getHead() && pieces.claimGift(1) &&
                    cup.getRankAward(false));
        for (const char* message : {Msg_Jigsaw_UnlockPiece, Msg_Jigsaw_ClaimGift, Msg_Jigsaw_GetHead,
                                    Msg_GetActCollectPiece, Msg_SorbelCup_GetAward})
            EXPECT_EQ(hear(message), WithoutData) << message;
        EXPECT_FALSE(DataSorbelCup.settled) << "the award is still due";
    }
    EXPECT_EQ(gold(), before);
}

// --- The jigsaw ---

TEST_F(CollectionTest, TheJigsawFromItsAnnouncementToTheHead) {
    begin({"jigsaw"});
    const int before = gold();
    win();
    EXPECT_EQ(DataJigsaw.star, 0) << "not announced yet";
    EXPECT_TRUE(jigsaw.checkPostLayer());
    claimAllJigsawGifts();
    EXPECT_EQ(DataJigsaw.star, 0) << "never more than the pieces cost";
    jigsaw.claimGift(8);
    EXPECT_EQ(hear(Msg_Jigsaw_ClaimGift), WithoutData);
    // The eight gifts are worth 190 gold together. The second claim of gift 8 was refused and adds
    // nothing.
    EXPECT_EQ(gold(), before + 190);

    jigsaw.getHead();
    EXPECT_EQ(hear(Msg_Jigsaw_GetHead), WithData);
    EXPECT_TRUE(DataJigsaw.finished && engine::Settings::getBool(UserDataActivityJigsaw_TipInfo));
    logIn();
    EXPECT_THAT(save().getPlayerInfo().puzzleAvatars, ElementsAre("head_iconex_1.png"));
    EXPECT_EQ(goodsDifference(), "");
    skipToTheEndOf("jigsaw");
    EXPECT_TRUE(jigsaw.checkPostLayer()) << "the next picture";
}

TEST_F(CollectionTest, AHeadThatWasNotClaimedIsStillDueAtTheNextStart) {
    earlierRun([&] {
        begin({"jigsaw"});
        claimAllJigsawGifts();
    });
    earlierRun([&] {
        // The head can be claimed in a later run than the gifts. The start after this one then has
        // to read finished back.
        begin({});
        EXPECT_FALSE(DataJigsaw.finished);
        jigsaw.getHead();
        settle();
    });
    begin({});
    EXPECT_TRUE(DataJigsaw.finished);
}

TEST_F(CollectionTest, AKillAtAnyCommitOfAPieceAndItsGiftKeepsTheBooksTrue) {
    // Steps already done are skipped, so the same lambda serves as the action that gets killed and
    // as the one that finishes the work after the restart.
    const auto finishTopRow = [&] {
        for (int piece = 1; piece <= 4; ++piece)
            if (!DataJigsaw.pieces.at(piece).lighted && jigsaw.unlockPiece(piece)) settle();
        if (!DataJigsaw.gifts.at(8).claimed && jigsaw.claimGift(8)) settle();
    };
    const auto prepare = [&] {
        begin({"jigsaw"});
        jigsaw.recordShowPostLayer();
        // Twelve stars pay for the whole row. Three pieces are unlocked in advance, which leaves
        // piece 4 and gift 8 as the steps in which the kills fall.
        jigsaw.addStar(12);
        for (int piece = 1; piece <= 3; ++piece)
            if (jigsaw.unlockPiece(piece)) settle();
    };
    killAtEachCommit(prepare, finishTopRow, [&] {
        begin({});
        finishTopRow();
        EXPECT_TRUE(DataJigsaw.gifts.at(8).claimed);
        EXPECT_EQ(goodsDifference(), "");
    });
}

TEST_F(CollectionTest, TheJigsawReadsWhatItCanAndWaitsForItsPictures) {
    begin({});
    // Ids may come as text or as numbers. Of the four pieces, the one without a star and the bare
    // 3 are dropped, leaving 7 and 1. Of the three awards, the one without is_big is dropped, and
    // the text "1" does not count as big, only a real true does.
    const auto entry = json(R"({"deadline":99, "cycling":1, "star":9, "lighted_pieces":["7", 8],
        "config_pieces":[{"id":"7","star":5}, {"id":2}, 3, {"id":1,"star":2}],
        "config_awards":[{"id":1,"is_big":true,"awards":""}, {"id":2,"is_big":"1","awards":""}, {"id":3,"awards":""}]})");
    // A missing picture leaves the whole jigsaw invalid and its icon hidden. Parsing the same
    // entry again, once the picture is there, is enough to bring it up.
    screens().missingFrames = {"head_iconex_1.png"};
    jigsaw.parseActivityData(entry);
    EXPECT_FALSE(DataJigsaw.valid || jigsaw.checkShowIcon());

    screens().missingFrames.clear();
    jigsaw.parseActivityData(entry);
    EXPECT_THAT(DataJigsaw.pieces, SizeIs(2));
    EXPECT_TRUE(DataJigsaw.pieces.at(7).lighted);
    EXPECT_THAT(DataJigsaw.gifts, SizeIs(2));
    EXPECT_TRUE(DataJigsaw.gifts.at(1).isBig && !DataJigsaw.gifts.at(2).isBig);

    server().setFault(Kind::JigsawLight, Fault::answers(R"({"piece_id":"1"})"));
    jigsaw.unlockPiece(1);
    EXPECT_EQ(hear(Msg_Jigsaw_UnlockPiece), WithData);
    // Without a number in the reply the client reckons itself: 9 stars less the 2 that piece 1
    // costs.
    EXPECT_EQ(DataJigsaw.star, 7) << "the reply names no stars";
}

// --- Line pieces ---

TEST_F(CollectionTest, PiecesOfNewLevelsOpenTheGifts) {
    begin({"pieces"});
    const int before = gold();
    EXPECT_TRUE(pieces.checkPopupLayer());
    // Level 5 lies below the starting level of 21, so it was won before and offers no pieces.
    pieces.resetWithLevel(5);
    EXPECT_FALSE(pieces.checkCollectEnabel(false)) << "won before";
    win(0);
    EXPECT_THAT(server().heard(Kind::PiecesUpload), IsEmpty());
    win(35);
    win(35);
    // Twice 35 would be 70, but the count stops at 60.
    EXPECT_EQ(DataActivityCollectPiece.collectCount, 60);
    pieces.resetWithLevel(save().getCurrentMaxUnlockLevel());
    EXPECT_FALSE(pieces.checkCollectEnabel(false)) << "all is collected";

    // A reply with status 0 is not enough: its award has to match the one on offer, otherwise
    // nothing is granted. The fault holds once, so the next claim reaches the real answer.
    server().setFault(Kind::PiecesClaim, Fault::answers(R"({"status":0,"award":"Gold=1"})").once());
    pieces.claimGift(1);
    EXPECT_EQ(hear(Msg_GetActCollectPiece), WithoutData) << "another award";
    EXPECT_TRUE(pieces.claimGift(1));
    // While the claim of gift 1 waits for its reply, no other is taken up. Gift 2 goes through
    // later in the loop.
    EXPECT_FALSE(pieces.claimGift(2) || pieces.claimGift(3));
    EXPECT_EQ(hear(Msg_GetActCollectPiece), WithData);
    EXPECT_TRUE(pieces.checkClaimed(1) && !pieces.checkClaimed(2));
    EXPECT_EQ(gold(), before + 50);
    for (const int gift : {0, 2}) {
        EXPECT_TRUE(pieces.checkPopupLayer() && pieces.claimGift(gift));
        EXPECT_EQ(hear(Msg_GetActCollectPiece), WithData);
    }
    EXPECT_FALSE(pieces.checkPopupLayer()) << "there is nothing left to tell";
    EXPECT_EQ(goodsDifference(), "");
}

// --- The cup ---

TEST_F(CollectionTest, TheCupFromGreetingToRankAwardAndTheNextCycle) {
    // Keeps the rivals' scores low.
    server().offer("events/cup")["best_score"] = 1;
    begin({"cup"});
    const int before = gold();
    EXPECT_TRUE(cup.checkPostGreetLayer());
    cup.recordShowGreetLayer();
    EXPECT_FALSE(cup.checkPostGreetLayer());
    win();
    EXPECT_TRUE(cup.claimEntryAward());
    win();
    EXPECT_FALSE(cup.claimEntryAward());
    cup.getRankInfo();
    EXPECT_EQ(hear(Msg_SorbelCup_GetRank), WithoutData);
    ASSERT_THAT(DataSorbelCup.rank_info, SizeIs(50));
    // Ranks count from 1 and the list from 0. The player's own row has to carry the score the
    // client knows.
    EXPECT_EQ(DataSorbelCup.rank_info.at(DataSorbelCup.self_rank - 1).score, DataSorbelCup.score);

    skipToTheEndOf("cup");
    EXPECT_EQ(cup.getStatus(), CupStatus_Resulting);
    // During the settling of results a level no longer counts for the cup.
    EXPECT_EQ(cup.tryChallenge(StageType_Normal, save().getCurrentMaxUnlockLevel()), 0);
    skip(600);
    EXPECT_EQ(cup.getStatus(), CupStatus_AwardDue);
    cup.getRankAward(false);
    EXPECT_EQ(hear(Msg_SorbelCup_GetAward), WithData);
    cup.getRankAward(false);
    EXPECT_EQ(hear(Msg_SorbelCup_GetAward), WithoutData);
    // Counted from before the first win, so it would also show a second payment of the entry award
    // or of the rank award.
    EXPECT_EQ(gold(), before + 300);
    EXPECT_EQ(goodsDifference(), "");

    settle();
    restless = false; // counts requests
    server().forgetHeard();
    run(30);
    // After the award is settled the client has no reason to keep asking; a loop of list requests
    // would show here.
    EXPECT_LE(server().heard(Kind::SecondList).size(), 1u);
    skip(kDay);
    fetchEvents();
    EXPECT_EQ(DataSorbelCup.cycling, 2);
    EXPECT_TRUE(cup.checkPostGreetLayer());
}

TEST_F(CollectionTest, TheCupBeforeIsSettledFirst) {
    const auto beginWithoutRest = [&] {
        // Without rest days the next cup begins as soon as this one ends, so the old result is
        // still open when the new cup is already there. The offer is set before each start.
        server().offer("events/cup")["calendar"]["rest_days"] = 0;
        begin({"cup"});
    };
    earlierRun([&] {
        beginWithoutRest();
        win();
        skipToTheEndOf("cup");
    });
    beginWithoutRest();
    EXPECT_EQ(cup.getStatus(), CupStatus_PreviousResulting);
    skip(600);
    EXPECT_EQ(cup.getStatus(), CupStatus_PreviousAwardDue);
    // The argument picks the previous cup; in the test with a single cup it is false.
    cup.getRankAward(true);
    EXPECT_TRUE(runUntil([] { return DataSorbelCup.rank_info.size() == 50; }));
    EXPECT_EQ(hear(Msg_SorbelCup_GetAward), WithData);
    EXPECT_EQ(cup.getStatus(), CupStatus_CanJoin); // the next list has come
}

TEST_F(CollectionTest, TheRankInTheCupFollowsTheRivals) {
    server().offer("events/cup")["best_score"] = 1;
    begin({"cup"});
    win();
    const int rank = DataSorbelCup.self_rank;
    // The player's score stays the same; only stronger rivals arrive with the new list, and the
    // larger rank number means a lower place.
    server().offer("events/cup")["best_score"] = 90;
    fetchEvents();
    EXPECT_GT(DataSorbelCup.self_rank, rank);
}

TEST_F(CollectionTest, TheServerCorrectsOrRefusesACupScore) {
    begin({"cup"});
    const auto scoreAfter = [&](const char* reply) {
        server().setFault(Kind::CupUpload, Fault::answers(reply));
        win();
        return DataSorbelCup.score;
    };
    // The replies act on top of a win: status 3 puts the server's 4 in place of the client's
    // score, status 2 keeps the 4 as if the win had not been, and status 4 takes the score away
    // and bars the player from the cup.
    EXPECT_EQ(scoreAfter(R"({"status":3,"score":4})"), 4);
    EXPECT_EQ(scoreAfter(R"({"status":2})"), 4);
    EXPECT_EQ(scoreAfter(R"({"status":4})"), 0);
    EXPECT_EQ(hear(Msg_SorbelCup_JoinFaild), WithoutData);
    EXPECT_EQ(cup.getStatus(), CupStatus_Refused);
    EXPECT_FALSE(cup.checkPostGreetAwardLayer());
}

TEST_F(CollectionTest, AGarbledListLetsNoBeginnerIntoTheCup) {
    earlierRun([&] {
        // An unreadable limit must not pass for no limit, so level 5 stays out. For a player who
        // has already joined, the same entry must not close the running cup.
        entryOf("cup")["limit_level"] = "seven";
        start({.level = 5, .events = {"cup"}});
        EXPECT_EQ(cup.getStatus(), CupStatus_Closed);
    });
    // A fresh device, so that nothing saved by the beginner plays into the second half.
    useDevice("of a member");
    earlierRun([&] {
        begin({"cup"});
        win();
    });
    entryOf("cup")["limit_level"] = "seven";
    start();
    EXPECT_EQ(cup.getStatus(), CupStatus_Running);
}

TEST_F(CollectionTest, TheCupsEntryAwardStaysDueWhenTheServerKnowsAHigherScore) {
    earlierRun([&] {
        begin({"cup"});
        win();
        standin::Account player = account();
        // The server's book is raised to 9 while the entry award is still unclaimed. Taking over
        // the higher score must not make the award look already taken, not even after two more
        // starts.
        server().event("cup").book(player)["score"] = 9;
        fetchEvents();
    });
    earlierRun([&] { begin({}); });
    begin({});
    EXPECT_EQ(DataSorbelCup.score, 9);
    EXPECT_TRUE(cup.checkPostGreetAwardLayer());
}

} // namespace
