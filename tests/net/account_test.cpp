/*
 * Plays the game's network and save code against a simulated server and checks that account,
 * progress and goods agree on both sides. A test starts a run, sets faults or fixed answers, lets
 * simulated time pass, and then looks at what was sent, posted, shown and stored. Earlier runs
 * leave behind what the phone and the server remember when the last run starts. Server, save data
 * and clock are shared by all steps of a test, so faults must be set before the request they are
 * meant for. Two derived fixtures add an unconfirmed upload and a phone clock that runs ahead.
 */
#include "base/clock.h"
#include "base/frame.h"
#include "base/http.h"
#include "base/settings.h"
#include "core/time/ServerClock.h"
#include "front/HttpFront.h"
#include "gamedata/SceneFlags.h"
#include "net/BuildAddresses.h"
#include "net/GoodsDoubt.h"
#include "net/RequestWait.h"
#include "social/FBRankData.h"
#include "social/SorbelFacebookManager.h"
#include "storage/AwardSources.h"
#include "tests/base/await.h"
#include "tests/net/net_test.h"

using testing::ElementsAre;

// Logins, uploads, friends, and the end of an account.

namespace {

class ServerAccount : public NetTest {
protected:
    ServerAccount() { G_HadEnterGame = true; }

    void startLoggedOut() {
        start({.loggedIn = false});
        run(0.5);
        // Empties the list of shown screens, so that the next take() holds only what the test
        // itself has caused.
        screens().take();
    }
    static int facebookLogin() {
        return net().requestNetData(RequestNet_LoginWithSocialID, {{"social_type", "Facebook"}});
    }
    static void earn(const char* award) { save().playerGetAward(award, true, AwardFrom_StageAward); }
    static void win(int level, int score, int stars) {
        int losses = 0;
        save().completeStage(level, score, stars, losses);
        earn("Gold=10");
        net().uploadLevelData();
    }
};

TEST_F(ServerAccount, theDeviceLoginIsRepeatedOnlyWhileThereIsHope) {
    startLoggedOut();
    answer(RequestNet_LoginUser, "", 502);
    EXPECT_EQ(net().requestNetData(RequestNet_LoginUser, {{"social_id", "forged"}}), ServerDataManager::Sent);
    // The login just sent is still under way, so a second one is turned away instead of going out
    // beside it.
    EXPECT_EQ(net().requestNetData(RequestNet_LoginUser), ServerDataManager::NothingToSend);
    run(20);
    // A 502 is worth another try: the one accepted call has led to four logins, with no further
    // call from the test.
    EXPECT_EQ(sent(RequestNet_LoginUser), 4);

    answer(RequestNet_LoginUser, "errorcode 11000");
    run(60);
    // An error code from the server ends the repeats: one more login fetches it, and the rest of
    // the 60 seconds adds none.
    EXPECT_EQ(sent(RequestNet_LoginUser), 5);

    server().clearFaults();
    save().changeLocalPlayerID("unknown there", "", "", false);
    // The search below takes the first success it finds, so messages from before this login must
    // be gone.
    messages.clear();
    EXPECT_TRUE(logIn()); // as a new player
    EXPECT_EQ(save().getPlayerID(), "100001");
    const auto success = std::ranges::find(messages, Msg_LoginUserSuccess);
    // This has to stop the test when nothing was found, as std::next must not step past the end.
    ASSERT_NE(success, messages.end());
    EXPECT_EQ(*std::next(success), Msg_ActivityUpdate);
    EXPECT_EQ(net().requestNetData(RequestNet_LoginUser), ServerDataManager::NothingToSend);
}

TEST_F(ServerAccount, aSocialLoginGoesToItsServiceFirst) {
    startLoggedOut();
    DesktopJava::setNetwork(false);
    EXPECT_EQ(facebookLogin(), ServerDataManager::NotSent);
    EXPECT_THAT(screens().take(), ElementsAre("showSocialLoginLayer(3)"));

    DesktopJava::setNetwork(true);
    server().setFault(Kind::Login, Fault::slow(5).once());
    net().requestNetData(RequestNet_LoginUser);
    EXPECT_EQ(facebookLogin(), ServerDataManager::NothingToSend);
    // The device login is answered after 5 seconds, so after 4 it still blocks the social one. The
    // player sees layer 1 and then layer 3, and no social login reaches the server.
    run(4); // signed in there, while the device login is still under way
    EXPECT_THAT(screens().take(), ElementsAre("showSocialLoginLayer(1)", "showSocialLoginLayer(3)"));
    EXPECT_EQ(sent(RequestNet_LoginWithSocialID), 0);

    settle();
    SorbelFacebookManager::getInstance()->requestLogin();
    settle();
    EXPECT_EQ(posted(Msg_LoginFacebookSuccess), 1);
    EXPECT_TRUE(save().getConnetedServer(SocialType_Facebook));

    net().logout(SocialType_Facebook);
    EXPECT_FALSE(save().getConnetedServer(SocialType_Facebook));
    EXPECT_FALSE(SorbelFacebookManager::getInstance()->isLoggedIn());
    EXPECT_TRUE(net().checkConnectServerEnable());
}

TEST_F(ServerAccount, aSwitchOfAccountsEndsWhatWasAskedForTheOldOne) {
    // The tablet ties level 20 to the Facebook account. The phone then starts as a guest and moves
    // over to that account in the middle of a request.
    useDevice("tablet");
    earlierRun([this] {
        start({.level = 20});
        facebookLogin();
        run(10);
    });
    useDevice("phone");
    start();
    const std::string guest = save().getPlayerID();
    // The first catalogue answer needs 20 seconds and the test runs only 10 after the login. Had
    // the switch not asked again, received could not be true through that answer.
    server().setFault(Kind::Catalogue, Fault::slow(20).once());
    net().requestGetIapItemData();
    // Stays empty until the wait ends, so a callback that never comes fails the comparison with
    // Dropped too.
    std::optional<RequestEnd> end;
    RequestWait wait;
    wait.start(RequestNet_GetIAPItemData, [&end](RequestEnd how) { end = how; });
    facebookLogin();
    run(10);
    EXPECT_NE(save().getPlayerID(), guest);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 20);
    EXPECT_EQ(end, RequestEnd::Dropped);
    EXPECT_TRUE(DataIAPItem.received); // asked for anew
}

TEST_F(ServerAccount, friendsAreJoinedWithTheirProgress) {
    start();
    // Asked before Facebook is connected, so it must send nothing, then or after the login that
    // follows.
    net().requestFBFriendsLevelScore(1);
    facebookLogin();
    run(10);
    EXPECT_EQ(sent(RequestNet_FriendsLevelScore), 0);
    EXPECT_EQ(sent(RequestNet_FriendsMaxLevel), 1);
    EXPECT_EQ(posted(Msg_UpdateFriendsMaxLevel), 1);
    size_t friends = 0;
    for (const auto& [level, there] : save().getFriendsMaxLevel())
        friends += there.size();
    EXPECT_EQ(friends, 5u);

    // Three rows make two ranks. The first is complete, the second has only an id and gets score
    // 0, and the third repeats the first id and must not replace 900 with 5.
    answer(RequestNet_FriendsLevelScore, R"({"level":12,"friendsPoint":[
        ["fb_friend_1",900,"Ann","head",1],["stranger"],["fb_friend_1",5,"","",0]]})");
    for (int twice = 0; twice < 2; ++twice) {
        net().requestFBFriendsLevelScore(12);
        settle();
    }
    // The second round finds the scores of level 12 already there and sends nothing.
    EXPECT_EQ(sent(RequestNet_FriendsLevelScore), 1);
    const std::vector<FBRankData> ranks = save().getFriendsRankData(12);
    ASSERT_EQ(ranks.size(), 2u);
    // The name comes from Facebook's own friend data, while displayName and headPicture come from
    // the server's row.
    EXPECT_EQ(ranks[0].name, SorbelFacebookManager::getInstance()->getFriendDataByID("fb_friend_1").name);
    EXPECT_EQ(ranks[0].displayName + ranks[0].headPicture, "Annhead");
    EXPECT_EQ(ranks[0].score, 900);
    EXPECT_TRUE(ranks[0].privilege);
    EXPECT_EQ(ranks[1].score, 0);

    answer(RequestNet_FriendsMaxLevel, "{}"); // for the player before
    net().requestFBFriendsMaxLevel();
    // The player changes while the request is under way. Its empty answer belongs to the old
    // player and must not wipe the friends already stored.
    save().setPlayerID("another");
    finish(RequestNet_FriendsMaxLevel);
    EXPECT_FALSE(save().getFriendsMaxLevel().empty());
}

TEST_F(ServerAccount, changesOfGoodsLeaveTheLogWhenTheServerNamesThem) {
    start();
    server().setFault(Kind::UploadGoods, Fault::replyLost());
    win(1, 5400, 3);
    run(8);
    // The level after the one won goes along as [2,0,0], unlocked but without score or stars.
    EXPECT_EQ(
        server().heard(Kind::UploadLevels).back().text("data"),
        R"({"level":[[1,5400,3],[2,0,0]],"unlimit_stage_level":0,"unlimit_stage_trophy":0,"unlimit_stage_star":0})");
    // The server books the goods but its reply is lost, so the same change is sent again and
    // again. It must still count once, which goodsDifference() checks at the end.
    EXPECT_EQ(sent(RequestNet_UploadGoodsChange), 3);

    server().setFault(Kind::UploadGoods, Fault::slow(3));
    ASSERT_TRUE(runUntil([] { return net().existFixedTypeRequest(RequestNet_UploadGoodsChange); }));
    // Earned while the upload is under way, so that upload can't contain it. Clearing the whole
    // log at the reply would lose these 7 gold; only the changes the server names may leave it.
    earn("Gold=7");
    finish(RequestNet_UploadGoodsChange);
    EXPECT_THAT(save().getOneGoodsChangeRecordJson(), testing::MatchesRegex(R"(\{"[0-9]+":"Gold=7"\})"));
    settle();
    EXPECT_EQ(save().getOneGoodsChangeRecordJson(), "");
    EXPECT_EQ(goodsDifference(), "");
}

// The run before has ended with 10 gold booked but unconfirmed, and 7 that never left the phone.
class UnconfirmedUpload : public ServerAccount {
protected:
    // 300 gold at the start, 10 that the server has booked without the phone knowing, and 7 that
    // only the phone knows of.
    static constexpr int kGold = 317;

    void SetUp() override {
        earlierRun([this] {
            start();
            server().setFault(Kind::UploadGoods, Fault::replyLost());
            earn("Gold=10");
            run(2);
            earn("Gold=7");
        });
    }
    void logInUpToTheRecount() {
        startLoggedOut();
        net().requestNetData(RequestNet_LoginUser);
        finish(RequestNet_LoginUser);
        // The server's balance already has the 10, and the phone's log adds them again: 327
        // instead of 317. An ASSERT in a helper leaves only the helper, so the calling test goes
        // on after a failure.
        ASSERT_EQ(save().getPlayerGold(), kGold + 10) << "what may be booked counts twice until the recount";
    }
};

TEST_F(UnconfirmedUpload, countsOnceWithoutAnotherStart) {
    start();
    EXPECT_EQ(save().getPlayerGold(), kGold);
    EXPECT_EQ(goodsDifference(), "");
    restless = false; // counts requests
    run(30);
    // The recount goes out as a second login, but only the first one announces itself to the rest
    // of the game.
    EXPECT_EQ(sent(RequestNet_LoginUser), 2);
    EXPECT_EQ(posted(Msg_LoginUserSuccess), 1);
}

TEST_F(UnconfirmedUpload, aFailedRecountChangesNothingAndIsRepeated) {
    logInUpToTheRecount();
    const std::string player = save().getPlayerID();
    // No connection, an error code, a bad status, and last a well-formed answer for another player
    // with 1 gold. That one would do the most harm if it were taken over.
    for (const Fault& fault :
         {Fault::down(), Fault::answers("errorcode 11003"), Fault::answers(R"({"status":500000})"),
          Fault::answers(R"({"user_id":"7","pkey":"k","goods":{"Gold":1}})")}) {
        const int logins = sent(RequestNet_LoginUser);
        server().setFault(Kind::Login, fault);
        EXPECT_TRUE(runUntil([&] { return sent(RequestNet_LoginUser) > logins; }, 20));
        // Time for the answer to arrive; the wait above ends as soon as the login is sent.
        run(1);
        EXPECT_EQ(save().getPlayerID(), player);
        // Until a recount succeeds the balance may be 10 too high, but it must never fall below
        // what the player owns.
        EXPECT_GE(save().getPlayerGold(), kGold);
    }
    server().clearFaults();
    run(35);
    EXPECT_EQ(save().getPlayerGold(), kGold);
}

// The server counts at once and answers late, so the gift isn't in that count.
TEST_F(UnconfirmedUpload, aRecountThatAGrantOvertakesTakesNothingAway) {
    logInUpToTheRecount();
    server().setFault(Kind::Login, Fault::slow(5).once());
    ASSERT_TRUE(runUntil([] { return net().existFixedTypeRequest(RequestNet_CountGoods); }));
    net().claimDeepLinkAward("SWEETS", "mail");
    finish(RequestNet_CountGoods);
    // The gift is worth 50 gold, so 367 is the right sum. Right after the overtaken count the
    // balance may still be higher, and only later must it be exact.
    EXPECT_GE(save().getPlayerGold(), kGold + 50);
    run(12);
    EXPECT_EQ(save().getPlayerGold(), kGold + 50);
}

TEST_F(ServerAccount, aBalanceThatCrossesAnUploadIsPutRight) {
    start({.loggedIn = false});
    earn("Gold=5"); // the server can't know of this one, so one login is enough
    logIn();
    EXPECT_EQ(sent(RequestNet_LoginUser), 1);

    for (const Kind late : {Kind::UploadGoods, Kind::SpendGold}) {
        server().setFault(late, Fault::slow(4).once());
        earn("Gold=10");
        // Lets the slow upload leave first, so that the payment crosses it. In the other round the
        // payment goes first and the upload crosses its late answer.
        if (late == Kind::UploadGoods) run(1.5);
        net().requestConsumeGold(20, "Goods_5=1");
        settle();
        EXPECT_EQ(goodsDifference(), "");
    }
}

// Of a player who travels, sets it by hand, or hopes for more.
TEST_F(ServerAccount, aClockThatIsWrongForFiveMinutesNeitherTakesFreeTimeNorGivesAny) {
    constexpr int kHours = 10, kMostPlayed = 900; // seconds
    const auto expectHours = [](int hours) {
        // Called ahead of reading Energy_UnLimitRemain, which is a plain variable and not worked
        // out when it is read.
        save().getPlayerEnergy();
        for (const int left : {Energy_UnLimitRemain, save().checkUnlimitGoodsRemaining(1)}) {
            EXPECT_LE(left, hours * 3600);
            // Free time runs down while the game is played, so up to 15 minutes less is right. For
            // 10 hours the result must lie between 35100 and 36000 seconds.
            EXPECT_GE(left, hours * 3600 - kMostPlayed);
        }
    };
    for (const int minutes : {-1800, -20, 1800})
        for (const std::string meanwhile : {"open", "offline", "killed", "killed offline"}) {
            SCOPED_TRACE(meanwhile + ", " + std::to_string(minutes));
            // Each of the twelve cases gets a device of its own, or free time from one case would
            // be counted in the next.
            useDevice(meanwhile + std::to_string(minutes));
            const bool killed = meanwhile.starts_with("killed"), online = !meanwhile.ends_with("offline");
            earlierRun([&] {
                start({.level = 30});
                earn("EnergyTime=10+Unlimit_Goods_1=10");
                run(65);
                // Ends the first run with the right clock. The wrong one then comes with the next
                // start, and the extra hour is never earned, so 10 hours are expected at the end
                // instead of 11.
                if (killed) return;
                DesktopJava::setNetwork(online);
                setClock(minutes * 60);
                // This and the next 150 seconds are the five minutes with the wrong clock; the
                // extra hour is earned halfway through.
                run(150);
                expectHours(kHours);
                earn("EnergyTime=1+Unlimit_Goods_1=1");
                run(150);
                setClock(0);
                expectHours(kHours + 1);
                DesktopJava::setNetwork(true);
                run(65);
            });
            if (killed)
                earlierRun([&] {
                    setClock(minutes * 60);
                    start({.loggedIn = online, .device{.network = online}});
                    run(300);
                    setClock(0);
                });
            earlierRun([&] {
                start();
                expectHours(killed ? kHours : kHours + 1);
            });
        }
}

TEST_F(ServerAccount, freeTimeOutlivesAStartWithoutTheServerOnAPhoneWhoseClockIsAlwaysWrong) {
    // Further ahead than the 10 hours of free time, so an end time compared with the wrong clock
    // would look long past.
    constexpr int kAhead = 30 * 3600;
    earlierRun([&] {
        setClock(kAhead);
        start({.level = 30});
        earn("EnergyTime=10");
        run(65);
        setClock(0); // the next run begins with this one's clock
    });
    setClock(kAhead);
    // Neither login nor network, so the lead has to be known from the run before.
    start({.loggedIn = false, .device{.network = false}});
    save().getPlayerEnergy();
    EXPECT_GT(Energy_UnLimitRemain, 9 * 3600);
}

// By so many minutes, and nobody has told the game yet.
class AheadOfTheServer : public ServerAccount, public testing::WithParamInterface<int> {
protected:
    void setAhead() { setClock(GetParam() * 60); }
    static void look() { // as the map does
        save().getPlayerEnergy();
        save().checkUnlimitGoodsRemaining(1);
    }
    void receiveThreeHours() {
        earn("EnergyTime=3+Unlimit_Goods_1=3");
        run(60);
        look();
    }
    void logInAndExpectTwoHours() {
        logIn();
        look();
        run(10);
        expectTwoHours();
    }
    static void expectTwoHours() {
        look();
        // Three hours were given and the clock is at most 55 minutes ahead. Losing the lead once
        // leaves 125 minutes and passes; losing it twice fails even for 30 minutes, as 120 less
        // the seconds played is below the limit.
        EXPECT_GT(Energy_UnLimitRemain, 2 * 3600);
        EXPECT_GT(save().checkUnlimitGoodsRemaining(1), 2 * 3600);
    }
};

TEST_P(AheadOfTheServer, theFirstLoginTakesNoFreeTime) {
    setAhead();
    earlierRun([this] {
        start({.level = 30, .loggedIn = false});
        receiveThreeHours();
        logInAndExpectTwoHours();
    });
    start({.loggedIn = false});
    expectTwoHours();
}

// Earlier versions stored it by the phone's clock, and told the server so.
TEST_P(AheadOfTheServer, theFirstLoginAfterAnUpdateTakesNoFreeTime) {
    setAhead();
    earlierRun([this] {
        start({.level = 30});
        // Passes the phone's time off as the server's, so that the game takes its wrong clock for
        // right from here on.
        dk::hearServerClock(engine::Clock::now());
        receiveThreeHours();
        save().syncUnlimitConsumeInDB();
        // Both records are written to the account by the phone's clock. The end is a minute short
        // of three hours, because receiveThreeHours() has already played 60 seconds.
        const int now = int(engine::Clock::now()), end = now + 3 * 3600 - 60;
        account().change("energytime").merge({{"unlimitenergystart", now}, {"unlimitenergyend", end}});
        account().change("unlimit_goods")["Goods_1"].merge({{"start", now - 60}, {"end", end}});
        // Without this the next start would know the lead, and the login would have nothing to put
        // right.
        engine::Settings::remove("ServerClock_Ahead");
    });
    start({.loggedIn = false});
    run(5);
    look();
    logInAndExpectTwoHours();
}

// The clock was right at the last visit, and the map looks before the login is answered.
TEST_P(AheadOfTheServer, aSlowLoginTakesNoMoreThanTheClockIsAhead) {
    earlierRun([this] { start({.level = 30}), receiveThreeHours(); });
    setAhead();
    start({.loggedIn = false});
    run(10);
    // Looks while the lead is still unknown, so the wrong clock may use up free time here. The
    // login must not take the same lead a second time.
    look();
    logInAndExpectTwoHours();
}
INSTANTIATE_TEST_SUITE_P(Minutes, AheadOfTheServer, testing::Values(30, 55));

TEST_F(ServerAccount, overRealHttpAPlayerComesBackInStep) {
    const standin::HttpFront front(server());
    // All services point to the one front, and this comes before the start so that no request goes
    // elsewhere.
    setServiceAddresses({front.address(), front.address(), front.address()});
    start({.loggedIn = false});
    engine::HttpClient::clearScript();
    // Answers take no simulated time, or a busy machine would run out of it.
    const auto until = [this](const std::function<bool()>& done) {
        // Runs frames in real time until no request is open, and only then lets the simulated
        // clock go on.
        const auto answered = [] { return await([] { return net().atRest(); }, [] { engine::runFrame(); }); };
        return runUntil([&] { return answered() && done(); }, 1000);
    };
    net().requestNetData(RequestNet_LoginUser);
    ASSERT_TRUE(until([] { return DataIAPItem.received; }));

    DesktopJava::setNetwork(false);
    win(1, 1000, 1);
    win(2, 2000, 2);
    run(5);
    DesktopJava::setNetwork(true);
    win(3, 3000, 3);
    ASSERT_TRUE(until([] { return save().getOneGoodsChangeRecordJson().empty(); }));
    // 1, 2 and 3 stars: the two levels won offline have to arrive along with the third.
    EXPECT_EQ(account().stars(), 6);
    EXPECT_EQ(account().count("Gold"), 380);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(ServerAccount, feedbackAndDeletion) {
    bool taken = false;
    keepDataOf(Msg_UpdateFeedback, taken);
    startLoggedOut();
    // Logged out there is no account to delete or to write for: deletion is refused and feedback
    // shows layer 3.
    EXPECT_FALSE(net().requestDeleteAccount());
    net().sendFeedback("QQ==", "Qg==", "Qw==");
    EXPECT_THAT(screens().take(), ElementsAre("showConsumeLayer(3)"));

    logIn();
    net().sendFeedback("QQ==", "Qg==", "Qw==");
    settle();
    EXPECT_TRUE(taken);
    EXPECT_EQ(server().heard(Kind::Feedback).at(0).text("content"), "Qw==");
    exchange(RequestNet_SendFeedback, R"({"status":0})");
    // The same variable was true after the real upload, so this shows that a status of 0 is
    // reported as a failure.
    EXPECT_FALSE(taken);

    exchange(RequestNet_DeleteAccount, R"({"status":3})", {{"request_type", "account_delete"}});
    EXPECT_EQ(posted(Msg_DeleteAccount_Faild), 1);
    EXPECT_TRUE(net().requestDeleteAccount());
    finish(RequestNet_DeleteAccount);
    EXPECT_FALSE(account().exists());
    // A refused deletion only posts its message. After a successful one the account is gone and
    // the local save is gone with it.
    EXPECT_FALSE(save().getSqliteDataSave());
}

} // namespace
