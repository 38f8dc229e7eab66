// The life of the level scene, and its frame.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "base/files.h"
#include "base/random.h"
#include "board/match/MatchControl.h"
#include "boardview/BoardShow.h"
#include "events/Moments.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DataVersion.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SceneFlags.h"
#include "gamedata/Switches.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/DeviceIdentity.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/DataSave.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr float kSkipStep = 0.016f;
constexpr float kSecondsBeforeHint = 6;

CSceneGame* shown = nullptr;

GameDirector& driver() {
    return *GameDirector::getInstance();
}

bool isPlayersTurn() {
    return driver().getGameMatchState() == GameState::PlayerTurn;
}

// A driver that was made to preview a level has chosen its controls without the tuning.
void readTuningOnce() {
    static bool read = false;
    if (std::exchange(read, true)) return;
    Cof_SetConfigData(engine::Files::readText("MatchThreeConfig.yaml"));
    driver().exitGame();
}

uint32_t freshSeed() {
    uint32_t seed = 0;
    engine::Random::entropy(&seed, sizeof seed);
    return seed;
}

// The player has lost nothing but the way there.
void leaveUnplayableLevel(Node* host) {
    engine::logLine("level %d of type %d can't be played", Play_LevelID, Play_StageType);
    CDataSave::getInstance()->deleteConsumeEnergy();
    play(host, {CSceneGame::jumpToStageLevelSelect});
}

void recordLevelStart() {
    CDataSave& save = *CDataSave::getInstance();
    GameAnalyticsManager& analytics = *GameAnalyticsManager::getInstance();
    statisLevelInfo = {.stageType = Play_StageType,
                       .levelId = std::max(CSceneGame::levelIdForStatistics(), 1),
                       .lvAb = save.checkLevelTestAorB(),
                       .remainEnergy = save.getPlayerEnergy(),
                       .remainInfinitTime = Energy_UnLimitRemain};
    if (isOnMainRoad(Play_StageType)) {
        DKStatistics::StartLevel(Play_LevelID, G_CurrentDataVersion, "");
        analytics.gaCommonEvent(GA_StartLevel, {Play_LevelID, 1});
    }
    StatisticManager::getInstance()->statisticStartLevel();
    analytics.recordLevelStart(StageTypeEnum(Play_StageType), Play_LevelID, statisLevelInfo.lvAb);
}

} // namespace

engine::Scene* CSceneGame::createScene() {
    auto* scene = make<engine::Scene>();
    applyLayout(scene, "");
    if (auto* layer = make<CSceneGame>())
        scene->add(layer);
    else
        leaveUnplayableLevel(scene);
    return scene;
}

CSceneGame* CSceneGame::getInstance() {
    return shown;
}

CSceneGame::CSceneGame() = default;

CSceneGame::~CSceneGame() {
    if (shown != this) return; // the next level has taken over
    shown = nullptr;
    uiGameLayer = nullptr;
    GIItemBase::cleanMapItemUnit();
    ObjectCachePool::getInstance()->unloadObjectCache();
}

bool CSceneGame::init() {
    setName("SceneGame");
    shown = this;
    readTuningOnce();
    if (!loadLevel(false)) return false;

    listenForBoardTouches();
    LayerOrderCtrl::hearKeysOn(this, true);
    initBackground();
    ObjectCachePool::getInstance()->loadObjectCache();
    loadGameDisplay();
    everyFrame(true);
    gameStartDataHandle();
    LayerOrderCtrl::getInstance()->clear();
    return true;
}

void CSceneGame::onEnter() {
    Layer::onEnter();
    MsgDispatch::getInstance()->registMsgReceive(this);
    LayerOrderCtrl::getInstance()->push(this);
    G_SceneInGame = true;
}

void CSceneGame::onExit() {
    clearTipSwapAnimate(true);
    MsgDispatch::getInstance()->removeMsgReceive(this);
    VoiceControl::shared()->pauseMusic();
    LayerOrderCtrl::getInstance()->remove(this);
    G_SceneInGame = false;
    Layer::onExit();
    if (shown == this) driver().exitGame();
    engine::logLine("====== CSceneGame::onExit()");
}

// --- Starting ---

// Without a seed of the level's own, a replay goes on with the stream where the last play has left it.
bool CSceneGame::loadLevel(bool replay) {
    const SStageConfig* level = CDataGame::getInstance()->getPlayedStage();
    if (!level) return false;
    const uint64_t seed = std::strtoull(level->seed.c_str(), nullptr, 10);
    if (seed != 0 || !replay) driver().setChessBoardSeed(seed != 0 ? seed : freshSeed(), false);

    if (!driver().loadLevelData(level->levelData, getChessboardCenterPos())) return false;
    driver().resetStarScore(level->star1, level->star2, level->star3);
    if (Play_StageType == StageType_Unlimit) driver().resetStepLimit(level->stepLimit);
    return true;
}

void CSceneGame::gameStartDataHandle() {
    engine::logLine("gameStart => %d,%d", Play_StageType, Play_LevelID);
    m_GameSceneState = GameSceneState_NotStarted;
    m_TurnCount = 0;
    m_HintPieceIds.fill(kNoObject);
    m_ItemsBroughtIn = m_NoviceGuiding = false;
    m_PlayTime = m_IdleTime = 0;
    m_StartSteps = driver().getRemainStep();
    G_LoseWithGiveUp = false;

    CDataSave::getInstance()->checkUnLimitConsume();
    recordLevelStart();
    Times_Reborn = Times_RebornNoAd = 0;
    Moments::levelStarts();
}

void CSceneGame::gameStart(float delay) {
    delayTimeHandle(
        [this] {
            m_GameSceneState = GameSceneState_Playing;
            driver().gameStart();
        },
        delay);
}

void CSceneGame::replayGame() {
    m_GameSceneState = GameSceneState_NotStarted;
    unloadGameDisplay();
    if (!loadLevel(true)) return leaveUnplayableLevel(this);
    loadGameDisplay();
    gameStartDataHandle();
}

void CSceneGame::delayTimeHandle(Call callback, float delay) {
    play(Ui{this}.group(), {delay, std::move(callback), removeSelf()});
}

int CSceneGame::levelIdForStatistics() {
    switch (Play_StageType) {
    case StageType_Normal:
    case StageType_ActivityNine:
    case StageType_Unlimit:
        return Play_LevelID;
    case StageType_Daily:
        return Play_DailyMapID;
    default:
        return 0;
    }
}

// --- The frame ---

void CSceneGame::update(float dt) {
    if (m_GameSceneState == GameSceneState_NotStarted) return;
    if (std::exchange(m_SkipRequested, false)) skipBonus();

    updateGameLayerShake(dt);
    VoiceControl::shared()->handleUpdate(dt);
    handleDelayShowEffect(dt);
    updateRelyOnDelete();
    if (m_GameSceneState == GameSceneState_Paused || isCovered()) return;

    m_PlayTime += dt;
    if (m_GameSceneState == GameSceneState_Playing && !isPlayersTurn()) clearTipSwapAnimate(false);
    stepDriver(dt);
    if (isPlayersTurn()) {
        if (Switch_AutoPlay) playByItself();
        waitForPlayer(dt);
    }
    uiGameLayer->updateUIEachFrame();
}

// Pieces fall by the step, sixty of which make a second: a frame that lasts longer has several.
void CSceneGame::stepDriver(float dt) {
    constexpr int kMostSteps = 4;
    const int steps = std::clamp(int(std::lround(dt * 60)), 1, kMostSteps);
    for (int i = 0; i < steps; ++i)
        driver().matchGameLoop(dt / float(steps), clockRuns());
}

// By a popup, a notice or the waiting layer. The level stands still under it, or it would be lost unseen.
bool CSceneGame::isCovered() {
    return DataCommon.modalLayers > 0 || UiUtils::checkShowWaitingLayer();
}

// A timed level costs no time while the player can't act.
bool CSceneGame::clockRuns() const {
    return m_GameSceneState == GameSceneState_Playing && m_SwallowCount == 0 && !m_NoviceGuiding;
}

// No view shows it, but the events count on.
void CSceneGame::skipBonus() {
    driver().setMsgDispatchLimit({MsgTypeStatisticUpdate, MsgTypeGameOver});
    while (driver().getGameMatchState() != GameState::Idle)
        driver().matchGameLoop(kSkipStep);
}

void CSceneGame::playByItself() {
    const auto move = driver().randomSwapOnceAI();
    if (!move) return;
    const auto [from, to] = *move;
    if (from == to)
        driver().tryClickEffectPiecesMatch(from.column, from.row);
    else
        tryGameSwapPieces(from.column, from.row, to.column, to.row);
}

void CSceneGame::waitForPlayer(float dt) {
    if (!VoiceControl::shared()->getSwapTipsEnable())
        m_IdleTime = 0;
    else if (!m_NoviceGuiding)
        m_IdleTime += dt;
    if (m_IdleTime < kSecondsBeforeHint) return;
    m_IdleTime = 0;
    showIdleHint();
}

// --- For instant play and for testers ---

void CSceneGame::playInstantGame(int level, float delay) {
    constexpr float kSlide = 0.5f;
    const Vec2 aside{VisibleRect::getVisibleSize().width * 1.5f, 0};

    const auto resume = [this] {
        m_GameSceneState = GameSceneState_Playing;
        m_ShakeEnable = true;
        uiGameLayer->resume();
    };
    const auto enterNext = [=, this] {
        playedLevel = {.stageType = Play_StageType, .levelID = level};
        replayGame();
        if (!m_BoardLayer) return;
        m_ShakeEnable = false;
        uiGameLayer->pause();
        play(m_BoardLayer.at(-aside), {moveTo(kSlide, {}), 0.2, resume});
    };
    m_ShakeEnable = false;
    play(m_BoardLayer, {delay, moveBy(kSlide, aside)});
    delayTimeHandle(enterNext, delay + kSlide);
}

void CSceneGame::loadTestSeedMove() {
    testSeedMoveList = {{6, 6, 5, 6}, {7, 5, 6, 5}, {5, 5, 4, 5}, {3, 7, 3, 6}, {2, 8, 2, 7}, {5, 7, 4, 7},
                        {7, 6, 6, 6}, {4, 7, 4, 6}, {4, 7, 4, 6}, {2, 7, 2, 6}, {4, 5, 3, 5}, {6, 5, 6, 4},
                        {4, 7, 3, 7}, {7, 3, 7, 2}, {1, 4, 1, 3}, {4, 6, 4, 5}};
}
