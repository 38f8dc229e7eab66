#include <cstdio>

#include <rapidjson/document.h>

#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace {

// Ten days of play with the goods of the development pack, in which the player wins and loses levels,
// is thrown out of the game, logs in, skips a mission and forgets a check-in. What each day ends with was
// worked out on paper from the rules of the game before the days were played for the first time.
//
//  1  check-in Gold=20; mission 105 (two wins) pays Gold=20; the lost level costs one energy
//  2  Goods_2=1; the energy is back; level 4 opens with Gold=50; mission 101 (60 red pieces) pays Gold=15
//  3  Gold=30; killed in level 7: the energy is paid at the next start, and what the missions counted
//     since the map was last open is lost
//  4  Goods_5=1; energy back; 105 pays Gold=20, 202 (12 stars) Goods_5=1+Gold=20
//  5  half an hour of free play, so three lost levels cost nothing; level 11 opens with Gold=30+Goods_5=1;
//     the server confirms all changes
//  6  Goods_3=1; the server says Gold=500 and level 14 with two stars: 11 to 13 count as won
//  7  Gold=80+Goods_1=1 ends the week; 204 is skipped for 20, which the server takes from the 500 that it
//     knows of; 101 pays Gold=15
//  8  the second set begins with Gold=25; two lost levels cost two energy
//  9  no check-in; both energy back; 105 pays Gold=20
// 10  the run is broken: Gold=25 again; level 20 opens with Gold=30+Goods_2=1; 202 pays Goods_5=1+Gold=20,
//     301 (15 wins) Gold=100
constexpr char kExpected[] =
    "day 1: gold 340, energy 4, set 1 day 1, 101[1=0] 202[24=5] 301[23=2], stars 5, pending 3\n"
    "day 2: gold 405, energy 5, set 1 day 2, 105[23=0] 202[24=11] 301[23=5], stars 11, pending 7\n"
    "day 3: gold 435, energy 4, set 1 day 3, 105[23=0] 202[24=11] 301[23=5], stars 14, pending 9\n"
    "day 4: gold 475, energy 5, set 1 day 4, 101[1=0] 204[18=0] 301[23=8], stars 22, pending 14\n"
    "day 5: gold 505, energy 5 free, set 1 day 5, 101[1=20] 204[18=0] 301[23=9], stars 25, pending 0\n"
    "day 6: gold 500, energy 5, set 1 day 6, 101[1=40] 204[18=0] 301[23=10], stars 37, pending 1\n"
    "day 7: gold 575, energy 5, set 1 day 7, 105[23=0] 202[24=2] 301[23=11], stars 39, pending 4\n"
    "day 8: gold 600, energy 3, set 2 day 1, 105[23=0] 202[24=2] 301[23=11], stars 39, pending 7\n"
    "day 9: gold 620, energy 5, set 2 day 1 open, 101[1=0] 202[24=6] 301[23=13], stars 43, pending 9\n"
    "day 10: gold 795, energy 5, set 2 day 1, 101[1=40] 204[18=0] 302[24=0], stars 49, pending 15\n";

enum MissionKind { RedPieces = 1, Wins = 23, Stars = 24 };

class TenDaysTest : public SaveTest {
protected:
    // Two missions of each difficulty, the second ones from level 2 on, leave nothing to chance.
    static void offerSixMissions() {
        for (int id = 101; id < 400; ++id) {
            if (MissionConfigData* mission = game().getFixedIdMission(id)) mission->unlockLevel = 9999;
        }
        for (const int id : {105, 202, 301})
            game().getFixedIdMission(id)->unlockLevel = 1;
        for (const int id : {101, 204, 302})
            game().getFixedIdMission(id)->unlockLevel = 2;
    }

    static void win(int level, int stars) {
        ASSERT_TRUE(save().consumeEnergy());
        engine::Clock::pass(180);
        save().deleteConsumeEnergy();
        int losses;
        save().completeStage(level, 1000 * stars, stars, losses);
        save().completeMission(RedPieces, 20);
        save().completeMission(Wins, 1);
        save().completeMission(Stars, stars);
    }
    static void lose(int level) {
        ASSERT_TRUE(save().consumeEnergy());
        engine::Clock::pass(180);
        save().handleConsumeEnergy();
        save().loseStage(level);
    }
    static void openMap() {
        save().saveMissionDataInDB();
        while (save().checMissionkExistReceive()) {
            const auto missions = save().getMissionList();
            for (const MissionData& mission : missions)
                save().claimMissionAward(mission.missionid);
        }
    }
    static void login(const char* levels, int gold) {
        rapidjson::Document reply;
        reply.Parse(levels);
        save().levelDataSync(reply);
        save().goodsDataSyncWithGold(gold);
    }
    static void serverConfirmsChanges() {
        std::vector<int64_t> times;
        save().getSqliteDataSave()->execSQL("SELECT timeid FROM goodschangerecord", {},
                                            [&](const Common::Row& row) { times.push_back(row.num64(0)); });
        save().deleteGoodsChangeRecord(times);
    }

    static void playDay(int day) {
        switch (day) {
        case 1:
            win(1, 3), win(2, 2), lose(3);
            break;
        case 2:
            win(3, 1), win(4, 3), win(5, 2);
            break;
        case 3:
            win(6, 3);
            ASSERT_TRUE(save().consumeEnergy());
            engine::Clock::pass(600);
            restart();
            break;
        case 4:
            win(7, 2), win(8, 3), win(9, 3);
            break;
        case 5:
            lose(10), lose(10), lose(10), win(10, 3);
            serverConfirmsChanges();
            break;
        case 6:
            login("[[10, 1, 1], [14, 5000, 2]]", 500);
            win(14, 3);
            break;
        case 7:
            save().skipMission(204);
            save().goodsDataSyncWithGold(500 - game().getFixedMissionSkipGold(204, 1));
            win(15, 2);
            break;
        case 8:
            lose(16), lose(16);
            break;
        case 9:
            win(16, 3), win(17, 1);
            break;
        case 10:
            win(18, 3), win(19, 3);
            break;
        }
    }

    static std::string state(int day) {
        std::string line = "day " + std::to_string(day) + ": gold " + std::to_string(save().getPlayerGold()) +
                           ", energy " + std::to_string(save().getPlayerEnergy()) +
                           (save().checkEnergyUnLimit() ? " free" : "");
        bool open;
        int checkInDay, set;
        save().getCheckInData(open, checkInDay, set);
        line +=
            ", set " + std::to_string(set) + " day " + std::to_string(checkInDay) + (open ? " open," : ",");
        for (const MissionData& mission : save().getMissionList())
            line += " " + std::to_string(mission.missionid) + "[" + mission.progress + "]";
        return line + ", stars " + std::to_string(save().getTotalStar()) + ", pending " +
               text("SELECT count(*) FROM goodschangerecord") + "\n";
    }

    std::string playTenDays() {
        constexpr int kForgotten = 9;
        install();
        game().loadData();
        offerSixMissions();

        std::string days;
        for (int day = 1; day <= 10; ++day) {
            engine::Clock::freeze(((kNow + (day - 1) * 86400) + 10 * 3600) * 1000);
            restart();
            openMap();
            if (day != kForgotten) save().playerCheckIn();
            playDay(day);
            openMap();
            restart(); // what counts is what the next start finds
            days += state(day);
        }
        return days;
    }
};

TEST_F(TenDaysTest, endAsWorkedOutOnPaper) {
    const std::string days = playTenDays();
    std::fputs(days.c_str(), stdout);
    EXPECT_EQ(days, kExpected);
    EXPECT_EQ(playTenDays(), days);
}

} // namespace
