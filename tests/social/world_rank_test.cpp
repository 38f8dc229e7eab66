#include "base/json.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "social/SorbelFacebookManager.h"
#include "social/WorldRank.h"
#include "tests/net/net_test.h"

namespace json = engine::json;
using Friends = WorldRank::Friends;

namespace {

class Ranking : public NetTest {
protected:
    static bool read(const std::string& text) {
        json::Document reply;
        return json::parse(text, reply, "ranking") && WorldRank::readReply(reply);
    }
    Friends watch(double seconds) { // as the open popup does
        Friends state{};
        runUntil([&] { return (state = WorldRank::tryUpdateFriendData()) == Friends::Ready; }, seconds);
        return state;
    }
};

TEST_F(Ranking, thePlayersProgressIsWorkedIntoAList) {
    start({.level = 31, .loggedIn = false}); // 30 levels won
    const struct {
        const char* rows;
        int rank, trophies;
        const char* names; // afterwards; "-" for the player's new row
        int rankAfter;
    } cases[] = {
        {R"([["a",40,0],["b",29,0],["c",20,0],["P",10,0],["d",5,0]])", 4, 0, "aPbcd", 2},
        {R"([["a",30,2],["b",30,1],["P",10,0]])", 3, 2, "aPb", 2},
        {R"([["a",30,2],["P",10,0]])", 2, 3, "Pa", 1},
        {R"([["a",40,0],["b",29,0],["c",20,0]])", 5000, 0, "a-b", 2},
        {R"([["a",40,0],["b",30,0]])", 0, 0, "ab", 3},
        {"[]", 7, 0, "", 1},
    };
    for (const auto& test : cases) {
        DataWorldRank.reset();
        DataUnlimitModel.stageTrophy = test.trophies;
        ASSERT_TRUE(read(std::string(R"({"level_rank":)") + test.rows + R"(,"self_rank_level":)" +
                         std::to_string(test.rank) + "}"));
        WorldRank::localRefresh(WorldRank::WorldLevel);
        WorldRank::moveToTarget(WorldRank::WorldLevel);
        std::string names;
        for (const RankCellInfo& row : DataWorldRank.rankLists[0])
            names += row.name.empty() ? "-" : row.name;
        EXPECT_EQ(names, test.names);
        EXPECT_EQ(DataWorldRank.selfRanks[0], test.rankAfter) << test.rows;
    }
}

TEST_F(Ranking, eachPageHasItsOwnOrderOfARow) {
    const char* replies[] = {
        R"({"level_rank":[["Al",9,4,"head",1]],"self_rank_level":1})",
        R"({"star_rank":[["Al",9,"head",1]],"self_rank_star":1})",
        R"({"friends_rank_level":[["id",9,4,"Al","head",1]],"self_rank_level":1})",
        R"({"friends_rank_star":[["id",9,"Al","head",1]],"self_rank_level":1})",
    };
    for (int page = 0; page < WorldRank::kPages; ++page) {
        ASSERT_TRUE(read(replies[page]));
        EXPECT_FALSE(read(replies[page]));
        EXPECT_THAT(DataWorldRank.rankLists[page],
                    testing::ElementsAre(testing::FieldsAre("Al", "head", 9, page % 2 ? 0 : 4, true)));
        EXPECT_EQ(DataWorldRank.selfRanks[page], 1);
    }
    EXPECT_FALSE(read("{}"));
}

TEST_F(Ranking, thePagesOfFriendsFollowTheLogin) {
    start({.level = 30});
    WorldRank::getRankData(WorldRank::WorldStars);
    EXPECT_EQ(watch(1), Friends::NotConnected);
    EXPECT_EQ(DataWorldRank.rankLists[WorldRank::WorldStars].size(), 100u);

    // An empty list is an answer too.
    server().setFault(RequestNet_WorldRank, Fault::answers(R"({"status":0,"friends_rank_level":[]})").once());
    WorldRank::loginFB();
    EXPECT_EQ(watch(10), Friends::Ready);
    EXPECT_EQ(sent(RequestNet_WorldRank), 3);
    EXPECT_GE(DataWorldRank.rankLists[WorldRank::FriendsStars].size(), 5u);

    net().logout(SocialType_Facebook);
    EXPECT_EQ(WorldRank::tryUpdateFriendData(), Friends::NotConnected);
    EXPECT_FALSE(WorldRank::isAnswered(WorldRank::FriendsLevel) ||
                 WorldRank::isAnswered(WorldRank::FriendsStars));
    save().setConnetedServer(SocialType_Wechat, true);
    EXPECT_EQ(WorldRank::tryUpdateFriendData(), Friends::OtherService);
}

} // namespace
