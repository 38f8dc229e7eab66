// The side buttons: how each looks, when it shows and what a tap on it does.

#include "ads/AdsControler.h"
#include "ads/AdsItemFreeGift.h"
#include "core/PopupLayerEnum.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "map/overlay/ButtonFaces.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "social/WorldRank.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/SorbelSubscribeManager.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/FullStorage.h"

using namespace overlay;

namespace {

using Balloon = UserDataActivityLuckyBalloon;
using Chase = UserDataActivityChase;
using Cooking = UserDataActivityCooking;
using Cup = UserDataActivitySorbelCup;
using Jigsaw = UserDataActivityJigsaw;
using Nine = UserDataActivityNine;
using Pass = UserDataActivitySorbelPass;
using Pig = UserDataActivityPiggyBank;
using RandGift = UserDataActivityRandGift;
using Tasks = UserDataActivityDailyTasks;
using Treasure = UserDataActivityEndlessTreasure;

constexpr int kTwoDays = 2 * dk::one_day_second;
// The tips' places are shares of the button's size, while clocks and titles are placed in points.
constexpr Vec2 kHighTip{0.8f, 0.8f}, kLowTip{0.8f, 0.7f}, kClockPlace{108, 30}, kTitlePlace{110, 36};
// It names no function for the time left, because the updates of the rows that use it show the
// time themselves.
constexpr SideButtonRow::Clock kNarrowClock{.at{90, 30}, .scale = 0.35f}; // a week's hours, short plate
constexpr ui::TextStyle kSmallTitle = kTitleStyle.sized(30);
// Shared by the three sale rows for event eight, Easter and Halloween, so a change here moves the
// title on all of them.
constexpr SideButtonRow::Title kSale{
    "stageselect_sale", {110, 95}, kTitleStyle.in(Font_TTF_FZCY).outlined(0x6A0509FF, 3), -16};

// The record is a template argument, so each use is a plain function that a row can store, and the
// countdown is read afresh at each call. It fits only records whose field is called `countdown`;
// rows with another field bring a lambda of their own.
template <auto& Record>
int timeLeft() {
    return secondsLeft(Record.countdown);
}

// ask<Jigsaw, &Jigsaw::checkShowIcon> puts that question to the event.
template <class Event, auto Question>
bool ask() {
    // The instance is fetched at each call, so building the table does not touch the events. The
    // question has to be a member function without arguments; static ones such as
    // Cooking::checkShowIcon go into a row directly.
    return (Event::getInstance()->*Question)();
}

// Both values are template arguments, which makes each pair a function without captures that can
// serve as a row's tap.
template <PopupLayerEnum Popup, GA_Type_Enum Event>
void showAndReport() {
    showOnMap(Popup);
    GameAnalyticsManager::getInstance()->gaCommonEvent(Event);
}

const SGameSwitchData& switches() {
    return CDataSave::getInstance()->getGameSwitchData();
}

bool videoWaits(AdsControler::AdType type) {
    return AdsControler::getInstance()->checkEnableShowAd(type);
}

// ---- When a button shows

bool isCollectPieceDue() {
    // The level limit is inclusive: with a limit of 30, the button may show as soon as level 30 is
    // unlocked. Time alone is not enough, nor is the level once the countdown has run out.
    const auto& event = DataActivityCollectPiece;
    return secondsLeft(event.countdownId) > 0 &&
           CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= event.limitStageLevel;
}

// Everything but these two statuses keeps the button, so it stays while results are worked out and
// while an award waits.
bool isCupDue() {
    const CupStatus status = Cup::getInstance()->getStatus();
    return status != CupStatus_Closed && status != CupStatus_Refused;
}

// ---- When it carries a tip

bool hasVipTip() {
    const auto claimable = [](ESubscribeId id) {
        return CSorbelSubscribeManager::getInstance()->getState(id) == SubscribeState_Claimable;
    };
    // One claimable subscription out of the two is enough.
    return claimable(SubscribeId_1) || claimable(SubscribeId_2);
}

bool hasVideoGiftTip() {
    // The tip promises a video that can be watched now: it stays away while the gift's layer is
    // open, after the gift is claimed, and when neither the energy nor the gold video is ready.
    const AdsItemFreeGift& gift = *AdsItemFreeGift::getInstance();
    return !gift.isShowLayer() && !gift.isGiftClaimed() &&
           (videoWaits(AdsControler::FreeEnergy) || videoWaits(AdsControler::FreeGold));
}

// All three have to hold: the popup is still news today, the event has something to tell, and a
// video is ready.
bool hasRandGiftTip() {
    return Today::isNews(PopupLayerEnum_ActRankGift) && RandGift::getInstance()->checkTipInfo() &&
           videoWaits(AdsControler::RandGift);
}

// Only the last gift that the player has reached counts.
bool hasCollectPieceTip() {
    // The targets must rise with their index, because the search runs from the last one down and
    // stops at the first that is reached. With targets 10, 20 and 30 and a count of 25, the gift
    // at index 1 decides alone, whatever became of index 0. The index is signed so that an empty
    // list starts at -1 and skips the loop; that, like a count below 10, ends with no tip.
    const auto& event = DataActivityCollectPiece;
    for (int index = int(event.giftTargets.size()) - 1; index >= 0; --index)
        if (event.collectCount >= event.giftTargets[index])
            return !UserDataActivityCollectPiece::getInstance()->checkClaimed(index);
    return false;
}

// Either waiting popup, for a rank award or for a greeting, raises the tip.
bool hasCupTip() {
    return Cup::getInstance()->checkPostRankAwardLayer() || Cup::getInstance()->checkPostGreetLayer();
}

// ---- Taps that do more than open one popup

void onClickBtnSorbelPass() {
    // The status is asked at the tap, since it may have changed after the button was last updated.
    // Joining and collecting what is left both go through the post popup.
    switch (Pass::getInstance()->getStatus()) {
    // The row hides the button in this status, so a tap that still arrives does nothing.
    case PassStatus_None:
        return;
    case PassStatus_CanJoin:
    case PassStatus_CanJoinFirstTime:
    case PassStatus_GoldBoxLeft:
    case PassStatus_AwardsLeft:
        return showOnMap(PopupLayerEnum_ActSorbelPassPost);
    // What remains, PassStatus_Full among it, belongs to a pass that has been joined.
    default:
        return showOnMap(PopupLayerEnum_ActSorbelPassMain);
    }
}

void onClickDailyStage() {
    // The introduction takes up the tap, and the daily stage is entered only by one that finds no
    // introduction due.
    if (DailyChallenge::checkIntroduction()) return showOnMap(PopupLayerEnum_DescribeDailyStage);
    CSceneStage::getInstance()->switchEnterDailyStageLayer();
}

void onClickBtnMoment() {
    const UserDataActivityMoment& coins = *UserDataActivityMoment::getInstance();
    // The lock is checked before the agreement, so a player below the level gets a tip that names
    // the level needed and is not asked to consent to anything.
    if (coins.checkLock())
        AutoRemoveTipsLayer::show(ui::translated("moment_level", DataActivityMoment.openLevel), 45, 1);
    else
        showOnMap(coins.checkConsentAgreement() ? PopupLayerEnum_ActMoment
                                                : PopupLayerEnum_ActMomentAgreement);
}

void onClickStageActNine() {
    // A waiting post popup comes before the garden, and this tap then does not switch layers.
    if (Nine::getInstance()->checkPostLayer()) return showOnMap(PopupLayerEnum_ActNinePost);
    CSceneStage::getInstance()->switchEnterStageActNineLayer();
}

void onClickCollectedLine() {
    const StrDataCollected& contest = DataCollectedLine;
    // The order of the tests matters. A value of 1 in attendingAward leads to the ranking whatever
    // the count is. Below the attendance target the popup describes the contest, and from the
    // target on it brings the award, which is held back while there is no room to save it.
    if (contest.attendingAward == 1)
        showOnMap(PopupLayerEnum_ActCLRank);
    else if (contest.count < LineContest::kAttendanceTarget)
        showOnMap(PopupLayerEnum_ActCLDescribe);
    else if (ui::hasRoomToSave(CSceneStage::getInstance())) // it opens with an award
        showOnMap(PopupLayerEnum_ActCLAttendingAward);
}

void onClickBtnVersionUpdate() {
    // The row's tip asks whether this popup is still news, so recording it here is what takes the
    // tip away.
    Today::recordNews(PopupLayerEnum_VersionUpdate);
    showOnMap(PopupLayerEnum_VersionUpdate);
}

void onClickBtnSorbelCup() {
    // The same question as the row's `due`, asked again because the cup may have closed between
    // the last update and the tap.
    if (!isCupDue()) return;
    const bool joined = Cup::getInstance()->getStatus() != CupStatus_CanJoin;
    showOnMap(joined ? PopupLayerEnum_ActSorbelCupMain : PopupLayerEnum_ActSorbelCupPost);
}

void onClickBtnLuckyBalloon() {
    // Set before the popup opens, so that the popup already finds it when it is built.
    DataActivityLuckyBalloon.opened_from_map = true;
    showOnMap(PopupLayerEnum_ActLuckyBalloon);
}

void onClickBtnCooking() {
    // The post popup, while one is due, stands in for the main one; the jigsaw's tap follows the
    // same rule.
    showOnMap(Cooking::checkPostLayer() ? PopupLayerEnum_ActCookingPost : PopupLayerEnum_ActCookingMain);
}

void onClickBtnJigsaw() {
    showOnMap(Jigsaw::getInstance()->checkPostLayer() ? PopupLayerEnum_ActJigsawPost
                                                      : PopupLayerEnum_ActJigsawMain);
}

void onClickBtnTreasureBox() {
    // Nothing opens here unless the gate is passed.
    if (passEndlessGate()) showOnMap(PopupLayerEnum_ActUnlimiteStar);
}

void onClickBtnNoobGift() {
    // Reported before the popup opens, the other way round from showAndReport.
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ClickNoobGift);
    showOnMap(PopupLayerEnum_NoobGift);
}

} // namespace

// clang-format off
std::span<const SideButtonRow> leftSideButtons() {
    // Built once, at the first call. What is worked out in place, such as the coin button's
    // picture, is then fixed, so whatever changes while the game runs has to be a function: `due`,
    // the time left, a tip's question or `update`. Rows whose own update shows the time, such as
    // cooking and the chase, give their clock a place but no function. The treat gives one, since
    // its update only changes the face. That row must keep the name "Normal", which
    // updateSorbelTreatIcon compares with the face it wants.
    static const SideButtonRow rows[] = {
        {.id = SideButton_SorbelPass, .name = "m_btnSorbelPass", .slotMargin = 20,
         .tip{.due = ask<Pass, &Pass::checkTipInfo>},
         .due = [] { return Pass::getInstance()->getStatus() != PassStatus_None; },
         .tap = onClickBtnSorbelPass, .dress = dressSorbelPass, .update = updateSorbelPass, .onlyOnChapterMap = true},

        {.id = SideButton_DailyStage, .name = "btnDailyStage", .image = "stageselect_icon_btn_dailychallenge.png",
         .title{"game_GRAND", {105, 40}},
         .due = DailyChallenge::checkShowIcon, .tap = onClickDailyStage, .onlyOnChapterMap = true},

        // It never shows, but it is what begins the coin tasks' next cycle while the map is open.
        {.id = 18, .name = "m_btnMoment",
         .image = currentIapChannel() == IapChannel::AppStore ? "stageselect_icon_btn_moment_2.png"
                                                              : "stageselect_icon_btn_moment.png",
         .title{"moment_mt", {100, 36}}, .tip{kHighTip}, .tap = onClickBtnMoment,
         .update = [](SideButton&) { UserDataActivitySorbelCoinTask::getInstance()->monitorStaleData(); }},

        {.id = 23, .name = "m_turnTableButton", .image = "stageselect_icon_btn_turntable.png",
         .tip{kHighTip}, .tap = showAndReport<PopupLayerEnum_TurnTable, GA_SpinEnter>},

        {.id = 24, .name = "m_BtnVip", .image = "stageselect_icon_btn_VIP.png",
         .tip{kHighTip, hasVipTip}, .due = ask<CSorbelSubscribeManager, &CSorbelSubscribeManager::checkShowIcon>,
         .tap = showAndReport<PopupLayerEnum_Vip, GA_BtnMapVip>,
         .dress = [](SideButton& side) { side.tip.named("tipSprite_vip"); }},

        {.id = 22, .name = "m_btnStageActNine", .image = "stageselect_icon_btn_act_nine.png",
         .clock{kClockPlace, timeLeft<DataActivityNine>},
         .due = ask<Nine, &Nine::checkEnable>, .tap = onClickStageActNine, .onlyOnChapterMap = true},

        {.id = 27, .name = "m_btnVideoGetAward", .image = "stageselect_icon_btn_videogetaward.png",
         .title{"currency_free", kTitlePlace}, .tip{kLowTip, hasVideoGiftTip},
         .due = [] { return AdsItemFreeGift::getInstance()->checkActivityEnable(); },
         .popup = PopupLayerEnum_VideoGetAward},

        {.id = 28, .name = "m_btnRandGift", .image = "stageselect_icon_btn_randgift.png",
         .title{"daily_reward2", kTitlePlace}, .tip{kLowTip, hasRandGiftTip},
         .due = ask<RandGift, &RandGift::checkShowIcon>, .popup = PopupLayerEnum_ActRankGift},

        {.id = 44, .name = "m_btnCollectedLine", .image = "stageselect_icon_btn_collectline.png",
         .clock{kClockPlace, timeLeft<DataCollectedLine>}, .tap = onClickCollectedLine, .onlyOnChapterMap = true},

        {.id = 30, .name = "m_btnRedeemWithCL", .image = "stageselect_icon_btn_easter_collect.png",
         .clock{kClockPlace, timeLeft<DataRedeemWithCL>}, .popup = PopupLayerEnum_ActRedeemWithCL,
         .onlyOnChapterMap = true},

        {.id = 31, .name = "Normal", .image = "stageselect_icon_btn_sorbeltreat.png", .slotMargin = 0,
         .clock{{108, 46}, timeLeft<DataSorbelTreat>},
         .due = ask<ActivityManager, &ActivityManager::checkSorbelTreatEnable>,
         .popup = PopupLayerEnum_ActSorbelTreat, .update = updateSorbelTreatIcon, .onlyOnChapterMap = true},

        {.id = 32, .name = "m_btnVersionUpdate", .image = "stageselect_icon_btn_update.png",
         .title{"stageselect_update", kTitlePlace}, .tip{kHighTip, [] { return Today::isNews(PopupLayerEnum_VersionUpdate); }},
         .due = [] { return DataVersionUpdate.status == 1; }, .tap = onClickBtnVersionUpdate},

        {.id = 17, .name = "m_btnCollectPiece", .image = "stageselect_icon_btn_collectpiece.png",
         .clock{{110, 30}, [] { return secondsLeft(DataActivityCollectPiece.countdownId); }},
         .tip{kHighTip, hasCollectPieceTip}, .due = isCollectPieceDue, .popup = PopupLayerEnum_ActCollectPiece,
         .onlyOnChapterMap = true},

        {.id = SideButton_SorbelCup, .name = "m_btnSorbelCup", .slotMargin = 0,
         .tip{.due = hasCupTip}, .due = isCupDue,
         .tap = onClickBtnSorbelCup, .dress = dressSorbelCup, .update = updateSorbelCup},

        {.id = 20, .name = "m_btnLuckyBalloon", .image = "stageselect_icon_btn_luckyballoon.png", .slotMargin = 0,
         .title{"lucky_icon", {110, 82}}, .clock{kClockPlace, timeLeft<DataActivityLuckyBalloon>},
         .due = ask<Balloon, &Balloon::checkShowIcon>, .tap = onClickBtnLuckyBalloon, .onlyOnChapterMap = true},

        {.id = SideButton_Cooking, .name = "m_btnCooking", .image = "stageselect_icon_btn_cooking.png",
         .slotMargin = 20, .clock = kNarrowClock, .tip{kLowTip, ask<Cooking, &Cooking::checkTipInfo>},
         .due = Cooking::checkShowIcon, .tap = onClickBtnCooking, .update = updateCooking, .onlyOnChapterMap = true},

        {.id = SideButton_Jigsaw, .name = "m_btnJigsaw", .image = "stageselect_icon_btn_jigsaw.png",
         .slotMargin = 20, .clock = kNarrowClock, .tip{kLowTip, ask<Jigsaw, &Jigsaw::checkTipInfo>},
         .due = ask<Jigsaw, &Jigsaw::checkShowIcon>, .tap = onClickBtnJigsaw, .update = updateJigsaw,
         .onlyOnChapterMap = true},

        {.id = 40, .name = "m_btnChase", .image = "stageselect_icon_btn_chase.png",
         .slotMargin = 20, .clock{{110, 30}}, .tip{kLowTip, ask<Chase, &Chase::checkTipInfo>},
         .due = ask<Chase, &Chase::checkShowIcon>, .popup = PopupLayerEnum_ActChaseMain, .update = updateChase,
         .onlyOnChapterMap = true},

        {.id = 41, .name = "m_btnEndlessTreasure", .image = "stageselect_icon_btn_endless_treasure.png",
         .slotMargin = 20, .clock{{110, 30}}, .tip{kLowTip, ask<Treasure, &Treasure::checkTipInfo>},
         .due = ask<Treasure, &Treasure::checkShowIcon>, .popup = PopupLayerEnum_ActEndlessTreasure,
         .dress = dressEndlessTreasure, .update = updateEndlessTreasure},
    };
    // The rows are static, so the span stays valid after the return, as do references to single
    // rows.
    return rows;
}

// The counterpart of leftSideButtons, with the same kind of rows and the same rule that changing
// values go in as functions.
std::span<const SideButtonRow> rightSideButtons() {
    // Ids, not names, tell the buttons apart: the festival sale here is called "Normal" just like
    // the treat in the other table. A row opens its one popup through `popup`, and uses `tap`
    // where a gate, a choice or a report comes first. The limited offer and Black Friday read
    // their countdowns from the switch data, so they need lambdas instead of timeLeft. The
    // beginner's gift asks for both its flag and time left, so a running countdown alone does not
    // show it. The piggy bank leaves its amount to dressPiggyBank and updatePiggyBank, which share
    // the label's name.
    static const SideButtonRow rows[] = {
        {.id = SideButton_TreasureBox, .name = "m_btnTreasureBox", .image = "stageselect_icon_btn_treasurebox.png",
         .slotMargin = 10,
         .due = ask<UserDataActivityUnlimitModel, &UserDataActivityUnlimitModel::checkOpenUnlimitModel>,
         .tap = onClickBtnTreasureBox, .onlyOnChapterMap = true},

        {.id = 34, .name = "m_btnDailyTasks", .image = "stageselect_icon_btn_dailytasks.png",
         .title{"everyday_tasks", {105, 38}}, .tip{kHighTip, ask<Tasks, &Tasks::checkTipInfo>},
         .due = ask<Tasks, &Tasks::checkShowIcon>, .popup = PopupLayerEnum_ActDailyTasks, .onlyOnChapterMap = true},

        {.id = 25, .name = "m_BtnRank", .image = "stageselect_icon_btn_worldrank.png",
         .title{"top_players_Title", kTitlePlace, kSmallTitle},
         .due = WorldRank::checkShowBtn, .popup = PopupLayerEnum_WorldRank},

        {.id = SideButton_Mission, .name = "m_btnMission", .image = "stageselect_icon_btn_task.png",
         .tip{kHighTip}, .popup = PopupLayerEnum_Mission},

        {.id = 2, .name = "m_btnActivityCenter", .image = "stageselect_icon_btn_activitycenter.png",
         .title{"title_activitycenter", kTitlePlace, kSmallTitle}, .tip{kHighTip, ActivityCenter::ckeckShowTip},
         .due = [] { return true; }, .popup = PopupLayerEnum_ActivityCenter},

        {.id = 7, .name = "m_btnMapSelect", .image = "stageselect_icon_btn_mapSelect.png",
         .title{"stageselect_mapSelect", kTitlePlace}, .popup = PopupLayerEnum_MapSelect, .onlyOnChapterMap = true},

        {.id = 8, .name = "btnShare", .image = "stageselect_icon_btn_share_avatarframe.png",
         .title{"popup_award_share", {110, 34}}, .dress = dressShare},

        {.id = 9, .name = "btnLimitTimeBuy", .image = "stageselect_icon_btn_timetobuy.png", .slotMargin = 0,
         .title{"stageselect_timetobuy", {110, 82}},
         .clock{kClockPlace, [] { return secondsLeft(switches().limitTimeIapRecoverId); }},
         .tap = showAndReport<PopupLayerEnum_LimitTimeIap, GA_Btn_MapActivity_1>},

        {.id = 10, .name = "m_balckFridayButton", .image = "stageselect_icon_btn_timetobuy.png",
         .clock{kClockPlace, [] { return secondsLeft(switches().iapActivity3RecoverId); }, kTwoDays, 0.35f},
         .popup = PopupLayerEnum_BlackFriday},

        {.id = 11, .name = "Normal", .image = "stageselect_icon_btn_sale_christmas.png", .slotMargin = 0,
         .title{"stageselect_sale", {110, 82}, kTitleStyle.in(Font_TTF_FZCY), 0, "labFestivalDiscount"},
         .clock{kClockPlace, timeLeft<DataFestivalDiscount>}, .popup = PopupLayerEnum_ActFestivalDiscount},

        {.id = 13, .name = "m_btnDiscountActEight", .image = "stageselect_icon_btn_sale.png", .title = kSale,
         .clock{kClockPlace, timeLeft<DataActitvityEight>}, .popup = PopupLayerEnum_ActEight},

        {.id = 12, .name = "m_btnDiscountEaster", .image = "stageselect_icon_btn_sale.png", .title = kSale,
         .clock{kClockPlace, timeLeft<DataDiscountCommon>}, .popup = PopupLayerEnum_ActEasterSale},

        {.id = 14, .name = "m_btnDiscountHallowen", .image = "stageselect_icon_btn_sale.png", .title = kSale,
         .clock{kClockPlace, timeLeft<DataDiscountHalloween>}, .popup = PopupLayerEnum_DiscountHallowen},

        {.id = 15, .name = "m_btnNoobGift", .image = "stageselect_icon_btn_noobgift.png", .slotMargin = 0,
         .title{"stageselect_noobgift", {110, 82}}, .clock{kClockPlace, timeLeft<DataNoobPurchaseGift>, kTwoDays},
         .due = [] { return DataNoobPurchaseGift.gift_enable == 1 && timeLeft<DataNoobPurchaseGift>() > 0; },
         .tap = onClickBtnNoobGift},

        {.id = 19, .name = "m_btnFlippedGifts", .image = "stageselect_icon_btn_flipped_gifts.png",
         .title{"Gifts_icon", kTitlePlace},
         .due = FlippedGifts::checkShowIcon, .popup = PopupLayerEnum_ActFlippedGifts},

        {.id = 16, .name = "m_btnPiggyBank", .image = "stageselect_icon_btn_piggybank1.png",
         .tip{kHighTip, ask<Pig, &Pig::checkShowTipInfo>},
         .due = [] { return Pig::getInstance()->getStatus(false) != Pig::Off; },
         .popup = PopupLayerEnum_ActPiggyBank, .dress = dressPiggyBank, .update = updatePiggyBank},
    };
    // As with the left side, the span points into static storage and may be kept.
    return rows;
}
// clang-format on
