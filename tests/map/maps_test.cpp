// The map scene and its three maps, by touches.

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MessageCenter.h"
#include "engine/widgets/scroll_view.h"
#include "events/EventTime.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "map/MapLayouts.h"
#include "map/friends/FriendsRankView.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "social/FacebookData.h"
#include "storage/PlayerInfo.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/resources/SpriteFactory.h"

namespace {

using engine::TestKit;
using testing::ElementsAre;

class MapTest : public ScreenTest {
protected:
    static CSceneStage& map() { return *CSceneStage::getInstance(); }
    static void post(const char* message) { dk::MessageCenter::getInstance()->postMessage(message); }
    static Vec2 onScreen(std::string_view name) { return TestKit::middle(*find(name)); }

    static int count(std::string_view name) {
        int found = 0;
        scene()->inDrawingOrder([&](Node& node) { found += node.name() == name && node.visibleInTree(); });
        return found;
    }

    // On a map that is at rest, with the popups that greet a player closed.
    void enter(StageTypeEnum type = StageType_Normal) {
        shownMap.stageType = type;
        toMap();
        closePopups();
    }

    void winNewestLevel() {
        int losses = 0;
        save().completeStage(save().getCurrentMaxUnlockLevel(), 9000, 3, losses);
    }

    // Up to the moment at which the map has opened after a win in the garden.
    void returnToGarden(int levelsWon) {
        for (int level = 1; level <= levelsWon; ++level)
            UserDataActivityNine::getInstance()->completeLevel(level, 2, 5000);
        DataActivityNine.shownStories = {0, 3, 7, 14, 20, 21};
        DataActivityNine.showLevel = levelsWon;
        shownMap.needPlayLevelUnlock = true;
        shownMap.stageType = StageType_ActivityNine;
        toMap();
    }
};

// ---- the chapter map

TEST_F(MapTest, EveryLayoutClimbsItsPageOnThePaintedRoad) {
    constexpr size_t kSpots[] = {12, 12, 12, 12, 12, 10, 12, 12, 12, 8,  13, 11, 10, 12, 11, 10,
                                 11, 14, 13, 11, 11, 11, 11, 12, 12, 11, 11, 12, 11, 12, 11, 9,
                                 12, 10, 10, 10, 10, 9,  10, 10, 10, 12, 10, 11, 10, 11};
    start();
    EXPECT_TRUE(getLevelBtnPosWithID(0).empty() && getLevelBtnPosWithID(47).empty());
    for (int id = 1; id <= 46; ++id) {
        SCOPED_TRACE(id);
        const std::vector<Vec2> spots = getLevelBtnPosWithID(id);
        ASSERT_EQ(spots.size(), kSpots[id - 1]);
        EXPECT_TRUE(spots.front().y <= 258 && spots.back().y >= 1689);
        const auto page =
            engine::Image::read(Common::SpriteFactory::GenResName(SorbelMatchCommon::getMapBgWithID(id)));
        ASSERT_TRUE(page);
        const auto isRoad = [&](Vec2 place) {
            const Color4B seen =
                page->pixel(int(place.x * AUTORES_SCALE), int((kMapPage.height - place.y) * AUTORES_SCALE));
            return std::abs(seen.r - 0xFF) + std::abs(seen.g - 0xF6) + std::abs(seen.b - 0xE0) < 30;
        };
        for (const Vec2 spot : spots) {
            EXPECT_TRUE(spot.x >= 228 && spot.x <= 1192);
            // Beside the dashes in the road's middle.
            EXPECT_TRUE(isRoad(spot - Vec2{0, 36}) || isRoad(spot - Vec2{36, 10})) << spot.x << "," << spot.y;
        }
    }
}

struct Player {
    int level, firstOfChapter, lastOfChapter;
};
class MapOfPlayer : public MapTest, public testing::WithParamInterface<Player> {};

TEST_P(MapOfPlayer, OpensOnTheNewestLevelOfItsChapter) {
    const auto [level, first, last] = GetParam();
    start({.level = level});
    enter();
    const auto button = [](int number) { return ui::filled("levelBtn_%d", number); };
    EXPECT_TRUE(find(button(first)) && find(button(last)));
    EXPECT_FALSE(find(button(first - 1)) || find(button(last + 1)));
    EXPECT_TRUE(VisibleRect::getVisibleRect().contains(onScreen(button(level))));
    EXPECT_NEAR(onScreen("selfHead").distance(onScreen(button(level))), 108, 0.1);
    if (level == 100) {
        EXPECT_NEAR(find(button(100))->position().distance({640.144f, 868.749f}), 0, 0.01);
    }
}
INSTANTIATE_TEST_SUITE_P(Levels, MapOfPlayer,
                         testing::Values(Player{1, 1, 48}, Player{20, 1, 48}, Player{100, 97, 144},
                                         Player{150, 145, 192}, Player{5700, 5641, 5700}));

struct EdgeLevel {
    int level;
    std::vector<std::string> events;
    bool roomBelow; // the columns of side buttons leave some
};
class MapOfEdgeLevel : public MapTest, public testing::WithParamInterface<EdgeLevel> {};

TEST_P(MapOfEdgeLevel, TakesTheTapOnItsMiddleWhereSideButtonsReach) {
    const auto& [level, events, roomBelow] = GetParam();
    start({.level = level, .events = events});
    enter();
    const Node& button = *find(ui::filled("levelBtn_%d", level));
    const Vec2 middle = TestKit::middle(button);
    int covers = 0;
    for (const char* column : {"leftColumn", "rightColumn"})
        for (const auto& side : find(column)->children())
            covers += side->visible() && side->world().apply(Rect({}, side->contentSize())).contains(middle);
    EXPECT_EQ(covers, roomBelow ? 0 : 1);
    kit().tap(middle);
    run(1);
    EXPECT_TRUE(shows("PopupLayerStageInfo")) << dump();
    closePopups();

    tap("m_BtnVip");
    EXPECT_TRUE(shows("PopupLayerVip")) << dump();
}
INSTANTIATE_TEST_SUITE_P(Levels, MapOfEdgeLevel,
                         testing::Values(EdgeLevel{65, {"pass", "daily_challenge", "cup"}, true},
                                         EdgeLevel{69, {"dailytasks", "piggybank"}, true},
                                         EdgeLevel{77,
                                                   {"pass", "daily_challenge", "randgift", "cup", "nine",
                                                    "jigsaw", "cooking"},
                                                   false}));

TEST_F(MapTest, ATapOpensAReachedLevelOrAGiftAndADragNothing) {
    start({.level = 28});
    enter();
    const Vec2 button = onScreen("levelBtn_27");
    kit().drag(button, button + Vec2{0, 40});
    run(2);
    tap("levelBtn_29");
    EXPECT_EQ(DataCommon.modalLayers, 0);

    tap("giftBox_30");
    EXPECT_TRUE(says("Reach level 30 to open this gift"));
    back();
    tap("levelBtn_27");
    EXPECT_TRUE(shows("PopupLayerStageInfo"));
}

TEST_F(MapTest, ALongChapterStaysCheapWhileItScrolls) {
    start({.level = 1200});
    enter();
    auto* view = dynamic_cast<ScrollView*>(find("levelBtn_1200")->parent()->parent());
    view->scrollToPercent(0, 2, false);
    for (int step = 0; step < 10; ++step) {
        run(0.2);
        int moving = 0;
        for (const auto& node : view->children())
            moving += dynamic_cast<engine::Skeleton*>(node.get()) && node->awake();
        EXPECT_THAT(moving, testing::AllOf(testing::Ge(1), testing::Le(3)));
        kit().picture();
        EXPECT_LE(kit().app().renderer().counters().drawCalls, 30);
    }
}

TEST_F(MapTest, ArrowsLeadOneChapterAtATimeAndNotIntoALockedOne) {
    start({.level = 96});
    shownMap.levelID = 48;
    enter();
    EXPECT_FALSE(shows("selfHead"));
    tap("nextChapterBtn_1", 0);
    map().gotoFixedChapterScrollMap(3); // as a second tap would, while the chapter loads
    ASSERT_TRUE(runUntil([] { return find("levelBtn_49"); }));
    run(1);
    EXPECT_EQ(shownMap.levelID, 49);
    EXPECT_FALSE(find("loadingLayerSprite"));

    tap("lastChapterBtn_2");
    ASSERT_TRUE(runUntil([] { return find("levelBtn_48"); }));
    EXPECT_TRUE(VisibleRect::getVisibleRect().contains(onScreen("levelBtn_48")));

    shownMap.levelID = 96;
    enter();
    tap("nextChapterBtn_2", 3);
    EXPECT_TRUE(find("levelBtn_96"));

    map().gotoFixedChapterScrollMap(1); // the scene goes before the chapter has come
    toEmptyScene();
    run(2);
}

TEST_F(MapTest, NothingGetsThroughThePictureOfALoadingChapter) {
    start({.level = 96});
    shownMap.levelID = 48;
    enter();
    const Vec2 level = onScreen("levelBtn_46");
    kit().down(level);
    map().gotoFixedChapterScrollMap(2);
    kit().up(level);
    for (int i = 0; find("loadingLayerSprite"); ++i)
        i % 2 == 0 ? kit().key(engine::Key::Back) : kit().down(level);
    kit().up(level);
    EXPECT_EQ(DataCommon.modalLayers, 0);
    ASSERT_TRUE(runUntil([] { return find("levelBtn_49"); }));
    run(1);
    tap("levelBtn_49");
    EXPECT_TRUE(shows("PopupLayerStageInfo"));
}

TEST_F(MapTest, TheFingerThatStopsTheMapOpensNoLevel) {
    start({.level = 40});
    enter();
    const Vec2 middle = VisibleRect::center();
    kit().drag(middle, middle + Vec2{0, 500}, 4);
    run(0.1);
    const Node* button = nullptr;
    for (int level = 1; level <= 40; ++level)
        if (const Node* node = find(ui::filled("levelBtn_%d", level));
            node && TestKit::middle(*node).distance(middle) < 400)
            button = node;
    ASSERT_TRUE(button);
    kit().tap(TestKit::middle(*button));
    run(1);
    EXPECT_EQ(DataCommon.modalLayers, 0);
    kit().tap(TestKit::middle(*button));
    run(1);
    EXPECT_TRUE(shows("PopupLayerStageInfo"));
}

TEST_F(MapTest, TheChapterListLeadsOnlyToReachedChapters) {
    start({.level = 97});
    enter();
    open(PopupLayerEnum_MapSelect);
    tap("chapter_4");
    ASSERT_TRUE(shows("PopupLayerMapSelect"));
    tap("chapter_2");
    EXPECT_TRUE(runUntil([] { return find("levelBtn_49"); }));
    EXPECT_FALSE(find("PopupLayerMapSelect"));
}

TEST_F(MapTest, FriendsStandWhereThereIsRoom) {
    start({.level = 25});
    enter();
    // 25 is the player's, 30 has a gift, 60 is elsewhere.
    for (const int level : {22, 22, 23, 23, 23, 25, 30, 60})
        save().setFriendsLevelData(level, {});
    post(Msg_UpdateFriendsMaxLevel);
    post(Msg_UpdateFriendsMaxLevel);
    EXPECT_EQ(count("friendHead"), 3);

    post(Msg_SorbelPass_Purchased);
    EXPECT_TRUE(shows("selfHead/TAG_SP_HEAD_FRAME_2"));
    post(Msg_SorbelPass_ResetData);
    EXPECT_FALSE(shows("selfHead/TAG_SP_HEAD_FRAME_2"));
}

TEST_F(MapTest, AWinWalksTheHeadToTheNextLevel) {
    start({.level = 6});
    winNewestLevel();
    shownMap.needPlayLevelUnlock = true;
    toMap();
    EXPECT_NEAR(onScreen("selfHead").x, onScreen("levelBtn_6").x, 0.1);
    back(1);
    EXPECT_FALSE(map().getTouchEnable());
    EXPECT_EQ(DataCommon.modalLayers, 0);
    run(0.6);
    EXPECT_NEAR(onScreen("selfHead").x, onScreen("levelBtn_7").x, 0.1);
    EXPECT_TRUE(map().getTouchEnable());
}

TEST_F(MapTest, ALevelsGiftOpensAlsoWhenTheMapIsBuiltAnewMeanwhile) {
    start({.level = 10});
    winNewestLevel();
    const int gold = save().getPlayerGold();
    shownMap.needPlayLevelUnlock = true;
    toMap();
    run(0.7);
    post(Msg_UpdateSelfDetail);
    post(Msg_SyncLevelGetNewLevel);
    run(2.3);
    EXPECT_FALSE(map().getTouchEnable());
    run(1.5);
    EXPECT_EQ(count("PopupLayerFullScreenAward"), 1);
    EXPECT_TRUE(map().getTouchEnable());
    EXPECT_EQ(save().getPlayerGold(), gold);
}

TEST_F(MapTest, TheRivalRunsOnAndLeavesABadgeAtTheChaptersEnd) {
    start({.level = 44, .events = {"chase"}});
    UserDataActivityChase::getInstance()->recordShowStartLayer();
    enter();
    map().moveChaseGirl(45, 47);
    EXPECT_FALSE(map().getTouchEnable());
    run(0.9);
    EXPECT_TRUE(map().getTouchEnable());
    EXPECT_NEAR(find("chaseGirl")->position().distance(find("levelBtn_47")->position() + Vec2{-70, 60}), 0,
                0.1);

    map().moveChaseGirl(47, 50);
    run(3);
    EXPECT_TRUE(shows("chaseBubble"));
    EXPECT_FALSE(map().getTouchEnable());
    kit().tap(VisibleRect::center());
    EXPECT_TRUE(map().getTouchEnable());
    EXPECT_TRUE(shows("chaseBadge"));
    EXPECT_FALSE(find("chaseGirl") || find("chaseBubble"));

    map().moveChaseGirl(50, 52); // out of sight
    EXPECT_TRUE(map().getTouchEnable());

    map().moveChaseGirl(46, 50);
    run(0.3);
    map().removeChaseGirl(); // the race ends under her feet
    run(2);
    EXPECT_TRUE(map().getTouchEnable());
}

TEST_F(MapTest, TheMapFollowsTheRivalAndLeadsBackToThePlayersLevel) {
    start({.level = 20, .events = {"chase"}});
    UserDataActivityChase::getInstance()->recordShowStartLayer();
    enter();
    const Vec2 home = onScreen("levelBtn_20");
    map().moveChaseGirl(20, 26);
    run(1.9);
    EXPECT_GT(onScreen("levelBtn_20").distance(home), 400);
    run(2);
    EXPECT_NEAR(onScreen("levelBtn_20").distance(home), 0, 1);
}

TEST_F(MapTest, TheRacesStoriesBeginItMoveTheRivalAndEndIt) {
    start({.level = 40, .events = {"chase"}});
    save().playerCheckIn();
    const auto hearStory = [this] {
        showPopupsDueOnMap(false);
        run(1);
        ASSERT_TRUE(shows("PopupLayerStory"));
        back(2);
    };
    const auto rivalIsAt = [](const char* button) {
        return onScreen("chaseGirl").distance(onScreen(button)) < 100;
    };
    toMap();
    run(1);
    EXPECT_TRUE(shows("PopupLayerStory") && !shows("m_btnChase"));
    back(2);
    EXPECT_TRUE(shows("PopupLayerActChaseMain") && rivalIsAt("levelBtn_41"));
    closePopups();
    tap("m_btnChase");
    EXPECT_TRUE(shows("PopupLayerActChaseMain"));
    closePopups();

    restless = false; // the server knows nothing of what follows
    settle();
    DataChase.dest_level = 43;
    hearStory();
    EXPECT_TRUE(rivalIsAt("levelBtn_43") && map().getTouchEnable());

    DataChase.keep_ui = secondsLeft(DataChase.countdown) + 1;
    hearStory();
    EXPECT_TRUE(DataChase.flag_finish);
    EXPECT_FALSE(shows("m_btnChase") || find("chaseGirl"));
}

TEST_F(MapTest, TheEndlessAreaIsRevealedOnceAndOpensNoLevelThatIsMissing) {
    start({.level = 5700, .events = {"endless"}});
    winNewestLevel();
    fetchEvents();
    toMap();
    map().gotoUnlimitModelLayer();
    run(1);
    post(Msg_SyncLevelGetNewLevel);
    run(3);
    EXPECT_TRUE(map().getTouchEnable());
    EXPECT_FALSE(UserDataActivityUnlimitModel::getInstance()->checkToUnlimitLevelLayer());
    EXPECT_LE(count("PopupLayerActUnlimiteGreet"), 1);
    closePopups();
    EXPECT_TRUE(VisibleRect::getVisibleRect().contains(onScreen("endlessBtn")));

    DataUnlimitModel.stageLevel = 999;
    map().openStageInfoWithMaxLevel();
    EXPECT_TRUE(shows("PopupLayerException"));
}

TEST_F(MapTest, ARedeemCodeIsSentAfterItsDelay) {
    start({.level = 5});
    enter();
    map().delayTimeExchangeCode("WELCOME", 3);
    run(2.8);
    EXPECT_TRUE(server().heard(Kind::RedeemCode).empty());
    run(1);
    EXPECT_EQ(server().heard(Kind::RedeemCode).size(), 1u);
}

// ---- the event maps

TEST_F(MapTest, EventMapsAreEnteredThroughBlackAndLeftByTheBackKey) {
    start({.level = 60, .events = {"nine", "daily_challenge"}});
    DataActivityNine.shownStories = {0};
    enter();
    map().switchEnterDailyStageLayer();
    back(0.2);
    EXPECT_FALSE(shows("LayerDailyStage") || map().getTouchEnable());
    run(0.9);
    EXPECT_TRUE(shows("LayerDailyStage") && map().getTouchEnable());
    EXPECT_FALSE(shows("LayerScrollMap"));
    back(0);
    EXPECT_TRUE(shows("LayerScrollMap"));

    map().switchEnterStageActNineLayer();
    run(1.1);
    EXPECT_TRUE(shows("currentLevel"));
    back(0);
    EXPECT_TRUE(shows("LayerScrollMap"));
    EXPECT_FALSE(find("LayerStageMapActvityNine"));
}

struct EventMap {
    StageTypeEnum type;
    const char *layer, *firstLevel;
};
class MapOfEvent : public MapTest, public testing::WithParamInterface<EventMap> {};

TEST_P(MapOfEvent, IsPlayedAndLeftByItsButton) {
    start({.level = 60, .events = {"nine", "daily_challenge"}});
    DesktopJava::setVideos(DesktopJava::Videos::NoneReady);
    DataActivityNine.shownStories = {0};
    enter(GetParam().type);
    tap(GetParam().firstLevel);
    tap("PopupLayerStageInfo/btnStart", 0);
    awaitScene("GameScene");
    rig::level::win(*this);
    ASSERT_TRUE(runUntil([] { return shows("WinLayer"); }, 20)) << dump();
    run(1);
    tap("WinLayer/close_btn", 0);
    awaitScene("StageScene");
    run(4);
    closePopups();
    EXPECT_TRUE(shows(GetParam().layer));
    EXPECT_GT(save().getDailyStar(1) + UserDataActivityNine::getInstance()->getStarWithLevel(1), 0);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 60);
    tap("m_btnBack", 1.5);
    EXPECT_TRUE(shows("LayerScrollMap") && !shows(GetParam().layer) && map().getTouchEnable());
}
INSTANTIATE_TEST_SUITE_P(Both, MapOfEvent,
                         testing::Values(EventMap{StageType_Daily, "LayerDailyStage", "dailyBtn_1"},
                                         EventMap{StageType_ActivityNine, "LayerStageMapActvityNine",
                                                  "level_btn_1"}));

TEST_F(MapTest, ADailyWinShowsItsStarsAndThenOffersTheNextLevel) {
    start({.level = 30, .events = {"daily_challenge"}});
    for (int level = 1; level <= 3; ++level)
        save().completeDailyStage(level, 2);
    playedLevel.levelID = 3;
    shownMap.needPlayLevelUnlock = true;
    shownMap.stageType = StageType_Daily;
    toMap();
    run(1.3);
    EXPECT_FALSE(shows("button_3/star_2"));
    run(1);
    EXPECT_TRUE(shows("button_3/star_2"));
    EXPECT_FALSE(map().getTouchEnable());
    run(0.3);
    EXPECT_TRUE(map().getTouchEnable());
    EXPECT_TRUE(shows("PopupLayerStageInfo"));
}

TEST_F(MapTest, TheDailyChestPaysOnceAndOnlyAfterTheLastLevel) {
    start({.level = 30, .events = {"daily_challenge"}});
    save().playerCheckIn();
    enter(StageType_Daily);
    const int gold = save().getPlayerGold();
    tap("giftBox");
    EXPECT_TRUE(shows("PopupLayerAward"));
    EXPECT_EQ(save().getPlayerGold(), gold);
    closePopups();

    for (int level = 1; level <= 5; ++level)
        save().completeDailyStage(level, 1);
    post(Msg_DailyChallenge_Update);
    tap("giftBox", 2);
    tap("PopupLayerFullScreenAward/claimBtn");
    tap("giftBox");
    EXPECT_FALSE(find("PopupLayerFullScreenAward"));
    EXPECT_EQ(save().getPlayerGold(), gold + 50);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(MapTest, TheGardenClaimsTheGiftOfTheLevelJustWon) {
    start({.level = 60, .events = {"nine"}});
    const int gold = save().getPlayerGold();
    returnToGarden(5);
    EXPECT_FALSE(shows("currentLevel"));
    run(1.2);
    EXPECT_TRUE(shows("currentLevel"));
    EXPECT_FALSE(map().getTouchEnable());
    ASSERT_TRUE(runUntil([] { return shows("PopupLayerFullScreenAward"); }, 10));
    EXPECT_EQ(save().getPlayerGold(), gold + 50);
    run(1);
    tap("claimBtn");
    EXPECT_FALSE(shows("gift_btn_1") || shows("gift_box1") || UiUtils::checkShowWaitingLayer());

    tap("gift_btn_2");
    EXPECT_TRUE(says("Win level 12 to open this gift"));
}

TEST_F(MapTest, TheGardensLastWinLeadsThroughStoryGateAndGiftToTheLastStory) {
    start({.level = 60, .events = {"nine"}});
    returnToGarden(20);
    DataActivityNine.shownStories = {0, 3, 7, 14};
    ASSERT_TRUE(runUntil([] { return shows("PopupLayerStory"); }, 5));
    run(1);
    back(0);
    ASSERT_TRUE(runUntil([] { return shows("PopupLayerFullScreenAward"); }, 10));
    EXPECT_EQ(static_cast<engine::Skeleton*>(find("door_3"))->animation(), "door_open_breath");
    run(1);
    tap("claimBtn");
    EXPECT_TRUE(shows("PopupLayerStory"));
    back(3);
    EXPECT_EQ(DataCommon.modalLayers, 0);
    EXPECT_EQ(server().heard(Kind::NineClaim).size(), 1u);
}

TEST_F(MapTest, AGardenGiftWhoseClaimFailedCanBeTappedAgain) {
    start({.level = 60, .events = {"nine"}});
    const int gold = save().getPlayerGold();
    server().setFault(Kind::NineClaim, Fault::down().once());
    returnToGarden(5);
    for (const char* next : {"garbage", R"({"status":1})", R"({"status":"x"})", ""}) {
        ASSERT_TRUE(runUntil([] { return shows("PopupLayerException"); }, 10)) << "before " << next;
        run(1);
        closePopups();
        EXPECT_EQ(save().getPlayerGold(), gold);
        if (*next) server().setFault(Kind::NineClaim, Fault::answers(next).once());
        tap("gift_btn_1", 0);
    }
    EXPECT_TRUE(runUntil([] { return shows("PopupLayerFullScreenAward"); }, 10));
    EXPECT_EQ(save().getPlayerGold(), gold + 50);
}

TEST_F(MapTest, AGardenGiftThatCannotBeAskedForWaitsForTheNetwork) {
    start({.level = 60, .events = {"nine"}});
    const int gold = save().getPlayerGold();
    DesktopJava::setNetwork(false);
    returnToGarden(5);
    ASSERT_TRUE(runUntil([] { return shows("PopupLayerException"); }, 10));
    EXPECT_TRUE(server().heard(Kind::NineClaim).empty());
    run(1);
    tap("PopupLayerException/confirmBtn");

    DesktopJava::setNetwork(true);
    run(2);
    tap("gift_btn_1", 0);
    EXPECT_TRUE(runUntil([] { return shows("PopupLayerFullScreenAward"); }, 10));
    EXPECT_EQ(save().getPlayerGold(), gold + 50);
}

TEST_F(MapTest, TheGardenCoversTheScreenHoweverItIsPulled) {
    start({.level = 60, .events = {"nine"}});
    returnToGarden(1);
    run(2);
    const Node* garden = find("level_btn_1")->parent();
    for (const Vec2 way : {Vec2{900, 1500}, Vec2{-900, -1500}}) {
        for (int pull = 0; pull < 4; ++pull)
            kit().drag(VisibleRect::center() - way / 2, VisibleRect::center() + way / 2);
        const Rect covered = garden->world().apply(Rect({}, garden->contentSize()));
        EXPECT_TRUE(covered.contains({1, 1}) && covered.contains(VisibleRect::rightTop() - Vec2{1, 1}));
    }
}

// Its levels would go on taking hearts, for nothing.
TEST_F(MapTest, TheGardenLeadsBackToTheMapWhenItsEventIsOver) {
    start({.level = 60, .events = {"nine"}});
    DataActivityNine.shownStories = {0};
    UserDataActivityNine::getInstance()->completeLevel(1, 3, 1000);
    enter();
    const std::function<void()> ends[] = {
        [] { // the next cycle has come
            ++DataActivityNine.cycle;
            DataActivityNine.levelProgress.resize(1);
        },
        [this] {
            const int left = server().event("nine").cycle().left;
            server().switchOff("nine");
            skip(left + 1);
        },
    };
    for (const auto& end : ends) {
        map().showActivityNineLayer();
        run(2);
        closePopups();
        tap(ui::filled("level_btn_%d", UserDataActivityNine::getInstance()->maxUnlockLevel()));
        ASSERT_TRUE(shows("PopupLayerStageInfo"));
        end();
        tap("btnStart", 4);
        closePopups(); // the check-in of a new day
        run(3);
        EXPECT_TRUE(shows("LayerScrollMap") && !find("LayerStageMapActvityNine")) << dump();
    }
}

// ---- the friends' strip

TEST_F(MapTest, TheStripRanksScoresWhenTheyArrive) {
    start();
    auto* strip = FriendsRankView::create({1000, 330});
    strip->updateData(9);
    add(strip);
    EXPECT_TRUE(TestKit::texts(*strip).empty());

    DataFacebook.name = "Me";
    save().getPlayerInfo().pet_name = "Mine";
    save().updateFriendsRankData(9, {{"Me", "", 700, "Stale"}, {"b", "", 900, "Bob"}});
    run(1);
    EXPECT_THAT(TestKit::texts(*strip), ElementsAre("Bob", "900", "Mine", "700"));
    EXPECT_EQ(count("medal"), 2);

    auto* alone = FriendsRankView::create({1000, 330});
    alone->updateMyself(1);
    EXPECT_THAT(TestKit::texts(*alone), ElementsAre("Mine", "?"));
    EXPECT_FALSE(TestKit::find("medal", alone));

    save().updateFriendsRankData(60, {}); // nobody has won it
    auto* ahead = FriendsRankView::create({1000, 330});
    ahead->updateData(60);
    EXPECT_THAT(TestKit::texts(*ahead), ElementsAre("Mine", "?"));
}

} // namespace
