/*
 * These tests check what the game does with the answers to its event requests: which ones grant
 * something, which are refused, and whether an award arrives exactly once. Smaller events are
 * tested by sending a request directly and listening for the message that ends the wait. The
 * contest of collected lines is played over days of skipped time, through kills, a network that is
 * off, and a server that is busy or slow. Gold serves as the measure: the player starts with 300,
 * and each contest won with 500 lines adds another 300.
 */
#include <algorithm>
#include <span>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/savings/OfferRecords.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/EventRecords.h"
#include "net/ServerDataManager.h"
#include "tests/rig/state_test.h"

namespace {

// Hears one message: "document" when it carries one, else "nothing".
struct Ear final : dk::MessageObserver {
    // Registers itself by address and stays registered until it is destroyed, so it is meant to
    // live as a local variable around one request.
    explicit Ear(const char* name)
        : name(name) {
        dk::MessageCenter::getInstance()->addObserver(this, "Ear");
    }
    ~Ear() { dk::MessageCenter::getInstance()->removeObserver(this); }
    void handleMessage(std::string posted, dk::MessageBase* message) override {
        // The words are appended, so a message posted twice reads "nothingnothing" and fails the
        // comparison as well.
        if (posted == name) heard += message && message->data ? "document" : "nothing";
    }
    std::string name, heard;
};

class EventRepliesTest : public StateTest {
protected:
    static ActivityManager& manager() { return *ActivityManager::getInstance(); }

    // The parameters are a copy owned by this call, which is why their address can be handed over:
    // they outlive the settle() below.
    void send(RequestNetEnum kind, Parameters parameters = {}) {
        ASSERT_EQ(ServerDataManager::getInstance()->requestNetData(kind, &parameters),
                  ServerDataManager::Sent);
        settle();
    }

    // The player has to join the contest before the lines are added, hence the order. After
    // settle() the server has had its chance to hear of both.
    void collect(int lines) {
        manager().claimCollectedLineAttendingAward();
        manager().increaseCollectedLine(lines);
        settle();
    }
    void collectInContest(int lines) {
        start({.level = 30, .events = {"collected_lines"}});
        collect(lines);
    }
};

// A request that waits for an award, with the message that has to be posted when the wait ends,
// whether well or badly.
struct Claim {
    RequestNetEnum kind;
    const char* operation;
    const char* message;
};
// The order matters: the test of good replies takes the first four rows, the test of bad replies
// takes them all.
constexpr Claim kClaims[] = {
    {RequestNet_ClaimGiftBoxActNine, "claim_giftbox", Msg_ClaimGiftBoxActNine},
    {RequestNet_PreventLossClaimAward, "", Msg_GetPreventLossAward},
    {RequestNet_MomentProps, "exchange_goods", Msg_MomentPropsExchange},
    {RequestNet_Promotion_ClaimAward, "", Msg_PromotionAward},
    {RequestNet_GetRedeemCLAward, "", Msg_GetActRedeemCLResult},
    {RequestNet_WorldRank, "global_rank_level", Msg_GetWorldRank},
};

TEST_F(EventRepliesTest, aBadReplyGrantsNothingAndEndsTheWait) {
    start();
    // The tail of a JSON object with its closing brace. The cases put the opening and a status in
    // front, so that each of them would grant 9 gold if its verdict were accepted.
    const std::string awards =
        R"("award": "Gold=9", "reward": "Gold=9", "level": 1, "level_rank": [["A", 1, 1]]})";
    // Each answer is bad in its own way: a server error around a good body, a missing closing
    // brace, a list in place of an object, a verdict that is text. 4294967296 is 2 to the power of
    // 32, which cut down to 32 bits would be 0 and look like success.
    const Fault faults[] = {
        Fault::down(),
        Fault::answers(R"({"status": 0, )" + awards, 500),
        Fault::answers(""),
        Fault::answers(R"({"status": 0, "award": "Gold=9")"),
        Fault::answers("[]"),
        Fault::answers("errorcode 10002"),
        Fault::answers(R"({"status": "0", )" + awards),
        Fault::answers(R"({"status": 4294967296, )" + awards),
    };
    for (const auto& [kind, operation, message] : kClaims) {
        for (const Fault& fault : faults) {
            // A new listener for each fault, so that what it has heard belongs to this request
            // alone.
            const Ear ear(message);
            server().setFault(kind, fault);
            send(kind, {{"request_type", operation}});
            EXPECT_EQ(ear.heard, "nothing") << message << " " << fault.body.value_or("down");
        }
    }
    // The start gold, untouched after all the rounds.
    EXPECT_EQ(save().getPlayerGold(), 300);
    EXPECT_TRUE(DataActivityNine.claimedGiftBoxes.empty());
    EXPECT_EQ(DataRedeemWithCL.rankAwardRequest, StrDataCollected::Failed);
}

TEST_F(EventRepliesTest, aGoodReplyGrantsWithoutLoggingForTheServer) {
    start();
    give("SorbelCoin=50");
    server().forgetHeard();
    int gold = 300;
    for (const auto& [kind, operation, message] : std::span(kClaims).first(4)) {
        const Ear ear(message);
        // There is no status in it: an answer with an award and without a verdict counts as good.
        // One body serves all four requests, and each takes from it the fields it knows.
        server().setFault(kind, Fault::answers(R"({"award": "Gold=9", "level": 4, "spend_sorbelcoin": 30})"));
        send(kind, {{"request_type", operation}});
        EXPECT_EQ(ear.heard, "document") << message;
        EXPECT_EQ(save().getPlayerGold(), gold += 9) << message;
    }
    // All four replies name a price of 30, but the coins fall from 50 to 20. So just one of the
    // requests has taken it.
    EXPECT_EQ(save().getPlayerSorbelCoin(), 20);
    EXPECT_THAT(DataActivityNine.claimedGiftBoxes, testing::ElementsAre(4));
    EXPECT_TRUE(DataPromotion.claimed);
    // The server has booked these awards itself. If the game reported them as well, they would be
    // counted twice.
    EXPECT_TRUE(server().heard(Kind::UploadGoods).empty());
}

TEST_F(EventRepliesTest, smallEventsAreRememberedByTheServer) {
    const rig::Setup setup{.level = 30, .events = {"prevent_loss", "offline_step", "redeem_lines"}};
    earlierRun([&] {
        start(setup);
        ++DataOfflineStep.count_used;
        send(RequestNet_OfflineStep_UploadUsedStep);
        send(RequestNet_PreventLossClaimAward);
        // The second claim has to be turned down; the next run finds a count of one.
        send(RequestNet_PreventLossClaimAward);
        // One line short of the 40 that are needed, so the request fails. The next line completes
        // them and the same request succeeds.
        manager().increaseCollectedLine(39);
        send(RequestNet_GetRedeemCLAward);
        EXPECT_EQ(DataRedeemWithCL.rankAwardRequest, StrDataCollected::Failed);
        manager().increaseCollectedLine(1);
        send(RequestNet_GetRedeemCLAward);
        EXPECT_EQ(DataRedeemWithCL.rankAwardRequest, StrDataCollected::Answered);
        EXPECT_EQ(save().getPlayerGold(), 450);
        EXPECT_EQ(goodsDifference(), "");
    });
    // The new run checks what comes back about the events after a restart, with the same events on
    // offer as before.
    start(setup);
    EXPECT_EQ(DataOfflineStep.count_used, 1);
    EXPECT_EQ(DataPreventLoss.claim_count, 1);
    EXPECT_EQ(DataRedeemWithCL.count, 0);
    EXPECT_FALSE(manager().checkCollectedLineEnable());
}

TEST_F(EventRepliesTest, linesThatWereRedeemedWithoutAnAnswerDoNotComeBack) {
    start({.level = 30, .events = {"redeem_lines"}});
    manager().increaseCollectedLine(40);
    settle();
    server().setFault(Kind::RedeemAward, Fault::replyLost().once());
    send(RequestNet_GetRedeemCLAward);
    run(5); // the event's list is read anew
    EXPECT_EQ(DataRedeemWithCL.receive_enable, 0);
    EXPECT_EQ(DataRedeemWithCL.count, 0);
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(EventRepliesTest, theContestsRankingAlwaysShowsThePlayer) {
    earlierRun([&] {
        // The upload of the lines fails, so the 14 lines exist in the game's own save and nowhere
        // else when the next run begins.
        server().setFault(Kind::LinesUpload, Fault::down());
        collectInContest(14);
    });
    start();
    EXPECT_EQ(DataCollectedLine.count, 14) << "the server hasn't heard of them";
    DataFacebook.name = "Ann";
    // Position of the player's row. If there is none, the result equals the size of the list and
    // at() throws, so a missing row can't go unnoticed.
    const auto ownRow = [] {
        const auto& rows = DataCollectedLine.rankList;
        return std::ranges::find(rows, save().getPlayerID(), &StrDataCollectedRank::playerId) - rows.begin();
    };
    send(RequestNet_GetCollectedLineRank);
    EXPECT_EQ(DataCollectedLine.rankList.at(ownRow()).rank, ownRow() + 1);
    EXPECT_EQ(DataCollectedLine.rankList.at(ownRow()).name, "Ann");

    // With such a best count the player falls out of the first hundred. The list keeps its length
    // of 100, and its last row, index 99, belongs to the player and shows the true rank.
    server().offer("events/collected_lines")["best_count"] = 100'000;
    send(RequestNet_GetCollectedLineRank);
    ASSERT_EQ(DataCollectedLine.rankList.size(), 100u);
    EXPECT_EQ(ownRow(), 99);
    EXPECT_GT(DataCollectedLine.rankList.back().rank, 100);
    EXPECT_EQ(DataCollectedLine.rankList.back().count, 14);
}

// No popup is needed for it, and no kill loses or doubles it.
TEST_F(EventRepliesTest, theContestsAwardArrivesOnceAfterItsEnd) {
    // The first step wins the contest, the second lets it end and is killed at its commits, and
    // the third starts again. Wherever the kill falls, 300 + 300 = 600 gold is expected.
    killAtEachCommit([&] { collectInContest(500); },
                     [&] {
                         skip(3 * standin::kDay);
                         EXPECT_EQ(save().getPlayerGold(), 600);
                         EXPECT_EQ(DataContestResults.unshown.back().rank, 1);
                         manager().claimCollectedLineRankAward(DataCollectedLine.period, "Gold=1"); // no
                                                                                                    // second
                                                                                                    // time
                         EXPECT_EQ(goodsDifference(), "");
                     },
                     [&] {
                         start();
                         EXPECT_EQ(save().getPlayerGold(), 600);
                         EXPECT_EQ(goodsDifference(), "");
                     });
}

// All phones ask for it in the same second. The answer may even come when the next contest is running, which
// is a day after the one before.
TEST_F(EventRepliesTest, noBusyServerAndNoOtherContestTakesTheAwardAway) {
    collectInContest(500);
    server().setFault(Kind::LinesAward, Fault::answers("<html>busy</html>").once());
    skip(3 * standin::kDay);
    EXPECT_EQ(save().getPlayerGold(), 600);

    // Brings the game from the end of the first contest into the second one.
    skip(standin::kDay);
    collect(500);
    // The delay makes the answer for the second contest arrive when the third is already running.
    // It has to be paid as the second's, without touching the count or the award of the third.
    server().setFault(Kind::LinesAward, Fault::slow(5).once());
    skip(4 * standin::kDay);
    EXPECT_EQ(save().getPlayerGold(), 900);
    EXPECT_EQ(DataCollectedLine.count, 0);
    EXPECT_EQ(DataCollectedLine.rankAward, 0) << "the one that runs now";
    collect(500);
    skip(3 * standin::kDay);
    // Three contests won: 300 + 3 * 300 = 1200.
    EXPECT_EQ(save().getPlayerGold(), 1200);
    EXPECT_EQ(DataContestResults.unshown.size(), 3u) << "no contest takes the page of another";
    EXPECT_EQ(goodsDifference(), "");
}

// The parameter is the number of days that the player stays away without a network.
class MissedContest : public EventRepliesTest, public testing::WithParamInterface<double> {};

// The server lists the latest contest only.
TEST_P(MissedContest, paysWhoComesBackAfterTheNextHasBegun) {
    earlierRun([&] {
        collectInContest(500);
        // The lines have reached the server by now, as collect() waits for it. What the player
        // misses is the end of the contest and its award.
        DesktopJava::setNetwork(false);
        skip(GetParam() * standin::kDay);
    });
    start();
    // After 4.5 days the next contest is running and gets loaded. After 7.5 days that one is over
    // too, and the award of the first is still due.
    EXPECT_EQ(DataCollectedLine.loaded, GetParam() < 7);
    EXPECT_EQ(save().getPlayerGold(), 600);
    EXPECT_EQ(DataContestResults.unshown.size(), 1u);
    EXPECT_EQ(goodsDifference(), "");
    run(300);
    // Five more minutes with the award settled must not bring a second request for it.
    EXPECT_EQ(server().heard(Kind::LinesAward).size(), 1u);
}

INSTANTIATE_TEST_SUITE_P(NextOneRunsOrIsOver, MissedContest, testing::Values(4.5, 7.5));

using Unsettled = std::pair<std::string, size_t>; // the answer, and how often the next visit asks for it
class UnsettledContest : public EventRepliesTest, public testing::WithParamInterface<Unsettled> {};

TEST_P(UnsettledContest, isAskedAboutOnceAVisit) {
    restless = false; // counts requests
    earlierRun([&] {
        collectInContest(500);
        DesktopJava::setNetwork(false);
        skip(4.5 * standin::kDay);
    });
    const auto& [answer, asked] = GetParam();
    // No once(): the server sticks to this answer, however often it is asked.
    server().setFault(Kind::LinesAward, Fault::answers(answer));
    start();
    // Five fetched lists and five minutes count as one visit, so they may lead to a single request
    // between them.
    for (int i = 0; i < 5; ++i) {
        fetchEvents();
        run(60);
    }
    EXPECT_EQ(server().heard(Kind::LinesAward).size(), 1u);
    server().forgetHeard();
    // An hour's pause makes a new visit. Whether the game asks again now depends on the answer it
    // got before.
    skip(3600);
    EXPECT_EQ(server().heard(Kind::LinesAward).size(), asked);
}

// The first two answers leave the matter open, so the next visit asks once more. The last two have
// a status of 1 and no award to pay out, which settles it for good.
INSTANTIATE_TEST_SUITE_P(NeverOrWithoutAnAward, UnsettledContest,
                         testing::Values(Unsettled(R"({"status": 9, "current_rank": {}})", 1),
                                         Unsettled("errorcode 10002", 1),
                                         Unsettled(R"({"status": 1, "reward": {}})", 0),
                                         Unsettled(R"({"status": 1, "current_rank": 700})", 0)));

TEST_F(EventRepliesTest, theContestsAwardDoesNotWaitForTheRedeemPhase) {
    const rig::Setup setup{.level = 30, .events = {"collected_lines", "redeem_lines"}};
    earlierRun([&] {
        start(setup);
        // The award can't be fetched in this run, so it is still owed when the next run finds the
        // redeem phase going on.
        server().setFault(Kind::LinesAward, Fault::down());
        collect(500);
        skip(3 * standin::kDay);
    });
    start(setup);
    EXPECT_TRUE(manager().checkCollectedLineEnable()) << "lines count for the redeem phase";
    EXPECT_EQ(save().getPlayerGold(), 600);
}

TEST_F(EventRepliesTest, buyingAFestivalPackBringsOutTheNext) {
    start({.level = 30, .events = {"festival_discount"}});
    // Stands in for a purchase in the shop: the receipt is recorded and then checked by the
    // server, and the pack's level and product both move from 1 to 2.
    save().addOneIapRecord("order", "sorbel_sale_1", "receipt", "");
    settle();
    EXPECT_EQ(DataFestivalDiscount.packageLevel, 2);
    EXPECT_EQ(DataFestivalDiscount.iap_id, 2);
    EXPECT_EQ(goodsDifference(), "");
}

} // namespace
