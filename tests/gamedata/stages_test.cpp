#include <algorithm>

#include "base/json.h"
#include "core/JavaSide.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "platform/DesktopJava.h"
#include "tests/storage/save_test.h"

using engine::JavaTable;
namespace json = engine::json;

namespace {

class StagesTest : public SaveTest {
protected:
    StagesTest() {
        DesktopJava::install({});
        game().loadData();
    }
    ~StagesTest() override { DataDailyChallenge.reset(); }

    // Changes the extracted configuration behind the game's back.
    static void change(const std::string& sql) {
        Common::MySQLite tables("data/sorbelmatch_game.sqlite", "");
        ASSERT_TRUE(tables.openDB() && tables.execSQL(sql));
    }
    static void setGroup(const std::string& group) {
        JavaTable::set(APP_PACKAGE "GameAnalyticsAndroid", "getRemoteConfigsValueAsString",
                       "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;",
                       [group](const auto&) { return group; });
    }
    static int countReports(const std::string& method, const std::function<void()>& call) {
        JavaTable::clearCalls();
        call();
        const auto calls = JavaTable::calls();
        return int(
            std::count_if(calls.begin(), calls.end(), [&](const auto& one) { return one.method == method; }));
    }
};

TEST_F(StagesTest, findsALevelOfEachKind) {
    start();
    DataDailyChallenge.awards_ts = 7;
    save().loadDailyStageData();
    game().loadStageChristmas();
    game().loadInstantStage();
    Day_Christmas = 2;
    change("UPDATE stagechristmas SET star1 = 17 WHERE id = 8; UPDATE stageconfig_a SET star1 = 11 WHERE "
           "level = 3;"
           "UPDATE stage_config_activitynine SET star1 = 14 WHERE level = 3");
    game().loadStageChristmas();

    struct {
        StageTypeEnum kind;
        int id, stageType, star1;
    } const cases[] = {
        {StageType_Normal, 3, 1, 11},
        {StageType_Christmas, 8, 1, 17}, // the second day's third level
        {StageType_Daily, save().getDailyStageMapID(3), 1, 0},
        {StageType_ActivityNine, 3, 4, 14},
        {StageType_Instant, 3, 1, 0},
    };
    for (const auto& [kind, id, stageType, star1] : cases) {
        SCOPED_TRACE(CDataGame::transStageTypeEnum(kind));
        const SStageConfig* stage = game().getStageConfig(3, kind);
        ASSERT_TRUE(stage);
        EXPECT_EQ(stage->id, id);
        EXPECT_EQ(stage->stageType, stageType);
        EXPECT_TRUE(star1 == 0 || stage->star1 == star1);
        EXPECT_TRUE(stage->parsed);
        EXPECT_GT(stage->stepLimit + stage->timeLimit, 0);
        EXPECT_FALSE(stage->missions.empty());
    }
    EXPECT_EQ(game().getStageConfig(3, StageTypeEnum(9)), nullptr);
    Day_Christmas = 0;
}

TEST_F(StagesTest, groupBHasLevelsOfItsOwn) {
    setGroup("B");
    change("UPDATE stageconfig_a SET star3 = 100 + level, difficult = (level IN (7, 20));"
           "DELETE FROM stageconfig_b; INSERT INTO stageconfig_b VALUES(7, '{\"mission\":[1,5]}', 1, 2, 3, "
           "0, '42')");
    game().tryLoadStageDifficultTag();
    EXPECT_FALSE(game().isDiffcultLevel(7));
    EXPECT_TRUE(game().isDiffcultLevel(20));
    EXPECT_FALSE(game().isDiffcultLevel(5701));

    EXPECT_EQ(game().getStageConfig(7, StageType_Normal)->seed, "42");
    EXPECT_EQ(game().getStageConfig(8, StageType_Normal)->star3, 108);
    EXPECT_EQ(game().getThreeStarScores(6, 8), (std::map<int, int>{{6, 106}, {7, 3}, {8, 108}}));

    change("DROP TABLE stageconfig_b");
    game().reLoadStageConfigs();
    EXPECT_TRUE(game().isDiffcultLevel(7));
    EXPECT_EQ(game().getStageConfig(7, StageType_Normal)->star3, 107);
    EXPECT_TRUE(engine::logHas("警告警告：stageconfig_b表格不存在"));
}

TEST_F(StagesTest, readsLimitsAndTargetsFromTheDocument) {
    SStageConfig stage;
    stage.levelData = R"({"mission": [5, 20, 7, 10, 5, 30, 9], "missionLimit": [60]})";
    game().parseStageData(stage);
    EXPECT_EQ(stage.missions, (std::map<int, int>{{5, 30}, {7, 10}}));
    EXPECT_EQ(std::tie(stage.timeLimit, stage.stepLimit), std::make_tuple(60, 0));

    for (const char* odd : {"", "[1, 2", "[]", R"({"mission": {"5": 20}, "missionLimit": "none"})"}) {
        SStageConfig broken;
        broken.levelData = odd;
        game().parseStageData(broken);
        EXPECT_FALSE(broken.parsed) << odd;
        EXPECT_TRUE(broken.missions.empty()) << odd;
    }
}

TEST_F(StagesTest, anEndlessLevelKeepsAMoveAndATimedOneItsTime) {
    json::Document rules;
    ASSERT_TRUE(json::parse(R"({"unlimitLevelInfo": [{"id": 6, "ss": 2, "dl": 1}, {"id": 6, "ss": 99},
                                                     {"id": 17, "ss": 2}], "start_level": 1})",
                            rules, "endless"));
    UserDataActivityUnlimitModel::getInstance()->parseActivityData(rules);
    const auto moves = [](int level) { return game().getStageConfig(level, StageType_Unlimit)->stepLimit; };
    EXPECT_EQ(moves(1), game().getStageConfig(6, StageType_Normal)->stepLimit - 2);
    EXPECT_EQ(moves(2), 1);
    EXPECT_EQ(moves(3), 0);
}

TEST_F(StagesTest, reportsALevelThatIsMissing) {
    const auto ask = [] { EXPECT_EQ(game().getStageConfig(5701, StageType_Normal)->id, 0); };
    EXPECT_EQ(countReports("LogWarn", ask), 10);
    EXPECT_EQ(countReports("LogError", ask), 1);
    EXPECT_EQ(countReports("LogWarn", [] { game().getStageConfig(5701, StageType_Unlimit); }), 0);

    change("DROP TABLE stage_config_activitynine");
    EXPECT_EQ(game().getStageConfig(1, StageType_ActivityNine), nullptr);
    EXPECT_TRUE(engine::logHas("警告警告：stage_config_activitynine配置丢失"));
}

TEST_F(StagesTest, drawsTheDailyLevelsByThePeriodsStamp) {
    change("UPDATE dailystageconfig SET slot = CASE WHEN id IN (12, 15, 31) THEN 2 ELSE 1 END;"
           "DELETE FROM dailyawardconfig; INSERT INTO dailyawardconfig VALUES(1, 2, 'a'), (2, 2, 'b')");
    game().loadDailyStage();
    game().loadDailyAwardConfigData();
    struct {
        int stamp, excluded, id;
        const char* award;
    } const cases[] = {{7, 0, 15, "b"}, {7, 15, 31, "b"}, {6, 0, 12, "a"}, {-1, 0, 12, "b"}};
    for (const auto& [stamp, excluded, id, award] : cases) {
        DataDailyChallenge.awards_ts = stamp;
        EXPECT_EQ(game().randomGetDailyStageID(2, excluded), id) << stamp;
        EXPECT_EQ(game().randomGetDailyAward(2), award) << stamp;
    }
    EXPECT_EQ(game().randomGetDailyStageID(5, 0), 0);
    EXPECT_EQ(game().randomGetDailyAward(5), "");
}

TEST_F(StagesTest, putsTheLevelFilesIntoTheirTable) {
    game().writeJsonFileToStageConfig();
    EXPECT_EQ(game().getDataCount("SELECT count(*) FROM stageconfig WHERE length(data) > 10"), 100);
    EXPECT_EQ(game().getDataCount("SELECT max(sectionid) FROM stageconfig WHERE chapterid = 3"), 4);
}

} // namespace
