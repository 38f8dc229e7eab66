#include <algorithm>
#include <set>

#include "core/text/Text.h"
#include "core/time/TimeRecover.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/EventRecords.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace {

constexpr RequestNetEnum kPlayer = RequestNet_LoginUser;
constexpr RequestNetEnum kSocial = RequestNet_LoginWithSocialID;

// A device whose player "0" has won level 1 and has 300 gold, of which the server has to learn 50. Replies
// are written with ' for ".
class AccountTest : public SaveTest {
protected:
    AccountTest() {
        game().loadData(); // for the missions
        start();
        addGoodsAndLevels("0");
        save().execSQL("INSERT INTO statisticsrecord(message, userid) VALUES('', '0')");
        save().loadData();
    }
    ~AccountTest() override { PublicKey.clear(); }

    static void addGoodsAndLevels(const std::string& player) {
        save().execSQL("DELETE FROM stage WHERE playerid = ?", {player});
        save().execSQL("INSERT INTO stage VALUES(?, 1, 900, 2, 0), (?, 2, 0, 0, 1)", {player, player});
        save().execSQL("INSERT INTO goodschangerecord VALUES(?, 5, 'Gold=50')", {player});
        save().execSQL("INSERT INTO goodspackage VALUES(?, 1, 1)", {player});
        save().execSQL("INSERT INTO dailystage VALUES(?, 1, 1, 1, '', 0, 0, 0)", {player});
    }
    static bool login(RequestNetEnum kind, std::string reply) {
        std::ranges::replace(reply, '\'', '"');
        return save().loginSuccess(kind, reply);
    }
    // Of each table how many rows belong to whom.
    static std::string rows() {
        std::string all;
        for (const char* table : {"player", "stage", "mission", "dailystage", "goodschangerecord",
                                  "goodspackage", "statisticsrecord"}) {
            const std::string owner = table == std::string("statisticsrecord") ? "userid" : "playerid";
            all += std::string(all.empty() ? "" : ", ") + std::string(table).substr(0, 7) + " " +
                   text("SELECT ifnull(group_concat(c, ' '), '-') FROM (SELECT " + owner +
                        " || ':' || count(*) AS c FROM " + table + " GROUP BY " + owner + " ORDER BY " +
                        owner + ")");
        }
        return all;
    }
    static std::string player() {
        const SPlayerInfo& info = save().getPlayerInfo();
        return save().getPlayerID() + "/" + info.playerid + " " +
               engine::Settings::getText("currentLoginAccount") + ", gold " +
               std::to_string(save().getPlayerGold()) + ", level " +
               std::to_string(save().getCurrentMaxUnlockLevel());
    }
};

TEST_F(AccountTest, aNewAccountTakesOverAllOfTheDevicePlayer) {
    DataSpin.award = "kept";
    EXPECT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'newCreateAccount': true}"));
    EXPECT_EQ(rows(),
              "player 7:1, stage 7:2, mission 7:3, dailyst 7:1, goodsch 7:1, goodspa 7:1, statist 7:1");
    EXPECT_EQ(text("SELECT resetuserid FROM statisticsrecord"), "1");
    EXPECT_EQ(player(), "7/7 7, gold 300, level 2");
    EXPECT_EQ(PublicKey, "key");
    EXPECT_EQ(DataSpin.award, "kept");
    restart();
    EXPECT_EQ(player(), "7/7 7, gold 300, level 2");
}

TEST_F(AccountTest, anExistingAccountGetsOnlyTheLevels) {
    save().setPurchaseSum(5);
    save().increaseEnergyUnlimitTime(1);
    DataSpin.award = "of the other";
    int countdown = 0;
    TimeRecover::getInstance()->addRecover(countdown, 50, TimeRecover::kAccountTag);

    EXPECT_TRUE(login(kSocial, "{'user_id': '7', 'pkey': 'key', 'social_type': 'Apple', 'social_id': 'a.1', "
                               "'goods': {'Gold': 1000}, 'purchase_sum': '12.5', 'count_purchase': 3}"));
    EXPECT_EQ(rows(), "player 7:1, stage 7:2, mission 7:3, dailyst -, goodsch -, goodspa -, statist -");
    EXPECT_EQ(player(), "7/7 7, gold 1000, level 2");
    EXPECT_FALSE(save().checkEnergyUnLimit());
    EXPECT_EQ(text("SELECT purchase_sum FROM player"), "12.5");
    EXPECT_EQ(save().getPurchaseCount(), 3);
    EXPECT_TRUE(save().getConnetedServer(SocialType_Apple));
    EXPECT_FALSE(save().getConnetedServer(SocialType_Facebook));
    EXPECT_EQ(DataSpin.award, "");
    EXPECT_EQ(TimeRecover::getInstance()->getRemainTime(countdown), 0);
}

TEST_F(AccountTest, accountsOnOneDeviceKeepTheirRows) {
    ASSERT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'newCreateAccount': true}"));
    const std::string before = rows();

    // The same account, now bound.
    EXPECT_TRUE(
        login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'social_type': 'Facebook', 'social_id': '44'}"));
    EXPECT_EQ(rows(), before);
    EXPECT_EQ(text("SELECT social_type || social_id FROM player"), "Facebook44");

    // One that was never here, then the first again.
    EXPECT_TRUE(login(kSocial, "{'user_id': '8', 'pkey': 'other', 'goods': {'Gold': 20}}"));
    EXPECT_EQ(rows(),
              "player 7:1 8:1, stage 7:2 8:1, mission 7:3 8:3, dailyst 7:1, goodsch 7:1, goodspa 7:1, "
              "statist 7:1");
    EXPECT_EQ(player(), "8/8 8, gold 20, level 1");
    EXPECT_TRUE(login(kSocial, "{'user_id': '7', 'pkey': 'key'}"));
    EXPECT_EQ(player(), "7/7 7, gold 300, level 2");

    // "errorcode 11003": the server does not know 7 any more. Then the player logs in as 8, who is here too:
    // 8 keeps its goods and gets the better levels of both.
    save().changeLocalPlayerID("0", "", "", false);
    EXPECT_EQ(rows(),
              "player 0:1 8:1, stage 0:2 8:1, mission 0:3 8:3, dailyst 0:1, goodsch 0:1, goodspa 0:1, "
              "statist 7:1");
    EXPECT_EQ(player(), "0/0 0, gold 300, level 2");
    EXPECT_TRUE(login(kPlayer, "{'user_id': '8', 'pkey': 'other'}"));
    EXPECT_EQ(rows(), "player 8:1, stage 8:2, mission 8:3, dailyst -, goodsch -, goodspa -, statist 7:1");
    EXPECT_EQ(player(), "8/8 8, gold 20, level 2");
    EXPECT_EQ(text("SELECT score || ' ' || star FROM stage WHERE level = 1"), "900 2");
}

TEST_F(AccountTest, aRefusedReplyChangesNothing) {
    ASSERT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'newCreateAccount': true}"));
    const std::string before = rows();
    for (const char* reply :
         {"no json", "[]", "{'pkey': 'new'}", "{'user_id': '8', 'puzzle_avatar': ['a']}",
          "{'user_id': [], 'pkey': 'new'}", "{'user_id': '8', 'pkey': 'new', 'puzzle_avatar': ['a']}"}) {
        SCOPED_TRACE(reply);
        EXPECT_FALSE(login(kPlayer, reply));
        EXPECT_EQ(rows(), before);
        EXPECT_EQ(player(), "7/7 7, gold 300, level 2");
        EXPECT_TRUE(save().getPlayerInfo().puzzleAvatars.empty());
        EXPECT_EQ(PublicKey, "key");
    }
    // The save had taken one social service for another, so the server found another account.
    save().setChangeSocialType(true);
    EXPECT_TRUE(login(kPlayer, "{'user_id': '8', 'pkey': 'new'}"));
    EXPECT_EQ(player(), "8/8 8, gold 0, level 1");
    EXPECT_EQ(text("SELECT group_concat(playerid) FROM player"), "8");

    // The first account again: its levels are still here, once.
    EXPECT_TRUE(login(kSocial, "{'user_id': '7', 'pkey': 'new'}"));
    EXPECT_EQ(text("SELECT group_concat(level || ':' || score) FROM stage WHERE playerid = '7'"),
              "1:900,2:0");
}

// "errorcode 11003": the server does not know the player any more and makes a new account. Progress in events
// is the player's as much as goods are, but of no use to an account that has its own.
TEST_F(AccountTest, eventProgressFollowsThePlayer) {
    const auto tables = save().getSqliteDataSave()->query(
        "SELECT name FROM sqlite_master WHERE type = 'table' AND name LIKE 'activity%'");
    ASSERT_EQ(tables.size(), 14u);
    const auto ownerOf = [](const std::string& table) {
        return std::string(table == "activityinfo" ? "userid" : "playerid");
    };
    const auto owners = [&] {
        std::set<std::string> ids;
        for (const auto& table : tables)
            ids.insert(text("SELECT ifnull(group_concat(" + ownerOf(table[0]) + "), '-') FROM " + table[0]));
        return ids;
    };
    ASSERT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'newCreateAccount': true}"));
    for (const auto& table : tables) {
        save().execSQL("DELETE FROM " + table[0]); // the login has begun the endless mode
        save().execSQL("INSERT INTO " + table[0] + "(" + ownerOf(table[0]) + ") VALUES('7')");
    }
    save().changeLocalPlayerID("0", "", "", false);
    EXPECT_EQ(owners(), std::set<std::string>{"0"});
    ASSERT_TRUE(login(kPlayer, "{'user_id': '9', 'pkey': 'key', 'newCreateAccount': true}"));
    EXPECT_EQ(owners(), std::set<std::string>{"9"});

    save().changeLocalPlayerID("0", "", "", false);
    save().changeLocalPlayerID("5", "", "", true);
    EXPECT_EQ(owners(), std::set<std::string>{"-"});
}

TEST_F(AccountTest, anAccountThatTheServerHasDeletedGoesHereToo) {
    EXPECT_FALSE(login(kPlayer, "{'status': 500000, 'user_id': '0', 'pkey': 'key'}"));
    EXPECT_EQ(engine::Files::size(folder.path + "data/sorbelmatch_save.sqlite"), -1);
}

TEST_F(AccountTest, aLoginThatTheFileRefusesChangesNothing) {
    save().execSQL("PRAGMA query_only = ON");
    EXPECT_FALSE(login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'newCreateAccount': true}"));
    save().execSQL("PRAGMA query_only = OFF");
    EXPECT_EQ(player(), "0/0 , gold 300, level 2");
    EXPECT_EQ(PublicKey, "");
}

// Killed at any point of a switch, the device has a player, with the levels.
TEST_F(AccountTest, aSwitchSurvivesAKill) {
    killAtEachCommit(
        [] {
            start();
            addGoodsAndLevels("0");
            save().loadData();
        },
        [] {
            login(kPlayer, "{'user_id': '7', 'pkey': 'key', 'goods': {'Gold': 1000}}");
            login(kSocial, "{'user_id': '8', 'pkey': 'key', 'newCreateAccount': true}");
        },
        [] {
            start();
            const std::string id = save().getPlayerID();
            EXPECT_EQ(id, save().getPlayerInfo().playerid);
            EXPECT_EQ(save().getCurrentMaxUnlockLevel(), id == "8" ? 1 : 2);
            EXPECT_EQ(text("SELECT count(*) FROM player"), id == "8" ? "2" : "1");
            login(kPlayer,
                  "{'user_id': '" + (id == "0" ? "7" : id) + "', 'pkey': 'key', 'goods': {'Gold': 10}}");
            EXPECT_EQ(save().getPlayerGold(), 10);
        });
}

TEST_F(AccountTest, nameAndAvatar) {
    const auto profile = [] {
        const SPlayerInfo& info = save().getPlayerInfo();
        return info.pet_name + " " + info.head_url + " " + std::to_string(info.change_name_flag);
    };
    ASSERT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'k', 'newCreateAccount': true, 'user_name': 'Ann', "
                               "'avatar': 'http://a'}"));
    EXPECT_EQ(profile(), "Ann http://a 0");
    restart();
    EXPECT_EQ(profile(), "Ann http://a 0");

    const std::string packed = dk::strZipCompressBase64("own picture");
    EXPECT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'k', 'avatar': '" + packed + "'}"));
    EXPECT_EQ(profile(), "Ann own picture 0");

    // What the player chose wins until the server has it.
    save().setPlayerProfile("Bea", "head_icon_3");
    EXPECT_TRUE(login(kPlayer, "{'user_id': '7', 'pkey': 'k', 'user_name': 'Ann', 'avatar': 'http://a'}"));
    EXPECT_EQ(profile(), "Bea head_icon_3 1");
    save().uploadPlayerProfileSuccess();

    // A bound Facebook account lends its picture; an account that is new here keeps its name.
    save().setConnetedServer(SocialType_Facebook, true);
    DataFacebook.picture = "http://f";
    EXPECT_TRUE(login(kSocial, "{'user_id': '8', 'pkey': 'k', 'user_name': 'Cid', 'avatar': 'http://a'}"));
    EXPECT_EQ(profile(), "Cid http://f 1");
}

TEST_F(AccountTest, theEndlessModeKeepsTheFurtherProgress) {
    const auto levelAfter = [](const std::string& members) {
        login(kPlayer, "{'user_id': '7', 'pkey': 'k'" + members + "}");
        return DataUnlimitModel.stageLevel;
    };
    save().execSQL("INSERT INTO activity_twentyfour_info VALUES('7', 3, 4, 5)");
    EXPECT_EQ(levelAfter(", 'unlimit_stage_level': 7, 'unlimit_stage_star': 2"), 8);
    EXPECT_EQ(DataUnlimitModel.stageStar, 5);
    EXPECT_EQ(levelAfter(""), 8);
    EXPECT_EQ(levelAfter(", 'unlimit_stage_level': 2147483647"), 2147483647);
}

} // namespace
