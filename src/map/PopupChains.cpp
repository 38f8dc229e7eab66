// Which popup opens by itself: on the map, after a win and after a loss. The first that is due is shown, and
// the others wait for the next time.

#include <algorithm>
#include <numeric>
#include <utility>

#include "ads/AdsControler.h"
#include "ads/AdsItems.h"
#include "core/PopupLayerEnum.h"
#include "core/time/ServerClock.h"
#include "core/time/StoredSecond.h"
#include "core/time/Time.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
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
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Switches.h"
#include "gamedata/ThisDay.h"
#include "level/screens/scene/CSceneGame.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "popups/system/PopupLayerAppTrackingTransparency.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/SorbelSubscribeManager.h"
#include "ui/popup/PopupLayerManager.h"

using engine::Settings;

namespace {

constexpr int kPopupZ = CSceneStage::kPopupZ;
constexpr int kFirstLevelWithOffers = 20;

CDataSave& save() {
    return *CDataSave::getInstance();
}

bool hasReached(int level) {
    return save().getCurrentMaxUnlockLevel() >= level;
}

// Long enough to be worth a popup.
bool lasts(int countdown) {
    return secondsLeft(countdown) > 10;
}

bool isLaterDay(long now, long then) {
    const tm from = *Common::Time::GetTimeByMs(then), to = *Common::Time::GetTimeByMs(now);
    return dk::daysBetweenTwoDate(&from, &to) >= 1;
}

// No store sells anything without a network.
bool canBuy() {
    return PlatformInterface::nextWorkEnable();
}

// The pack for new players opens by itself once a day, on the map or after a loss.
bool takeTurnOfNewPlayerGift(int firstLevel) {
    constexpr char kShownAtKey[] = "Key_Record_NoobGiftTimes";
    const auto& gift = DataNoobPurchaseGift;
    if (gift.gift_enable == 0 || !lasts(gift.countdown) || !hasReached(firstLevel) || !canBuy()) return false;
    const int64_t now = dk::trueSecond(), shownAt = dk::storedSecond(kShownAtKey);
    if (shownAt != 0 && !isLaterDay(now, shownAt)) return false;
    Settings::setInt(kShownAtKey, int(now));
    return true;
}

// ---- The steps of the map's chain. Each answers whether the chain ends with it.

bool pushIf(bool due, PopupLayerEnum type) {
    if (due) PopupLayerManager::getInstance()->push(type, CSceneStage::getInstance(), kPopupZ);
    return due;
}

bool showIf(bool due, PopupLayerEnum type) {
    if (due) showOnMap(type);
    return due;
}

// Once a day.
bool announce(bool due, PopupLayerEnum type) {
    if (!due || !Today::isNews(type)) return false;
    Today::recordNews(type);
    return pushIf(true, type);
}

bool offlineSteps() {
    constexpr OnceMark kSeen("DataOfflineStep_cycling", 0);
    const auto& event = DataOfflineStep;
    if (secondsLeft(event.countdown) <= 0 || !hasReached(event.limit_level) ||
        event.getStep <= event.count_used || !kSeen.isDue(event.cycle))
        return false;
    kSeen.record(event.cycle);
    return pushIf(event.count_used == 0, PopupLayerEnum_ActOfflineStep);
}

// What is for today only comes before all others, the one behind the other: the check-in, whose week begins
// anew after a missed day, and the moves that a returning player has in his next levels.
bool giftsOfToday() {
    const bool moves = offlineSteps();
    return pushIf(CheckIn::checkPostLayer(), PopupLayerEnum_CheckIn) || moves;
}

bool trackingNotice() {
    return pushIf(PopupLayerAppTrackingTransparency::checkPostLayer(),
                  PopupLayerEnum_AppTrackingTransparency);
}

bool endlessGreeting() {
    const bool due = UserDataActivityUnlimitModel::getInstance()->checkToUnlimitLevelLayer() &&
                     DefaultShow_StageType != StageType_Unlimit;
    if (due) CSceneStage::getInstance()->gotoUnlimitModelLayer();
    return due;
}

bool cupEntryAward() {
    constexpr int kBoxKind = 13;
    UserDataActivitySorbelCup* cup = UserDataActivitySorbelCup::getInstance();
    if (!cup->claimEntryAward()) return false;
    const auto showRanking = [cup] {
        const CupStatus status = cup->getStatus();
        showIf(status != CupStatus_Closed && status != CupStatus_CanJoin && status != CupStatus_Refused,
               PopupLayerEnum_ActSorbelCupMain);
    };
    addToMap(PopupLayerBoxAward::create(kBoxKind, DataSorbelCup.entry_awards,
                                        ui::translated("sorbelcup_start_reward"), showRanking,
                                        CSceneStage::getInstance()));
    return true;
}

// The notice on tracking is asked for in any case, and comes before these three.
bool greetingsAndCupAwards() {
    const bool chosen = endlessGreeting() ||
                        pushIf(UserDataActivitySorbelCup::getInstance()->checkPostRankAwardLayer(),
                               PopupLayerEnum_ActSorbelCupMain) ||
                        cupEntryAward();
    return trackingNotice() || chosen;
}

bool passPurchase() {
    return UserDataActivitySorbelPass::getInstance()->checkInActivityTime() &&
           (pushIf(DataSorbelPass.showPurchaseSuccess, PopupLayerEnum_ActSorbelPassPurchaseSuccess) ||
            pushIf(DataSorbelPass.showPurchaseClaim, PopupLayerEnum_ActSorbelPassPurchaseClaim));
}

bool passAnnouncement(PassStatus status) {
    const bool over = status == PassStatus_GoldBoxLeft || status == PassStatus_AwardsLeft;
    const bool canJoin = status == PassStatus_CanJoin || status == PassStatus_CanJoinFirstTime;
    const bool claimable = over && PlatformInterface::nextWorkEnable(); // the server hands it out
    return pushIf(claimable || (canJoin && UserDataActivitySorbelPass::getInstance()->checkPostLayer()),
                  PopupLayerEnum_ActSorbelPassPost);
}

// The map goes on from a story's key when the story has closed.
bool tellChaseStory(DataStoryChase::SceneType kind, int index, const char* key) {
    UserDataActivityChase::getInstance()->showStoryLayer(kind, index, key);
    return true;
}

bool chase() {
    UserDataActivityChase& race = *UserDataActivityChase::getInstance();
    CSceneStage& map = *CSceneStage::getInstance();
    if (race.checkStartLayer())
        return tellChaseStory(DataStoryChase::GuidanceAtStage, 1, ChaseStory_GuidanceAtStage);
    if (race.checkMove()) {
        map.showChaseGirlAtLevel(DataChase.shown_level, true);
        if (DataChase.shown_level <= map.getLastShownLevel())
            return tellChaseStory(DataStoryChase::GirlMove, 1, ChaseStory_GirlMove);
        race.tryMove(); // out of sight
        return false;
    }
    if (pushIf(race.checkGetGift(), PopupLayerEnum_ActChaseMain)) {
        map.showChaseGirlAtLevel(DataChase.shown_level, false);
        return true;
    }
    return race.tryShowFinishStory();
}

bool lossPrevention() {
    auto& gift = DataPreventLoss;
    const bool due = secondsLeft(gift.countdown) > 0 && hasReached(gift.limit_level) &&
                     RemoteConfigManager::getInstance()->isForecastAway() == 1 && gift.claim_count == 0 &&
                     !gift.award.empty() && ServerDataManager::getInstance()->checkConnectServerEnable();
    return pushIf(due && !std::exchange(thisDay.visit.returnGiftOffered, true),
                  PopupLayerEnum_ActPreventLoss);
}

bool luckyBalloon() {
    if (!UserDataActivityLuckyBalloon::getInstance()->checkPost()) return false;
    DataActivityLuckyBalloon.opened_from_map = true;
    return pushIf(true, PopupLayerEnum_ActLuckyBalloon);
}

// When it begins, and whenever a level has changed its stage.
bool treat() {
    constexpr OnceMark kAnnounced("SorbelTreat_Announced");
    const StrDataSorbelTreat& treat = DataSorbelTreat;
    if (!ActivityManager::getInstance()->checkSorbelTreatEnable()) return false;
    const bool begins = kAnnounced.isDue(treat.cycle);
    if (begins) kAnnounced.record(treat.cycle);
    return pushIf(begins || treat.stage_raised || treat.stage_dropped, PopupLayerEnum_ActSorbelTreat);
}

bool sales() {
    const std::pair<int, PopupLayerEnum> countdowns[] = {
        {DataFestivalDiscount.countdown, PopupLayerEnum_ActFestivalDiscount},
        {DataActitvityEight.countdown, PopupLayerEnum_ActEight},
        {DataDiscountCommon.countdown, PopupLayerEnum_ActEasterSale},
        {save().getGameSwitchData().iapActivity3RecoverId, PopupLayerEnum_BlackFriday}};
    return hasReached(kFirstLevelWithOffers) && canBuy() &&
           std::ranges::any_of(countdowns,
                               [](const auto& sale) { return announce(lasts(sale.first), sale.second); });
}

bool smallEvents() {
    const UserDataActivityPiggyBank& pig = *UserDataActivityPiggyBank::getInstance();
    return announce(UserDataActivityNine::getInstance()->checkPostLayer(), PopupLayerEnum_ActNinePost) ||
           announce(pig.getStatus(false) != pig.Off && pig.checkFirstShow(), PopupLayerEnum_ActPiggyBank) ||
           announce(UserDataActivityCollectPiece::getInstance()->checkPopupLayer(),
                    PopupLayerEnum_ActCollectPiece);
}

bool newPlayerGift() {
    constexpr int kFirstLevel = 10;
    return pushIf(takeTurnOfNewPlayerGift(kFirstLevel), PopupLayerEnum_NoobGift);
}

bool purchaseOffers() {
    if (!hasReached(kFirstLevelWithOffers) || !canBuy()) return false;
    if (lasts(save().getGameSwitchData().limitTimeIapRecoverId) && LimitedOffer::checkPostLayer()) {
        LimitedOffer::recordPostLayer();
        return pushIf(true, PopupLayerEnum_LimitTimeIap);
    }
    // It promises that any purchase ends the ads, which is news only to those who never paid and have seen
    // one since it last came. The app counts the ads as long as it runs.
    static int adsAtLastOffer = 0;
    const int ads = AdsControler::getInstance()->getCountInterstitialDisplay();
    const bool due = ads > adsAtLastOffer && AdsItemLevelFinish::getInstance()->checkActivityEnable() &&
                     save().getPurchaseSum() <= 0 && save().checkIapRemoveAD();
    if (due) adsAtLastOffer = ads;
    return pushIf(due, PopupLayerEnum_IapRemoveAD);
}

bool versionUpdate() {
    const auto& update = DataVersionUpdate;
    return announce(hasReached(update.requiredLevel) && update.status == 1, PopupLayerEnum_VersionUpdate);
}

bool contestAward() {
    return pushIf(!DataContestResults.unshown.empty() && DataCommon.modalLayers == 0,
                  PopupLayerEnum_ActCLRankAward);
}

// The map's chain, in its order. Most of it needs the chapter map.
bool chooseMapPopup() {
    if (giftsOfToday()) return true;
    if (!CSceneStage::getInstance()->showsChapterMap()) return false;
    const PassStatus pass = UserDataActivitySorbelPass::getInstance()->getStatus();
    // clang-format off
    return greetingsAndCupAwards()
        || passPurchase()
        || showIf(!CSorbelSubscribeManager::getInstance()->checkAccountHoldonRecover().empty(),
                  PopupLayerEnum_VipAccountChange)
        || passAnnouncement(pass)
        || chase()
        || pushIf(UserDataActivityCooking::checkPostLayer(), PopupLayerEnum_ActCookingPost)
        || pushIf(UserDataActivityJigsaw::getInstance()->checkPostLayer(), PopupLayerEnum_ActJigsawPost)
        || lossPrevention()
        || luckyBalloon()
        || pushIf(UserDataActivitySorbelCup::getInstance()->checkPostGreetLayer(), PopupLayerEnum_ActSorbelCupPost)
        || pushIf(UserDataActivityEndlessTreasure::getInstance()->checkPostLayer(), PopupLayerEnum_ActEndlessTreasure)
        || pushIf(canBuy() && FlippedGifts::checkPostLayer(), PopupLayerEnum_ActFlippedGifts)
        || treat()
        || sales()
        || smallEvents()
        || newPlayerGift()
        || purchaseOffers()
        || versionUpdate()
        || contestAward()
        || pushIf(std::exchange(DataCommon.newestLevelWon, false), PopupLayerEnum_CompleteLevelTips)
        || showIf(pass == PassStatus_NewLevel, PopupLayerEnum_ActSorbelPassMain)
        || pushIf(hasReached(50) && save().getPlayerInfo().head_url.empty(), PopupLayerEnum_SettingPlayerInfo)
        || pushIf(DailyWheel::checkPostLayer(), PopupLayerEnum_TurnTable)
        || pushIf(UserDataActivityDailyTasks::getInstance()->checkPostLayer(), PopupLayerEnum_ActDailyTasks)
        || pushIf(DailyChallenge::checkShowIcon() && DailyChallenge::checkIntroduction(),
                  PopupLayerEnum_DescribeDailyStage);
    // clang-format on
}

// ---- The collect animations. Each answers whether it has begun.

bool collectEndlessStars(StageConstantUI& overlay) {
    const UserDataActivityUnlimitModel& endless = *UserDataActivityUnlimitModel::getInstance();
    if (!endless.checkOpenUnlimitModel()) return false;
    const TreasureBoxInfo before = endless.getPreTreasureBoxInfo(), now = endless.getCurTreasureBoxInfo();
    if (before.boxesDone == now.boxesDone && before.starsInBox == now.starsInBox) return false;
    CSceneStage::getInstance()->tryAddUnlimiteModelLayer();
    overlay.refreshTreasureBox();
    return true;
}

bool collectCooking(StageConstantUI& overlay) {
    const int sum = std::reduce(DataCooking.level_counts.begin(), DataCooking.level_counts.end());
    if (sum <= 0 || !UserDataActivityCooking::checkShowIcon()) return false;
    overlay.cookingCollect(sum);
    DataCooking.level_counts = {};
    return true;
}

bool collectJigsaw(StageConstantUI& overlay) {
    if (DataJigsaw.pendingStar <= 0 || !UserDataActivityJigsaw::getInstance()->checkShowIcon()) return false;
    overlay.jigsawCollect(std::exchange(DataJigsaw.pendingStar, 0));
    return true;
}

bool collectPass(StageConstantUI& overlay) {
    UserDataActivitySorbelPass& pass = *UserDataActivitySorbelPass::getInstance();
    if (pass.getStatus() != PassStatus_NewScore && pass.getStatus() != PassStatus_NewLevel) return false;
    int points = 0;
    bool doubled = false;
    pass.checkChallengeInfo(points, doubled);
    if (points <= 0) return false;
    pass.resetChallengeInfo();
    overlay.sorbelPassCollect(doubled, points);
    return true;
}

bool collectCup(StageConstantUI& overlay) {
    auto& cup = DataSorbelCup;
    if (cup.score <= cup.previous_score || !lasts(cup.countdown_id)) return false;
    int points = 0;
    bool doubled = false;
    UserDataActivitySorbelCup::getInstance()->checkChallengeInfo(points, doubled);
    if (points <= 0) return false;
    overlay.sorbelCupCollect(doubled, points);
    cup.previous_score = cup.score;
    return true;
}

// ---- After a level

// A popup has one turn in each stretch of levels, and each closing moves it on to the next stretch.
bool hasItsTurn(const char* closingsKey, const std::vector<int>& firstLevels) {
    const int turn = Settings::getInt(closingsKey), turns = int(firstLevels.size());
    if (turn < 0 || turn >= turns || !hasReached(firstLevels[turn])) return false;
    return turn + 1 == turns || !hasReached(firstLevels[turn + 1]);
}

bool isRatingDue() {
    return currentIapChannel() != IapChannel::ShareIt && !Settings::getBool("HadRate") &&
           PlatformInterface::rateAvailable() &&
           hasItsTurn("Key_Close_RateLayer", GameConfigManager::getInstance()->getPopupLayerRateControl());
}

bool isFanPageDue() {
    return SorbelFacebookManager::isOffered() && !Settings::getBool("fanPagePost") &&
           hasItsTurn("Key_Close_FanPagePost",
                      GameConfigManager::getInstance()->getPopupLayerPanpageControl());
}

// The way out of the level leads through this popup, so one that didn't open must not count.
int showInLevel(PopupLayerEnum type) {
    const int layersBefore = DataCommon.modalLayers;
    PopupLayerManager::getInstance()->show(type, CSceneGame::getInstance(), kPopupZ);
    return DataCommon.modalLayers > layersBefore ? type : 0;
}

} // namespace

void PopupLayerManager::tryShowPopupLayerAtStageScene(bool showStageInfo) {
    if (!CSceneStage::getInstance()) return;
    if (checkBreakActs()) {
        CSceneStage::getInstance()->closeTouch();
        m_pendingShowStageInfo = showStageInfo;
        return;
    }
    clear();
    const bool chosen = chooseMapPopup();
    if (chosen || waitPopupNum() != 0)
        pop();
    else if (showStageInfo)
        openLevelOnMap(save().getCurrentMaxUnlockLevel(), StageType_Normal);
}

bool PopupLayerManager::checkBreakActs() {
    if (!CSceneStage::getInstance() || !CSceneStage::getInstance()->showsChapterMap()) return false;
    for (const auto collect : {collectEndlessStars, collectCooking, collectJigsaw, collectPass, collectCup})
        if (collect(*StageConstantUI::getInstance())) ++m_breakActCount;
    return m_breakActCount > 0;
}

void PopupLayerManager::finishBreakAct() {
    const bool counted = m_breakActCount > 0;
    if (counted && --m_breakActCount > 0) return;
    if (CSceneStage* map = CSceneStage::getInstance()) map->openTouch();
    if (counted) tryShowPopupLayerAtStageScene(m_pendingShowStageInfo);
}

int PopupLayerManager::tryShowPopupLayerAtGameWin(int stars) {
    constexpr int kAllStars = 3;
    if (!CSceneGame::getInstance()) return 0;
    if (Switch_AutoPlay || stars < kAllStars || Play_StageType != StageType_Normal) return 0;
    if (isRatingDue()) return showInLevel(PopupLayerEnum_Rate);
    return isFanPageDue() ? showInLevel(PopupLayerEnum_FanPagePost) : 0;
}

int PopupLayerManager::tryShowPopupLayerAtGameFailedClose() {
    const bool due = CSceneGame::getInstance() && Play_StageType == StageType_Normal &&
                     takeTurnOfNewPlayerGift(kFirstLevelWithOffers);
    return due ? showInLevel(PopupLayerEnum_NoobGift) : 0;
}
