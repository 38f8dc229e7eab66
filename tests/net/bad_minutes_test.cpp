/*
 * Breaks the disk, the server or its replies for seconds or minutes, then checks that the game's
 * save and the server's account agree again. A test starts a player, sets a fault, sets off a
 * payment, login, receipt or list, lets time pass with run, and lifts the fault or lets it run
 * out. An empty goodsDifference and an open shop then show that nothing is left of it. Faults are
 * set on the test server, on the database, or in a carrier that rewrites replies.
 */
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "net/CountryCodeManager.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataLogin.h"
#include "net/RequestFacts.h"
#include "social/SorbelFacebookManager.h"
#include "standin/Wire.h"
#include "storage/AwardSources.h"
#include "storage/PlayerInfo.h"
#include "tests/net/net_test.h"

// A disk that is full for seconds, a server that hangs or fails for minutes, an account that changes
// meanwhile. Then the minute is over, and nothing of it is left.

namespace {

constexpr int kPrice = 20, kFirstGold = 300;
constexpr double kFullFor = 5; // seconds

class BadMinute : public NetTest {
protected:
    // SQLite refuses writes on a connection while query_only is on but goes on reading, which is
    // how a full disk looks to the game. The setting lasts until it is switched off.
    static void fillDisk(bool full) {
        save().execSQL(full ? "PRAGMA query_only = ON" : "PRAGMA query_only = OFF");
    }
    // The disk gets full at the n-th commit from now on. False when there was none.
    bool runWithFullDisk(int commit, double seconds) {
        bool full = false;
        // The counter belongs to the hook and runs on below zero, so it strikes once: with commit
        // = 3 two commits pass and the third is rolled back, with later writes refused. The hook
        // refers to the local flag and has to be gone before this method returns.
        Common::MySQLite::setCommitHook([&full, left = commit]() mutable {
            if (--left != 0) return;
            full = true;
            fillDisk(true);
            save().execSQL("ROLLBACK");
        });
        // A double holds half seconds exactly, so the comparison with kFullFor is met once, in the
        // tenth step counted from the strike. A late strike prolongs the loop: one in the last
        // step of 30 seconds gets nine more, until 34.5, so the disk is writable again on return.
        for (double passed = 0, since = 0; passed < seconds || (full && since < kFullFor); passed += 0.5) {
            run(0.5);
            if (full && (since += 0.5) == kFullFor) fillDisk(false);
        }
        Common::MySQLite::setCommitHook({});
        return full;
    }
    static void pay() { net().requestConsumeGold(kPrice, "Goods_5=1"); }
    // The server books the price but its answer is lost, so the game can't know whether it has
    // paid.
    void loseAPayment() {
        server().setFault(Kind::SpendGold, Fault::replyLost().once());
        pay();
        run(0.5);
    }
    // The shop for gold is open, and what is paid for comes at once.
    void expectOpenShop() {
        const int before = save().getFixedTypePropCount(5);
        pay();
        run(1);
        EXPECT_EQ(save().getFixedTypePropCount(5), before + 1);
    }
    // The player has come to that level on another device.
    void playElsewhere(int level) {
        // playElsewhere(3) gives [1,1000,1], [2,1000,1] and [3,0,0]: the levels below are played,
        // the last one is only open. The account's list is replaced, not extended, and the game
        // should then report 3 as its highest unlocked level.
        standin::Json levels = standin::Json::list();
        for (int number = 1; number <= level; ++number)
            levels.push(standin::Json::list({number, number < level ? 1000 : 0, number < level ? 1 : 0}));
        account().change("levels") = std::move(levels);
    }
    int logins() { return sent(RequestNet_LoginUser) + sent(RequestNet_LoginWithSocialID); }
};

TEST_F(BadMinute, aFullDiskCostsNoPaymentWhereverItStrikes) {
    constexpr int kMoreGold = 1000; // on a restless line there are many commits
    start({.level = 30});
    give("Gold=" + std::to_string(kMoreGold));
    int payments = 0;
    // Each round pays once and strikes one commit later, until a round has fewer commits than
    // that. So the strike moves through the whole settlement, and the last round is a payment
    // without one. The 1300 gold are enough for 65 rounds.
    for (int commit = 1, struck = true; struck; ++commit) {
        SCOPED_TRACE("commit " + std::to_string(commit));
        pay();
        struck = runWithFullDisk(commit, 30);
        ASSERT_TRUE(runUntil([] { return !GoodsDoubt::getInstance()->isRaised(); }, 10));
        ++payments;
        EXPECT_EQ(save().getFixedTypePropCount(5), payments);
        EXPECT_EQ(goodsDifference(), "");
    }
    // At least three payments mean at least two strikes, so a hook that never fires can't pass for
    // success.
    EXPECT_GT(payments, 2);
    EXPECT_EQ(save().getPlayerGold(), kFirstGold + kMoreGold - payments * kPrice);
}

TEST_F(BadMinute, aKillWhileThePaymentIsSettledCostsNothing) {
    killAtEachCommit(
        [this] {
            start({.level = 30});
            loseAPayment();
        },
        [this] { run(5); },
        [this] {
            start();
            run(5);
            // One prop and 280 gold: the restart neither loses the payment nor delivers or charges
            // it twice.
            EXPECT_EQ(save().getFixedTypePropCount(5), 1);
            EXPECT_EQ(save().getPlayerGold(), kFirstGold - kPrice);
            EXPECT_EQ(goodsDifference(), "");
            expectOpenShop();
        });
}

// --- Whoever doesn't pay with gold doesn't wait for the count ---

TEST_F(BadMinute, moneyDoesNotWaitBehindAHangingCount) {
    start({.level = 30});
    // The count that follows a lost payment goes out as a login, and this one hangs for a minute.
    // The receipt recorded two seconds later must not queue behind it.
    server().setFault(Kind::Login, Fault::slow(60).once());
    loseAPayment();
    run(2);
    save().addOneIapRecord("order", "sorbel_gold_1", "receipt", "");
    run(5);
    EXPECT_EQ(save().getIapRecordSize(), 0);
    // The count is still out, so the 20 of the lost payment may not be deducted yet: 780 or 800
    // are both right. Once the hanging login is over it must be 780 exactly.
    EXPECT_GE(save().getPlayerGold(), kFirstGold + 500 - kPrice);
    run(70);
    EXPECT_EQ(save().getPlayerGold(), kFirstGold + 500 - kPrice);
    EXPECT_EQ(goodsDifference(), "");
    expectOpenShop();
}

// The server may have booked what it hasn't confirmed, or not.
TEST_F(BadMinute, anOutageOfTheLogHoldsNoPaymentBack) {
    start({.level = 30});
    const int price = 90, won = 100;
    int paid = 0, earned = 0;
    // Eight rounds: four outages, each with a payment that the server books and one that it
    // doesn't. A round earns 100 and spends 90 + 20 or only 20, so the gold goes from 300 to 290,
    // then 370, and ends at 580.
    for (const Fault& outage :
         {Fault::down(), Fault::replyLost(), Fault::silent(), Fault::answers("", 503)}) {
        for (const bool charged : {true, false}) {
            SCOPED_TRACE(std::to_string(outage.booked) + std::to_string(outage.delay) +
                         (charged ? " charged" : " not charged"));
            server().setFault(Kind::UploadGoods, outage);
            save().playerGetAward("Gold=" + std::to_string(won), true, AwardFrom_StageAward);
            earned += won;
            run(3);
            server().setFault(Kind::SpendGold, (charged ? Fault::replyLost() : Fault::down()).once());
            messages.clear();
            net().requestConsumeGold(price, "GameReborn");
            run(20);
            EXPECT_EQ(posted(Msg_ConsumeGoldSuccess), charged);
            paid += charged ? price : 0;
            messages.clear();
            pay();
            run(1);
            EXPECT_EQ(posted(Msg_ConsumeGoldSuccess), 1);
            paid += kPrice;

            server().clearFaults();
            run(130);
            EXPECT_EQ(save().getPlayerGold(), kFirstGold + earned - paid);
            EXPECT_EQ(goodsDifference(), "");
        }
    }
}

// The times that the game tells are the server's from then on.
TEST_F(BadMinute, anHourOfFreeBoostersOutlivesALateAnswer) {
    start({.level = 30});
    save().increaseUnlimitGoodsTime("Unlimit_Goods_1", 0.001f); // over, and known to both sides
    run(70);
    ASSERT_EQ(save().checkUnlimitGoodsRemaining(1), 0);
    // The server books the payment, while the game waits 70 seconds and then gets a failure. The
    // hour has to reach it some other way, and 90 seconds after the payment about 3510 of its 3600
    // seconds are left.
    server().setFault(Kind::SpendGold, Fault{.status = -1, .delay = 70, .booked = true, .times = 1});
    net().requestConsumeGold(kPrice, "Unlimit_Goods_1=1");
    run(90);
    EXPECT_GT(save().checkUnlimitGoodsRemaining(1), 3000);
}

// --- The player goes first ---

TEST_F(BadMinute, aSocialLoginWaitsForNoCount) {
    start({.level = 30});
    GoodsDoubt::getInstance()->raise();
    server().setFault(Kind::Login, Fault::slow(20).once());
    // One login belongs to start, the second is the count for the doubt, now hanging for 20
    // seconds. The social login has to get past it.
    ASSERT_TRUE(runUntil([this] { return logins() == 2; }, 5));
    server().setFault(Kind::SocialLogin, Fault::replyLost().once());
    SorbelFacebookManager::getInstance()->requestLogin();
    run(1);
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 1);
    SorbelFacebookManager::getInstance()->requestLogin(); // impatient
    run(1);
    EXPECT_EQ(posted(Msg_LoginFacebookSuccess), 1);
    EXPECT_TRUE(save().getConnetedServer(SocialType_Facebook));
    run(40);
    EXPECT_EQ(goodsDifference(), "");
    expectOpenShop();
}

TEST_F(BadMinute, anAccountThatChangesTakesNoAnswerOfTheOldOne) {
    const std::pair<const char*, std::function<void()>> underWay[] = {
        {"count", [] { GoodsDoubt::getInstance()->raise(); }},
        {"login", [] { NetDataLogin::getInstance()->repeat(); }},
        {"payment", [] { pay(); }},
        {"receipt", [] { save().addOneIapRecord("order", "sorbel_gold_1", "receipt", ""); }},
        {"log", [] { save().playerGetAward("Gold=10", true, AwardFrom_StageAward); }},
    };
    start({.level = 30});
    for (const auto& [name, send] : underWay) {
        SCOPED_TRACE(name);
        // All four kinds are slowed, so it doesn't matter which of them an entry sends. The switch
        // comes after two of the ten seconds, so the answer is meant for a player who is gone.
        for (const Kind kind : {Kind::Login, Kind::SpendGold, Kind::VerifyReceipt, Kind::UploadGoods})
            server().setFault(kind, Fault::slow(10).once());
        send();
        run(2);
        switchAccount();
        const std::string player = save().getPlayerID();
        server().clearFaults();
        run(30);
        EXPECT_EQ(save().getPlayerID(), player);
        EXPECT_EQ(goodsDifference(), "");

        save().playerGetAward("Gold=100", true, AwardFrom_StageAward);
        run(3);
        // The new account now loses an answer of its own. Exactly one prop shows that this was
        // settled, and that the old account's payment for the same goods was not delivered here.
        loseAPayment();
        run(5);
        EXPECT_EQ(save().getFixedTypePropCount(5), 1);
        expectOpenShop();
        EXPECT_EQ(goodsDifference(), "");
    }
}

// --- The login ---

TEST_F(BadMinute, whatIsNoAnswerLeavesNobodyLoggedOut) {
    // Three answers that are no login, and a good one that can't be saved. An unsaved login must
    // not count either, so the key stays empty until the disk takes it.
    const std::pair<const char*, std::function<void()>> minutes[] = {
        {"error page", [this] { answer(RequestNet_LoginUser, "<html>Busy</html>"); }},
        {"gateway's object", [this] { answer(RequestNet_LoginUser, R"({"message":"Busy"})"); }},
        {"too many requests", [this] { answer(RequestNet_LoginUser, "", 429); }},
        {"full disk", [] { fillDisk(true); }},
    };
    for (const auto& [name, begin] : minutes) {
        useDevice(name);
        earlierRun([&] {
            SCOPED_TRACE(name);
            start({.loggedIn = false});
            run(0.5);
            begin();
            net().requestNetData(RequestNet_LoginUser);
            run(kFullFor);
            EXPECT_TRUE(PublicKey.empty());
            server().clearFaults();
            fillDisk(false);
            run(10);
            EXPECT_FALSE(PublicKey.empty());
            EXPECT_EQ(save().getPlayerGold(), kFirstGold);
            EXPECT_EQ(goodsDifference(), "");
        });
    }
}

TEST_F(BadMinute, anAnswerThatNamesNobodyIsNoRefusal) {
    constexpr char kNobody[] = R"({"status":0,"user_id":7})";
    start({.loggedIn = false});
    answer(RequestNet_LoginUser, kNobody);
    net().requestNetData(RequestNet_LoginUser);
    run(300);
    server().clearFaults();
    // After five minutes of useless answers the pause between tries must still be short enough for
    // a login within 65 seconds.
    run(65);
    EXPECT_FALSE(PublicKey.empty());

    Fault bound = Fault::answers(kNobody).once();
    // The server carries out the binding although its reply can't be used. The game reports one
    // failure and yet has to learn of the gold by another way.
    bound.booked = true; // with its gold
    server().setFault(Kind::SocialLogin, bound);
    SorbelFacebookManager::getInstance()->requestLogin();
    run(12);
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 1);
    EXPECT_GT(save().getPlayerGold(), kFirstGold);
    EXPECT_EQ(goodsDifference(), "");
}

// A disk that gets full in the middle of it, too.
TEST_F(BadMinute, aLoginBringsAllOrIsRepeated) {
    constexpr int kCommits = 12; // of a login
    // Each round has its own device, with a player at level 5 from a first run. The strike must
    // happen in every round, so the test also fails if there are fewer than 12 commits in 30
    // seconds.
    for (int commit = 1; commit <= kCommits; ++commit) {
        SCOPED_TRACE("commit " + std::to_string(commit));
        useDevice("phone " + std::to_string(commit));
        earlierRun([this] { start({.level = 5}); });
        earlierRun([&] {
            start({.loggedIn = false});
            run(0.5);
            playElsewhere(9);
            net().requestNetData(RequestNet_LoginUser);
            EXPECT_TRUE(runWithFullDisk(commit, 30));
            EXPECT_FALSE(PublicKey.empty());
            // Only the server knew of level 9, so the login was carried through after the strike.
            // The unchanged 300 gold show that repeating it granted nothing twice.
            EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 9);
            EXPECT_EQ(save().getPlayerGold(), kFirstGold);
            EXPECT_EQ(goodsDifference(), "");
        });
    }
}

TEST_F(BadMinute, aRepeatedLoginBringsTheProgressOfAnotherDevice) {
    start({.level = 5});
    playElsewhere(9);
    NetDataLogin::getInstance()->repeat();
    run(2);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 9);

    playElsewhere(12);
    const std::string key = PublicKey, player = save().getPlayerID();
    for (const char* body : {"<html>Busy</html>", "errorcode 11003", "errorcode 5"}) {
        answer(RequestNet_LoginUser, body);
        NetDataLogin::getInstance()->repeat();
        run(3);
        EXPECT_EQ(PublicKey, key) << body;
        EXPECT_EQ(save().getPlayerID(), player) << body;
    }
    server().clearFaults();
    NetDataLogin::getInstance()->repeat();
    run(10);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 12);
}

TEST_F(BadMinute, freeTimeThatCameGarbledArrivesWithTheNextCounts) {
    start({.level = 30});
    account().give("Unlimit_Goods_1=1");
    std::vector<const char*> garbled = {R"("soon")", R"({"Goods_1":{"start":"now","end":{}}})"};
    // Passes every request to the server and rewrites only logins, recognized by the last kind
    // that the server has heard. The garbled values are taken from the back: first the object,
    // then the word, and from the third login on the true reply goes through.
    carrier = [&](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        if (server().heard().back().kind != Kind::Login || garbled.empty()) return reply;
        standin::Json counts = standin::Json::parse(standin::unpackReply(reply.body));
        counts["unlimit_goods"] = standin::Json::parse(garbled.back());
        garbled.pop_back();
        reply.body = counts.write();
        return reply;
    };
    NetDataLogin::getInstance()->repeat();
    run(15);
    EXPECT_GT(save().checkUnlimitGoodsRemaining(1), 3500);
}

TEST_F(BadMinute, goldThatCameGarbledForMinutesIsCountedWhenItCanBeRead) {
    start({.level = 30});
    account().give("Gold=100");
    bool garbles = true;
    carrier = [&](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        if (server().heard().back().kind != Kind::Login || !garbles) return reply;
        standin::Json counts = standin::Json::parse(standin::unpackReply(reply.body));
        counts["goods"]["Gold"] = "many";
        reply.body = counts.write();
        return reply;
    };
    server().setFault(Kind::SpendGold, Fault::replyLost().once());
    net().requestConsumeGold(kPrice, "GameReborn", std::make_shared<bool>()); // the level is over by then
    run(300);
    EXPECT_NE(goodsDifference(), "");
    garbles = false;
    run(70);
    // The 20 gold are not deducted: what was bought for a level that is over has to be given back,
    // which leaves 300 + 100.
    EXPECT_EQ(save().getPlayerGold(), kFirstGold + 100);
    EXPECT_EQ(goodsDifference(), "");
    expectOpenShop();
}

// --- The jobs ---

TEST_F(BadMinute, aListThatCameAfterOneIsReadAnewAtOnce) {
    start({.level = 30, .events = {"coin_tasks"}});
    server().setFault(Kind::FirstList, Fault::down());
    DataActivity.received = false;
    run(130);
    server().clearFaults();
    ASSERT_TRUE(runUntil([] { return DataActivity.received; }, 65));
    GoodsDoubt::getInstance()->readAnew(DataActivitySorbelCoinTask); // before any job has seen it
    // No time passes between readAnew and this, so the request it leads to is still counted.
    server().forgetHeard();
    run(5);
    EXPECT_EQ(sent(RequestNet_OnlineActivity), 1);
}

TEST_F(BadMinute, theEventsComeBackTenMinutesAfterTooManyRequests) {
    restless = false; // counts requests
    server().setFault(Kind::FirstList, Fault::answers("", 429));
    start({.level = 30, .events = {"coin_tasks"}});
    const int asked = sent(RequestNet_OnlineActivity);
    run(30);
    EXPECT_EQ(sent(RequestNet_OnlineActivity), asked);
    server().clearFaults();
    // Ten minutes and a margin bring one more request, whose good list ends the asking: in the
    // next 1300 seconds, more than two such pauses, none may follow.
    run(610);
    EXPECT_TRUE(DataActivitySorbelCoinTask.valid);
    run(1300);
    EXPECT_EQ(sent(RequestNet_OnlineActivity), asked + 1);
}

// It may only have forgotten them for a moment.
TEST_F(BadMinute, eventsThatAListLeavesOutAreAskedForAgainTenMinutesLater) {
    restless = false;
    start({.level = 30, .events = {"coin_tasks"}});
    // None of these lists yields the coin tasks. Each is given once, so the request ten minutes
    // later gets the true list and the event is valid again.
    for (const char* list : {"[]", "{}", R"([{"id":99}])", R"([{"id":5,"deadline":300,"identifier":"x"}])"}) {
        server().setFault(Kind::FirstList, Fault::answers(list).once());
        fetchEvents();
        EXPECT_FALSE(DataActivitySorbelCoinTask.valid) << list;
        run(610);
        EXPECT_TRUE(DataActivitySorbelCoinTask.valid) << list;
    }
    server().forgetHeard();
    run(1300);
    EXPECT_EQ(sent(RequestNet_OnlineActivity), 0);
}

TEST_F(BadMinute, aWonLevelIsToldAgainWithoutTheSecondList) {
    start({.level = 3});
    server().setFault(Kind::SecondList, Fault::down());
    run(62);
    // Only the first upload fails, while the second list stays down to the end. The repeat must
    // come within 12 seconds without waiting for that list.
    server().setFault(Kind::UploadLevels, Fault::down().once());
    const int stars = account().stars();
    int losses = 0;
    save().completeStage(3, 5000, 3, losses);
    net().uploadLevelData();
    run(12);
    EXPECT_EQ(account().stars(), stars + 3);
}

// Ten minutes of a server that fails, or whose answers are of no use.
TEST_F(BadMinute, nobodyAsksAFailingServerEverySecond) {
    const std::tuple<const char*, Kind, std::function<void()>> questions[] = {
        {"first login", Kind::Login,
         [this] {
             answer(RequestNet_LoginUser, "", 502);
             net().requestNetData(RequestNet_LoginUser);
         }},
        {"receipt on a full disk", Kind::VerifyReceipt,
         [this] {
             // Login and receipt have to be written before the disk fills. After that no answer to
             // the receipt can be stored, so the game keeps asking.
             logIn();
             save().addOneIapRecord("order", "sorbel_gold_1", "receipt", "");
             fillDisk(true);
         }},
        {"first list without a time", Kind::FirstList,
         [this] {
             answer(RequestNet_OnlineActivity, R"([{"id":27,"deadline":5000,"day":{"day":1}}])");
             logIn();
         }},
        {"second list without a time", Kind::SecondList,
         [this] {
             answer(RequestNet_OnlineActivity2, R"([{"event_id":26,"cycling":1}])");
             logIn();
         }},
        {"progress in events", Kind::CoinTaskUpload,
         [this] {
             server().switchOn("coin_tasks");
             logIn();
             answerSeconds = 0.9; // whoever asks each second finds the lists complete in between
             answer(RequestNet_SorbelCoinTask_UploadTaskInfo, R"({"status":"ok"})");
             UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_UseProp);
         }},
        {"country", Kind::Country,
         [this] {
             server().setFault(Kind::Country, Fault::down());
             CountryCodeManager::getInstance()->requestCountryCode();
         }},
    };
    for (const auto& [name, kind, begin] : questions) {
        useDevice(name);
        earlierRun([&] {
            SCOPED_TRACE(name);
            start({.level = 40, .loggedIn = false});
            run(0.5);
            begin();
            server().forgetHeard();
            run(600);
            // Six to 24 requests in 600 seconds, on average one in 100 to one in 25 seconds: the
            // game doesn't give up, and it stays far from the 600 of asking every second.
            EXPECT_GT(server().heard(kind).size(), 5u);
            EXPECT_LT(server().heard(kind).size(), 25u);
        });
    }
}

} // namespace
