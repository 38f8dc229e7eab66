/*
 * Breaks the game's data files and the server's login replies one at a time and checks that the
 * player keeps what they own. The fixture sets up a rich player on a private copy of the package
 * and condenses the possessions into one text, taken from the database as well as from the
 * getters. A case compares that text before and after the damage and looks in the log for the
 * message that belongs to it. The log is emptied ahead of each attempt, so a message can't be left
 * over from an earlier case.
 */
#include <algorithm>
#include <filesystem>

#include "apps/folders.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/Texts.h"
#include "net/ServerDataManager.h"
#include "tests/storage/save_test.h"

using engine::Files;

namespace {

// A player who owns something of each kind meets a broken file or reply.
class BadInputTest : public SaveTest {
protected:
    // The cases overwrite package files in place, hence the copy. The package root has to point at
    // it before start() loads anything.
    BadInputTest() {
        std::filesystem::copy(inBuild("pack"), package, std::filesystem::copy_options::recursive);
        Files::setPackageRoot(package);
        start();
        save().addStageData(2, 0, 0, 0);
        save().execSQL("INSERT INTO iaprecord VALUES('order', 'gold', 'paper', '')");
        // From here on the row belongs to player 7, so the stage rows and the saved login account
        // below must carry the same id.
        save().updatePlayer({{"playerid", "7"},
                             {"goods", "Energy=5+Gold=321+Goods_1=2"},
                             {"unlimit_goods", R"({"Goods_4":{"start":-1,"end":3600}})"},
                             {"puzzle_avatar", "a+b"},
                             {"purchase_sum", 9.5}});
        save().execSQL("UPDATE stage SET playerid = '7', score = 900, star = 3");
        engine::Settings::setText("currentLoginAccount", "7");
        startGame();
    }

    // What the calls ahead of clearLog() report is dropped, so a case finds its message only if
    // restart() or a later call logs it.
    static void startGame() {
        CDataGame::destroyInstance();
        GameConfigManager::getInstance()->reloadData();
        engine::clearLog();
        restart();
        game().loadData();
        Texts::refreshLanguage(Texts::EN);
        GameConfigManager::getInstance()->getPropUnlockLevel(1);
    }

    // In the file and in memory.
    static std::string owned() {
        // In SQL, joining with a NULL by || gives NULL, so one lost column changes the whole text.
        return text("SELECT goods || unlimit_goods || puzzle_avatar || purchase_sum FROM player") + " " +
               text("SELECT group_concat(level || ':' || score || ':' || star) FROM stage") + " " +
               std::to_string(save().getPlayerGold()) + " " +
               std::to_string(save().getFixedTypePropCount(1)) + " " +
               std::to_string(save().getPurchaseSum()) + " " + std::to_string(save().getTotalStar()) + " " +
               std::to_string(save().getIapRecordSize()) + (save().getCheckInEnable() ? " open" : "");
    }

    const std::string package = folder.path + "package/";
};

// Each case starts the game twice, first with the damaged file and then with the restored one; the
// possessions must be the same after both.
TEST_F(BadInputTest, aBrokenFileCostsNothingAndTheNextStartWorks) {
    const std::string before = owned();
    const struct {
        const char *file, *told;
    } cases[] = {
        {"package/data/sorbelmatch_game.db", "警告警告：checkindata表格不存在"},
        {"data/sorbelmatch_game.db", "ZipHelper : can not open zip file"}, // from an update over the air
        {"package/datasave_upgrade.json", "JSON \"datasave_upgrade.json\""},
        {"package/shopinfo.json", "JSON \"shopinfo.json\""},
        {"package/configpropunlock/propunlock_a.json", "JSON \"configpropunlock/propunlock_a.json\""},
        {"package/Config_MultiLanguage_EN.json", "JSON \"Config_MultiLanguage_EN.json\""},
    };
    for (const auto& [file, told] : cases) {
        SCOPED_TRACE(file);
        // Read before the removal below, because in the second case it is the same file.
        const std::string good = Files::readText(folder.path + file);
        Files::remove(folder.path + "data/sorbelmatch_game.db");
        Files::write(folder.path + file, "[{\"cut sh");
        startGame();
        EXPECT_TRUE(engine::logHas(told));
        EXPECT_EQ(owned(), before);
        // Without the data for the first day a check-in has to be refused with -1.
        if (!game().getFixedTypeDayCheckInData(1, 1)) {
            EXPECT_EQ(save().playerCheckIn(), -1);
        }

        // Just the broken file is put back. What the failed start left under data/ stays, and the
        // next start has to cope with it.
        Files::write(folder.path + file, good);
        startGame();
        EXPECT_FALSE(engine::logHas(told));
        EXPECT_EQ(owned(), before);
        EXPECT_TRUE(game().getFixedTypeDayCheckInData(1, 1));
    }
    // Succeeds only if none of the refused attempts above used up the check-in.
    EXPECT_EQ(save().playerCheckIn(), 1);
}

// Three replies have a number in place of one text each. The last has the same id and key as texts
// and passes, so it is the type that decides.
TEST_F(BadInputTest, aNumberIsNeitherAPlayerNorAKey) {
    EXPECT_FALSE(save().loginSuccess(RequestNet_LoginUser, R"({"user_id": "7", "pkey": 7})"));
    EXPECT_FALSE(save().loginSuccess(RequestNet_LoginUser, R"({"user_id": 7, "pkey": "key"})"));
    EXPECT_FALSE(
        save().loginSuccess(RequestNet_LoginUser, R"({"user_id": "7", "pkey": "key", "social_id": 7})"));
    EXPECT_TRUE(save().loginSuccess(RequestNet_LoginUser, R"({"user_id": "7", "pkey": "key"})"));
}

TEST_F(BadInputTest, aBrokenReplyCostsNothing) {
    const std::string before = owned();
    const struct {
        const char *members, *told;
    } cases[] = {
        {"'goods': {'Gold': 1.5, 'Goods_1': 'many'}", "The server's count of \"Goods_1\" can't be read"},
        {"'goods': 'Gold=1', 'energytime': 7, 'ab': {'a': 1}", ""},
        {"'unlimit_goods': {'Goods_4': []}", "The server's free time for \"Goods_4\" can't be read"},
        {"'level': [[1], 'x', [-5, 1, 1], {}]", "Level progress from the server: entry 3 is left out"},
        {"'puzzle_avatar': 'c'", "The avatars of the login reply are no list"},
        {"'purchase_sum': {}, 'purchase_info': [], 'sub_award_info': 1", ""},
        {"'level': [[1, 5000, 3]", "JSON \"login reply\""},
    };
    for (const auto& [members, told] : cases) {
        SCOPED_TRACE(members);
        engine::clearLog();
        std::string reply = std::string("{'user_id': '7', 'pkey': 'key', ") + members + "}";
        // Lets the cases be written with single quotes; a value in them can't contain an
        // apostrophe for that reason.
        std::ranges::replace(reply, '\'', '"');
        save().loginSuccess(RequestNet_LoginUser, reply);
        EXPECT_TRUE(engine::logHas(told));
        EXPECT_EQ(owned(), before);
        // The first comparison sees the running game, the second what a new start reads back, so a
        // bad value that was merely written to the database shows up too.
        restart();
        EXPECT_EQ(owned(), before);
    }
}

} // namespace
