/*
 * Plays reward videos and interstitials through the ads singleton against a scripted Java side,
 * and checks what the asker, the screens and the statistics get to hear. A test picks the
 * behaviour with setVideos, asks for a video, lets time run and reads the messages. The two
 * callbacks write into the same list as the posted messages, so one comparison covers both the
 * outcome and its place in the order. What is left from earlier has to be taken out first, which
 * is why many steps begin with heardWithin(0).
 */
#include "ads/AdsControler.h"
#include "base/settings.h"
#include "platform/JavaEntries.h"
#include "tests/net/net_test.h"
#include "tests/platform/java_calls.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Ads = AdsControler;
using Videos = DesktopJava::Videos;

namespace {

class Video : public NetTest {
protected:
    Video() { start({.loggedIn = false}); }
    static Ads& ads() { return *Ads::getInstance(); }

    // Its outcome stands among the messages.
    bool ask(const std::string& who, Ads::AdType type = Ads::CheckIn) {
        // The callbacks hold their own copy of who, since they can run long after this call has
        // returned. The result only tells whether a video was started; the outcome comes through
        // one of the callbacks.
        return ads().showAd(
            type, [=, this] { messages.push_back(who + " paid"); },
            [=, this] { messages.push_back(who + " unpaid"); });
    }
    // Takes the messages out as it returns them, so each call yields only what came since the last
    // one; with 0 seconds it serves to throw away the backlog.
    std::vector<std::string> heardWithin(double seconds) {
        run(seconds);
        return std::exchange(messages, {});
    }
    static std::vector<std::string> steps() {
        auto names = callsOf("addDesignEventWithEventId");
        // The names are read before this, because it empties the record they come from.
        engine::JavaTable::clearCalls();
        return names;
    }
};

TEST_F(Video, eachOrderOfTheMediationsReportsHasOneOutcome) {
    using Heard = std::vector<std::string>;
    const Heard unpaid{Msg_AwardVideoCancleWait, "me unpaid", Msg_AwardVideoRewardFailed};
    const struct {
        Videos video;
        Heard atOnce, later;
    } cases[] = {
        {Videos::Rewarded, {"me paid", Msg_AwardVideoRewardSuccess}, {}},
        {Videos::RewardedLate,
         {Msg_AwardVideoWaitReward},
         {Msg_AwardVideoCancleWait, "me paid", Msg_AwardVideoRewardSuccess}},
        {Videos::RewardedTooLate, {Msg_AwardVideoWaitReward}, unpaid},
        {Videos::ClosedEarly, {Msg_AwardVideoWaitReward}, unpaid}, // the reward before doesn't count for it
    };
    for (const auto& test : cases) {
        heardWithin(0);
        DesktopJava::setVideos(test.video);
        ASSERT_TRUE(ask("me"));
        EXPECT_TRUE(ads().isAdPlaying());
        // At 0.4 seconds the video is over in each case, but a reward may still be awaited.
        // RewardedLate has only the wait message by then and is paid within the next 3 seconds.
        EXPECT_EQ(heardWithin(0.4), test.atOnce);
        EXPECT_FALSE(ads().isAdPlaying());
        EXPECT_EQ(heardWithin(3), test.later);
        EXPECT_THAT(screens().take(), ElementsAre("pauseSound()", "resumeMusic()"));
    }
}

TEST_F(Video, onlyWhoAskedIsPaidAndNobodyIsLeftWaiting) {
    heardWithin(0);
    DesktopJava::setVideos(Videos::RewardedLate);
    ask("first");
    heardWithin(0.4); // its reward is reported, but not yet paid
    DesktopJava::setVideos(Videos::ClosedEarly);
    ask("second");
    run(1);
    // The second video begins while the first one's reward is pending. That reward must go to the
    // first asker, and must not pay the second, who closed early.
    EXPECT_EQ(posted("first paid") + posted("second unpaid"), 2);
    EXPECT_EQ(posted("first unpaid") + posted("second paid"), 0);

    heardWithin(0);
    DesktopJava::setVideos(Videos::Rewarded);
    ask("left");
    ask("right"); // two fingers
    DesktopJava::setVideos(Videos::NoneReady);
    EXPECT_FALSE(ask("third"));
    // The second tap takes the place of the first, whose asker is told unpaid at once rather than
    // never. The third is refused by the return value alone and leaves no entry.
    EXPECT_THAT(heardWithin(1), ElementsAre("left unpaid", "right paid", Msg_AwardVideoRewardSuccess,
                                            Msg_AwardVideoRewardSuccess));
}

TEST_F(Video, aSilentOneIsGivenUpAndStillPaysOnceIfItsRewardComes) {
    using namespace JavaEntries;
    const struct {
        std::function<void()> early, late; // before and after it is given up
        int unpaid, paid;
    } cases[] = {
        {[] {}, [] {}, 1, 0},
        {[] {}, RewardVideoClose, 1, 0},
        {[] {}, RewardVideoonRewarded, 1, 1},
        {[] {}, [] { RewardVideoonRewarded(), RewardVideoClose(); }, 1, 1},
        {RewardVideoonRewarded, [] { RewardVideoonRewarded(), RewardVideoClose(); }, 0, 1},
    };
    DesktopJava::setVideos(Videos::Silent);
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        heardWithin(0);
        ASSERT_TRUE(ask("me"));
        test.early();
        // Nothing may be heard 9 seconds after asking, and exactly one outcome by 11, so the
        // giving up lies between the two.
        run(9);
        EXPECT_EQ(posted("me unpaid") + posted("me paid"), 0);
        run(2);
        EXPECT_EQ(posted("me unpaid") + posted("me paid"), 1);
        EXPECT_FALSE(ads().isAdPlaying());
        // A reward after the giving up still pays, so the fourth case ends with one unpaid and one
        // paid. In the last case the reward came early and was paid by then; its repetition adds
        // nothing.
        test.late();
        run(25);
        EXPECT_EQ(posted("me unpaid"), test.unpaid);
        EXPECT_EQ(posted("me paid"), test.paid);
    }
}

TEST_F(Video, checksAskJavaTwiceASecondAndShowingAlwaysDoes) {
    for (int frame = 0; frame < 20; ++frame) {
        for (int check = 0; check < 5; ++check)
            EXPECT_TRUE(ads().checkEnableShowAd(Ads::CheckIn));
        run(0.1);
    }
    // 20 rounds of 0.1 seconds with 5 checks each make 100 checks in 2 seconds, for which Java may
    // be asked 4 times at most.
    EXPECT_LE(callsOf("rewardVideoEnable").size(), 4u);
    EXPECT_TRUE(ads().checkEnableShowAd(Ads::CheckIn));

    heardWithin(0);
    EXPECT_FALSE(ask("me", Ads::AdType{17}));
    DesktopJava::setVideos(Videos::NoneReady);
    // The check just before was answered with true. The refusal shows that showAd doesn't rely on
    // that remembered answer.
    EXPECT_FALSE(ask("me"));
    EXPECT_FALSE(ads().showAd(Ads::LevelWon));
    EXPECT_FALSE(ads().checkEnableShowAd(Ads::CheckIn));
    EXPECT_FALSE(ads().isAdPlaying());
    EXPECT_EQ(ads().getPlayedAdStyle(), -1);
    EXPECT_THAT(heardWithin(1), IsEmpty());

    DesktopJava::setVideos(Videos::Rewarded);
    EXPECT_TRUE(ads().showAd(Ads::LevelWon));
    EXPECT_THAT(heardWithin(1), ElementsAre(Msg_CloseInterstitial));
    EXPECT_EQ(ads().getCountInterstitialDisplay(), 1);
}

TEST_F(Video, itsStepsAreReportedAndOnlyASuccessEarns) {
    steps();
    ads().joinLayer("MianFei", {"_TiLi", "_JinBi"});
    ads().setLayerEx("_JinBi");
    ask("me", Ads::FreeGold);
    run(1);
    // Show and light are reported for both suffixes of the layer, the later steps only for the one
    // chosen with setLayerEx.
    EXPECT_THAT(steps(), ElementsAre("MianFei_TiLi_ad_button_show, 1", "MianFei_JinBi_ad_button_show, 1",
                                     "MianFei_TiLi_ad_button_light, 1", "MianFei_JinBi_ad_button_light, 1",
                                     "MianFei_JinBi_ad_button_click, 1", "MianFei_JinBi_ad_button_start, 1",
                                     "MianFei_JinBi_ad_button_success, 1"));
    const double earned = engine::Settings::getDouble("AdsControler_TotalAdIncome");
    EXPECT_GT(earned, 0);

    ads().quitLayer();
    DesktopJava::setVideos(Videos::RewardedLate);
    ask("me");
    run(1);
    // Without a layer the names begin with Other. A reward that is late counts as a fail here, and
    // the income stays as it was.
    EXPECT_THAT(steps(), ElementsAre("Other_ad_button_click, 1", "Other_ad_button_start, 1",
                                     "Other_ad_button_fail, 1"));
    EXPECT_EQ(engine::Settings::getDouble("AdsControler_TotalAdIncome"), earned);
}

} // namespace
