#include "ads/AdsItemEnergyShop.h"
#include "ads/AdsItemFreeGift.h"
#include "ads/AdsItemLevelInGift.h"
#include "ads/AdsItems.h"
#include "ads/EventControler.h"
#include "ads/VideoGifts.h"
#include "base/json.h"
#include "base/settings.h"
#include "core/time/TimeRecover.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Switches.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/net/net_test.h"

namespace json = engine::json;
using Ads = AdsControler;

namespace {

class Placements : public NetTest {
protected:
    void offline(int level = 15) { start({.level = level, .loggedIn = false}); }
    static Ads& ads() { return *Ads::getInstance(); }

    static void rule(int id, const std::string& limit, const std::string& more = "") {
        json::Document entry;
        ASSERT_TRUE(
            json::parse(R"({"event_id":)" + std::to_string(id) + R"(,"limit":{)" + limit + "}" + more + "}",
                        entry, "rule"));
        ads().parseControlConditionData(entry);
    }
    static std::string band(const std::string& more = "") {
        return R"("data_split_by_level":[{"min_level":1,"max_level":99)" + more + "}]";
    }

    // So many level starts, each with an ad where one is allowed: "x" for those, "." for the others.
    std::string day(Ads::AdType type, int starts) {
        std::string shown;
        for (int i = 0; i < starts; ++i) {
            ads().recordAdCd(type);
            shown += ads().checkEnableShowAd(type) && ads().showAd(type) ? 'x' : '.';
            run(0.1);
        }
        return shown;
    }
};

TEST_F(Placements, eachShowsByTheServersRule) {
    start({.level = 30});
    Times_Reborn = 1;
    const std::pair<Ads::AdType, const char*> days[] = {
        {Ads::LevelStart, "x...x...x....."},  {Ads::PiggyBank, "x.x.x.x.x....."},
        {Ads::LevelInGift, "x.x.x.x......."}, {Ads::Reborn, "x.x.x........."},
        {Ads::LevelFinish, ".............."}, {Ads::LevelQuit, ".............."},
        {Ads::LevelWon, "x...x...x...x."},    {Ads::LevelLost, "..x...x......."},
        {Ads::EnergyShop, "xxxxxxxxxxxxxx"},  {Ads::FreeGold, "xxxxxxxxxxxxxx"},
        {Ads::CheckIn, "xxxxxxxxxxxxxx"},
    };
    for (const auto& [type, shown] : days)
        EXPECT_EQ(day(type, 14), shown) << type;
}

TEST_F(Placements, aRuleThatComesAgainEachMinuteKeepsThePause) {
    start({.level = 30});
    std::string shown;
    for (int level = 0; level < 9; ++level) {
        shown += day(Ads::LevelWon, 1);
        run(90);
    }
    EXPECT_EQ(shown, "x...x...x");
}

// The phone may have loaded them before.
TEST_F(Placements, withoutANetworkNoVideoIsOfferedForWhatTheServerGives) {
    start({.level = 30});
    DesktopJava::setNetwork(false);
    run(1);
    for (const Ads::AdType type : {Ads::TurnTable, Ads::FreeEnergy, Ads::FreeGold})
        EXPECT_FALSE(ads().checkEnableShowAd(type)) << type;
    for (const Ads::AdType type : {Ads::CheckIn, Ads::LevelStart, Ads::EnergyShop})
        EXPECT_TRUE(ads().checkEnableShowAd(type)) << type;
    DesktopJava::setNetwork(true);
    run(1);
    EXPECT_TRUE(ads().checkEnableShowAd(Ads::TurnTable));
}

// And none is held back for long once it answers again, nor when only one of its paths is broken.
TEST_F(Placements, whileTheServerDoesNotAnswerNeither) {
    start({.level = 30});
    const auto offered = [] { return ads().checkEnableShowAd(Ads::FreeEnergy); };
    for (const Fault& outage : {Fault::down(), Fault::silent(), Fault::answers("", 503)}) {
        server().setFault(outage);
        EXPECT_TRUE(runUntil([&] { return !offered(); }, 150));
        run(300);
        for (const Ads::AdType type : {Ads::TurnTable, Ads::FreeEnergy, Ads::FreeGold})
            EXPECT_FALSE(ads().checkEnableShowAd(type)) << type;
        EXPECT_TRUE(ads().checkEnableShowAd(Ads::CheckIn));
        server().clearFaults();
        EXPECT_TRUE(runUntil(offered, 125));
    }
    server().setFault(Kind::UploadGoods, Fault::down());
    save().playerGetAward("Gold=1", true, "test");
    EXPECT_FALSE(runUntil([&] { return !offered(); }, 300));
}

// Who has restored his membership on another account has spent nothing there.
TEST_F(Placements, membersSeeNoneBetweenLevels) {
    start({.level = 30});
    EXPECT_TRUE(ads().checkNeedShowAd(Ads::LevelWon));
    CSorbelSubscribeManager::getInstance()->setStateWithId(SubscribeId_2, SubscribeState_Claimed);
    EXPECT_FALSE(ads().checkNeedShowAd(Ads::LevelWon));
    EXPECT_TRUE(ads().checkNeedShowAd(Ads::LevelStart)); // a video that he may choose
}

TEST_F(Placements, theTestersSwitchesHoldOverTheRules) {
    offline();
    EXPECT_EQ(day(Ads::LevelWon, 3), "...");
    Switch_Game_AlwaysAds = true;
    EXPECT_EQ(day(Ads::LevelWon, 3), "xxx");
    Switch_ForceClose_Ads = true;
    EXPECT_EQ(day(Ads::LevelWon, 3) + day(Ads::CheckIn, 3), "......");
}

// Many phones end the game after each visit.
TEST_F(Placements, thePauseAndTheDaysCountOutliveTheProcess) {
    earlierRun([this] {
        start({.level = 30});
        EXPECT_EQ(day(Ads::LevelStart, 5), "x...x");
    });
    start();
    EXPECT_EQ(day(Ads::LevelStart, 9), "...x.....");
    skip(86400);
    fetchEvents();
    EXPECT_EQ(day(Ads::LevelStart, 5), "x...x");
}

TEST_F(Placements, thePauseAfterAVideoForEnergyOutlivesARestartOnAPhoneWithAWrongClock) {
    start({.level = 30});
    AdsItemFreeGift& offer = *AdsItemFreeGift::getInstance();
    setClock(-2 * 3600);
    VideoGifts::claimFreeEnergy();
    const int pause = offer.getEnergyTimeRecover();
    ASSERT_GT(pause, 0);
    offer.setEnergyTimeRecover(0); // as after a restart
    VideoGifts::loadVideoEnergyCD();
    EXPECT_NEAR(offer.getEnergyTimeRecover(), pause, 5);
}

TEST_F(Placements, whatARuleAllows) {
    offline();
    for (const Ads::AdType type : {Ads::LevelWon, Ads::LevelStart, Ads::LevelInGift, Ads::PiggyBank,
                                   Ads::Reborn, Ads::EnergyShop, Ads::FreeEnergy})
        EXPECT_FALSE(ads().checkNeedShowAd(type)) << type;

    save().setPurchaseSum(4.99f);
    Times_Reborn = 1;
    const std::string lost = band(R"(,"trigger_level_failed":true)");
    const struct {
        int id;
        Ads::AdType type;
        std::string limit, more;
        bool allowed;
    } cases[] = {
        {6, Ads::LevelStart, band(), "", true},
        {6, Ads::LevelStart, "", "", false},
        {6, Ads::LevelStart, band(), R"(,"left_time":0)", false},
        {6, Ads::LevelStart, band() + R"(,"paid_free":4.99)", "", false},
        {6, Ads::LevelStart, band() + R"(,"paid_free":"4.99")", "", false},
        {6, Ads::LevelStart, band() + R"(,"paid_free":5)", "", true},
        {6, Ads::LevelStart, band() + R"(,"paid_free":0)", "", true},
        {6, Ads::LevelStart, band(R"(,"max_count":0)"), "", false},
        {6, Ads::LevelStart, band(R"(,"max_count":"0")"), "", true},
        {6, Ads::LevelStart, band(R"(,"cd_level":0)"), "", false},
        {6, Ads::LevelStart, band(R"(,"cd_level":0},{"min_level":10,"max_level":30)"), "", false},
        {6, Ads::LevelStart, R"("data_split_by_level":[7,{"min_level":16,"max_level":30}])", "", false},
        {15, Ads::LevelLost, lost + R"(,"paid_free_on":true)", "", true},
        {15, Ads::LevelWon, lost + R"(,"paid_free_on":true)", "", false},
        {15, Ads::LevelLost, lost + R"(,"paid_free_on":1)", "", false},
        {35, Ads::EnergyShop, R"("limit_level":15)", "", true},
        {35, Ads::EnergyShop, R"("limit_level":16)", "", false},
        {35, Ads::EnergyShop, R"("paid_free":4.99)", "", false},
        {46, Ads::FreeGold, "", R"(,"user_info":{"status":1})", true},
        {46, Ads::FreeGold, "", R"(,"user_info":{"status":0})", false},
        {46, Ads::FreeEnergy, R"("limit_level":16)", "", false},
    };
    for (const auto& test : cases) {
        rule(test.id, test.limit, test.more);
        EXPECT_EQ(ads().checkNeedShowAd(test.type), test.allowed) << test.id << test.limit << test.more;
    }

    rule(6, band());
    TimeRecover::getInstance()->removeRecoverWithTag(TimeRecover::kAccountTag); // another account
    EXPECT_FALSE(ads().checkNeedShowAd(Ads::LevelStart));
}

TEST_F(Placements, aPauseBelowZeroIsNone) {
    offline();
    rule(6, band(R"(,"cd_level":-1)"));
    Ads::getAdsItem(Ads::LevelStart)->recordAdOffer();
    ads().recordAdCd(Ads::LevelStart);
    EXPECT_TRUE(ads().checkNeedShowAd(Ads::LevelStart));
}

TEST_F(Placements, aLostLevelGoesOnByVideoOnlyOnceAndPerhapsOnlyWithoutGold) {
    offline();
    Times_Reborn = 1;
    rule(31, band() + R"(,"gold_enough_free":true)");
    save().goodsDataSyncWithGold(89);
    EXPECT_TRUE(ads().checkNeedShowAd(Ads::Reborn));
    save().goodsDataSyncWithGold(90);
    EXPECT_FALSE(ads().checkNeedShowAd(Ads::Reborn));
    rule(31, band());
    EXPECT_TRUE(ads().checkNeedShowAd(Ads::Reborn));
    Times_Reborn = 2;
    EXPECT_FALSE(ads().checkNeedShowAd(Ads::Reborn));
}

TEST_F(Placements, aNewRuleForgetsTheNumbersOfTheOldOne) {
    offline();
    rule(7, band(R"(,"extra_star":2)"));
    rule(35, R"("energy_interval":60)");
    EXPECT_EQ(AdsItemPiggyBank::getInstance()->getExtraStar(), 2);
    EXPECT_EQ(AdsItemEnergyShop::getInstance()->getEnergyInterval(), 60);
    rule(7, "");
    rule(35, "");
    EXPECT_EQ(AdsItemPiggyBank::getInstance()->getExtraStar(), 1);
    EXPECT_EQ(AdsItemEnergyShop::getInstance()->getEnergyInterval(), 360);
}

TEST_F(Placements, theGiftBoxDropsByMovesAndHoldsByWeight) {
    offline();
    const AdsItemLevelInGift& box = *AdsItemLevelInGift::getInstance();
    const auto percent = [](const std::function<bool()>& happens) {
        int times = 0;
        for (int i = 0; i < 2000; ++i)
            times += happens();
        return times / 20.0;
    };
    rule(
        12, band(),
        R"(,"config":[{"step":20,"probability":1},{"step":12,"probability":0.4},{"step":5,"probability":0.1}],)"
        R"("reward":"A:1,never:x,broken,B:3")");
    EXPECT_EQ(percent([&] { return box.checkShowGiftBox(4); }), 0);
    EXPECT_NEAR(percent([&] { return box.checkShowGiftBox(11); }), 10, 4);
    EXPECT_NEAR(percent([&] { return box.checkShowGiftBox(12); }), 40, 4);
    EXPECT_EQ(percent([&] { return box.checkShowGiftBox(20); }), 100);
    EXPECT_NEAR(percent([&] { return box.getGift() == "A"; }), 25, 4);
    EXPECT_EQ(percent([&] { return box.getGift().size() == 1; }), 100);

    rule(12, band(), R"(,"reward":"A:0,B:0")");
    EXPECT_FALSE(box.checkShowGiftBox(20));
    EXPECT_EQ(box.getGift(), "A");
    rule(12, band());
    EXPECT_EQ(box.getGift(), "");
}

TEST_F(Placements, videosOfBothKindsFillTheFreePackage) {
    start({.level = 30});
    AdsItemFreeGift& offer = *AdsItemFreeGift::getInstance();
    const auto watch = [this](Ads::AdType type, const char* kind) {
        ASSERT_TRUE(ads().showAd(type, [kind] {
            net().requestNetData(RequestNet_GetAwardVideoGiftData, {{"request_type", kind}});
        }));
        settle();
    };
    const int gold = save().getPlayerGold();
    EXPECT_EQ(offer.getGiftCountMax(), 5);
    watch(Ads::FreeEnergy, "2");
    for (int video = 1; video <= 5; ++video) {
        EXPECT_EQ(offer.getGiftCountCur(), video);
        EXPECT_EQ(offer.isGiftClaimed(), video == 5);
        EXPECT_FALSE(offer.isGoldAdTimeFull());
        watch(Ads::FreeGold, "3");
    }
    EXPECT_TRUE(offer.isGoldAdTimeFull());
    EXPECT_GT(offer.getGoldTimeRecover(), 13 * 3600);
    EXPECT_EQ(save().getPlayerGold(), gold + 100);
    EXPECT_EQ(goodsDifference(), "");

    offer.setEnergyTimeRecover(300);
    offer.recordShowLayer();
    rule(46, "", R"(,"user_info":{"count_video_energy":"2"})");
    EXPECT_EQ(offer.getGiftCountCur(), 0);
    EXPECT_GT(offer.getEnergyTimeRecover(), 290);
    EXPECT_TRUE(offer.isShowLayer());
    EXPECT_TRUE(offer.isGiftClaimed());
}

TEST_F(Placements, theServerHearsOnceOfEachMarkOfAStuckPlayer) {
    start({.level = 10});
    EventControler& events = *EventControler::getInstance();
    const auto reports = [this] {
        settle();
        std::string names;
        for (const auto& query : server().heard(RequestNet_UploadControl))
            names += query.text("event").back();
        server().forgetHeard();
        return names;
    };
    for (int loss = 1; loss <= 2; ++loss) {
        save().loseStage(10);
        events.checkControlAds_6();
    }
    EXPECT_FALSE(events.markEventControl(EventControl_EnergyShopLeft));
    EXPECT_TRUE(events.markEventControl(EventControl_EnergyVideoPaid));
    events.triggeringEvent(EventControl_EnergyVideoPaid);
    EXPECT_EQ(reports(), "7");

    save().loseStage(10);
    events.checkControlAds_6();
    events.markEventControl(EventControl_EnergyShopLeft);
    events.markEventControl(EventControl_EnergyShopOpened);
    events.removeEventControl(EventControl_EnergyShopOpened);
    for (const auto event :
         {EventControl_EnergyShopLeft, EventControl_EnergyShopLeft, EventControl_EnergyShopOpened})
        events.triggeringEvent(event);
    engine::Settings::setBool("UseItem_" + save().getPlayerID(), true);
    events.checkControlAds_6();
    EXPECT_EQ(reports(), "61");
}

} // namespace
