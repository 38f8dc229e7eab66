#include <algorithm>

#include <rapidjson/document.h>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace {

// The levels of the map and of the daily challenge.
class LevelProgressTest : public SaveTest, public dk::MessageObserver {
protected:
    LevelProgressTest() {
        game().loadData();
        start();
        dk::MessageCenter::getInstance()->addObserver(this, "");
    }
    ~LevelProgressTest() override {
        dk::MessageCenter::getInstance()->removeObserver(this);
        DataDailyChallenge.reset();
        DataUnlimitModel.reset();
    }
    void handleMessage(std::string name, dk::MessageBase*) override { messages.push_back(name); }

    static void merge(const std::string& levels) {
        rapidjson::Document document;
        document.Parse(levels.c_str());
        save().levelDataSync(document);
    }
    static std::string row(int level) { // score, stars, losses
        return text("SELECT score || ' ' || star || ' ' || losingstreak FROM stage WHERE playerid = '0' AND "
                    "level = " +
                    std::to_string(level));
    }

    std::vector<std::string> messages;
};

TEST_F(LevelProgressTest, winsUnlockAndLossesCount) {
    int losses = -1;
    EXPECT_FALSE(save().completeStage(1, 500, 0, losses));
    EXPECT_TRUE(save().completeStage(1, 500, 2, losses));
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 2);
    EXPECT_EQ(save().getCurrentMaxCompleteLevel(), 1);

    for (int n = 1; n <= 3; ++n)
        EXPECT_EQ(save().loseStage(1), n);
    EXPECT_EQ(row(1), "500 2 3");
    EXPECT_FALSE(save().completeStage(1, 400, 3, losses));
    EXPECT_EQ(losses, 3);
    EXPECT_EQ(row(1), "500 3 0");

    restart();
    EXPECT_EQ(save().getStageScore(1), 500);
    EXPECT_TRUE(save().checkLevelUnlock(2));
    EXPECT_FALSE(save().checkChapterUnlock(2));
    EXPECT_EQ(save().getStageStar(77), 0);
    EXPECT_EQ(save().getStageInfoList().size(), 2u);

    save().addStageData(48, 1, 2, 0);
    save().addStageData(49, 1, 1, 0);
    save().addStageData(5701, 1, 0, 0);
    EXPECT_EQ(save().getHaveGetStarWithChapter(1), 5);
    EXPECT_EQ(save().getHaveGetStarWithChapter(99), 0);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 5700);
    DataUnlimitModel.stageStar = 10;
    EXPECT_EQ(save().getTotalStar(), 16);
}

TEST_F(LevelProgressTest, mergesWhatTheServerKnows) {
    const int threeStars = game().getThreeStarScores(4, 4)[4];
    save().addStageData(2, 800, 3, 2);
    merge("[[1, 0, 2], [2, 900, 1], [2, 900, 3], {}, [3, \"x\"], [-4, 1, 1], [2000000000, 1, 1]]");
    EXPECT_EQ(row(2), "900 1 2"); // the better score brings its stars
    EXPECT_EQ(row(1).substr(row(1).find(' ')), " 3 0");
    EXPECT_EQ(save().getStageInfoList().size(), 2u);

    messages.clear();
    merge("[[2, 950, 2]]");
    EXPECT_EQ(row(2), "950 2 2");
    EXPECT_EQ(messages, std::vector<std::string>{});

    save().addStageData(0, 1, 1, 1);
    merge("[[40, 7000, 0]]");
    EXPECT_EQ(messages, std::vector<std::string>{Msg_SyncLevelGetNewLevel});
    EXPECT_EQ(row(0), "no row");
    EXPECT_EQ(row(40), "7000 0 0");
    EXPECT_EQ(text("SELECT count(*) FROM stage WHERE star = 3 AND level BETWEEN 3 AND 39"), "37");
    EXPECT_GE(save().getStageScore(4), threeStars + 200);
    EXPECT_LT(save().getStageScore(4), threeStars + 700);

    restart();
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 40);
    EXPECT_EQ(save().getCurrentMaxCompleteLevel(), 39);
}

// For players who came past the levels that unlock boosters before there were boosters.
TEST_F(LevelProgressTest, givesBoostersOnceByTheLevelReached) {
    constexpr char kGiven[] = "CDataSave_GiveGiftToUnlockLevel";
    const std::pair<int, std::vector<int>> gifts[] = {{5, {0, 0, 0}},  {6, {3, 3, 3}},  {12, {3, 3, 3}},
                                                      {13, {0, 3, 3}}, {16, {0, 0, 3}}, {17, {0, 0, 0}}};
    for (const auto& [level, boosters] : gifts) {
        save().execSQL("UPDATE player SET goods = ''");
        save().execSQL("UPDATE stage SET level = ?", {level});
        engine::Settings::remove(kGiven);
        for (int starts = 1; starts <= 2; ++starts) {
            restart();
            for (int type = 1; type <= 3; ++type)
                EXPECT_EQ(save().getFixedTypePropCount(type), boosters[type - 1]) << level;
            EXPECT_TRUE(engine::Settings::getBool(kGiven));
        }
    }
}

TEST_F(LevelProgressTest, keepsTheDailyLevelsOfThePeriod) {
    EXPECT_EQ(save().getDailyMaxUnlockLevel(), 0);
    DataDailyChallenge.awards_ts = 7;
    save().loadDailyStageData();
    EXPECT_EQ(messages, std::vector<std::string>{Msg_DailyChallenge_Update});
    EXPECT_EQ(save().getDailyMaxUnlockLevel(), 1);

    struct {
        int level, star;
        bool opensNext;
        int unlocked;
    } const wins[] = {{1, 2, true, 2}, {1, 2, false, 2}, {1, 3, false, 2}, {2, 1, true, 3}, {5, 1, false, 3},
                      {3, 1, true, 4}, {4, 1, true, 5},  {5, 1, false, 5}, {6, 1, false, 5}};
    for (const auto& [level, star, opensNext, unlocked] : wins) {
        EXPECT_EQ(save().completeDailyStage(level, star), opensNext) << level;
        EXPECT_EQ(save().getDailyMaxUnlockLevel(), unlocked) << level;
    }
    save().receiveDailyStageAward(2);
    EXPECT_EQ(save().getDailyStar(1), 3);
    EXPECT_EQ(save().getDailyStar(6), 0);

    messages.clear();
    restart();
    save().loadDailyStageData();
    std::vector<DailyStageData> stages;
    ASSERT_EQ(save().getDailyStageData(stages), 5);
    EXPECT_EQ(stages[0].star, 3);
    EXPECT_EQ(stages[1].award, 1);
    EXPECT_EQ(stages[4].complete, 1);
    EXPECT_EQ(stages[3].leveldataid, game().randomGetDailyStageID(4, 0));
    EXPECT_EQ(stages[3].awardcontent, game().randomGetDailyAward(4));
    EXPECT_EQ(std::count(messages.begin(), messages.end(), Msg_DailyChallenge_Update), 0);

    // A level that has left the pool takes the period with it; an empty place does not.
    save().execSQL("UPDATE dailystage SET leveldataid = 0 WHERE level = 3");
    save().loadDailyStageData();
    EXPECT_EQ(save().getDailyStar(1), 3);
    save().execSQL("UPDATE dailystage SET leveldataid = 9999 WHERE level = 3");
    save().loadDailyStageData();
    EXPECT_EQ(save().getDailyStar(1), 0);
    EXPECT_NE(save().getDailyStageMapID(3), 0);

    DataDailyChallenge.awards_ts = 8;
    EXPECT_EQ(save().getDailyStageMapID(1), 0);
    save().loadDailyStageData();
    EXPECT_EQ(text("SELECT count(*) || ' ' || min(day) FROM dailystage"), "5 8");
}

} // namespace
