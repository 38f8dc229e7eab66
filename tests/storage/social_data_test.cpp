/*
 * Checks that the save keeps its social and event records: counters, server switches, test groups,
 * avatars, event periods, exchange codes, and the Facebook profile with its friends. The tests
 * write through save() and then look into the tables with text() or call restart(), which shows
 * what the file holds and not just memory. DataFacebook is state outside the save, so the tests
 * that use it fill it in first.
 */
#include "base/json.h"
#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "social/FBRankData.h"
#include "social/FacebookData.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace json = engine::json;

namespace {

class SocialDataTest : public SaveTest {
protected:
    SocialDataTest() { start(); }

    // ASSERT_TRUE returns from this function only, so a test goes on after a reply that can't be
    // parsed.
    static void read(const char* reply) {
        json::Document document;
        ASSERT_TRUE(json::parse(reply, document, "reply"));
        save().parseSetPersonalActivityData(document);
    }
};

TEST_F(SocialDataTest, countersBelongToTheDevice) {
    EXPECT_EQ(save().getFixedTypeCountTimes(4), 0);
    EXPECT_EQ(save().addFixedTypeCountTimes(4, 1), 1);
    EXPECT_EQ(save().addFixedTypeCountTimes(4, 1), 2);
    // Adding 0 gives 0 but still makes a row, so the table ends with two rows, for types 4 and 2.
    EXPECT_EQ(save().addFixedTypeCountTimes(2, 0), 0);
    save().setCommonDataVipId("GPA'1");
    // The counter and the transaction id must outlive both the change of player and the restart.
    save().changeLocalPlayerID("7", "", "", true);
    restart();
    EXPECT_EQ(save().getFixedTypeCountTimes(4), 2);
    EXPECT_EQ(text("SELECT count(*) FROM countwithtype"), "2");
    EXPECT_EQ(save().getPlayerCommonData().viptransactionid, "GPA'1");
}

TEST_F(SocialDataTest, switchesKeepWhatTheReplyLeavesOut) {
    // A reference, so the checks below see what each reply changed without asking again.
    const SGameSwitchData& switches = save().getGameSwitchData();
    EXPECT_EQ(switches.dailyStage, 99999);
    read(R"({"ads_banner": 1, "iap_vip": 2, "ads_pauserate": 30, "dailyStage": 5, "iap_activity_3": 3600})");
    // This reply leaves out ads_banner, which stays on, and turns iap_vip off. The 20 seconds
    // don't replace the countdown of 3600 that is already running.
    read(R"({"ads_gift": 1, "iap_vip": 0, "iap_activity_3": 20})");
    EXPECT_TRUE(switches.ads_banner && switches.ads_gift);
    EXPECT_FALSE(switches.iap_vip);
    EXPECT_EQ(switches.ads_pauseRate, 30);
    EXPECT_EQ(switches.dailyStage, 5);
    EXPECT_EQ(TimeRecover::getInstance()->getRemainTime(switches.iapActivity3RecoverId), 3600);
}

TEST_F(SocialDataTest, groupsOfTests) {
    EXPECT_EQ(save().checkTestAorB("guide"), "A");
    save().refreshAbTestData({{"guide", "B"}, {"shop", "A"}});
    EXPECT_EQ(text("SELECT ab_test FROM player"), "guide=B+shop=A");
    // Memory merges the replies, so guide stays at B for now. The file keeps only the last reply,
    // and after the restart guide falls back to A.
    save().refreshAbTestData({{"shop", "B"}});
    EXPECT_EQ(save().checkTestAorB("guide"), "B");
    restart();
    EXPECT_EQ(save().checkTestAorB("guide"), "A");
    EXPECT_EQ(save().checkTestAorB("shop"), "B");
}

TEST_F(SocialDataTest, puzzleAvatarsAreHeldOnce) {
    save().refreshPuzzleAvatarData({"a", "b", "a"});
    save().addPuzzleAvatarData("b");
    save().addPuzzleAvatarData("c");
    EXPECT_EQ(text("SELECT puzzle_avatar FROM player"), "a+b+c");
    // Puts a duplicate straight into the column, to show that loading drops it too.
    save().updatePlayer({{"puzzle_avatar", "a+b+a"}});
    restart();
    EXPECT_EQ(save().getPlayerInfo().puzzleAvatars, (std::vector<std::string>{"a", "b"}));
    save().refreshPuzzleAvatarData({});
    EXPECT_EQ(text("SELECT puzzle_avatar FROM player"), "");
}

TEST_F(SocialDataTest, eventPeriodsAndExchangeCodes) {
    StrDataCollected period;
    period.id = 2;
    period.period = 9;
    period.count = 40;
    EXPECT_TRUE(save().queryActivityInfo(2, 9).empty());
    save().increaseActivityInfoInDB(period);
    period.rankAward = 1;
    // Writes the same period again: the award mark changes, while count stays 40 and doesn't
    // become 80.
    save().updateActivityInfoInDB(period);
    const CDataSave::ActivityInfoRows expected = {
        {{"count", "40"}, {"attendingaward", "0"}, {"rankaward", "1"}}};
    EXPECT_EQ(save().queryActivityInfo(2, 9), expected);

    save().recordExchangeCode("AB'1", "gold");
    EXPECT_TRUE(save().getExchangeCodeExist("AB'1"));
    EXPECT_FALSE(save().getExchangeCodeExist("AB"));
}

TEST_F(SocialDataTest, theFacebookProfileIsKeptForEachAccount) {
    DataFacebook.facebookid = "0";
    save().updateFacebookInfoToDB();
    EXPECT_EQ(text("SELECT count(*) FROM facebookinfo"), "0");
    // The second round has the same id and must replace the row. The quote in the name must not
    // break the statement.
    for (const char* name : {"Ann", "Ann O'Hara"}) {
        DataFacebook.facebookid = "44";
        DataFacebook.name = name;
        DataFacebook.age = 30;
        save().updateFacebookInfoToDB();
    }
    EXPECT_EQ(text("SELECT count(*) FROM facebookinfo"), "1");
    DataFacebook.reset();
    // The restart finds the profile by the player's social_id, so this has to be set first.
    save().updatePlayer({{"social_id", "44"}});
    restart();
    EXPECT_EQ(DataFacebook.name, "Ann O'Hara");
    EXPECT_EQ(DataFacebook.age, 30);
}

TEST_F(SocialDataTest, friendsOnTheMapAndInRankings) {
    DataFacebook.name = "me";
    DataFacebook.picture = "my picture";
    // Gives the player a score of 1500 in level 40 and none in 41. That is why the list of 40 gets
    // a third entry below and the list of 41 doesn't.
    save().execSQL("INSERT INTO stage VALUES('0', 40, 1500, 1, 0)");
    save().loadData();

    EXPECT_TRUE(save().getFriendsRankData(40).empty());
    const std::vector<FBRankData> friends = {{"a", "", 10, "", "", true}, {"b", "", 2000}};
    save().updateFriendsRankData(40, friends);
    save().updateFriendsRankData(41, friends);
    EXPECT_EQ(save().getFriendsRankData(41).size(), 2u);
    ASSERT_EQ(save().getFriendsRankData(40).size(), 3u);
    // The player's own entry comes last although 1500 lies between 10 and 2000: the list isn't
    // sorted by score here.
    EXPECT_EQ(save().getFriendsRankData(40)[2].name, "me");
    EXPECT_EQ(save().getFriendsRankData(40)[2].score, 1500);
    save().resetFriendVipHead();
    EXPECT_FALSE(save().getFriendsRankData(40)[0].privilege);

    // As long as no friend's level is known, the player stands in as the furthest one.
    EXPECT_EQ(save().getMaxLevelFriend().pictureUrl, "my picture");
    const std::pair<int, const char*> standing[] = {{55, "first"}, {12, "x"}, {55, "second"}, {40, "y"}};
    for (const auto& [level, id] : standing)
        save().setFriendsLevelData(level, {id});
    // Two friends share level 55, and the one added first is returned.
    EXPECT_EQ(save().getMaxLevelFriend().id, "first");
    EXPECT_EQ(save().getFriendsMaxLevel().at(55).size(), 2u);
    save().logoutClear(SocialType_Facebook);
    EXPECT_TRUE(save().getFriendsMaxLevel().empty());
    EXPECT_FALSE(save().fixedLevelFriendsRankExist(40));
}

} // namespace
