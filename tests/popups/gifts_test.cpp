/*
 * Checks that gifts are paid exactly once, whatever interrupts them: check-in, missions, codes,
 * links, the prize wheel and rewards for videos. A test sets up videos, network or a server fault,
 * acts through the popups and compares the gold in the save with what the screen shows, as the two
 * may differ while an award is still on its way. Many end with expectBooksAgree(), which waits for
 * open requests before it compares. The kill tests repeat an action that is cut off at different
 * commits and then check the sum after a restart.
 */
#include <cmath>
#include <numbers>

#include "ads/VideoGifts.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "gamedata/AppRecords.h"
#include "platform/JavaEntries.h"
#include "storage/PlayerInfo.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/nodes/PrizeWheel.h"

namespace {

using Videos = DesktopJava::Videos;
// Radians in one degree: multiply to get radians, divide to get degrees.
constexpr float kDegree = std::numbers::pi_v<float> / 180;

class GiftsTest : public ScreenTest {
protected:
    static int gold() { return save().getPlayerGold(); }
    static void finishAMission() { // the first becomes number 101, which gives 15 gold
        save().execSQL("UPDATE mission SET missionid = 101, progress = '1=60' WHERE missionid = ?",
                       {save().getMissionList()[0].missionid});
        // The statement above changes the table behind the loaded list, so the list has to be read
        // again before it shows number 101.
        save().loadMissionData();
    }
    // Time runs and requests settle first, because a comparison made too early could catch a
    // payment halfway. An empty string means that no difference was found.
    void expectBooksAgree() {
        run(3);
        settle();
        EXPECT_EQ(goodsDifference(), "");
    }
};

// --- Check-in: the first day gives 20 gold ---

TEST_F(GiftsTest, TheCheckInPaysOnceAlsoWhenClosedEarly) {
    start();
    const int before = gold();
    open(PopupLayerEnum_CheckIn, 0.7);
    // While the popup still plays, the shown number has to lag behind. Closing it early must bring
    // the display up to date at once.
    EXPECT_EQ(ui::shownCount("Gold"), before);
    back();
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(ui::shownCount("Gold"), before + 20);

    open(PopupLayerEnum_CheckIn, 4);
    EXPECT_FALSE(find("coverLayer"));
    EXPECT_EQ(gold(), before + 20);
    expectBooksAgree();
}

TEST_F(GiftsTest, TheCheckInsVideoPaysAgainAlsoAfterThePopupHasGone) {
    start();
    const int before = gold();
    DesktopJava::setVideos(Videos::RewardedLate);
    open(PopupLayerEnum_CheckIn, 3.5);
    tap("doubleButton", 0);
    // The popup is destroyed before the late reward arrives, so the second 20 has to be paid
    // without it: 20 + 20 = 40.
    toEmptyScene();
    run(10);
    EXPECT_EQ(gold(), before + 40);
    expectBooksAgree();
}

TEST_F(GiftsTest, WithoutAVideoATouchAnywhereTakesTheCheckIn) {
    start();
    const int before = gold();
    // With no video ready there is nothing to double, so two taps on the same button must still
    // come to one payment of 20.
    DesktopJava::setVideos(Videos::NoneReady);
    open(PopupLayerEnum_CheckIn, 3.5);
    EXPECT_FALSE(shows("doubleButton"));
    tap("closeBtn", 1.5);
    tap("closeBtn");
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(gold(), before + 20);
}

TEST_F(GiftsTest, AKilledCheckInPaysOnce) {
    // Takes three steps: prepare, the action that is cut off, and the check. The check opens the
    // popup again after a restart, so the gift is either paid now or known to be paid: 300 at the
    // start + 20 = 320 in both cases.
    killAtEachCommit([this] { start(); }, [this] { open(PopupLayerEnum_CheckIn, 0.6); },
                     [this] {
                         start();
                         open(PopupLayerEnum_CheckIn, 0.6);
                         expectBooksAgree();
                         EXPECT_EQ(gold(), 320);
                     });
}

// --- Missions ---

TEST_F(GiftsTest, AMissionIsClaimedOnceOrSkippedForGold) {
    start({.level = 30});
    const auto first = [] { return save().getMissionList()[0].missionid; };
    // Built anew at each use from the first mission's present number, so after a claim or a skip
    // the same call names the button of the successor.
    const auto button = [&](const char* name) { return ui::filled("mission_%d/%s", first(), name); };
    finishAMission();
    const int before = gold();
    open(PopupLayerEnum_Mission);

    tap(button("btnClaim"));
    const int next = first();
    EXPECT_NE(next, 101);
    // Repeats the claim on the mission that took the first one's place; it must neither pay nor
    // move on.
    tap(button("btnClaim"));
    EXPECT_EQ(first(), next);
    EXPECT_EQ(gold(), before + 15);

    // The fault holds for one request: the first skip ends in a notice with the mission kept and
    // no gold taken, the second goes through and costs 10.
    server().setFault(Kind::SpendGold, Fault::down().once());
    tap(button("btnSkip"), 3);
    tap("confirmBtn");
    EXPECT_EQ(first(), next);
    tap(button("btnSkip"), 3);
    EXPECT_NE(first(), next);
    EXPECT_TRUE(shows(button("btnSkip")));
    EXPECT_EQ(gold(), before + 15 - 10);

    const int last = first();
    // Without gold a skip leads to the shop instead. Closing the shop must bring the missions
    // back, with the same one still waiting.
    save().decreaseFixedIdGoods("Gold", gold(), true);
    tap(button("btnSkip"), 2);
    EXPECT_FALSE(find("MissionLayer"));
    tap("ShopLayer/closeBtn", 2);
    EXPECT_TRUE(shows("MissionLayer"));
    EXPECT_EQ(first(), last);
    expectBooksAgree();
}

// --- Codes and links ---

class CodeTest : public GiftsTest {
protected:
    // Spaces in the typed text are passed on as they are; the game has to strip them itself, so "
    // WEL COME " must count as WELCOME.
    void redeem(const char* typed, double thenSeconds) {
        open(PopupLayerEnum_Exchange);
        tap("editBoxInput");
        kit().type(typed);
        tap("btn_Exchange", thenSeconds);
    }
};

TEST_F(CodeTest, ACodePaysOnceAlsoWhenThePopupIsClosedEarly) {
    start({.device{.store = "TaVik"}});
    const int before = gold();
    redeem(" WEL COME ", 1); // the partner is silent
    EXPECT_TRUE(shows("waitingLayer"));
    back();
    EXPECT_TRUE(touchGetsThrough());
    // The partner's answer comes after its popup has closed. Together with the second try below it
    // may pay the 200 once, not twice.
    JavaEntries::ExchangeSuccessTaVik("WELCOME", "1");

    // The reply takes three seconds but the popup is closed after 0.2, so the payment arrives with
    // nobody watching; back(5) runs long enough for it.
    server().setFault(Kind::RedeemCode, Fault::slow(3).once());
    redeem("WELCOME", 0.2);
    back(5);
    EXPECT_EQ(gold(), before + 200);

    redeem("WELCOME", 0);
    EXPECT_TRUE(runUntil([] { return says(ui::translated("exchange.error.4")); }, 5));
    EXPECT_FALSE(find("waitingLayer"));
    EXPECT_EQ(gold(), before + 200);
    expectBooksAgree();
}

TEST_F(CodeTest, ACodeThatThePartnerAcceptsIsShownAsAReward) {
    start({.device{.store = "TaVik"}});
    toMap();
    run(3);
    redeem("WELCOME", 1);
    JavaEntries::ExchangeSuccessTaVik("WELCOME", "1");
    EXPECT_TRUE(runUntil([] { return says(ui::translated("exchange.success")); }, 6));
    // The stored reward has to be emptied once it has been shown, or the same code could be
    // presented again.
    EXPECT_EQ(DataExchangeCode.reward, "");
}

// Spreads the kill points over three separate runs of the test. The end of testing::Range is
// exclusive, so the + 1 yields the parameters 1, 2 and 3.
constexpr int kKillSlices = 3;
class CodeKillsTest : public CodeTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Slice, CodeKillsTest, testing::Range(1, kKillSlices + 1));

TEST_P(CodeKillsTest, NeverMakeAMissionACodeOrALinkPayTwice) {
    const rig::Setup setup{.device{.store = "TaVik"}};
    // Runs once with a kill and again in the check. The mission may already have been paid by
    // then, which is why its claim button is tapped only if it shows. The short waits let one
    // payment begin while another may still be under way.
    const auto takeAll = [this] {
        open(PopupLayerEnum_Mission);
        if (shows("mission_101/btnClaim")) tap("mission_101/btnClaim", 0.1);
        back();
        redeem("WELCOME", 0.5);
        JavaEntries::SetDeeplinkData("SWEETS", "mail");
        run(2);
    };
    const auto prepare = [&] {
        start(setup);
        finishAMission();
        save().recordExchangeCode("WELCOME", "1");
    };
    const auto check = [&] {
        start(setup);
        takeAll();
        expectBooksAgree();
        // Starting gold 300, mission 15, code 200 and link 50, so 565 in total. A lost payment
        // fails here just as a double one does.
        EXPECT_EQ(gold(), 300 + 15 + 200 + 50);
    };
    killAtEachCommit(prepare, takeAll, check, GetParam(), kKillSlices);
}

TEST_F(GiftsTest, ALinkPaysOnceHoweverItsPopupIsClosed) {
    start();
    toMap();
    const int before = gold();
    // The first time, closing takes the award and the popup stays up to show it, so back is needed
    // as well. The same link sent again closes at the first tap and adds nothing: the sum stays at
    // 50 more.
    for (const bool firstTime : {true, false}) {
        JavaEntries::SetDeeplinkData("SWEETS", "mail");
        ASSERT_TRUE(runUntil([] { return shows("PopupDeepLinkAward"); }, 5));
        run(1);
        tap("m_btnClose");
        EXPECT_EQ(shows("PopupDeepLinkAward"), firstTime);
        if (firstTime) back();
        EXPECT_FALSE(find("PopupDeepLinkAward"));
        EXPECT_EQ(gold(), before + 50);
    }
    // Sets up an award in the local data alone, with no new link behind it, so the claim button
    // must not pay.
    DataDeepLink.status = 1;
    DataDeepLink.award = "Gold=50";
    run(2);
    tap("m_btnClaim"); // only closes
    EXPECT_FALSE(find("PopupDeepLinkAward"));
    EXPECT_EQ(gold(), before + 50);
    expectBooksAgree();
}

// --- The wheel ---

// `tip` as seen from the wheel's centre.
int sectorUnder(Vec2 tip, float rotation) {
    // atan2(x, y) measures clockwise from straight up, as the wheel's rotation does; their
    // difference is the angle inside the wheel, counted the other way. With the wheel at 30 and
    // the tip 20 to the right it is 10. Adding 360 before the division matters because int() cuts
    // towards zero: -10 would land in sector 0, while 350 falls in the last one.
    const float counterClockwise = rotation - std::atan2(tip.x, tip.y) / kDegree;
    return int(std::fmod(counterClockwise + 360, 360.f) / WheelMotion::kSectorAngle);
}

TEST(WheelMotionTest, ThePointersTipRestsInTheSectorAimedAt) {
    constexpr float kPivot = 500; // of the layout; the wheel reads it while it is turned by half a sector
    for (int sector = 0; sector < WheelMotion::kSectors; ++sector)
        for (int past = 0; past <= WheelMotion::kMostPastMiddle; ++past) {
            WheelMotion wheel(kPivot * std::cos(WheelMotion::middleOf(0) * kDegree));
            // The number of idle steps varies with both loops, so braking starts from many
            // different angles, including from the very first position.
            for (int idle = 0; idle < 7 * past + 31 * sector; ++idle)
                wheel.step();
            wheel.brakeOnto(sector, past);
            while (!wheel.stopped())
                wheel.step();
            // std::remainder folds the error into -180 to 180, so a wheel resting at 359 for a
            // target of 0 counts as one degree off. Up to three degrees are allowed.
            EXPECT_NEAR(std::remainder(wheel.rotation() - WheelMotion::middleOf(sector) - past, 360), 0, 3);
            for (int frame = 0; frame < 40; ++frame) {
                // The pointer hangs from a pivot straight above the wheel's centre. It can go on
                // swinging after the wheel has stopped, so the tip is checked for 40 more frames
                // and must not stray into a neighbouring sector.
                const Vec2 pointer =
                    Vec2{0, -WheelMotion::kPointerLength}.rotated({}, -wheel.pointerRotation() * kDegree);
                ASSERT_EQ(sectorUnder(Vec2{0, kPivot} + pointer, wheel.rotation()), sector)
                    << past << " " << frame;
                wheel.step();
            }
        }
}

class WheelTest : public GiftsTest {
protected:
    // The tip is the middle of the pointer's lower edge. The nearest child of the panel counts as
    // the prize, so the panel must not be empty, for std::ranges::min has no answer then. The tag
    // of the result is its index in DataSpin.list.
    static Node* prizeUnderTheTip() {
        const Node *face = find("spinPanel"), *pointer = find("sprPointer");
        const Vec2 tip = pointer->toWorld({pointer->contentSize().width / 2, 0});
        const auto distance = [&](const engine::Ptr<Node>& prize) {
            return (prize->toWorld({}) - tip).length();
        };
        return std::ranges::min(face->children(), {}, distance).get();
    }
};

TEST_F(WheelTest, ItRestsOnThePrizeThatWasPaid) {
    start({.level = 30});
    for (int spin = 0; spin < 3; ++spin) {
        std::map<std::string, int> before;
        for (const char* key : {"Gold", "Energy", "Goods_1", "Goods_2", "Goods_3", "Goods_5"})
            before[key] = save().getFixedIdGoodsCount(key);
        // The wheel offers itself until it has been opened that day, and not a second time.
        EXPECT_TRUE(DailyWheel::checkPostLayer());
        open(PopupLayerEnum_TurnTable);
        EXPECT_FALSE(DailyWheel::checkPostLayer());
        tap("stopButton", 6);
        back();
        // The prize is already fixed while the wheel turns, but the shown gold must not give it
        // away before the wheel rests.
        EXPECT_EQ(ui::shownCount("Gold"), before["Gold"]);
        ASSERT_TRUE(runUntil([] { return shows("claimButton"); }, 20));

        // Rebuilds the award string from what the save gained, so that it can be compared with the
        // entry under the tip. A gain of 50 gold becomes "Gold=50". The pieces are joined without
        // a plus, which works because one spin pays a single prize.
        std::string paid = save().checkEnergyUnLimit() ? "EnergyTime=0.5" : "";
        for (const auto& [key, count] : before)
            if (const int gain = save().getFixedIdGoodsCount(key) - count)
                paid += ui::filled("%s=%d", key, gain);
        EXPECT_EQ(DataSpin.list[prizeUnderTheTip()->tag()], paid);
        tap("claimButton");
        for (const auto& [key, count] : before)
            EXPECT_EQ(ui::shownCount(key), save().getFixedIdGoodsCount(key));
        tap("btnClose");
        EXPECT_TRUE(touchGetsThrough());
        expectBooksAgree();
        skip(dk::one_day_second);
    }
}

TEST_F(WheelTest, ASpinThatComesToNothingCanBeTriedAgain) {
    start({.level = 30});
    open(PopupLayerEnum_TurnTable);
    // The network failure stands last because nothing switches the network on again. The video
    // setting is put back before each mishap, and the server's fault ends by itself after one
    // request.
    const std::function<void()> mishaps[] = {
        [] { DesktopJava::setVideos(Videos::ClosedEarly); },
        [this] { server().setFault(Kind::WheelSpin, Fault::down().once()); },
        [] { DesktopJava::setNetwork(false); },
    };
    for (const auto& mishap : mishaps) {
        DesktopJava::setVideos(Videos::Rewarded);
        mishap();
        tap("stopButton", 8);
        EXPECT_FALSE(shows("waitingButton"));
    }
    back();
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(DataSpin.state, 1);
}

TEST_F(WheelTest, ASpinWhoseAnswerWasLostIsOverAndPaysAllTheSame) {
    start({.level = 30});
    open(PopupLayerEnum_TurnTable);
    // The server carries out the spin but its answer is lost, and the question about the wheel's
    // state that follows takes five seconds. In between, offering another spin would be wrong, so
    // the stop button has to stay hidden until the state is known.
    server().setFault(Kind::WheelSpin, Fault::replyLost().once());
    server().setFault(Kind::Wheel, Fault::slow(5).once());
    tap("stopButton");
    ASSERT_TRUE(runUntil([] { return !shows("waitingButton"); }, 10));
    EXPECT_FALSE(shows("stopButton")) << "nobody knows yet whether it has turned";
    ASSERT_TRUE(runUntil([] { return shows("comeBack"); }, 15));
    EXPECT_FALSE(shows("stopButton") || shows("loadingButton"));
    back();
    run(15);
    expectBooksAgree();
}

TEST_F(WheelTest, ItRunsNoLongerOnASlowPhone) {
    start({.level = 30});
    open(PopupLayerEnum_TurnTable);
    tap("stopButton", 6);
    // Longer frames from here on must not make the spin last longer: it has to follow the time
    // passed, not the number of frames drawn.
    m_frameSeconds = 1.0f / 15;
    EXPECT_TRUE(runUntil([] { return shows("claimButton"); }, 15));
}

TEST_F(WheelTest, ASilentVideoLetsItCloseAndALateRewardStillSpins) {
    start({.level = 30});
    DesktopJava::setVideos(Videos::Silent);
    open(PopupLayerEnum_TurnTable);
    // After eleven seconds without a word from the video the popup must let itself be closed.
    tap("stopButton", 11);
    back();
    EXPECT_TRUE(touchGetsThrough());

    open(PopupLayerEnum_TurnTable);
    tap("stopButton");
    kit().app().goToBackground(); // however long a video covers the game, it isn't given up
    run(60);
    kit().app().comeToForeground();
    // The minute in the background must not count towards giving up, so the button is still
    // waiting now and gives way only after more time in front.
    run(1);
    EXPECT_TRUE(shows("waitingButton"));
    ASSERT_TRUE(runUntil([] { return shows("stopButton"); }, 10));

    // The reward arrives after the wait was given up and must still spin the wheel. Pressing back
    // during the spin mustn't lose the prize, and the server may have heard one request for both
    // attempts together.
    JavaEntries::RewardVideoonRewarded();
    JavaEntries::RewardVideoClose();
    run(1);
    back();
    ASSERT_TRUE(runUntil([] { return shows("claimButton"); }, 20));
    EXPECT_EQ(server().heard(Kind::WheelSpin).size(), 1u);
    expectBooksAgree();
}

TEST_F(WheelTest, APrizeIsLookedForAmongTheEightThatShow) {
    start({.level = 30});
    // The list has ten entries and Goods_1=1 stands at index 3 and again at 9. The wheel shows the
    // first eight, so the pointer has to rest on 3; the later twin has no place there.
    const std::string reply = R"({"state":1,"resetTime":60,"award":["Goods_1=1"],"list":[[0,"Energy=1"],
        [0,"Energy=2"],[0,"Energy=3"],[0,"Goods_1=1"],[0,"Energy=4"],[0,"Energy=5"],[0,"Energy=6"],
        [0,"Energy=7"],[0,"Energy=8"],[0,"Goods_1=1"]]})";
    server().setFault(Kind::WheelSpin, Fault::answers(reply).once());
    open(PopupLayerEnum_TurnTable);
    tap("stopButton");
    ASSERT_TRUE(runUntil([] { return shows("claimButton"); }, 20));
    EXPECT_EQ(prizeUnderTheTip()->tag(), 3);
}

// --- Free rewards: 20 gold for a video, and a package for the fifth ---

TEST_F(GiftsTest, FiveVideosFillThePackageWhichIsPaidOnce) {
    start({.level = 30});
    const int before = gold(), hammers = save().getFixedTypePropCount(5);
    // Waits for the award popup, gives it 1.5 seconds and claims. The ASSERT leaves this lambda
    // alone, so the test itself goes on after a failure.
    const auto takeAward = [this] {
        ASSERT_TRUE(runUntil([] { return says("Claim"); }, 10));
        run(1.5);
        tapText("Claim", 2);
    };
    open(PopupLayerEnum_VideoGetAward);
    for (int video = 1; video <= 5; ++video) {
        tap("btn_Video_Gold");
        takeAward();
        EXPECT_TRUE(says(ui::filled("%d/5", video)));
    }
    // The fifth video also fills the package, which comes as a further award to claim: five times
    // 20 gold and one more Goods_5.
    takeAward();
    EXPECT_TRUE(shows("comAwardSprite"));
    EXPECT_FALSE(shows("btn_Video_Gold"));
    EXPECT_EQ(gold(), before + 100);
    EXPECT_EQ(ui::shownCount("Goods_5"), hammers + 1);
    expectBooksAgree();
}

TEST_F(GiftsTest, ThePauseAfterAFreeEnergyVideoOutlastsNewRules) {
    start({.level = 30});
    open(PopupLayerEnum_VideoGetAward);
    EXPECT_TRUE(shows("btn_Video_Energy"));
    // Claims directly, without a video, because what matters here is the pause that follows.
    VideoGifts::claimFreeEnergy();
    settle();
    EXPECT_FALSE(shows("btn_Video_Energy"));
    DataActivity.received = false; // the lists of events bring the rules anew
    settle();
    EXPECT_TRUE(DataActivity.received);
    // Gives the popup time to redraw with the new rules; checked at once, a button that came back
    // wrongly could be missed.
    run(2);
    EXPECT_FALSE(shows("btn_Video_Energy"));
}

TEST_F(GiftsTest, AFreeRewardWithoutAGoodReplyEndsInANotice) {
    start({.level = 30});
    const int before = gold();
    // No connection and a reply with status 1 but no award both count as errors, while status 0
    // means that the offer is over and gets a notice of its own. None of them may pay.
    const std::pair<Fault, const char*> cases[] = {
        {Fault::down(), "PopupLayerException"},
        {Fault::answers(R"({"status":1,"requestType":"4"})"), "PopupLayerException"},
        {Fault::answers(R"({"status":0})"), "PopupLayerActFinishTips"}};
    for (const auto& [fault, notice] : cases) {
        server().setFault(Kind::VideoGift, fault);
        open(PopupLayerEnum_VideoGetAward);
        tap("btn_Video_Gold", 8);
        EXPECT_TRUE(shows(notice));
        back();
        EXPECT_TRUE(touchGetsThrough());
    }
    EXPECT_EQ(gold(), before);
}

TEST_F(GiftsTest, AFreeRewardThatCannotBeAskedForEndsInANotice) {
    start({.level = 30});
    open(PopupLayerEnum_VideoGetAward);
    // The network goes after the popup has opened, so the failure comes at the tap. The notice has
    // to appear without a single request reaching the server.
    DesktopJava::setNetwork(false);
    tap("btn_Video_Gold", 8);
    EXPECT_TRUE(shows("PopupLayerException"));
    EXPECT_TRUE(server().heard(Kind::VideoGift).empty());
    back();
    EXPECT_TRUE(touchGetsThrough());
}

} // namespace
