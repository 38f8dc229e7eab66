// What the level scene hears from the board, and all that the player brings into a level.

#include "level/screens/scene/CSceneGame.h"

#include <algorithm>

#include "ads/EventControler.h"
#include "base/random.h"
#include "boardview/BoardShow.h"
#include "events/Moments.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/Switches.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/guide/NoviceGuideManager.h"
#include "storage/AwardKinds.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"
#include "store/SorbelSubscribeManager.h"

namespace {

constexpr int kMovesOfBooster = 5;

// The DailyMissionType that each StatisticTypeEnum counts for; 0: none.
constexpr int kMissionOfStatistic[] = {0, 1, 2, 3,  4,  5,  6,  7, 8,  9,  0,  10, 11, 18,
                                       0, 0, 0, 12, 13, 14, 15, 0, 16, 17, 19, 20, 21, 22};

GameDirector& driver() {
    return *GameDirector::getInstance();
}

bool startTutorial() {
    if (Debug::BattleUi.isOff()) return false;
    return NoviceGuideManager::getInstance()->tryStartNoviceGuide(NoviceGuide_Level, Play_LevelID);
}

bool continueTutorial() {
    return NoviceGuideManager::getInstance()->tryContinueNoviceGuide(StartGuide_WaitSwap);
}

std::vector<CoordinateInt> tutorialCells() {
    std::vector<CoordinateInt> cells;
    NoviceGuideManager::getInstance()->getGuidePosInChessBoard(NoviceGuide_Level, Play_LevelID, cells);
    return cells;
}

struct ChosenBooster {
    int type;
    std::string key;
    int stock;
};

std::vector<ChosenBooster> chosenBoosters() {
    const CDataSave& save = *CDataSave::getInstance();
    std::vector<ChosenBooster> chosen;
    for (const auto& [type, count] : save.getSelectItemTakeInGame()) {
        if (!isPropBeforeLevel(type)) continue;
        // Type 1 gives "Goods_1", or "Unlimit_Goods_1" while the save lets the limited-time goods
        // be used; the stock is looked up under that same key.
        const std::string key =
            ui::filled(save.checkUseLimittimeGoods(type) ? "Unlimit_Goods_%d" : "Goods_%d", type);
        chosen.push_back({type, key, save.getFixedIdGoodsCount(key)});
    }
    return chosen;
}

Moments::StartGoods takeVideoGift() {
    CDataSave& save = *CDataSave::getInstance();
    Moments::StartGoods goods;
    SorbelMatchCommon::parseConfigData(save.getGiftAddAward(), goods, "+", "=");
    // Emptied as soon as it is read, so a gift is handed out once although hadleItemsBringIn asks
    // on later turns too.
    save.setGiftAddAward("");
    return goods;
}

} // namespace

void CSceneGame::receiveMsg(int id, MsgBase* message) {
    switch (id) {
    case MsgTypeSwapPieces: {
        const auto& swap = *static_cast<MsgSwapPieces*>(message);
        if (!swap.forced) return;
        // A forced swap of two of the same kind closes the overlay without reporting a success to
        // the HUD. The report has to precede removeUseItemLayer, which resets the type that it
        // passes.
        if (!swap.sameKind) uiGameLayer->useItemSuccess(m_UseItemType);
        return removeUseItemLayer();
    }
    case MsgTypeStatisticUpdate: {
        const auto& counts = *static_cast<MsgStatisticUpdate*>(message)->statistics;
        handleStatistic(counts);
        Moments::statisticsGathered(counts);
        if (Switch_Game_Test == 1) uiGameLayer->handleStatistic(counts);
        return;
    }
    case MsgTypeGameStateChange:
        if (!driver().isCurrrentSwapPiecesEnable()) removeBoxSelected();
        if (GameState(static_cast<MsgGameStateChange*>(message)->current) == GameState::PlayerTurn)
            handleWhenGameStateToWaitSwap();
        return;
    case MsgTypeMissionAllComplete:
        // The moves and the score are noted as they stand when the last mission completes, before
        // the skip button is offered.
        m_BonusSteps = driver().getRemainStep();
        m_BonusScore = driver().getCurrentScore();
        removeUseItemLayer();
        m_SkipRequested = false;
        uiGameLayer->setSkipBtnVisible(true);
        return;
    case MsgTypeGameOver:
        removeUseItemLayer();
        m_SkipRequested = false;
        uiGameLayer->setSkipBtnVisible(false);
        return engine::logLine("====== CSceneGame::receiveMsg Msg_GameOver");
    }
}

// Passes the counts on to the daily missions, on main road stages only. Kind 13 counts for mission
// 18, while kind 10 maps to 0 and is skipped. The cast to size_t turns a negative kind into a huge
// index, so the one size check drops it along with kinds beyond the table.
void CSceneGame::handleStatistic(const std::map<StatisticTypeEnum, int>& statistics) {
    if (!isOnMainRoad(Play_StageType)) return;
    for (const auto& [kind, count] : statistics)
        if (size_t(kind) < std::size(kMissionOfStatistic) && kMissionOfStatistic[kind] != 0)
            CDataSave::getInstance()->completeMission(kMissionOfStatistic[kind], count);
}

// --- The player's turn ---

void CSceneGame::handleWhenGameStateToWaitSwap() {
    // m_TurnCount marks a stage rather than counting on: 0 before the first turn, 1 once it has
    // begun, 2 when a normal or instant level had no tutorial to start. At 1 a tutorial that
    // continues takes the turn and the boosters wait; otherwise hadleItemsBringIn runs again and
    // relies on its own flag.
    if (m_TurnCount == 0) return beginFirstTurn();
    if (m_TurnCount == 1 && continueTutorial()) return;
    hadleItemsBringIn();
}

// A tutorial has the HUD bring the boosters in when it is through.
void CSceneGame::beginFirstTurn() {
    if (m_TopLayer->child(boardview::kShoutName)) { // of a cascade with which the level has begun
        // Tries again after a second, for as long as the shout is there. m_TurnCount is still 0,
        // so the call lands back in beginFirstTurn; openTouch comes first because that call may
        // close the touches anew.
        const auto again = [this] {
            openTouch();
            handleWhenGameStateToWaitSwap();
        };
        closeTouch();
        ui::play(m_TopLayer, {1, again});
        return;
    }
    m_TurnCount = 1;
    if (Play_StageType == StageType_Normal || Play_StageType == StageType_Instant) {
        if (startTutorial()) return;
        m_TurnCount = 2;
    }
    hadleItemsBringIn();
}

// --- What is brought in ---

void CSceneGame::hadleItemsBringIn() {
    // The HUD calls this too when a guide ends, which may be outside the player's turn. Returning
    // before m_ItemsBroughtIn is set leaves everything to a later turn.
    if (driver().getGameMatchState() != GameState::PlayerTurn) return;
    std::vector<CoordinateInt> cellsToAvoid;
    if (!std::exchange(m_ItemsBroughtIn, true)) {
        CDataSave& save = *CDataSave::getInstance();
        m_BringInEffects.clear();
        // Assigned, not added, so it must come before bringChosenBoosters and bringGoods, which
        // both add to it.
        GameStart_AddStep = CSorbelSubscribeManager::getInstance()->getAddSteps() + save.getGiftAddStep();
        save.setGiftAddStep(0);
        bringChosenBoosters();
        bringGoods(Moments::firstTurn());
        cellsToAvoid = tutorialCells();
    }
    bringGoods(takeVideoGift()); // which may come late
    placeBroughtEffects(&cellsToAvoid);

    if (GameStart_AddStep > 0) {
        driver().increaseStep(GameStart_AddStep);
        uiGameLayer->playIncreaseStepAnimate(GameStart_AddStep);
        tryRemoveEncourageText();
    }
    // Back to 0, or the next turn would grant the same moves again.
    GameStart_AddStep = 0;
}

// They are paid first: what the save could not take doesn't come.
void CSceneGame::bringChosenBoosters() {
    // Gathered before the payment, so that the stock recorded with each booster is the one from
    // before it was used.
    const auto chosen = chosenBoosters();
    const std::vector<int> paid = CDataSave::getInstance()->consumeItemTakeInGame();
    for (const ChosenBooster& booster : chosen) {
        if (!std::ranges::count(paid, booster.type)) continue;
        if (booster.type == GoodsType_Color) m_BringInEffects.emplace_back(EffectColor, 1);
        if (booster.type == GoodsType_AddStep) GameStart_AddStep += kMovesOfBooster;
        if (booster.type == GoodsType_BoomLine) bringBombsAndLines(1);
        recordBoosterUse(booster.key, booster.stock);
    }
}

void CSceneGame::recordBoosterUse(const std::string& key, int stock) {
    // A level id of 0 skips this record only; the two below are made all the same.
    if (const int level = levelIdForStatistics())
        StatisticManager::getInstance()->statisticItemUse(Play_StageType, level, key, stock);
    GameAnalyticsManager::getInstance()->recordUseGoods(StageTypeEnum(Play_StageType), key);
    EventControler::recordBoosterUse();
}

void CSceneGame::bringGoods(const Moments::StartGoods& goods) {
    for (const auto& [key, count] : goods) {
        if (count <= 0) continue;
        if (key == "Goods_1") m_BringInEffects.emplace_back(EffectColor, count);
        // Added as double, so the sum cannot overflow an int before wholeAmount turns it back.
        if (key == "Goods_2") GameStart_AddStep = wholeAmount(double(GameStart_AddStep) + count);
        if (key == "Goods_9") m_BringInEffects.emplace_back(EffectBomb, count);
        // One draw decides for the whole count: 3 of them become three lines in the same
        // direction. Keys not named here bring nothing.
        if (key == "Goods_10")
            m_BringInEffects.emplace_back(engine::Random::next() % 2 ? EffectHorizontal : EffectVertical,
                                          count);
    }
}

void CSceneGame::bringBombsAndLines(int count) {
    m_BringInEffects.emplace_back(EffectBomb, count);
    m_BringInEffects.emplace_back(randomLineEffect(), count);
}

// Remainders 0 to 50 give a horizontal line, 51 to 99 a vertical one.
PiecesEffectType CSceneGame::randomLineEffect() {
    uint32_t draw = 0;
    engine::Random::entropy(&draw, sizeof draw);
    return draw % 100 <= 50 ? EffectHorizontal : EffectVertical;
}

void CSceneGame::placeBroughtEffects(const std::vector<CoordinateInt>* cellsToAvoid) {
    if (!m_BringInEffects.empty()) driver().randomChangeToEffectPieces(m_BringInEffects, cellsToAvoid);
}
