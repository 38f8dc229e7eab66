#include <climits>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/ServerClock.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace {

// Missions, the daily check-in and the counters of the day.
class MissionsAndDaysTest : public SaveTest, public dk::MessageObserver {
protected:
    MissionsAndDaysTest() {
        game().loadData();
        dk::MessageCenter::getInstance()->addObserver(this, "");
    }
    ~MissionsAndDaysTest() override { dk::MessageCenter::getInstance()->removeObserver(this); }
    void handleMessage(std::string name, dk::MessageBase*) override { updates += name == Msg_UpdateMission; }

    static void hold(int missionid, const std::string& progress) { // in place of the second one
        save().execSQL("UPDATE mission SET missionid = ?, progress = ? WHERE rowid = 2",
                       {missionid, progress});
        restart();
    }
    static void setTime(int day, int hour, int minute = 0) { // of January 2025
        engine::Clock::freeze((kNow + ((day - 1) * 24 + hour) * 3600 + minute * 60) * 1000);
    }
    static std::string checkInState() {
        bool open;
        int day, set;
        save().getCheckInData(open, day, set);
        return (open ? "open " : "done ") + std::to_string(set) + "/" + std::to_string(day);
    }

    int updates = 0;
};

TEST_F(MissionsAndDaysTest, holdsAMissionOfEachDifficulty) {
    start();
    EXPECT_EQ(updates, 1);
    ASSERT_EQ(save().getMissionList().size(), 3u);
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(game().getFixedIdMission(save().getMissionList()[i].missionid)->difficulty, i + 1);

    const MissionData first = save().getMissionList()[0];
    save().skipMission(first.missionid);
    save().skipMission(save().getMissionList()[0].missionid);
    save().skipMission(9999);
    EXPECT_EQ(updates, 4);
    restart();
    EXPECT_EQ(updates, 4);
    EXPECT_EQ(save().getMissionList()[0].skiptimes, 2);
    EXPECT_EQ(game().getFixedIdMission(save().getMissionList()[0].missionid)->difficulty, 1);
}

TEST_F(MissionsAndDaysTest, countsAndReplacesMissions) {
    start();
    hold(201, "2=150+3=140"); // wants 150 of each
    EXPECT_FALSE(save().checMissionkExistReceive());
    save().claimMissionAward(201);
    ASSERT_TRUE(save().getFixedIDMission(201));

    save().completeMission(3, 12);
    EXPECT_TRUE(save().checMissionkExistReceive());
    restart(); // the counts wait for the map
    EXPECT_FALSE(save().checMissionkExistReceive());
    save().completeMission(3, 12);
    save().saveMissionDataInDB();
    restart();
    EXPECT_EQ(save().getFixedIDMission(201)->progress, "2=150+3=152");

    save().claimMissionAward(201);
    EXPECT_FALSE(save().getFixedIDMission(201));
    const MissionData& next = save().getMissionList()[1];
    EXPECT_EQ(game().getFixedIdMission(next.missionid)->difficulty, 2);
    EXPECT_EQ(next.parts.at(0).second, 0);
}

TEST_F(MissionsAndDaysTest, copesWithAChangedMissionTable) {
    start();
    hold(201, "3=200+7=5+8=1+9=1"); // another version asked for four kinds
    EXPECT_FALSE(save().checMissionkExistReceive());
    EXPECT_EQ(save().getFixedIDMission(201)->parts, (std::vector<std::pair<int, int>>{{2, 0}, {3, 200}}));

    hold(9999, "1=1"); // and knew a mission that is gone
    EXPECT_FALSE(save().checMissionkExistReceive());
    save().claimMissionAward(9999);
    save().skipMission(9999);
    EXPECT_EQ(game().getFixedIdMission(save().getMissionList()[1].missionid)->difficulty, 2);
}

TEST_F(MissionsAndDaysTest, opensTheCheckInByItsBorders) {
    start();
    EXPECT_EQ(checkInState(), "open 1/0");
    struct {
        int resetHour, lastDay, lastHour; // the check-in before
        int set, count;
        int day, hour;
        const char* state;
    } const cases[] = {
        {5, 10, 10, 1, 3, 11, 4, "done 1/3"}, // the day goes on until five
        {5, 10, 10, 1, 3, 11, 5, "open 1/3"},  {5, 10, 4, 1, 3, 10, 5, "open 1/3"},
        {0, 10, 10, 2, 3, 12, 12, "open 2/0"}, // a day was left out
        {0, 10, 0, 2, 3, 11, 0, "open 2/0"},   // exactly at the border counts as left out
        {0, 10, 1, 2, 7, 10, 23, "done 2/7"},  {0, 10, 1, 2, 7, 11, 0, "open 3/0"}, // the week is full
        {0, 10, 1, 3, 7, 11, 0, "open 1/0"},                                        // and so are the sets
        {0, 10, 1, 1, 9, 11, 0, "open 1/2"}, // older versions counted on
    };
    for (const auto& [resetHour, lastDay, lastHour, set, count, day, hour, state] : cases) {
        game().getCommonConfigData()->resetHour = resetHour;
        setTime(lastDay, lastHour);
        save().getPlayerInfo().lastcheckintime = int(engine::Clock::now());
        save().getPlayerInfo().checkintype = set;
        save().getPlayerInfo().checkindays = count;
        setTime(day, hour);
        EXPECT_EQ(checkInState(), state);
        EXPECT_EQ(checkInState(), state) << "reading must not change it";
    }
}

// Central Europe in 2025: 30 March had 23 hours, 26 October 25.
TEST_F(MissionsAndDaysTest, aDayOfTheCheckInMayHave23Or25Hours) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    start();
    const auto secondOf = [](int month, int day, int hour, int minute) {
        tm date{.tm_min = minute, .tm_hour = hour, .tm_mday = day, .tm_mon = month - 1, .tm_year = 125};
        date.tm_isdst = -1;
        return mktime(&date);
    };
    const struct {
        int month, lastDay, lastHour, day;
        const char* state;
    } cases[] = {
        {10, 26, 0, 27, "open 1/3"}, {10, 26, 23, 27, "open 1/3"}, {10, 25, 23, 27, "open 1/0"},
        {3, 30, 0, 31, "open 1/3"},  {3, 30, 23, 31, "open 1/3"},  {3, 29, 23, 31, "open 1/0"},
    };
    for (const auto& [month, lastDay, lastHour, day, state] : cases) {
        SCOPED_TRACE(std::to_string(month) + "/" + std::to_string(lastDay));
        save().getPlayerInfo().lastcheckintime = int(secondOf(month, lastDay, lastHour, 30));
        save().getPlayerInfo().checkindays = 3;
        engine::Clock::freeze(secondOf(month, day, 12, 0) * 1000);
        EXPECT_EQ(checkInState(), state);
    }
}

TEST_F(MissionsAndDaysTest, walksThroughTheSets) {
    start();
    for (int day = 1; day <= 22; ++day) {
        setTime(day, 12);
        restart();
        EXPECT_TRUE(save().getCheckInEnable());
        EXPECT_EQ(save().playerCheckIn(), (day - 1) % 7 + 1);
        EXPECT_EQ(save().playerCheckIn(), -1);
        EXPECT_EQ(save().getPlayerInfo().checkintype, day == 22 ? 1 : (day - 1) / 7 + 1);
    }
}

// As after an empty battery. Until the server tells the time, nobody knows which date is wrong.
TEST_F(MissionsAndDaysTest, anOldDateNeitherRepeatsNorEndsTheCheckIns) {
    start();
    for (int day = 10; day <= 12; ++day) {
        setTime(day, 12);
        save().playerCheckIn();
    }
    const int64_t now = engine::Clock::now();
    setTime(-3000, 12);
    restart();
    EXPECT_EQ(checkInState(), "done 1/3");
    dk::hearServerClock(now);
    EXPECT_EQ(checkInState(), "done 1/3");
    engine::Clock::shiftRun(86400);
    EXPECT_EQ(checkInState(), "open 1/3");
    EXPECT_EQ(save().playerCheckIn(), 4);

    setTime(13, 20);
    restart();
    EXPECT_EQ(checkInState(), "done 1/4");
    save().getPlayerInfo().lastcheckintime = INT_MAX; // the date was wrong then
    EXPECT_EQ(checkInState(), "done 1/4");
    engine::Clock::shiftRun(86400);
    EXPECT_EQ(checkInState(), "open 1/4");
}

TEST_F(MissionsAndDaysTest, countsDaysAndVideos) {
    setTime(1, 23, 59);
    start();
    EXPECT_EQ(Days_PlayGame, 1);
    EXPECT_EQ(save().getWatchAwardVideoCountToday(), 0);
    save().increaseWatchAwardVideoCountToday(1);
    save().increaseWatchAwardVideoCountToday(2);
    EXPECT_EQ(save().getWatchAwardVideoCountToday(), 3);

    setTime(2, 0, 1);
    restart();
    EXPECT_EQ(Days_PlayGame, 2);
    EXPECT_EQ(save().getWatchAwardVideoCountToday(), 0);
    engine::Clock::freeze((kNow - 86400) * 1000);
    restart();
    EXPECT_EQ(Days_PlayGame, 1);
}

} // namespace
