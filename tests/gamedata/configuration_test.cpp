#include <zip.h>

#include <set>

#include "base/random.h"
#include "core/FileOperation.h"
#include "gamedata/Texts.h"
#include "platform/PlatformInterface.h"
#include "storage/BuildKeys.h"
#include "tests/storage/save_test.h"

using engine::Files;

namespace {

class ConfigurationTest : public SaveTest {
protected:
    ~ConfigurationTest() override { G_IapChannel = IapChannel::FLAG_Error; }

    // An archive as an update over the air would bring it: the packaged one with changes.
    void installArchive(const std::string& sql) {
        Files::remove(archive);
        game().openDB();
        Common::MySQLite plain("data/sorbelmatch_game.sqlite", "");
        ASSERT_TRUE(plain.openDB() && plain.execSQL(sql));
        plain.closeDB();

        zip_t* target = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        const auto index = zip_file_add(target, "sorbelmatch_game.sqlite",
                                        zip_source_file(target, database.c_str(), 0, 0), 0);
        zip_file_set_encryption(target, index, ZIP_EM_TRAD_PKWARE, ArchivePassword);
        ASSERT_EQ(zip_close(target), 0);
    }

    const std::string archive = folder.path + "data/sorbelmatch_game.db";
    const std::string database = folder.path + "data/sorbelmatch_game.sqlite";
};

TEST_F(ConfigurationTest, loadsThePack) {
    game().loadData();
    EXPECT_EQ(game().getDataCount("SELECT count(*) FROM stageconfig_a"), 5700);
    EXPECT_EQ(game().getDataCount("SELECT level FROM stageconfig_a WHERE level > 5700"), 0);
    for (int type = 1; type <= game().getCommonConfigData()->maxCheckInType; ++type) {
        EXPECT_EQ(game().getFixedTypeCheckInData(type).size(), 7u);
        EXPECT_FALSE(game().getFixedTypeDayCheckInData(type, 7)->award.empty());
    }
    for (int difficulty = 1; difficulty <= 3; ++difficulty) {
        const MissionConfigData* first = game().randomFixedDifficultMission(difficulty, 1, 0);
        ASSERT_TRUE(first);
        const MissionConfigData* other = game().randomFixedDifficultMission(difficulty, 1, first->id);
        ASSERT_TRUE(other);
        EXPECT_NE(first->id, other->id);
        EXPECT_FALSE(game().getMissionDescribe(first->targetList.at(0).first).empty());
    }
    EXPECT_EQ(game().getStageAwardQuality(7), 1);
    EXPECT_EQ(game().getStageAward(7), "");
    EXPECT_NE(game().getStageAward(11), "");

    // A second load replaces the lists.
    game().reLoadData();
    EXPECT_EQ(game().getFixedTypeCheckInData(1).size(), 7u);
    game().closeDB();
    EXPECT_FALSE(Files::exists(database));
}

TEST_F(ConfigurationTest, hasATextForEachKeyInItsTables) {
    game().loadData();
    Common::MySQLite tables("data/sorbelmatch_game.sqlite", "");
    ASSERT_TRUE(tables.openDB());
    const auto keys =
        tables.query("SELECT title FROM missionconfig UNION SELECT textkey FROM missiondescribe "
                     "UNION SELECT title FROM googleiapdata");
    ASSERT_FALSE(keys.empty());
    Texts::refreshLanguage(Texts::DE); // falls back where it has no text
    for (const auto& key : keys)
        EXPECT_NE(DataMultiLanguage[key[0]].text, "") << key[0];
}

TEST_F(ConfigurationTest, replacesAnArchiveThatHoldsNoConfiguration) {
    Files::makeFolders(folder.path + "data");
    Files::write(archive, "PK\5\6" + std::string(18, '\0')); // an archive without entries
    game().loadData();
    EXPECT_EQ(game().getDataCount("SELECT count(*) FROM stageconfig_a"), 5700);
}

TEST_F(ConfigurationTest, replacesAnArchiveThatLacksWhatTheGameNeeds) {
    G_IapChannel = IapChannel::GooglePlay;
    for (const char* sql : {"DROP TABLE stageconfig_a", "DELETE FROM stageconfig_a",
                            "DELETE FROM stageconfig_a WHERE level > 5000", "DROP TABLE checkindata",
                            "DROP TABLE googleiapdata"}) {
        SCOPED_TRACE(sql);
        installArchive(sql);
        game().loadData();
        for (const int level : {1, game().getTotalLevelCurrentVersion()})
            EXPECT_FALSE(game().getStageConfig(level, StageType_Normal)->levelData.empty()) << level;
        EXPECT_TRUE(game().getFixedTypeDayCheckInData(1, 1));
        EXPECT_FALSE(game().getTotalIapData(false).empty());
        EXPECT_EQ(Common::FileOperation::getDirAllFiles(folder.path + "data").size(), 2u);
        CDataGame::destroyInstance();
    }
}

TEST_F(ConfigurationTest, keepsAnUpdateForWhichTheDiskHadNoRoom) {
    installArchive("UPDATE stageconfig_a SET star1 = 7 WHERE level = 1");
    zip_t* update = zip_open(archive.c_str(), 0, nullptr);
    zip_file_add(update, "last", zip_source_buffer(update, "x", 1, 0), 0);
    ASSERT_EQ(zip_close(update), 0);
    const std::string bytes = Files::readText(archive), last = folder.path + "data/last.part";
    Files::makeFolders(last);
    game().loadData();
    EXPECT_FALSE(game().getStageConfig(1, StageType_Normal)->levelData.empty()) << "the packaged one serves";
    CDataGame::destroyInstance();
    EXPECT_TRUE(Files::readText(archive) == bytes);

    Files::remove(last);
    game().loadData();
    EXPECT_EQ(game().getStageConfig(1, StageType_Normal)->star1, 7);
}

TEST_F(ConfigurationTest, looksUpByItsRules) {
    installArchive(
        "DELETE FROM rebornconfig;"
        "INSERT INTO rebornconfig VALUES(1, 5, 15, 90, 'Goods_1=0.29e1+odd'), (2, 6, 0, 0, ''), (3, 7, 0, 0, "
        "'');"
        "DELETE FROM missionconfig;"
        "INSERT INTO missionconfig VALUES(1, '5=20+6=3', 1, 'Gold=1', '10+20+40', 3, 't'),"
        "    (2, '1=1', 1, '', '', 4, ''), (3, '1=1', 1, '', '', 9, ''), (4, '1=1', 2, '', '', 1, '');"
        "DELETE FROM treasureboxaward;"
        "INSERT INTO treasureboxaward VALUES(1, 5, 'first'), (2, 10, 'second'), (3, 15, 'third');"
        "DELETE FROM checkindata;"
        "INSERT INTO checkindata VALUES(1, 2, 'b'), (2, 1, 'c'), (1, 1, 'a');"
        "DELETE FROM energyshopconfig; INSERT INTO energyshopconfig VALUES(3, 100, 'Energy=5+x')");
    game().loadData();

    const int steps[][2] = {{1, 5}, {2, 6}, {3, 7}, {7, 7}};
    for (const auto& [n, moves] : steps)
        EXPECT_EQ(game().getFixedTimesRebornData(n)->addSteps, moves);
    EXPECT_EQ(game().getFixedTimesRebornData(0), nullptr);
    using Counts = std::vector<std::pair<std::string, int>>;
    EXPECT_EQ(game().getFixedTimesRebornData(1)->bonusList, (Counts{{"Goods_1", 2}, {"", 0}}));

    const int prices[][2] = {{1, 10}, {3, 40}, {5, 40}, {0, 40}};
    for (const auto& [n, gold] : prices)
        EXPECT_EQ(game().getFixedMissionSkipGold(1, n), gold);
    EXPECT_EQ(game().getFixedMissionSkipGold(2, 1), 0);
    EXPECT_EQ(game().getFixedMissionSkipGold(99, 1), 0);
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(game().randomFixedDifficultMission(1, 8, 1)->id, 2);
    EXPECT_EQ(game().randomFixedDifficultMission(1, 2, 0), nullptr);
    std::set<int> drawn;
    for (int i = 0; i < 64; ++i) {
        engine::Random::seed(1); // as a level with a fixed seed does
        drawn.insert(game().randomFixedDifficultMission(1, 8, 0)->id);
    }
    EXPECT_EQ(drawn.size(), 2u);

    int boxes, next, stars = 33;
    std::string award;
    game().transTreasureboxInfo(boxes, next, stars, award);
    EXPECT_EQ(std::tie(boxes, next, stars, award), std::make_tuple(3, 5, 3, std::string("first")));

    const auto days = game().getFixedTypeCheckInData(1);
    ASSERT_EQ(days.size(), 2u);
    EXPECT_EQ(days[0].award + days[1].award, "ab");
    using Texts = std::vector<std::pair<std::string, std::string>>;
    EXPECT_EQ(game().getFixedEnergyShopData(3)->awardList, (Texts{{"Energy", "5"}, {"", ""}}));
    EXPECT_EQ(game().getFixedAdsData(1, 1), &default_AdsProjectData);
}

TEST_F(ConfigurationTest, answersWithoutTreasureBoxes) {
    installArchive("DELETE FROM treasureboxaward; INSERT INTO treasureboxaward VALUES(1, 0, 'free')");
    game().loadData();
    int boxes, next, stars = 33;
    std::string award;
    game().transTreasureboxInfo(boxes, next, stars, award);
    EXPECT_EQ(std::tie(boxes, next, stars, award), std::make_tuple(0, 0, 33, std::string()));
}

TEST_F(ConfigurationTest, countsChaptersAndLevels) {
    EXPECT_EQ(game().getTotalChapterNum(), 46);
    EXPECT_EQ(game().getTotalLevelCurrentVersion(), 5700);
    const std::pair<int, int> chapterOfLevel[] = {{-1, 1},   {0, 1},    {48, 1},    {49, 2},    {432, 9},
                                                  {433, 10}, {505, 11}, {1141, 16}, {5700, 46}, {5701, 0}};
    for (const auto& [level, chapter] : chapterOfLevel)
        EXPECT_EQ(game().getChapterIDWithLevel(level), chapter);

    const int ranges[][3] = {{1, 1, 48},       {10, 433, 504}, {16, 1141, 1290},
                             {46, 5641, 5700}, {47, 0, 0},     {0, 0, 0}};
    for (const auto& [chapter, first, last] : ranges) {
        int start, end;
        game().getStartEndLevelWithChapter(chapter, start, end);
        EXPECT_EQ(start, first);
        EXPECT_EQ(end, last);
        EXPECT_EQ(game().getStartLevelWithChapter(chapter), first);
    }
    EXPECT_EQ(game().getTotalLevelWithChapter(13), 120);
}

} // namespace
