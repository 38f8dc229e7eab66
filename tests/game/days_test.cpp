#include "base/clock.h"
#include "core/time/Days.h"
#include "events/Announcements.h"
#include "gamedata/AppRecords.h"
#include "net/RequestKinds.h"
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

constexpr std::pair<const char*, PopupLayerEnum> kOffers[] = {
    {"festival_discount", PopupLayerEnum_ActFestivalDiscount},
    {"eighth_offer", PopupLayerEnum_ActEight},
    {"common_discount", PopupLayerEnum_ActEasterSale},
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
        run(90);
    }
}

TEST_F(DaysTest, OffersAreAnnouncedOnceOnEachOfTheirDays) {
    for (const auto& [event, popup] : kOffers)
        server().calendar().followPlan(event);
    startOnTheMap();
    save().setPlayerProfile("Ann", "head_icon_2.png");
    DataNoobPurchaseGift.gift_enable = 0;
    for (int day = 1; day <= 21; ++day) {
        SCOPED_TRACE(day);
        save().playerCheckIn();
        DailyWheel::recordPostLayer();
        opened();
        Types due;
        for (const auto& [event, popup] : kOffers)
            if (runs(event)) due.push_back(popup);
        for (size_t arrivals = 0; arrivals <= due.size(); ++arrivals) {
            PopupLayerManager::getInstance()->tryShowPopupLayerAtStageScene(false);
            closePopups();
        }
        EXPECT_EQ(opened(), due);
        sleepUntil(6 * dk::one_hour_second);
        run(5);
    }
}

TEST_F(DaysTest, WhatAStartAsksForOnceIsAskedForEachDay) {
    start({.level = 60});
    open(PopupLayerEnum_WorldRank, 3);
    for (int day = 1; day <= 2; ++day) {
        server().forgetHeard();
        server().offer("app")["version_check"] = {{"status", day % 2}, {"update_image_id", "7"}};
        sleepUntil(6 * dk::one_hour_second);
        run(70);
        for (const RequestNetEnum kind : {RequestNet_GetIAPItemData, RequestNet_VersionUpdateCheck,
                                          RequestNet_ForceUpdateCheck, RequestNet_WorldRank})
            EXPECT_EQ(server().heard(kind).size(), 1u) << kind;
        EXPECT_EQ(DataVersionUpdate.status, day % 2);
        EXPECT_TRUE(WorldRank::isAnswered(WorldRank::WorldLevel) && !shows("TAG_SP_LOADING"));
    }
}

} // namespace
