#include "core/PopupLayerEnum.h"
#include "engine/widgets/scroll_view.h"
#include "gamedata/Texts.h"
#include "net/NetDataActivity.h"
#include "net/ServerDataManager.h"
#include "platform/DesktopJava.h"
#include "storage/PlayerInfo.h"
#include "tests/rig/screens/collection_play.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

using namespace rig::collection;
using engine::Node, engine::TestKit, rig::Fault, rig::Kind;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

namespace {

constexpr char kJigsaw[] = "PopupLayerActJigsawMain", kBox[] = "PopupLayerBoxAward",
               kCup[] = "PopupLayerActSorbelCupMain", kGreeting[] = "PopupLayerActSorbelCupPost",
               kError[] = "PopupLayerException", kAward[] = "PopupLayerFullScreenAward";

class CollectionScreens : public ScreenTest {
protected:
    void begin(const std::string& event) { start({.level = 30, .events = {event}}); }
    static int gold() { return save().getPlayerGold(); }
    bool comes(const char* name, double seconds = 8) {
        return runUntil([name] { return shows(name); }, seconds);
    }
    static int countShown(const char* name) {
        int count = 0;
        scene()->inDrawingOrder([&](Node& node) { count += node.name() == name && node.visibleInTree(); });
        return count;
    }

    // From the pre-level popup to the map.
    void winTheLevel() {
        ASSERT_TRUE(comes("btnStart"));
        run(1);
        tap("btnStart", 0);
        if (comes("PopupLayerAdsGift", 1)) run(1), back(0);
        awaitScene("GameScene");
        rig::level::win(*this);
        ASSERT_TRUE(comes("WinLayer/close_btn", 60));
        run(3);
        tap("WinLayer/close_btn", 0);
        awaitScene("StageScene");
    }

    // What a switch of accounts does to an event.
    static void dropAccount(StrDataBase& record) {
        ServerDataManager::getInstance()->deleteFixedTagRequest(StrDataBase::kAccountTag);
        record.reset();
    }
};

TEST_F(CollectionScreens, AnOpenPopupFollowsTheListThatComesAnew) {
    begin("jigsaw");
    open(PopupLayerEnum_ActJigsawMain);
    const auto hoursLeft = [] { return std::stoi(TestKit::texts(*find("timeLabel")).at(0)); };
    EXPECT_EQ(hoursLeft(), 167);
    server().offer("events/jigsaw")["calendar"]["days"] = 6;
    NetDataActivity::readAnew();
    run(5);
    EXPECT_EQ(hoursLeft(), 143);
}

class JigsawScreens : public CollectionScreens {
protected:
    void openWith(const std::vector<int>& lit, int stars) {
        begin("jigsaw");
        prepareJigsaw(*this, lit, stars);
        open(PopupLayerEnum_ActJigsawMain);
    }
    void takeGifts() { // until nothing more is due
        while (comes(kBox, 4)) {
            run(3);
            tap(kBox, 0);
            ASSERT_TRUE(runUntil([] { return !shows(kBox); }, 3));
        }
    }
    std::vector<int> giftsAskedFor() {
        std::vector<int> ids;
        for (const auto& call : server().heard(Kind::JigsawGift))
            ids.push_back(call.number("award_id"));
        return ids;
    }
    static std::string stars() { return TestKit::texts(*find("starLabel")).at(0); }
};

TEST_F(JigsawScreens, FromTheAnnouncementThroughTheGuideToTheFirstPiece) {
    begin("jigsaw");
    save().playerCheckIn();
    toMap();
    ASSERT_TRUE(comes("PopupLayerActJigsawPost"));
    run(1);
    tap("PopupLayerActJigsawPost/startBtn", 2);
    tap("PopupLayerActGuide");
    tap("PopupLayerActGuide", 2);
    tap("PopupLayerActJigsawHelp", 2);
    tapPiece(*this, 1, 1);
    tap("PopupLayerActJigsawFail/closeBtn");
    tap("okButton");
    EXPECT_FALSE(shows(kJigsaw));

    winTheLevel();
    const int won = DataJigsaw.star;
    ASSERT_GT(won, 0);
    ASSERT_TRUE(runUntil([] { return DataJigsaw.pendingStar == 0; }, 10)) << "they fly into the button";
    run(5);
    closePopups();
    tap("m_btnJigsaw", 0.1);
    EXPECT_EQ(stars(), "0");
    run(1);
    EXPECT_EQ(stars(), std::to_string(won));
    EXPECT_FALSE(shows("PopupLayerActGuide"));
    tapPiece(*this, 16, 1);
    tap("PopupLayerActJigsawFail/playBtn");
    EXPECT_TRUE(shows("btnStart"));
}

TEST_F(JigsawScreens, EveryPieceGiftAndTheHead) {
    openWith({}, 999);
    const int before = gold();
    for (int piece = 1; piece <= 16; ++piece) {
        EXPECT_EQ(countShown("hint"), 17 - piece);
        tapPiece(*this, piece, 0);
        takeGifts();
        EXPECT_EQ(stars(), std::to_string(DataJigsaw.star));
        settle();
        ASSERT_EQ(goodsDifference(), "") << piece;
    }
    EXPECT_THAT(giftsAskedFor(), ElementsAre(8, 7, 6, 1, 2, 3, 5, 4));
    EXPECT_EQ(gold(), before + 190);
    EXPECT_THAT(save().getPlayerInfo().puzzleAvatars, ElementsAre("head_iconex_1.png"));
    EXPECT_FALSE(shows("gridNet") || shows("headFrame"));
    tapText("OK");
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(JigsawScreens, PrizesTellWhatTheyAre) {
    openWith({1}, 0);
    tap("giftBtn_2");
    tap("PopupLayerAwardPreview");
    tap("headFrame", 0.3);
    tap("headFrame", 0.3);
    EXPECT_THAT(TestKit::texts(*scene()),
                testing::Contains("Finish the picture to get this avatar").Times(1));
}

TEST_F(JigsawScreens, FailuresAreToldAndAGiftWhoseAnswerWasLostComesByItself) {
    openWith({1, 2, 3}, 4);
    DesktopJava::setNetwork(false);
    settle();
    tapPiece(*this, 4, 1);
    tap("PopupLayerException/confirmBtn");
    DesktopJava::setNetwork(true);
    settle();
    EXPECT_EQ(stars(), "4");

    server().setFault(Kind::JigsawGift, Fault::replyLost().once());
    const int before = gold();
    tapPiece(*this, 4, 4);
    tap("exceptionLayer/confirmBtn");
    run(15);
    EXPECT_EQ(gold(), before + 100);
}

TEST_F(JigsawScreens, AJigsawThatGoesWhileItsAnnouncementLeavesDoesNotOpen) {
    begin("jigsaw");
    open(PopupLayerEnum_ActJigsawPost);
    tap("startBtn", 0);
    dropAccount(DataJigsaw);
    run(1);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(JigsawScreens, MissingPiecesAndGiftsAreLeftOut) {
    for (const char* list : {"config_pieces", "config_awards"})
        server().offer("events/jigsaw")["entry"][list].items().at(7) = {}; // the eighth
    begin("jigsaw");
    prepareJigsaw(*this, {1, 2, 3, 4, 5, 6, 7}, 9);
    open(PopupLayerEnum_ActJigsawMain);
    tapPiece(*this, 8, 3);
    tapPiece(*this, 16, 3);
    EXPECT_FALSE(shows("giftBtn_8") || shows(kError) || shows("exceptionLayer"));
    EXPECT_THAT(giftsAskedFor(), IsEmpty());
    EXPECT_EQ(stars(), "3");
}

TEST_F(JigsawScreens, TheEndInTheMiddleOfAGiftLeavesTheGiftAndNoLock) {
    openWith({1, 2, 3}, 4);
    const int before = gold();
    tapPiece(*this, 4, 0);
    ASSERT_TRUE(runUntil([] { return DataJigsaw.gifts.at(8).claimed; }));
    skip(server().event("jigsaw").cycle().left + 1);
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_EQ(gold(), before + 100);
}

TEST_F(JigsawScreens, AnotherAccountInTheMiddleOfARequestLeavesNoLock) {
    openWith({1}, 4);
    server().setFault(Kind::JigsawLight, Fault::slow(20));
    tapPiece(*this, 2, 1);
    dropAccount(DataJigsaw);
    run(1);
    if (shows("exceptionLayer")) back();
    EXPECT_TRUE(touchGetsThrough());
}

class CupScreens : public CollectionScreens {
protected:
    void openResult(int score, int bestRival) {
        begin("cup");
        joinCup(*this, score, bestRival);
        skipToCupResult(*this);
        open(PopupLayerEnum_ActSorbelCupMain, 2);
    }
    void scrollTo(float percent) {
        static_cast<engine::ScrollView*>(find("rankList"))->jumpToPercent(percent);
        run(0.1);
    }
};

TEST_F(CupScreens, FromTheGreetingToTheRankAward) {
    server().offer("events/cup")["best_score"] = 0;
    begin("cup");
    toMap();
    closePopups();
    tap("m_btnSorbelCup");
    tap("PopupLayerActSorbelCupPost/startBtn");
    winTheLevel();
    ASSERT_TRUE(comes(kBox, 15)) << "the entry award";
    EXPECT_EQ(DataSorbelCup.previous_score, DataSorbelCup.score) << "the cups have flown";
    run(3);
    tap(kBox, 3);
    ASSERT_TRUE(shows("myRow"));

    tap("helpBtn");
    EXPECT_TRUE(shows(kGreeting) && !shows(kCup));
    back();
    skip(server().event("cup").cycle().left + 1);
    EXPECT_TRUE(says("Counting medals") && !shows("helpBtn"));
    EXPECT_EQ(goodsDifference(), "");
    skip(600);
    back();
    EXPECT_TRUE(says("#1") && says("Finished") && shows("giftBox") && !shows("closeBtn"));

    save().playerCheckIn(); // of the new day
    const int before = gold();
    tap("claimBtn", 4);
    tap("PopupLayerFullScreenAward/claimBtn");
    EXPECT_FALSE(shows("giftBox"));
    back(3);
    EXPECT_FALSE(shows(kCup) || shows("m_btnSorbelCup"));
    EXPECT_EQ(gold(), before + 300);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(CupScreens, TheOwnRowStaysInSightOfALongListThatHasFewNodes) {
    std::string rows = R"([0,"น้ำผึ้งหวานอร่อยที่สุด","",1],[7,"Maximiliane von Hohenberg","",0])";
    for (int i = 2; i < 100; ++i)
        rows += R"(,[7,"Rival","head_icon_3.png",0])";
    begin("cup");
    joinCup(*this, 1, 1);
    server().setFault(Kind::CupRank, Fault::answers(R"({"self_rank":50,"rank_info":[)" + rows + "]}"));
    open(PopupLayerEnum_ActSorbelCupMain);
    EXPECT_TRUE(says("น้ำผึ้งหวานอร่อยที่สุด") && says("Maximiliane von Hohenbe..."));
    kit().tap({980, find("rankList")->position().y - 130});
    run(1);
    tap("PopupLayerAwardPreview");

    const auto myHeight = [] { return TestKit::middle(*find("myRow")).y; };
    const float top = find("rankList")->position().y;
    EXPECT_NEAR(myHeight(), 80, 1);
    scrollTo(50);
    EXPECT_NEAR(myHeight(), top / 2 + 90, 30);
    scrollTo(100);
    EXPECT_NEAR(myHeight(), top - 110, 1);
    EXPECT_TRUE(says("100"));
    EXPECT_LE(find("rankList")->children().size(), 8u);
}

TEST_F(CupScreens, ANameHasAllOfItsRoomWhereLettersAreSmallerThanInEnglish) {
    language = Texts::DE;
    start({.level = 30, .events = {"cup", "pass"}});
    joinCup(*this, 1, 1);
    server().setFault(Kind::CupRank, Fault::answers(R"({"self_rank":3,"rank_info":[
        [9,"Maximiliane von Hohenberg","",0],[8,"Maximiliane von Hohenburg","",1]]})"));
    open(PopupLayerEnum_ActSorbelCupMain);
    EXPECT_TRUE(says("Maximiliane von Hohenberg"));
    EXPECT_TRUE(says("Maximiliane von Hohenbu...")) << "golden names are as large as in English";
}

TEST_F(CupScreens, AClaimThatFailsLeavesAWayOut) {
    openResult(5, 1);
    DesktopJava::setNetwork(false);
    settle();
    tap("claimBtn");
    tap("PopupLayerException/confirmBtn");
    EXPECT_TRUE(shows("closeBtn"));
    DesktopJava::setNetwork(true);
    settle();

    server().setFault(Kind::CupAward, Fault::answers(R"({"status":1})"));
    server().setFault(Kind::SecondList, Fault::down());
    tap("claimBtn", 3);
    tap("PopupLayerException/confirmBtn");
    ASSERT_THAT(DataSorbelCup.rank_info, IsEmpty());
    scrollTo(100);
    EXPECT_TRUE(says("50") && !shows("claimBtn"));
    tap("closeBtn");
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(CupScreens, ARankWithoutAGiftIsClaimedWithoutATap) {
    openResult(1, 90);
    EXPECT_THAT(server().heard(Kind::CupAward), SizeIs(1));
    EXPECT_FALSE(shows("claimBtn") || shows("giftBox") || shows(kError));
}

TEST_F(CupScreens, NoRankAtAllIsClaimedWithoutATap) {
    begin("cup");
    joinCup(*this, 1, 90);
    skipToCupResult(*this);
    server().setFault(Kind::CupRank, Fault::answers(R"({"self_rank":0,"rank_info":[3,[]]})"));
    open(PopupLayerEnum_ActSorbelCupMain, 2);
    EXPECT_THAT(server().heard(Kind::CupAward), SizeIs(1));
    EXPECT_FALSE(find("myRow"));
}

TEST_F(CupScreens, AGiftWithoutABoxIsShownAllTheSame) {
    using standin::Json;
    server().offer("events/cup")["entry"]["rank_awards"] =
        Json::list({Json{{"box_type", "3"}, {"awards", "Gold=7"}}});
    openResult(5, 1);
    tap("claimBtn", 2);
    EXPECT_TRUE(shows(kAward) && shows("closeBtn"));
}

TEST_F(CupScreens, AnotherAccountInTheMiddleOfTheClaimLeavesNoLock) {
    openResult(5, 1);
    server().setFault(Kind::CupAward, Fault::slow(20));
    tap("claimBtn");
    dropAccount(DataSorbelCup);
    run(1);
    tap("PopupLayerException/confirmBtn");
    tap("closeBtn");
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(CupScreens, AKillAtAnyCommitOfTheClaimKeepsTheBooksTrue) {
    const auto check = [&] {
        begin("cup");
        EXPECT_GE(gold(), 300);
        EXPECT_EQ(goodsDifference(), "");
    };
    killAtEachCommit([&] { openResult(5, 1); }, [&] { tap("claimBtn", 2); }, check);
}

TEST_F(CupScreens, AResultThatIsLeftBeforeItsAnswerIsSettledAllTheSame) {
    begin("cup");
    joinCup(*this, 1, 90);
    skipToCupResult(*this);
    server().setFault(Kind::CupAward, Fault::slow(4));
    open(PopupLayerEnum_ActSorbelCupMain, 2);
    tap("closeBtn");
    settle();
    EXPECT_FALSE(UserDataActivitySorbelCup::getInstance()->checkPostRankAwardLayer());
    EXPECT_FALSE(shows(kError));
    EXPECT_THAT(server().heard(Kind::CupAward), SizeIs(1));
}

TEST_F(CupScreens, WithoutARankingNothingTurnsForEverOrOpensByItself) {
    begin("cup");
    joinCup(*this, 5, 1);
    skipToCupResult(*this);
    DesktopJava::setNetwork(false);
    settle();
    EXPECT_FALSE(UserDataActivitySorbelCup::getInstance()->checkPostRankAwardLayer());
    open(PopupLayerEnum_ActSorbelCupMain, 2);
    EXPECT_TRUE(shows(kError) && !shows(kCup));
    tap("PopupLayerException/confirmBtn");
    EXPECT_TRUE(touchGetsThrough());

    DesktopJava::setNetwork(true);
    settle();
    EXPECT_TRUE(UserDataActivitySorbelCup::getInstance()->checkPostRankAwardLayer());
}

} // namespace
