// Pause and continue, and the ways from a level's end to its last popup.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/EventControler.h"
#include "app/Navigation.h"
#include "board/config/MissionTypes.h"
#include "core/PopupLayerEnum.h"
#include "events/Moments.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DataVersion.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/end/GameLoseLayer.h"
#include "level/screens/end/GameWinLayer.h"
#include "level/screens/end/LayerWinCelebrate.h"
#include "level/screens/end/UnlockPropGetAwardLayer.h"
#include "level/screens/scene/CLayerPause.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/DeviceIdentity.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/DKStatisticsIntegrate.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "storage/DataSave.h"
#include "storage/SaveCounters.h"
#include "ui/popup/PopupLayerManager.h"

namespace {

constexpr int kMovesOfVideo = 3;
constexpr float kSecondsForBonusPieces = 1.5f;
constexpr int kMostMovesOfDefeat = 5; // who leaves with more has quit

GameDirector& driver() {
    return *GameDirector::getInstance();
}

bool isMapLevel() {
    return Play_StageType == StageType_Normal;
}

void showPopup(PopupLayerEnum type) {
    PopupLayerManager::getInstance()->show(type, CSceneGame::getInstance(), CSceneGame::kPopupZ);
}

// Pairs of target first, progress second. A mission without a progress entry is left out.
std::vector<std::pair<int, int>> targetsAndProgress() {
    std::vector<std::pair<int, int>> pairs;
    const auto& progress = driver().getMissionProgress();
    for (const auto& [mission, target] : driver().getMissionTarget())
        if (progress.contains(mission)) pairs.emplace_back(target, progress.at(mission));
    return pairs;
}

} // namespace

// --- Pause ---

// A level that is won has nothing left to give up, so its bonus goes on when the app comes back.
void CSceneGame::gameIntoPause() {
    // Only a running level with nothing over it can be paused, so a second call while paused does
    // not add a second popup.
    if (isCovered() || m_GameSceneState != GameSceneState_Playing || driver().isWon()) return;
    m_GameSceneState = GameSceneState_Paused;
    G_LoseWithGiveUp = true;
    add(CLayerPause::create(), kPopupZ);
}

void CSceneGame::gameCanclePause() {
    m_GameSceneState = GameSceneState_Playing;
    G_LoseWithGiveUp = false;
}

void CSceneGame::handleBackPress() {
    // The back key obeys the same switch as the pause button on the HUD, and does nothing while
    // there is no HUD.
    if (uiGameLayer && uiGameLayer->isPauseButtonEnable()) gameIntoPause();
}

// --- After game over ---

void CSceneGame::showWinCelebrateLayer() {
    add(engine::make<LayerWinCelebrate>(), kPopupZ);
}

// Each branch leads to one popup. A lost level offers to continue if the director allows it and
// otherwise fails. A won one tries the unlocked booster, then whatever PopupLayerManager wants to
// show, and only then the win layers, from their first.
void CSceneGame::intoGameOverLayer() {
    if (!DataGameOver.victory) {
        if (!driver().checkHaveRebornCondition()) return showFailLayer(false);
        // Both counters go up when the offer is shown, not when it is taken. Times_RebornNoAd
        // chooses the offer, and continuing by video in a level of moves takes its step back.
        ++Times_Reborn;
        ++Times_RebornNoAd;
        return showContinueLayer();
    }
    if (isMapLevel() && !UnlockPropGetAward.empty()) return add(UnlockPropGetAwardLayer::create(), kPopupZ);
    if (PopupLayerManager::getInstance()->tryShowPopupLayerAtGameWin(DataGameOver.stars)) return;
    FilishLayerManager::getInstance()->resetWinLayerIndex();
    FilishLayerManager::getInstance()->showWinLayer();
}

// --- Continue ---

void CSceneGame::showContinueLayer() {
    const AdsControler& ads = *AdsControler::getInstance();
    ads.description(AdsControler::Reborn);
    showPopup(ads.checkEnableShowAd(AdsControler::Reborn) ? PopupLayerEnum_SelectContinueAd
                                                          : PopupLayerEnum_SelectContinue);
}

// The offer follows Times_RebornNoAd. The first defeat makes it 1 and shows offer 1. Continuing by
// video gives 3 moves and sets it back to 0, so the next defeat shows offer 1 again, while taking
// the offer itself leads on to offer 2. Without an offer, or if the director refuses, nothing
// changes.
void CSceneGame::continueGameWithType(RebornType type) {
    const SRebornConfig* offer =
        CDataGame::getInstance()->getFixedTimesRebornData(std::max(Times_RebornNoAd, 1));
    if (!driver().checkHaveRebornCondition() || !offer) return;

    const bool byMoves = driver().getMissionLimitType() == MissionLimitSteps;
    // In a level against time a video counts as taking the offer, with its seconds and bonus.
    const bool besideOffer = byMoves && type == RebornType_Video; // which stays for the next time
    if (byMoves) {
        const int moves = besideOffer ? kMovesOfVideo : offer->addSteps;
        driver().increaseStepToContinue(moves);
        // Used moves are reckoned as start minus remaining, so the start has to grow too: 20 moves
        // used up and 3 added make 23, and with 1 left at the end 22 were used.
        m_StartSteps += moves;
    } else {
        driver().increaseTimeToContinue(offer->addSeconds);
    }
    if (besideOffer)
        --Times_RebornNoAd;
    else
        bringContinueBonus(offer->bonusList);

    const auto resume = [this] {
        uiGameLayer->setPauseButtonEnable(true);
        m_GameSceneState = GameSceneState_Playing;
    };
    // The wait is chosen from the list before placeBroughtEffects gets its turn with it. Until
    // resume runs, the state is not set back to playing and the pause button is not enabled again,
    // which gives bonus pieces 1.5 seconds to arrive.
    delayTimeHandle(resume, m_BringInEffects.empty() ? 0 : kSecondsForBonusPieces);
    placeBroughtEffects();
    uiGameLayer->girlPlaySmile();
    recordContinue(type);
}

// Adds the bonus to m_BringInEffects, which continueGameWithType then places. Keys other than
// these two are passed over. The debug switch drops the bonus pieces only, as the moves or seconds
// have been added already.
void CSceneGame::bringContinueBonus(const std::vector<std::pair<std::string, int>>& bonus) {
    if (Debug::RebornNoItem.isOn()) return;
    for (const auto& [key, count] : bonus) {
        if (key == "Goods_1") m_BringInEffects.emplace_back(EffectColor, count);
        if (key == "Goods_3") bringBombsAndLines(count);
    }
}

void CSceneGame::recordContinue(RebornType type) {
    // Indexed by RebornType, so the order here has to follow the values of that enum. A value
    // outside the list, negative ones included, is reported with the empty name.
    constexpr const char* kNames[] = {"", "reborn_with_gold", "reborn_with_giftbag", "reborn_with_ad",
                                      "reborn_with_sorbelpass"};
    if (const int level = levelIdForStatistics())
        StatisticManager::getInstance()->statisticGameReborn(
            Play_StageType, level, Times_Reborn, kNames[size_t(type) < std::size(kNames) ? type : 0]);
    // Only continues paid with gold go on from here. They are counted in the save, across levels,
    // and the new total is what the services receive.
    if (type != RebornType_Gold) return;

    const int times = CDataSave::getInstance()->addFixedTypeCountTimes(Counter_GoldContinues, 1);
    BrivaneAdjustManager::getInstance()->recordRebornTimes(times);
    BrivaneFirebaseManager::getInstance()->recordRebornTimes(times);
    DKStatisticsIntegrate::getInstance()->rebornTimes(times);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_GoldReborn);
}

// --- The last popup ---

void CSceneGame::showWinLayer() {
    // The record is global and statisticVictoryLevel takes no arguments, so the fields have to be
    // filled before that call.
    SStatisLevelInfo& info = statisLevelInfo;
    info.star = DataGameOver.stars;
    info.score = DataGameOver.score;
    info.missionScore = m_BonusScore;
    info.useTime = int(m_PlayTime);
    // The moves left over at the win are the bonus moves: 25 at the start and 6 left make 19 used.
    info.useStep = m_StartSteps - m_BonusSteps;
    info.remainStep = m_BonusSteps;
    info.rebornTime = Times_Reborn;
    StatisticManager::getInstance()->statisticVictoryLevel();

    GameAnalyticsManager& analytics = *GameAnalyticsManager::getInstance();
    if (isMapLevel()) {
        DKStatistics::VictoryLevel(Play_LevelID, G_CurrentDataVersion, "");
        analytics.gaCommonEvent(GA_ComLevel, {Play_LevelID, 1});
    }
    analytics.recordLevelComplete(StageTypeEnum(Play_StageType), Play_LevelID,
                                  CDataSave::getInstance()->checkLevelTestAorB(), info.star);
    hideGameDisplay();
    add(GameWinLayer::create(Play_LevelID, info.star, info.score, m_BonusScore));
}

void CSceneGame::showFailLayer(bool byPlayer) {
    // A player who leaves has not passed through the end of the game, so the score is read from
    // the director at this point.
    if (byPlayer) DataGameOver.score = driver().getCurrentScore();
    Moments::giveUp(); // not every loss has passed a warning
    if (isMapLevel()) {
        CDataSave::getInstance()->loseStage(Play_LevelID);
        EventControler::getInstance()->checkControlAds_6();
    }
    // It counts as quitting only when the player left and had more than 5 moves: 6 left is a quit,
    // 5 a defeat. Running out of moves or time is a defeat in any case.
    recordLoss(byPlayer && driver().getRemainStep() > kMostMovesOfDefeat);
    hideGameDisplay();
    add(GameLoseLayer::create(Play_LevelID, DataGameOver.score, driver().getRemainStep() > 0), kPopupZ);
}

// A quit and a defeat go to different reports. The quit records the moves and returns early, so
// the score and the level failure are sent for a defeat only.
void CSceneGame::recordLoss(bool quit) const {
    SStatisLevelInfo& info = statisLevelInfo;
    info.useTime = int(m_PlayTime);
    info.rebornTime = Times_Reborn;
    info.targets = targetsAndProgress();
    if (quit) {
        info.remainStep = driver().getRemainStep();
        info.useStep = m_StartSteps - info.remainStep;
        return StatisticManager::getInstance()->statisticQuitLevel();
    }
    if (isMapLevel()) DKStatistics::DefeatLevel(Play_LevelID, G_CurrentDataVersion, "");
    info.score = info.missionScore = DataGameOver.score;
    StatisticManager::getInstance()->statisticDefeatLevel();
    GameAnalyticsManager::getInstance()->recordLevelFail(StageTypeEnum(Play_StageType), Play_LevelID,
                                                         CDataSave::getInstance()->checkLevelTestAorB());
}

// --- The ways on ---

void CSceneGame::showActSorbelTreatLayer() {
    showPopup(PopupLayerEnum_ActSorbelTreat);
}

void CSceneGame::showRateLayer() {
    showPopup(PopupLayerEnum_Rate);
}

void CSceneGame::showSectionInfoLayer() {
    hideGameDisplay();
    add(PopupLayerStageInfo::create(Play_LevelID, StageTypeEnum(Play_StageType)), kPopupZ);
}

void CSceneGame::jumpToStageLevelSelect() {
    changeScene(GoToMapScene());
}

int getQuotietyLevel(float share) {
    constexpr int kUpperBounds[] = {10, 30, 50, 70}; // percent
    // Turns a share into a band from 1 to 5, where a bound belongs to the band below it: up to 10
    // percent is 1, 11 to 30 is 2, 31 to 50 is 3, 51 to 70 is 4 and more is 5. Fractions of a
    // percent are cut off first, so 10.9 still counts as 10.
    return 1 + int(std::ranges::lower_bound(kUpperBounds, int(share * 100)) - kUpperBounds);
}
