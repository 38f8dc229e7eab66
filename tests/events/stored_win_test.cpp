/*
 * Checks how a won level is written to the save, without playing it on screen. winWith fills the
 * globals playedLevel and DataGameOver, passes the moments of a level in their order and calls
 * storeWin; raiseWin later lifts that stored win to the final stars. The tests compare map level,
 * boosters, energy and event progress before and after. They also make SQLite refuse writes,
 * change the account or the day between the two calls, and kill the game at each commit, because a
 * win has to be stored whole or not at all.
 */
#include "events/StoredWin.h"

#include <array>

#include "events/EventTime.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/GameConfigManager.h"
#include "tests/events/playing_test.h"

namespace {

constexpr int kHammer = 5;

class StoredWinTest : public PlayingTest {
protected:
    // The level and its type are set before the targets are shown, and the result before the game
    // is over. The score follows the stars, so two stars give 2000 points.
    StoredWin winWith(int stars, int level, StageTypeEnum type = StageType_Normal) {
        playedLevel.stageType = type;
        playedLevel.levelID = level;
        Moments::targetsShown();
        DataGameOver.stars = stars;
        DataGameOver.score = 1000 * stars;
        Moments::gameOver();
        return storeWin();
    }

    // One star when the last target is met, and three when the bonus is over.
    void winWithBonus(int level, StageTypeEnum type = StageType_Normal, int refusals = 0) {
        StoredWin win;
        const auto storeAfterRefusals = [&](const std::function<bool()>& store) {
            // query_only makes SQLite reject every write on this connection. The calls made
            // meanwhile must report failure, and the first one after it must succeed without
            // counting the failed ones.
            save().execSQL("PRAGMA query_only = ON");
            for (int i = 0; i < refusals; ++i)
                EXPECT_FALSE(store());
            save().execSQL("PRAGMA query_only = OFF");
            EXPECT_TRUE(store());
        };
        storeAfterRefusals([&] { return (win = winWith(1, level, type)).isStored(); });
        DataGameOver.stars = 3;
        DataGameOver.score = 3000;
        storeAfterRefusals([&] { return raiseWin(win); });
    }

    // The newest level is the one before the hammer's, and the piggy bank runs.
    int startBeforeHammer() {
        entryOf("piggybank")["limit_stage_level"] = 1;
        start({.events = {"piggybank"}});
        const int level = GameConfigManager::getInstance()->getPropUnlockLevel(kHammer) - 1;
        // Wins each level below with one star and leaves the returned one open. If the hammer came
        // at level 10, levels 1 to 8 would be won here, and winning 9 would unlock it.
        for (int losses = 0, won = 1; won < level; ++won)
            save().completeStage(won, 1000, 1, losses);
        return level;
    }

    UserDataActivityPiggyBank& bank = *UserDataActivityPiggyBank::getInstance();
};

TEST_F(StoredWinTest, OnlyTheFirstWinUnlocksAndEarnsAndNoWinCostsEnergy) {
    // Energy is read before the first consumeEnergy, so the equality at the end covers both wins.
    const int level = startBeforeHammer(), energy = save().getPlayerEnergy();
    const int hammers = save().getFixedTypePropCount(kHammer);
    save().consumeEnergy();
    const StoredWin first = winWith(1, level);
    EXPECT_TRUE(first.newMapLevel && first.showsUnlock);
    EXPECT_THAT(first.unlockedBooster, testing::HasSubstr("Goods_5="));
    const int granted = save().getFixedTypePropCount(kHammer), saved = bank.getCurGold();
    EXPECT_GT(granted, hammers);
    EXPECT_GT(saved, 0);

    save().consumeEnergy();
    // The replay improves one star to three, but the hammers and the saved gold must stay as the
    // first win left them.
    const StoredWin again = winWith(3, level);
    EXPECT_FALSE(again.newMapLevel || again.showsUnlock || bank.checkShowPiggyLayer());
    EXPECT_EQ(save().getStageStar(level), 3);
    EXPECT_EQ(save().getFixedTypePropCount(kHammer), granted);
    EXPECT_EQ(bank.getCurGold(), saved);

    save().handleConsumeEnergy();
    EXPECT_EQ(save().getPlayerEnergy(), energy);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(StoredWinTest, DailyGardenAndEndlessWinsEachMoveOnlyTheirOwnProgress) {
    start({.level = 60, .events = {"daily_challenge", "nine", "endless", "piggybank"}});
    const int energy = save().getPlayerEnergy();

    EXPECT_TRUE(winWith(1, 1, StageType_Daily).showsUnlock);
    EXPECT_FALSE(winWith(2, 1, StageType_Daily).showsUnlock);
    EXPECT_EQ(save().getDailyStar(1), 2);

    // The first garden win unlocks, the second only improves. The last gain is therefore 3 - 1 = 2
    // and not the full three stars.
    for (const int stars : {1, 3}) {
        save().consumeEnergy();
        EXPECT_EQ(winWith(stars, 1, StageType_ActivityNine).showsUnlock, stars == 1);
        save().handleConsumeEnergy();
    }
    EXPECT_EQ(UserDataActivityNine::getInstance()->getStarWithLevel(1), 3);
    EXPECT_EQ(DataActivityNine.lastStarGain, 2);
    // Neither daily nor garden wins feed the piggy bank; the endless win below does.
    EXPECT_EQ(bank.getCurGold(), 0);

    const int endless = DataUnlimitModel.stageLevel;
    save().consumeEnergy();
    EXPECT_FALSE(winWith(2, endless, StageType_Unlimit).newMapLevel);
    save().handleConsumeEnergy();
    EXPECT_EQ(DataUnlimitModel.stageLevel, endless + 1);
    EXPECT_EQ(DataUnlimitModel.stageStar, 2);
    EXPECT_GT(bank.getCurGold(), 0);

    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 60);
    EXPECT_EQ(save().getPlayerEnergy(), energy);
    settle();
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(StoredWinTest, TheBonusRaisesAWinToWhatItWouldHaveBeenAtOnce) {
    start({.level = 60, .events = {"daily_challenge", "nine", "endless", "piggybank", "jigsaw"}});
    UserDataActivityJigsaw::getInstance()->recordShowPostLayer();
    // Runs a win and returns what it added to the bank, the jigsaw and the endless stars. The
    // fourth number is the bank's own last increase, taken as it stands and not as a difference.
    const auto earned = [this](const std::function<void()>& win) {
        const int gold = bank.getCurGold(), stars = DataJigsaw.star, endless = DataUnlimitModel.stageStar;
        win();
        return std::array{bank.getCurGold() - gold, DataJigsaw.star - stars,
                          DataUnlimitModel.stageStar - endless, bank.getIncreaseGold()};
    };
    for (const StageTypeEnum type : {StageType_Normal, StageType_Unlimit}) {
        // Asked anew for each win, since every win of the newest level moves it on by one.
        const auto newest = [type] {
            return type == StageType_Normal ? save().getCurrentMaxUnlockLevel() : DataUnlimitModel.stageLevel;
        };
        const int first = newest();
        const auto atOnce = earned([&] { winWith(3, newest(), type); });
        // Storing one star and raising it to three must earn the same as three stars at once, also
        // when each of the two steps was refused three times before.
        EXPECT_EQ(earned([&] { winWithBonus(newest(), type); }), atOnce) << type;
        EXPECT_EQ(earned([&] { winWithBonus(newest(), type, 3); }), atOnce) << type << " on a full disk";
        EXPECT_GT(atOnce[0], 0);
        EXPECT_EQ(atOnce[1], 3);
        // Three wins move the newest level by three; the refused attempts must not move it.
        EXPECT_EQ(newest(), first + 3);
    }
    // The map wins took levels 60, 61 and 62, so 61 is the one that was raised by its bonus.
    EXPECT_EQ(save().getStageStar(61), 3);
    EXPECT_EQ(save().getStageScore(61), 3000);
    EXPECT_EQ(earned([&] { winWithBonus(61); })[1], 0) << "a replay";

    winWithBonus(1, StageType_Daily);
    EXPECT_EQ(save().getDailyStar(1), 3);
    winWithBonus(1, StageType_ActivityNine);
    EXPECT_EQ(UserDataActivityNine::getInstance()->getStarWithLevel(1), 3);
    // The gain covers the whole win, from none to three, and not just the two stars that the raise
    // added.
    EXPECT_EQ(DataActivityNine.lastStarGain, 3);
    run(70);
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(StoredWinTest, TheBonusOfAnotherAccountsWinAddsNothing) {
    start({.level = 60});
    const StoredWin win = winWith(1, 60);
    switchAccount();
    // Read after the switch, so these are the new account's numbers, which the old account's win
    // must not touch.
    const int newest = save().getCurrentMaxUnlockLevel(), stars = save().getTotalStar();
    DataGameOver.stars = 3;
    raiseWin(win);
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), newest);
    EXPECT_EQ(save().getTotalStar(), stars);
}

TEST_F(StoredWinTest, ABonusThatLastsOverMidnightWinsNothingOfTheNewDay) {
    start({.level = 60, .events = {"daily_challenge", "nine"}});
    const StoredWin daily = winWith(1, 1, StageType_Daily), garden = winWith(1, 1, StageType_ActivityNine);
    const int period = DataDailyChallenge.awards_ts;
    // Stops five seconds before the period ends, so that the change comes while the game is
    // running and not inside the skip.
    skip(secondsLeft(DataDailyChallenge.countdown) - 5);
    ASSERT_TRUE(runUntil([&] { return DataDailyChallenge.awards_ts != period; }, 7));
    DataActivityNine.levelProgress.assign(1, {}); // as a new cycle has it
    raiseWin(garden);
    // The garden win was played last, so the type is put back before the daily win is raised.
    playedLevel.stageType = StageType_Daily;
    raiseWin(daily);
    EXPECT_EQ(save().getDailyStar(1), 0);
    EXPECT_EQ(UserDataActivityNine::getInstance()->getStarWithLevel(1), 0);
}

TEST_F(StoredWinTest, AWinThatTheFileRefusesLeavesNothingToShow) {
    const int level = startBeforeHammer(), hammers = save().getFixedTypePropCount(kHammer);
    // activity_ten_info holds the piggy bank's saved gold. RAISE(FAIL) stops the statement but
    // doesn't roll the transaction back, so the level and the hammers stay unchanged only if the
    // whole win is undone.
    save().execSQL(
        "CREATE TEMP TRIGGER full BEFORE UPDATE ON activity_ten_info BEGIN SELECT RAISE(FAIL, 'full'); END");
    const StoredWin win = winWith(3, level);
    EXPECT_FALSE(win.newMapLevel || win.showsUnlock || bank.checkShowPiggyLayer());
    EXPECT_EQ(win.unlockedBooster, "");
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), level);
    EXPECT_EQ(save().getFixedTypePropCount(kHammer), hammers);
    EXPECT_EQ(bank.getCurGold(), 0);
}

// Three steps: prepare a save, win the level, and start again on what the kill left. Whether the
// hammer's level is unlocked tells if the win was stored, and everything else must agree with it.
TEST_F(StoredWinTest, AKillLeavesTheWholeWinOrNothingOfIt) {
    killAtEachCommit(
        [&] {
            startBeforeHammer();
            // No hammers are left and one energy is spent, so any hammer or full energy found
            // later can only come from the win.
            save().decreaseFixedIdGoods("Goods_5", save().getFixedTypePropCount(kHammer), true);
            save().consumeEnergy();
            settle();
        },
        [&] { winWith(2, save().getCurrentMaxUnlockLevel()); },
        [&] {
            start({.events = {"piggybank"}, .loggedIn = false});
            const bool won =
                save().checkLevelUnlock(GameConfigManager::getInstance()->getPropUnlockLevel(kHammer));
            EXPECT_EQ(save().getFixedTypePropCount(kHammer) > 0, won);
            EXPECT_EQ(save().getPlayerEnergy() == save().getEnergyMaxLimit(), won);
            // The count is compared with a bool: exactly one row with saved gold after a stored
            // win, and none otherwise.
            EXPECT_EQ(save().getDataCount("SELECT count(*) FROM activity_ten_info WHERE saved_gold > 0"),
                      won);
        });
}

} // namespace
