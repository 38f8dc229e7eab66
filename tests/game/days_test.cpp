#include "base/clock.h"
#include "core/time/Days.h"
#include "gamedata/AppRecords.h"
#include "net/RequestKinds.h"
#include "platform/DesktopJava.h"
#include "social/WorldRank.h"
#include "tests/map/blank_popups.h"

// Phones keep the game running for weeks. Here nobody closes it while the server's events come and go.

namespace {

// The race is left out: it begins with a story.
constexpr std::pair<const char*, const char*> kButtons[] = {
    {"balloon", "m_btnLuckyBalloon"},
    {"collected_lines", "m_btnCollectedLine"},
    {"common_discount", "m_btnDiscountEaster"},
    {"cooking", "m_btnCooking"},
    {"cup", "m_btnSorbelCup"},
    {"daily_challenge", "btnDailyStage"},
    {"daily_prepaid", "btnLimitTimeBuy"},
    {"dailytasks", "m_btnDailyTasks"},
    {"eighth_offer", "m_btnDiscountActEight"},
    {"flipped_gifts", "m_btnFlippedGifts"},
    {"halloween_discount", "m_btnDiscountHallowen"},
    {"jigsaw", "m_btnJigsaw"},
    {"nine", "m_btnStageActNine"},
    {"pass", "m_btnSorbelPass"},
    {"pieces", "m_btnCollectPiece"},
    {"piggybank", "m_btnPiggyBank"},
    {"randgift", "m_btnRandGift"},
    {"redeem_lines", "m_btnRedeemWithCL"},
    {"treasure", "m_btnEndlessTreasure"},
};

class DaysTest : public BlankPopupsTest {
protected:
    bool runs(const char* event) { return server().event(event).cycle().running; }
    void startOnTheMap() {
        start({.level = 60});
        useBlankPopups();
        toMap();
        closePopups();
    }
    // In the background, until so many seconds after the next midnight, or before it.
    void sleepUntil(int second) {
        kit().app().goToBackground();
        engine::Clock::pass(server().calendar().secondsToMidnight() + second);
        kit().app().comeToForeground();
    }
    std::string wrongButtons() {
        std::string names;
        for (const auto& [event, button] : kButtons)
            if (shows(button) != runs(event))
                names += std::string(runs(event) ? "no " : "still ") + button + " ";
        return names;
    }
};

TEST_F(DaysTest, EachHasItsButtonsAndItsCheckInWhetherTheGameIsOpenAtMidnightOrNot) {
    for (const std::string& event : server().eventNames())
        server().calendar().followPlan(event);
    startOnTheMap();
    for (int day = 1; day <= 15; ++day) {
        SCOPED_TRACE(day);
        EXPECT_EQ(wrongButtons(), "");
        EXPECT_GT(save().playerCheckIn(), 0);
        EXPECT_FALSE(save().getCheckInEnable());
        sleepUntil(day % 2 ? -3 : 6 * dk::one_hour_second);
        run(20);
        EXPECT_EQ(shows("btnDailyStage"), runs("daily_challenge"));
        run(70); // the cup's list is asked for once a minute
    }
}

TEST_F(DaysTest, ListsAreAskedForEachDayOnceThereIsANetwork) {
    const auto expectAsked = [this](size_t times) {
        for (const RequestNetEnum kind :
             {RequestNet_GetIAPItemData, RequestNet_VersionUpdateCheck, RequestNet_WorldRank})
            EXPECT_EQ(server().heard(kind).size(), times) << kind;
        EXPECT_TRUE(WorldRank::isAnswered(WorldRank::WorldLevel) && !shows("TAG_SP_LOADING"));
    };
    start({.level = 60});
    open(PopupLayerEnum_WorldRank, 3);
    for (int day = 1; day <= 2; ++day) {
        SCOPED_TRACE(day);
        server().forgetHeard();
        server().offer("app")["version_check"] = {{"status", day % 2}, {"update_image_id", "7"}};
        DesktopJava::setNetwork(false);
        sleepUntil(6 * dk::one_hour_second);
        run(70);
        expectAsked(0);
        DesktopJava::setNetwork(true);
        run(70);
        expectAsked(1);
        EXPECT_EQ(DataVersionUpdate.status, day % 2);
    }
}

} // namespace
