#include <algorithm>

#include "apps/folders.h"
#include "core/text/Text.h"
#include "storage/BuildKeys.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

using Common::MySQLite;
using engine::Files;

namespace {

const std::string kSave = "data/sorbelmatch_save.sqlite";
constexpr int kVersion = 10; // of a fresh save, to which the steps bring all others

class SaveDatabaseTest : public SaveTest {
protected:
    // A save of version 8, where gold, energy and boosters stand apart.
    void installOldSave() {
        Files::makeFolders(folder.path + "data");
        Files::write(folder.path + kSave, "");
        MySQLite old(kSave, SavePassPhrase);
        ASSERT_TRUE(old.openDB());
        ASSERT_TRUE(old.execSQL(
            "CREATE TABLE databaseinfo(version); INSERT INTO databaseinfo VALUES(8);"
            "CREATE TABLE player(playerid TEXT, gold INTEGER, energy INTEGER, createtime INTEGER);"
            "INSERT INTO player VALUES('7', 100, 7, 1), ('8', 40, 5, 1);"
            "CREATE TABLE stage(playerid TEXT, level INTEGER, score INTEGER, star INTEGER, losingstreak "
            "INTEGER);"
            "CREATE TABLE goodspackage(playerid TEXT, type INTEGER, number INTEGER);"
            "INSERT INTO goodspackage VALUES('7', 1, 2), ('7', 3, 4)"));
    }
    void useUpgradeFile(std::string json) { // with ' for "
        std::replace(json.begin(), json.end(), '\'', '"');
        package = folder.path + "package/";
        Files::makeFolders(package + "data");
        Files::write(package + "datasave_upgrade.json", json);
        Files::write(package + kSave, Files::readText(inBuild("pack/" + kSave)));
        Files::setPackageRoot(package);
    }

    std::string package;
};

TEST_F(SaveDatabaseTest, startsFromTheTemplate) {
    start();
    EXPECT_EQ(save().getDBVersion(), kVersion);
    EXPECT_EQ(text("SELECT count(*) FROM sqlite_master WHERE type = 'table' AND name NOT IN "
                   "('sqlite_sequence', 'settled')"),
              "31");
    EXPECT_EQ(save().getPlayerInfo().createtime, kNow);

    save().updatePlayer({{"pet_name", "O'Hara"}, {"purchase_sum", 1.5}});
    restart();
    EXPECT_EQ(save().getPlayerInfo().pet_name, "O'Hara");
    EXPECT_EQ(save().getPlayerInfo().purchase_sum, 1.5f);
}

TEST_F(SaveDatabaseTest, comesBackAfterABrokenTemplate) {
    useUpgradeFile("{}");
    for (const char* broken : {"", "no database at all, but long enough to be taken for one"}) {
        Files::write(package + kSave, broken);
        start();
        EXPECT_EQ(Files::size(folder.path + kSave), -1);
        CDataSave::destroyInstance();
    }
    Files::setPackageRoot(inBuild("pack/"));
    start();
    EXPECT_EQ(save().getDBVersion(), kVersion);
}

TEST_F(SaveDatabaseTest, whatIsNoSaveGivesWayToAFreshOne) {
    const std::string path = folder.path + kSave, shipped = Files::readText(inBuild("pack/" + kSave));
    const std::function<void()> cases[] = {
        [&] { Files::write(path, "x"); },
        [&] { Files::makeFolders(path + "/deep"); },
    };
    for (const auto& prepare : cases) {
        install();
        useUpgradeFile("{}");
        Files::makeFolders(folder.path + "data");
        prepare();
        start();
        EXPECT_TRUE(save().playerGetAward("Gold=1", true, "test"));
        const int gold = save().getPlayerGold();
        restart();
        EXPECT_EQ(save().getPlayerGold(), gold);
        EXPECT_GE(Files::size(path + ".damaged"), 0);
        EXPECT_TRUE(Files::readText(package + kSave) == shipped) << "it is there for reading only";
    }
}

// A process that ends while the save is removed can leave what SQLite keeps beside it.
TEST_F(SaveDatabaseTest, aFreshSaveTakesNothingFromALostOne) {
    start();
    save().updatePlayer({{"pet_name", "old"}});
    const std::string log = Files::readText(folder.path + kSave + "-wal");
    ASSERT_FALSE(log.empty());
    save().deleteDB();
    Files::write(folder.path + kSave + "-wal", log);
    restart();
    EXPECT_EQ(save().getPlayerInfo().pet_name, "");
    EXPECT_EQ(text("PRAGMA integrity_check"), "ok");
}

TEST_F(SaveDatabaseTest, stepsThroughTheVersions) {
    const auto upgraded = [this](const std::string& json) {
        useUpgradeFile(json);
        restart();
        return save().getDBVersion();
    };
    EXPECT_EQ(upgraded("no JSON"), kVersion);
    EXPECT_EQ(upgraded("{}"), kVersion);
    // No step from 10: on by one. From 11 past 12. What SQLite refuses is skipped.
    EXPECT_EQ(upgraded("{'newestversion': 13, 'upgrade': {'11': {'to': 13, 'sql': ['CREATE TABLE a(b)', "
                       "'DROP TABLE missing', 'CREATE TABLE c(d); INSERT INTO c VALUES(1)']}}}"),
              13);
    EXPECT_EQ(text("SELECT version FROM databaseinfo"), "13");
    EXPECT_EQ(text("SELECT d FROM c"), "1");
    // A step that leads nowhere must not keep the game from starting.
    EXPECT_EQ(upgraded("{'newestversion': 14, 'upgrade': {'13': {'to': 13}}}"), 13);
}

// An older version of the game meets it after the newer one was removed.
TEST_F(SaveDatabaseTest, columnsOfANewerVersionRefuseNothing) {
    game().loadData();
    start();
    save().awardHold("Gold=1"); // makes the table `settled`
    for (const char* table : {"mission", "settled", "player", "stage", "goodschangerecord"})
        ASSERT_TRUE(save().execSQL(std::string("ALTER TABLE ") + table + " ADD COLUMN newer"));
    save().execSQL("DELETE FROM mission");
    restart();
    EXPECT_EQ(text("SELECT count(*) FROM mission"), "3");
    EXPECT_NE(save().awardHold("Gold=1"), "");
    EXPECT_TRUE(save().playerGetAward("Gold=1", true, "test"));
}

TEST_F(SaveDatabaseTest, turnsOldGoodsIntoTheGoodsText) {
    installOldSave();
    save().tryUpgradeDB();
    EXPECT_EQ(save().getDBVersion(), kVersion);
    EXPECT_EQ(text("SELECT count(*) FROM activity_sorbeltreat"), "0");
    EXPECT_EQ(text("SELECT goods FROM player WHERE playerid = '7'"), "Gold=100+Energy=7+Goods_1=2+Goods_3=4");
    EXPECT_EQ(text("SELECT goods FROM player WHERE playerid = '8'"), "Gold=40+Energy=5");
    EXPECT_EQ(save().getSqliteDataSave()->query("SELECT playerid, record FROM goodschangerecord ORDER BY 1"),
              (MySQLite::Rows{{"7", "Energy=2+Goods_1=2+Goods_3=4"}}));
}

TEST_F(SaveDatabaseTest, readsThePlayerRecord) {
    start();
    save().execSQL(
        "UPDATE player SET name = NULL, checkintype = NULL, createtime = 0, unlimitenergystart = 5, "
        "unlimitenergyend = 6, social_id = 'x'");
    restart();
    const SPlayerInfo& info = save().getPlayerInfo();
    EXPECT_EQ(info.name, "NULL");
    EXPECT_EQ(info.checkintype, 0);
    EXPECT_EQ(info.unlimitenergyend, 6);
    EXPECT_EQ(info.createtime, kNow);
    EXPECT_EQ(text("SELECT createtime FROM player"), std::to_string(kNow));

    struct {
        const char *type, *id, *corrected;
    } accounts[] = {{"Facebook", "1o8A.2", "Wechat"},
                    {"Facebook", "1.2", "Apple"},
                    {"Facebook", "12", "Facebook"},
                    {"Apple", "1o8A", "Apple"}};
    for (const auto& [type, id, corrected] : accounts) {
        save().updatePlayer({{"social_type", type}, {"social_id", id}});
        save().loadPlayerData();
        EXPECT_EQ(info.social_type, corrected);
        EXPECT_EQ(save().getChangeSocialType(), info.social_type != type);
    }

    const std::string packed = dk::strZipCompressBase64("a picture's address");
    for (const std::string& stored :
         {std::string("head_icon_3"), std::string("http://a"), std::string(), packed}) {
        save().updatePlayer({{"head_url", stored}});
        save().loadPlayerData();
        EXPECT_EQ(info.head_url, stored == packed ? "a picture's address" : stored);
    }
}

} // namespace
