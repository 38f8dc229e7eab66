/*
 * Answers whether an event's button, tip or popup is due, by joining countdowns, the highest
 * unlocked level, ad readiness and marks of what was already done today. The checks change nothing
 * themselves; the record functions set the marks and the count of losses that later checks read. A
 * popup that opens without its record call would therefore stay due.
 */
#include "events/Announcements.h"

#include "ads/AdsControler.h"
#include "base/settings.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/minor/SmallEventRecords.h"
#include "events/savings/OfferRecords.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/ThisDay.h"
#include "storage/DataSave.h"

using engine::Settings;

namespace {

constexpr OnceMark kIntroduction("Key_DailyStage_DayPop", 0);
constexpr OnceMark kWheel("PopupLayerTurnTable_Day");
constexpr OnceMark kPromotion("DataPromotion_ClickDay", 0);
constexpr OnceMark kFlippedGifts("PopupLayerActFlippedGifts_POST_FLIPPED_GIFT", 0);
// The name under which the count is saved; under another name the count would start afresh.
constexpr char kLossesSinceOffer[] = "ControlRechargetPost";

// The popup's number is part of the key: popup 7 has "News_Day_7". Renumbering the enum would hand
// one popup the mark of another.
std::string newsKey(PopupLayerEnum popup) {
    return "News_Day_" + std::to_string(popup);
}

bool hasReached(int level) {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= level;
}

} // namespace

bool Today::isNews(PopupLayerEnum popup) {
    // The string made by newsKey() lives until the end of this statement, as long as the mark that
    // is given its characters. A mark kept in a variable would outlast it.
    return OnceMark(newsKey(popup).c_str()).isDueToday();
}

void Today::recordNews(PopupLayerEnum popup) {
    OnceMark(newsKey(popup).c_str()).recordToday();
}

bool CheckIn::checkPostLayer() {
    constexpr int kFirstLevel = 6;
    return hasReached(kFirstLevel) && !thisDay.visit.checkInFailed &&
           CDataSave::getInstance()->getCheckInEnable();
}

bool CheckIn::checkVideo() {
    return AdsControler::getInstance()->checkEnableShowAd(AdsControler::CheckIn);
}

bool DailyChallenge::checkShowIcon() {
    // The debug switch goes before both the level and the countdown.
    if (Debug::DailyChallenge.isOn()) return true;
    return hasReached(DataDailyChallenge.limit_level) && secondsLeft(DataDailyChallenge.countdown) > 0;
}

bool DailyChallenge::checkIntroduction() {
    return kIntroduction.isDueToday();
}

void DailyChallenge::recordIntroduction() {
    kIntroduction.recordToday();
}

bool DailyWheel::checkTipInfo() {
    return DataSpin.state == 1 && AdsControler::getInstance()->checkEnableShowAd(AdsControler::TurnTable);
}

bool DailyWheel::checkPostLayer() {
    // Builds on the tip, so the popup does not open by itself when the spin or its video is
    // lacking.
    return kWheel.isDueToday() && checkTipInfo();
}

void DailyWheel::recordPostLayer() {
    kWheel.recordToday();
}

bool FlippedGifts::checkShowIcon() {
    const auto& offer = DataActivityFlippedGifts;
    return secondsLeft(offer.countdown) > 0 && hasReached(offer.limit_level) && offer.iap_type > 0;
}

bool FlippedGifts::checkPostLayer() {
    return kFlippedGifts.isDueToday() && checkShowIcon() && g_ChallengeResult == ChallengeResult_Won;
}

void FlippedGifts::recordPostLayer() {
    kFlippedGifts.recordToday();
}

bool LimitedOffer::checkPostLayer() {
    constexpr int kEnough = 3;
    // Losses 1 and 2 are not enough. From the third on the answer stays yes, through further
    // losses too, until recordPostLayer() sets the count to 0.
    return Settings::getInt(kLossesSinceOffer) >= kEnough;
}

// In the settings, since many phones end the game between two losses.
void LimitedOffer::recordLoss() {
    Settings::setInt(kLossesSinceOffer, Settings::getInt(kLossesSinceOffer) + 1);
}

void LimitedOffer::recordPostLayer() {
    Settings::setInt(kLossesSinceOffer, 0);
}

bool Promotion::checkTipInfo() {
    return secondsLeft(DataPromotion.countdown) > 0 && kPromotion.isDueToday();
}

void Promotion::recordClick() {
    kPromotion.recordToday();
}

bool ActivityCenter::checkCoinTaskTip() {
    // One reason is enough: the moment's layer was not shown yet, a coin task is complete, or the
    // promotion has a tip.
    return !UserDataActivityMoment::getInstance()->checkShowedMomentLayer() ||
           UserDataActivitySorbelCoinTask::getInstance()->hasCompleteTask() || Promotion::checkTipInfo();
}

bool ActivityCenter::ckeckShowTip() {
    const bool canSpinForCoins =
        secondsLeft(DataTurnTableMoment.countdownId) > 0 &&
        CDataSave::getInstance()->getPlayerSorbelCoin() >= DataTurnTableMoment.spinCost;
    // The coin tasks count only while their icon shows. The promotion is asked again at the end
    // because its tip inside checkCoinTaskTip() is lost when that icon is hidden.
    return DailyWheel::checkTipInfo() ||
           (UserDataActivityMoment::getInstance()->checkShowIcon() && checkCoinTaskTip()) ||
           canSpinForCoins || Promotion::checkTipInfo();
}
