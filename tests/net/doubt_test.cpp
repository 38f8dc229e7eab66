#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "net/ServerDataManager.h"
#include "standin/Wire.h"
#include "storage/AwardSources.h"
#include "storage/GoldPayment.h"
#include "storage/PlayerInfo.h"
#include "tests/events/playing_test.h"

// What becomes of the player's goods when an answer is lost, late or for somebody else.

namespace {

class Doubt : public PlayingTest {
protected:
    // Static like the other helpers that need no fixture object, so that lambdas without a
    // capture, as in the case table below, can call them.
    static ServerDataManager& net() { return *ServerDataManager::getInstance(); }
    int logins() { return static_cast<int>(server().heard(Kind::Login).size()); }
    // The fault is used up by one request, so whatever the game sends afterwards to clear up the
    // doubt gets a normal answer.
    void loseTheNext(Kind kind) { server().setFault(kind, Fault::replyLost().once()); }
    static int gold() { return save().getPlayerGold(); }
    // True means that the request went out, and says nothing about its answer.
    static bool ask(RequestNetEnum kind, const char* parameter, const char* value) {
        return net().requestNetData(kind, {{parameter, value}}) == ServerDataManager::Sent;
    }
    // Hands the purpose back so that a claim lambda can turn the call into a bool with !empty().
    // The result of the request itself is dropped; whether the payment worked shows later in the
    // gold and the goods.
    static std::string spend(int price, const std::string& purpose) {
        net().requestConsumeGold(price, purpose);
        return purpose;
    }
};

// Runs the same claims once for each way to spoil an answer. In each way the server has done its
// part, and the game can't tell so from what it receives.
class LostClaims : public Doubt, public testing::WithParamInterface<const char*> {
protected:
    void lose(Kind kind) {
        // As a string_view the parameter is compared by its text. With the bare const char* the
        // comparisons below would compare addresses.
        const std::string_view way = GetParam();
        if (way == "Silence") return loseTheNext(kind);
        if (way != "GarbledFields") {
            Fault page =
                Fault::answers(way == "ErrorPage" ? "<html>Busy</html>" : R"({"message":"Busy"})").once();
            // The request counts on the server although the answer is a fixed page. That makes it
            // a lost claim and not one that failed.
            page.booked = true;
            return server().setFault(kind, page);
        }
        // The carrier stays installed after this claim, so the kind to spoil lives in a member.
        // The next call of lose() sets it again and puts an equal carrier in place.
        m_garbled = kind;
        carrier = [this](const std::string& path, const std::string& body) {
            // The request has to be handled first: that is what makes it the last one heard, whose
            // kind is looked at next.
            standin::Reply reply = server().handle(path, body);
            if (server().heard().back().kind == m_garbled) {
                reply.body = garble(reply.body);
                // One answer is spoiled and no more. From here on the carrier passes replies
                // through unchanged, so the game can recover.
                m_garbled = Kind::Unknown;
            }
            return reply;
        };
    }

private:
    // All but the verdict.
    static std::string garble(const std::string& body) {
        // The body comes packed from the server and has to be unpacked before it can be parsed. It
        // goes back as plain JSON.
        standin::Json reply = standin::Json::parse(standin::unpackReply(body));
        // Text turns into a number and everything else, nested objects included, into text, so no
        // field but the verdict keeps its type. {"status":0,"award":"Gold=9"} becomes
        // {"status":0,"award":7}.
        for (const auto& [key, value] : reply.members())
            if (key != "status") reply[key] = value.isText() ? standin::Json(7) : standin::Json("seven");
        return reply.write();
    }

    // Unknown stands for "nothing to spoil".
    Kind m_garbled = Kind::Unknown;
};

// The values serve twice: lose() tells the ways apart by them, and they become part of the test
// names, for which GoogleTest allows letters, digits and underscores. A value that lose() doesn't
// know is treated like GatewaysObject.
INSTANTIATE_TEST_SUITE_P(By, LostClaims,
                         testing::Values("Silence", "ErrorPage", "GatewaysObject", "GarbledFields"),
                         [](const auto& info) { return info.param; });

// Each is claimed while its answer gets lost. Ten seconds later the game knows what the server has booked,
// and the next claim of the kind gets through.
TEST_P(LostClaims, standRightWithinSeconds) {
    // With a threshold of zero the first gift of the day and of the week can be claimed without
    // any task done. The offer is changed before start(), so that the game reads it this way from
    // the beginning.
    server().offer("events/dailytasks")["gifts"]["day"].items()[0]["require_activeness"] = 0;
    server().offer("events/dailytasks")["gifts"]["week"].items()[0]["require_activeness"] = 0;
    start({.level = 30,
           .events = {"pieces", "treasure", "dailytasks", "coin_tasks", "coin_props", "coin_wheel", "jigsaw",
                      "pass"}});
    jigsaw.recordShowPostLayer();
    jigsaw.addStar(999);
    // It waits for the server after each piece for which a request went out, so that no unlocking
    // is still under way when the first fault is armed.
    for (int piece = 1; piece <= 16; ++piece)
        if (jigsaw.unlockPiece(piece)) settle();
    pass.refresuOldDataStep();
    win(30);
    give("SorbelCoin=2000");
    settle();

    UserDataActivityDailyTasks& daily = *UserDataActivityDailyTasks::getInstance();
    UserDataActivityEndlessTreasure& treasure = *UserDataActivityEndlessTreasure::getInstance();
    // One row for each kind of claim. claim() has to return true once the claim is made, and where
    // it calls something without a result, the expression is built to be true. isKnown() looks at
    // the record; rows that just return true leave the judgement to the comparison of goods. The
    // link row sends nothing itself: it fills in the code, and the running game has to pick it up
    // within the wait. Later rows build on earlier ones, as the second piece gift follows the
    // first.
    const struct {
        const char* name;
        Kind kind;
        std::function<bool()> claim;
        std::function<bool()> isKnown; // the record says that it is claimed
    } cases[] = {
        {"piece gift", Kind::PiecesClaim, [&] { return pieces.claimGift(0); },
         [&] { return pieces.checkClaimed(0); }},
        {"next piece gift", Kind::PiecesClaim, [&] { return pieces.claimGift(1); },
         [&] { return pieces.checkClaimed(1); }},
        {"treasure", Kind::TreasureClaim, [&] { return treasure.tryClaim(0) == treasure.Sent; },
         [&] { return DataEndlessTreasure.cur_index == 1; }},
        {"day gift", Kind::DailyTasksDayGift, [&] { return daily.claimTodayGift(0); },
         [&] { return DataDailyTasks.day.awards[0].is_claim; }},
        {"week gift", Kind::DailyTasksWeekGift, [&] { return daily.claimWeekGift(0); },
         [&] { return DataDailyTasks.week.awards[0].is_claim; }},
        {"welcome gift", Kind::CoinTaskFreeCoins, [&] { return tasks.claimFreeCoin(); },
         [&] { return DataActivitySorbelCoinTask.freeCoinAward.empty(); }},
        {"jigsaw gift", Kind::JigsawGift, [&] { return jigsaw.claimGift(1); },
         [&] { return DataJigsaw.gifts.at(1).claimed; }},
        {"pass level", Kind::PassLevelAward, [&] { return pass.claimLevelAward(0, true) == pass.ClaimSent; },
         [&] { return DataSorbelPass.levelAwards[0].freeClaimed; }},
        {"coin wheel", Kind::CoinWheelSpin,
         [&] { return UserDataActivityTurnTableMoment::getInstance()->spinTurnTable(); },
         [] { return true; }},
        {"wheel", Kind::WheelSpin, [] { return net().requestSpinTurnTable(); },
         [] { return DataSpin.state == 0; }},
        {"video", Kind::VideoGift, [&] { return ask(RequestNet_GetAwardVideoGiftData, "request_type", "3"); },
         [] { return true; }},
        {"code", Kind::RedeemCode, [&] { return ask(RequestNet_ExchangeCode, "code", "STARTER"); },
         [] { return true; }},
        {"link", Kind::DeepLink,
         [] { return !(DataDeepLink.code = DataDeepLink.channel = "SWEETS").empty(); },
         [] { return DataDeepLink.code.empty(); }},
        {"gold", Kind::SpendGold, [] { return !spend(50, "Goods_5=1").empty(); },
         [] { return !GoldPayment::unanswered(); }},
        {"money", Kind::VerifyReceipt,
         [] { return save().addOneIapRecord("order", "sorbel_gold_1", "receipt", ""), true; },
         [] { return save().getIapRecordSize() == 0; }},
    };
    for (const auto& [name, kind, claim, isKnown] : cases) {
        // The fault comes before the claim, and the twelve seconds after it leave a little room
        // beyond the promised ten. The rows share one game, so a doubt left by one row would also
        // show up in the rows after it.
        lose(kind);
        ASSERT_TRUE(claim()) << name;
        run(12);
        EXPECT_EQ(goodsDifference(), "") << name;
        EXPECT_TRUE(isKnown()) << name;
    }
    restless = false; // counts requests
    run(3);
    const int counts = logins();
    // More than a minute, so that a request repeated once a minute would be caught as well.
    run(65);
    EXPECT_EQ(logins(), counts) << "no doubt is left that asks for another count";
}

TEST_F(Doubt, anAnswerOfWrongTypesTellsNothing) {
    start({.level = 30, .events = {"coin_tasks"}});
    // Here even the verdict has the wrong type, text in place of a number. The answer may count
    // neither as a success nor as a refusal, and the booked coins still have to reach the player.
    Fault fault = Fault::answers(R"({"status": "0", "award": 5})").once();
    fault.booked = true;
    server().setFault(Kind::CoinTaskFreeCoins, fault);
    ASSERT_TRUE(tasks.claimFreeCoin());
    run(12);
    EXPECT_GT(save().getPlayerSorbelCoin(), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Doubt, anAnswerThatGarblesAnEventLeavesItAsItWas) {
    start({.level = 30, .events = {"coin_tasks"}});
    // The verdict is good but the target is a word. If the record took over part of this, the
    // target of 3 or the progress of 1 checked below would be lost.
    Fault garbled = Fault::answers(R"({"status":0,"task_info":[{"id":1,"target":"three"}]})").once();
    garbled.booked = true;
    const auto expectOneOfThree = [&] {
        run(12);
        EXPECT_EQ(tasks.findTask(SorbelCoinTask_UseProp)->target, 3);
        EXPECT_EQ(tasks.findTask(SorbelCoinTask_UseProp)->complete, 1);
    };
    server().setFault(Kind::CoinTaskUpload, garbled);
    tasks.completeTask(SorbelCoinTask_UseProp);
    expectOneOfThree();
    // The same answer is armed anew, as the first use has consumed it. This time it comes to a
    // plain refresh, which must not harm the record either.
    server().setFault(Kind::CoinTaskRefresh, garbled);
    tasks.refreshTask();
    expectOneOfThree();
}

TEST_F(Doubt, aServerWithOneBrokenPathIsNotFlooded) {
    restless = false; // counts requests
    start({.level = 10});
    // These two faults have no once(): the paths stay broken for the whole test, while the lost
    // payment below is a single event.
    server().setFault(Kind::ForceUpdateCheck, Fault::silent());
    server().setFault(Kind::DeepLink, Fault::down());
    DataForceUpdate.mode = StrDataForceUpdate::Unknown;
    DataDeepLink.code = "SWEETS";
    DataDeepLink.channel = "mail";
    // Taken after start(), so that the logins of the start itself don't count against the limit.
    const int before = logins();
    loseTheNext(Kind::SpendGold);
    spend(50, "Goods_5=2");
    run(60);
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(save().getFixedTypePropCount(5), 2);
    // A limit and not an exact number: a few logins to settle the payment are fine, one for each
    // failed try on the broken paths is not.
    EXPECT_LE(logins() - before, 7);
}

// Such as that of a new kind of goods, which stays so.
TEST_F(Doubt, aCountThatCannotBeReadDoesNotHaveEachPhoneLogInEveryMinute) {
    carrier = [this](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        // Only the login brings the count that is to be spoiled; other replies pass untouched.
        if (server().heard().back().kind != Kind::Login) return reply;
        standin::Json counts = standin::Json::parse(standin::unpackReply(reply.body));
        // Half a piece of goods is no valid count, and as the carrier adds it to each login,
        // asking again never helps.
        counts["goods"]["Goods_77"] = 2.5;
        reply.body = counts.write();
        return reply;
    };
    restless = false; // counts requests
    start({.level = 30});
    // The first ten minutes are left out of the measurement. In the hour that follows, a login
    // each minute would make about sixty, far above the limit of five.
    run(600);
    server().forgetHeard();
    run(3600);
    EXPECT_LE(logins(), 5);
    // Proves that the game was alive and talking to the server for that hour. Without it, a game
    // that had gone silent would pass the limit on logins too.
    EXPECT_GE(server().heard(Kind::UploadEnergy).size(), 50u);
}

// The level coins and the stars that the server has booked are gone, and not one that was won since.
TEST_F(Doubt, whatIsWonAfterALostClaimStays) {
    constexpr int kPiece = 1, kWon = 5;
    const auto begin = [this] { start({.level = 30, .events = {"coin_tasks", "jigsaw"}}); };
    for (const bool killed : {true, false}) {
        // Each variant has a device of its own, so that the second doesn't start with what the
        // first has saved.
        useDevice(killed ? "killed" : "alive");
        const auto lose = [&] {
            begin();
            jigsaw.recordShowPostLayer();
            // Exactly the price of the piece, so that the stars left over later can only come from
            // wins.
            jigsaw.addStar(DataJigsaw.pieces.at(kPiece).star);
            win();
            for (const Kind kind : {Kind::CoinTaskClaim, Kind::JigsawLight})
                loseTheNext(kind);
            ASSERT_TRUE(tasks.getTaskAward(SorbelCoinTask_NewLevel));
            ASSERT_TRUE(jigsaw.unlockPiece(kPiece));
            // Long enough for both requests to go out, too short for the doubt to be settled. In
            // the killed variant the run ends here.
            run(0.5);
            if (killed) return;
            server().setFault(Kind::JigsawLight, Fault::answers(R"({"status":1})").once()); // it is lit
            ASSERT_TRUE(jigsaw.unlockPiece(kPiece));
            run(12);
        };
        const auto goOn = [&] {
            // Time to settle what was lost, before anything new is won. What comes after must then
            // add up on its own.
            run(12);
            const int each = DataActivitySorbelCoinTask.eachLevelGet;
            EXPECT_TRUE(DataJigsaw.pieces.at(kPiece).lighted);
            const int stars = DataJigsaw.star;
            jigsaw.addStar(kWon);
            EXPECT_EQ(DataJigsaw.star, stars + kWon);
            // If the price of the piece had come back, the count would be above what one win
            // brings.
            EXPECT_LE(stars, 3); // of the win
            win();
            // One tap may be spent on clearing up the earlier claim, so a second one follows. The
            // total below shows that neither tap pays twice.
            for (int taps = 0; taps < 2; ++taps) {
                tasks.getTaskAward(SorbelCoinTask_NewLevel);
                settle();
            }
            // One share for the win before the lost claim and one for the win after it.
            EXPECT_EQ(save().getFixedIdGoodsCount("SorbelCoin"), 2 * each);
            EXPECT_EQ(DataActivitySorbelCoinTask.levelCoins, 0);
            EXPECT_EQ(goodsDifference(), "");
        };
        // A kill needs two runs, the second of which starts the game again before it goes on. The
        // other variant does both parts in one game without a restart.
        if (killed) {
            earlierRun(lose);
            earlierRun([&] {
                begin();
                goOn();
            });
        } else {
            lose();
            goOn();
        }
    }
}

TEST_F(Doubt, aKillAtARefusedClaimCostsNoLaterLevelCoins) {
    const auto begin = [this] { start({.level = 30, .events = {"coin_tasks"}}); };
    // The first step leaves a claim that the server has booked and the game has had time to clear
    // up. The second is the tap during which the game gets killed, and the third starts again and
    // wins once more. With two wins in total, two shares of level coins are due wherever the kill
    // fell.
    killAtEachCommit(
        [&] {
            begin();
            win();
            loseTheNext(Kind::CoinTaskClaim);
            tasks.getTaskAward(SorbelCoinTask_NewLevel);
            run(12);
        },
        [&] {
            tasks.getTaskAward(SorbelCoinTask_NewLevel);
            settle();
        },
        [&] {
            begin();
            win();
            for (int taps = 0; taps < 2; ++taps) {
                tasks.getTaskAward(SorbelCoinTask_NewLevel);
                settle();
            }
            EXPECT_EQ(save().getFixedIdGoodsCount("SorbelCoin"), 2 * DataActivitySorbelCoinTask.eachLevelGet);
        });
}

// --- Gold ---

TEST_F(Doubt, aPaymentWithoutAnAnswerIsChargedOnce) {
    start({.level = 30});
    const int before = gold();
    // Stands for the level that waits for the payment. As long as it exists, the success is to be
    // announced; once it is gone, the price has to come back.
    std::shared_ptr<void> offer = std::make_shared<bool>();
    const auto playOn = [&] { net().requestConsumeGold(90, "GameReborn", offer); };

    loseTheNext(Kind::SpendGold);
    // The slow login keeps the first payment in doubt while the player taps again after a second
    // and a half.
    server().setFault(Kind::Login, Fault::slow(3).once());
    playOn();
    run(1.5);
    playOn(); // impatient
    EXPECT_EQ(hear(Msg_ConsumeGoldSuccess), WithData);
    // The second tap must join the payment in doubt and not start another, so the price of 90 is
    // taken once.
    EXPECT_EQ(server().heard(Kind::SpendGold).size(), 1u);
    EXPECT_EQ(gold(), before - 90);

    server().setFault(Kind::SpendGold, Fault::down().once()); // it never got there
    playOn();
    run(12);
    EXPECT_EQ(hear(Msg_ConsumeGoldSuccess), Nothing);
    EXPECT_EQ(gold(), before - 90);

    loseTheNext(Kind::SpendGold);
    playOn();
    // playOn holds this pointer by reference and would hand over an empty one from here on, so it
    // isn't called again.
    offer.reset(); // the player has given the level up
    run(12);
    EXPECT_EQ(hear(Msg_ConsumeGoldSuccess), Nothing);
    EXPECT_EQ(gold(), before - 90);

    const int mission = save().getMissionList().at(0).missionid;
    loseTheNext(Kind::SpendGold);
    spend(20, "SkipMission_" + std::to_string(mission));
    run(12);
    EXPECT_FALSE(save().getFixedIDMission(mission));
    // The mission was skipped although the answer got lost, so this price stays paid: 90 for the
    // first payment and 20 for this one make 110.
    EXPECT_EQ(gold(), before - 110);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Doubt, aKillDoesNotForgetAPayment) {
    const auto award = [] { save().playerGetAward("Gold=10", true, AwardFrom_StageAward); };
    for (const char* purpose : {"GameReborn", "SkipMission"}) {
        useDevice(purpose);
        earlierRun([&] {
            start({.level = 30});
            // Without a kind the fault meets every request, so nothing that happens before the
            // kill is confirmed to the game.
            server().setFault(Fault::replyLost());
            award(); // booked, and not confirmed either
            run(2);
            const int mission = save().getMissionList().at(0).missionid;
            spend(90,
                  purpose == std::string("GameReborn") ? purpose : "SkipMission_" + std::to_string(mission));
            // Gold that comes in after the payment, so that a mere look at the balance can't tell
            // whether the price was taken.
            award();
            run(0.5);
        });
    }
    earlierRun([&] {
        useDevice("GameReborn");
        start();
        run(15);
        // The start gold of 300 and two awards of 10. The level didn't survive the kill, so its
        // price of 90 is given back.
        EXPECT_EQ(gold(), 300 + 20);
        EXPECT_EQ(goodsDifference(), "");
    });
    useDevice("SkipMission");
    start();
    run(15);
    // A skipped mission is still of use after the kill, so here the price stays paid: 300 + 20 -
    // 90 = 230.
    EXPECT_EQ(gold(), 300 + 20 - 90);
    EXPECT_EQ(goodsDifference(), "");
}

// The count that settles a payment may bring gold as well. It neither hides the price nor passes for it: what
// was paid for a level that is over comes back, and nothing else does.
TEST_F(Doubt, aCountTellsAPriceFromTheGoldThatCame) {
    for (const bool charged : {true, false}) {
        for (const bool killed : {true, false}) {
            for (const char* product : {"", "sorbel_gold_1", "sorbel_gold_2"}) {
                const std::string name = (charged ? "charged," : "not charged,") +
                                         std::string(killed ? " killed " : " alive ") + product;
                // The name is also the device, which gives each combination a save of its own, and
                // the order of its purchase.
                useDevice(name);
                const auto lose = [&] {
                    start({.level = 30});
                    loseTheNext(Kind::VerifyReceipt);
                    // Both faults look alike to the game, which gets no answer. The difference is
                    // whether the server has taken the 90.
                    server().setFault(Kind::SpendGold, (charged ? Fault::replyLost() : Fault::down()).once());
                    if (*product) {
                        save().addOneIapRecord(name, product, "receipt", "");
                        // The receipt has to reach the server before the payment starts, so that
                        // the bought gold and the price meet in the same count.
                        ASSERT_TRUE(
                            runUntil([this] { return !server().heard(Kind::VerifyReceipt).empty(); }));
                    }
                    // The test keeps no hold on the offer, so the level counts as over at once and
                    // the price has to come back.
                    net().requestConsumeGold(90, "GameReborn", std::make_shared<bool>());
                    run(0.2);
                };
                const auto expectAllGold = [&] {
                    run(15);
                    const IapConfigData* sold = CDataGame::getInstance()->getFixedIdentifierIapData(product);
                    // sizeof "Gold" is 5, as it includes the closing zero, and so is the length of
                    // "Gold=". The rest of "Gold=500" is thus "500". Without a product of that
                    // name nothing is added.
                    EXPECT_EQ(gold(), 300 + (sold ? std::stoi(sold->goods.substr(sizeof "Gold")) : 0))
                        << name;
                    EXPECT_EQ(save().getIapRecordSize(), 0) << name;
                    EXPECT_EQ(goodsDifference(), "") << name;
                };
                earlierRun([&] {
                    lose();
                    if (!killed) expectAllGold();
                });
                if (!killed) continue;
                earlierRun([&] {
                    start();
                    expectAllGold();
                });
            }
        }
    }
}

// --- Late answers ---

TEST_F(Doubt, anAnswerToThePlayerBeforeGrantsNothing) {
    start({.level = 30});
    for (const Kind kind : {Kind::SpendGold, Kind::VideoGift})
        server().setFault(kind, Fault::slow(20).once());
    spend(50, "Goods_5=1");
    net().requestNetData(RequestNet_GetAwardVideoGiftData, {{"request_type", "3"}});
    switchAccount();
    // Read after the switch, as the new player's gold is what the late answers must leave alone.
    // The 30 seconds below outlast their delay of 20.
    const int own = gold();
    run(30);
    EXPECT_EQ(gold(), own);
    EXPECT_EQ(save().getFixedTypePropCount(5), 0);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(Doubt, anOlderAnswerNeverUndoesANewerOne) {
    start({.level = 30, .events = {"coin_tasks", "treasure"}});
    // Brings the task to the point where its award can be claimed further down.
    for (int times = 0; times < 5; ++times) {
        tasks.completeTask(SorbelCoinTask_UseProp);
        settle();
    }
    // These are written before the claims and read after them.
    server().setFault(Kind::CoinTaskUpload, Fault::slow(4).once());
    server().setFault(Kind::FirstList, Fault::slow(4).once());
    tasks.completeTask(SorbelCoinTask_WatchAd);
    net().requestNetData(RequestNet_OnlineActivity);
    ASSERT_TRUE(tasks.getTaskAward(SorbelCoinTask_UseProp));
    ASSERT_EQ(UserDataActivityEndlessTreasure::getInstance()->tryClaim(0),
              UserDataActivityEndlessTreasure::Sent);
    run(1);
    // The waits add up: with the second before the loop, the checks fall at 1, 5 and 15 seconds.
    // That is before the slow answers, just after them, and once anything they set off has had its
    // time.
    for (const double seconds : {0.0, 4.0, 10.0}) {
        run(seconds);
        EXPECT_TRUE(tasks.findTask(SorbelCoinTask_UseProp)->hadClaim) << seconds;
        EXPECT_EQ(tasks.findTask(SorbelCoinTask_WatchAd)->complete, 1) << seconds;
        EXPECT_EQ(DataEndlessTreasure.cur_index, 1) << seconds;
    }
}

TEST_F(Doubt, aWelcomeGiftThatTheServerRefusesIsNotOfferedAgain) {
    start({.level = 30, .events = {"coin_tasks"}});
    ASSERT_TRUE(tasks.hasCompleteTask());
    // The refusal has no once(), so it would also meet a second try. The gift has to vanish from
    // the offer all the same, or the player would be invited to tap it forever.
    server().setFault(Kind::CoinTaskFreeCoins, Fault::answers(R"({"status":1})"));
    tasks.claimFreeCoin();
    settle();
    EXPECT_FALSE(tasks.hasCompleteTask());
}

} // namespace
