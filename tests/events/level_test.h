/*
 * Plays whole levels for the event tests by calling the Moments in a fixed order. begin() opens a
 * level and stops after the first turn; finish() or giveUp() then ends it, working on the level
 * that begin() left in playedLevel. finish() also fills DataGameOver before it tells that the game
 * is over. row(), lastSent() and gained() let a test compare the database, the server's requests
 * and the goods afterwards.
 */
#pragma once

#include "board/config/MissionTypes.h"
#include "events/Moments.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "storage/PlayerInfo.h"
#include "tests/events/playing_test.h"

// A player whose levels go through the moments as the level's scene takes them.
class LevelTest : public PlayingTest {
protected:
    static constexpr int kScore = 5000;

    // Level 0: the newest of the map.
    Moments::StartGoods begin(StageTypeEnum type = StageType_Normal, int level = 0) {
        CDataGame::getInstance()->tryLoadStageDifficultTag();
        playedLevel.stageType = type;
        // The newest level is looked up at each call, so repeated wins without a level climb the
        // map.
        playedLevel.levelID = level > 0 ? level : save().getCurrentMaxUnlockLevel();
        Moments::levelChosen(type, Play_LevelID);
        Moments::boardBuilt();
        Moments::levelStarts();
        Moments::targetsShown();
        const Moments::StartGoods goods = Moments::firstTurn();
        settle();
        return goods;
    }

    // By the number of the statistic; 1 to 6 are pieces of a colour.
    static void gather(const std::map<int, int>& counts) {
        std::map<StatisticTypeEnum, int> statistics;
        for (const auto& [kind, count] : counts)
            statistics[StatisticTypeEnum(kind)] = count;
        Moments::statisticsGathered(statistics);
    }

    void finish(int stars = 3, bool stored = true) {
        DataGameOver.stars = stars;
        DataGameOver.score = kScore;
        Moments::gameOver();
        {
            // The moments of a win share one transaction. With stored false the block ends without
            // commit(), which stands for a win that could not be saved.
            Transaction whole(save().getSqliteDataSave());
            if (Play_StageType == StageType_Normal)
                Moments::mapLevelWon(
                    stars, save().completeStage(Play_LevelID, kScore, stars, DataGameOver.failedAttempts));
            if (Play_StageType == StageType_ActivityNine) Moments::nineLevelWon(stars, kScore);
            if (Play_StageType == StageType_Unlimit) Moments::endlessLevelWon(stars);
            Moments::anyLevelWon();
            if (stored) whole.commit();
        }
        settle();
    }

    static void giveUp() {
        Moments::gameOver();
        Moments::giveUp();
        Moments::levelLost();
    }

    void winLevel(int stars = 3, StageTypeEnum type = StageType_Normal, int level = 0) {
        begin(type, level);
        finish(stars);
    }
    void loseLevel() {
        begin();
        giveUp();
    }

    // The current player's columns, joined by "|".
    static std::string row(const std::string& table, const std::string& columns) {
        std::string text;
        const std::string select = "SELECT " + columns + " FROM " + table + " WHERE playerid = ?";
        // A separator is added only once there is text: an empty first value leaves no trace,
        // while an empty last one shows as a closing "|".
        for (const auto& values : save().getSqliteDataSave()->query(select, {save().getPlayerID()}))
            for (const std::string& value : values)
                text += (text.empty() ? "" : "|") + value;
        return text;
    }
    std::string lastSent(Kind kind, const char* key) {
        const auto heard = server().heard(kind);
        return heard.empty() ? "nothing" : heard.back().text(key);
    }

    // Goods that have come since countFromHere().
    int gained(const std::string& key) { return save().getFixedIdGoodsCount(key) - m_before[key]; }
    void countFromHere() { m_before = save().getPlayerInfo().goodsCounts; }

private:
    std::map<std::string, int> m_before;
};
