/*
 * Checks how energy refills with time, how a level takes it, and how unlimited energy, the pauses
 * between offers and the server's times behave when the clock moves. The tests set the refill
 * clock in the database, move the time by hand and then ask the save, which settles what is due at
 * that moment. Results are compared as offsets from kNow, in memory and in the player row. Passing
 * time and shifting the wall clock are different things here: the first is waiting, the second a
 * corrected date.
 */
#include "base/json.h"
#include "core/time/ServerClock.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/goods_test.h"

using engine::Clock;
namespace json = engine::json;

namespace {

class EnergyTest : public GoodsTest {
protected:
    // The limit is a global that comesBackWithTime changes, so each test sets it anew.
    EnergyTest() { Energy_MaxLimit = 5; }

    // Writes the row first and then loads it, so that memory and database agree on the clock.
    static void setClock(int64_t second) {
        save().updatePlayer({{"getenergystart", second}});
        save().loadPlayerData();
    }
    // The unlimited times are cut off at 0, so a row that never had any reads "0 0 0" at the end.
    // The refill clock keeps its sign: -200 means that it started 200 seconds ago.
    static std::string stored() { // refill clock, start, end and flag of unlimited energy, from now
        return text("SELECT (getenergystart - " + std::to_string(kNow) +
                    ") || ' ' || max(0, unlimitenergystart - " + std::to_string(kNow) +
                    ") || ' ' || max(0, unlimitenergyend - " + std::to_string(kNow) +
                    ") || ' ' || unlimitenergy FROM player");
    }
};

// One energy takes 1800 seconds. After 2000 seconds 3 becomes 4, the clock moves to 200 seconds
// ago and 1600 remain. After 4000 seconds the cap of 5 is reached and the clock stands at now. A
// clock 50 seconds in the future gives 1850 to wait, and 7 of 5 is left alone together with its
// clock.
TEST_F(EnergyTest, comesBackWithTime) {
    start();
    struct {
        int cap, energy, waited, then, clock, remain;
        const char* change;
    } cases[] = {
        {5, 3, 4000, 5, 0, 0, "Energy=2"}, {5, 3, 2000, 4, -200, 1600, "Energy=1"},
        {5, 3, 100, 3, -100, 1700, ""},    {5, 3, -50, 3, 50, 1850, ""},
        {5, 7, 9000, 7, -9000, 0, ""},     {8, 6, 1800, 7, 0, 1800, "Energy=1"}, // a higher cap
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::to_string(c.energy) + " after " + std::to_string(c.waited));
        Energy_MaxLimit = c.cap;
        have("Energy=" + std::to_string(c.energy));
        setClock(kNow - c.waited);
        EXPECT_EQ(save().getPlayerEnergy(), c.then);
        EXPECT_EQ(save().getPlayerInfo().getenergystart - kNow, c.clock);
        EXPECT_EQ(Energy_RecoverRemain, c.remain);
        EXPECT_EQ(pending(), c.change);
        EXPECT_EQ(stored(), std::to_string(c.clock) + " 0 0 0");
    }
}

// consumeEnergy() takes nothing yet. The price is paid in handleConsumeEnergy(), unless
// deleteConsumeEnergy() has cancelled it.
TEST_F(EnergyTest, aLostLevelCostsOne) {
    start();
    setClock(kNow);
    EXPECT_TRUE(save().consumeEnergy());
    save().deleteConsumeEnergy(); // won
    save().handleConsumeEnergy();
    EXPECT_EQ(save().getPlayerEnergy(), 5);

    have("Energy=7");
    EXPECT_TRUE(save().consumeEnergy());
    Clock::pass(60);
    save().handleConsumeEnergy();
    EXPECT_EQ(goods(), "Energy=6");
    EXPECT_EQ(stored(), "0 0 0 0"); // above the cap the refill clock doesn't run

    have("Energy=0");
    setClock(kNow);
    EXPECT_FALSE(save().consumeEnergy());
    // The refused attempt left nothing to pay, so no change is recorded.
    save().handleConsumeEnergy();
    EXPECT_EQ(pending(), "");
}

TEST_F(EnergyTest, unlimitedEnergy) {
    start();
    setClock(kNow);
    save().increaseEnergyUnlimitTime(0.5f);
    save().increaseEnergyUnlimitTime(2);
    // Hours add up: 0.5 and 2 make 1800 + 7200 = 9000 seconds. This one is 0.36 seconds and adds
    // nothing.
    save().increaseEnergyUnlimitTime(0.0001f);
    EXPECT_EQ(stored(), "0 0 9000 1");
    EXPECT_EQ(Energy_UnLimitRemain, 9000);

    have("Energy=0");
    Clock::pass(1000);
    EXPECT_TRUE(save().consumeEnergy());
    save().handleConsumeEnergy();
    EXPECT_EQ(pending(), "");
    // Moves the start up to now and leaves the end, so 8000 of the 9000 seconds remain.
    save().syncUnlimitConsumeInDB(); // the app goes to the background
    EXPECT_EQ(stored(), "0 1000 9000 1");

    // In milliseconds, so 1000 seconds. A step back of that size ends unlimited energy, while the
    // 120 seconds in aCorrectedClockTakesNoPaidTime don't.
    Clock::shiftWall(-1'000'000); // far back behind the last look
    save().getPlayerEnergy();
    EXPECT_EQ(stored(), "0 0 0 0");
    EXPECT_FALSE(save().consumeEnergy());

    save().increaseEnergyUnlimitTime(1);
    // The end itself no longer counts as unlimited.
    Clock::pass(3600);
    save().getPlayerEnergy();
    EXPECT_FALSE(save().checkEnergyUnLimit());
    EXPECT_EQ(Energy_UnLimitRemain, 0);
}

TEST_F(EnergyTest, aCorrectedClockTakesNoPaidTime) {
    start();
    have("Goods_1=1");
    save().increaseEnergyUnlimitTime(24);
    save().playerGetAward("Unlimit_Goods_1=1", true, "test");
    const int hour = save().checkUnlimitGoodsRemaining(1);
    // The restart between the steps makes each correction count by itself; together they come to
    // 360 seconds.
    for (int i = 0; i < 3; ++i) {
        Clock::shiftWall(-120'000);
        EXPECT_TRUE(save().consumeEnergy());
        EXPECT_EQ(Energy_UnLimitRemain, 24 * 3600) << "no more than there was, either";
        EXPECT_EQ(save().checkUnlimitGoodsRemaining(1), hour);
        restart();
    }
    EXPECT_TRUE(save().checkEnergyUnLimit());
    EXPECT_EQ(save().checkUnlimitGoodsRemaining(1), hour);
}

TEST_F(EnergyTest, aStartInTheFarFutureClosesNothingForLong) {
    game().loadData();
    start();
    Clock::shiftWall(2 * 365 * 86400'000LL);
    EXPECT_EQ(save().playerCheckIn(), 1);
    have("Energy=0");
    setClock(Clock::now());
    save().recordVideoGetEnergy();
    // In seconds, as the share offer reads it back.
    engine::Settings::setDouble("lastShareTime", double(Clock::now()));

    Clock::shiftWall(-2 * 365 * 86400'000LL);
    restart();
    dk::hearServerClock(Clock::now()); // which of the two dates was wrong
    EXPECT_EQ(save().getPlayerEnergy(), 0);
    EXPECT_FALSE(save().checkVideoGetEnergy());
    EXPECT_FALSE(save().getCheckInEnable()) << "it counts as today's";
    EXPECT_FALSE(save().checkShareGetEnergy());
    // One refill, counted from the corrected date and not from the one two years ahead.
    Clock::pass(1800);
    EXPECT_EQ(save().getPlayerEnergy(), 1);
    Clock::pass(86400);
    EXPECT_TRUE(save().getCheckInEnable());
    EXPECT_TRUE(save().checkShareGetEnergy());
}

// The two checks answer in opposite senses: checkVideoGetEnergy() is true while its pause of 360
// seconds runs, checkShareGetEnergy() is true once its 86400 seconds are over. Both are tried one
// second before the end and right at it.
TEST_F(EnergyTest, offersForAVideoAndAShareHaveAPause) {
    start();
    EXPECT_FALSE(save().checkVideoGetEnergy());
    save().recordVideoGetEnergy();
    EXPECT_EQ(Energy_VideoRemain, 360);
    Clock::pass(359);
    // The pause has to outlast a restart.
    restart();
    EXPECT_TRUE(save().checkVideoGetEnergy());
    EXPECT_EQ(Energy_VideoRemain, 1);
    Clock::pass(1);
    EXPECT_FALSE(save().checkVideoGetEnergy());

    EXPECT_TRUE(save().checkShareGetEnergy());
    engine::Settings::setDouble("lastShareTime", double(Clock::now()));
    Clock::pass(86399);
    EXPECT_FALSE(save().checkShareGetEnergy());
    Clock::pass(1);
    EXPECT_TRUE(save().checkShareGetEnergy());
}

TEST_F(EnergyTest, theServersTimesFillWhatIsMissing) {
    start();
    // Takes offsets from kNow and returns the row after the sync, so that the expectations read
    // like the arguments.
    const auto sync = [](int refill, int from, int until) {
        json::Document times;
        times.SetObject();
        times.AddMember("getenergystart", int(kNow) + refill, times.GetAllocator());
        times.AddMember("unlimitenergystart", int(kNow) + from, times.GetAllocator());
        times.AddMember("unlimitenergyend", int(kNow) + until, times.GetAllocator());
        save().energyTimeDataSync(times);
        return stored();
    };
    // The refill clock is taken, as there was none yet; later calls with -30 don't replace it. The
    // unlimited time ended 10 seconds ago and is ignored.
    EXPECT_EQ(sync(-20, 0, -10), "-20 0 0 0");
    EXPECT_EQ(sync(-30, 0, 100), "-20 0 100 1");
    // Ends before the 100 that is already stored, so it changes nothing.
    EXPECT_EQ(sync(-30, 5, 90), "-20 0 100 1");
    EXPECT_EQ(sync(-30, 3600, 7200), "-20 0 100 1") << "hasn't begun";
    // A reply that is no object is ignored.
    save().energyTimeDataSync(json::Value(rapidjson::kArrayType));
    EXPECT_EQ(stored(), "-20 0 100 1");
}

} // namespace
