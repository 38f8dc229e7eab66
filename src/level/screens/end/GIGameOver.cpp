#include "base/log.h"
#include "boardview/BoardShow.h"
#include "events/Moments.h"
#include "events/StoredWin.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"
#include "platform/StatisticManager.h"
#include "storage/DataSave.h"
#include "ui/notices/FullStorage.h"
#include "ui/notices/PopupLayerCommonHint.h"

using namespace ui;
using boardview::scene;
using engine::logLine;

namespace {

constexpr char kCompletedHint[] = "layerCommonHint";
constexpr int kBonusSound = 33;
constexpr float kShoutSeconds = 1; // what is left to a combo's shout before anything else comes

bool shoutShows() {
    return scene().topLayer()->child("shoutTextSprite") != nullptr;
}

// The view that closes a level: it has a win stored, announces the bonus phase, has the win raised by it, and
// hands over to the screens of the end.
class GIGameOver : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override {
        if (id == MsgTypeLevelWon) handleLevelWon(*static_cast<MsgLevelWon*>(msg));
        if (id == MsgTypeMissionAllComplete) handleShowTime();
        if (id != MsgTypeGameOver) return;
        handleGameOver(static_cast<MsgGameOver*>(msg));
        if (Node* hint = scene().topLayer()->child(kCompletedHint)) hint->leaveParent();
    }

private:
    void handleLevelWon(const MsgLevelWon& msg);
    bool keepWin();
    static void handleShowTime();
    static void playShowTimeAnimate();
    void handleGameOver(const MsgGameOver* msg);
    static void tellMap(const StoredWin& win);
    static void winIsStored(int scoreBeforeRaise);
    static void handOverSoon();
    static void handOver();

    StoredWin m_win;
};

// The bonus lasts 10 to 20 seconds, and the phone may end the app in any of them. While the storage is full
// the level stands still under a notice: nothing is celebrated that isn't stored.
void GIGameOver::handleLevelWon(const MsgLevelWon& msg) {
    uiGameLayer->setPauseButtonEnable(false);
    DataGameOver.stars = msg.stars;
    DataGameOver.score = msg.score;
    onceStored(&scene(), [this] { return keepWin(); }, {});
}

bool GIGameOver::keepWin() {
    Moments::gameOver();
    m_win = storeWin();
    tellMap(m_win);
    return m_win.isStored();
}

void GIGameOver::handleShowTime() {
    logLine("====== GIGameOver::handleShowTime");
    const float wait = shoutShows() ? kShoutSeconds : 0;
    if (wait > 0) GameDirector::getInstance()->increaseAllCompleteTime(wait);
    scene().delayTimeHandle(
        [] {
            scene().tryRemoveEncourageText();
            if (scene().getGameSceneState() == GameSceneState_GameOver) return;
            playSound(kBonusSound);
            playShowTimeAnimate();
        },
        wait);
}

void GIGameOver::playShowTimeAnimate() {
    logLine("====== GIGameOver::playShowTimeAnimate");
    auto* hint =
        PopupLayerCommonHint::create("win_levelcompleted", kTitle.sized(114).shadowed(0x814A35C0, -5));
    scene().topLayer().add(hint, 3).named(kCompletedHint);
    hint->appearWaitAndDisappear(0.88f, 1.2f, 0.56f);
}

void GIGameOver::handleGameOver(const MsgGameOver* msg) {
    logLine("====== GIGameOver::handleGameOver: victory=%d, stageType=%d, level=%d", msg->win, Play_StageType,
            Play_LevelID);
    scene().setGameSceneState(GameSceneState_GameOver);
    uiGameLayer->setPauseButtonEnable(false);
    DataGameOver.victory = msg->win;
    DataGameOver.stars = msg->stars;
    DataGameOver.score = msg->score;
    if (msg->win) {
        const auto store = [this] { return (m_win.isStored() || keepWin()) && raiseWin(m_win); };
        return onceStored(&scene(), store, [score = msg->scoreBeforeRaise] { winIsStored(score); });
    }
    Moments::gameOver();
    logLine("====== GIGameOver::handleGameOver girlPlaySad");
    uiGameLayer->girlPlaySad();
    handOverSoon();
}

void GIGameOver::winIsStored(int scoreBeforeRaise) {
    uiGameLayer->girlPlayHappy();
    if (scoreBeforeRaise > 0)
        StatisticManager::getInstance()->statisticScoreError(
            Play_StageType, CSceneGame::levelIdForStatistics(),
            GameDirector::getInstance()->getOneStarScore(), scoreBeforeRaise);
    handOverSoon();
}

void GIGameOver::handOverSoon() {
    logLine("====== GIGameOver::handleGameOver Middle");
    scene().delayTimeHandle(handOver, shoutShows() ? kShoutSeconds : 0.5f);
    logLine("====== GIGameOver::handleGameOver End");
}

void GIGameOver::tellMap(const StoredWin& win) {
    UnlockPropGetAward = win.unlockedBooster;
    const int newest = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    shownMap = {.stageType = Play_StageType,
                .levelID = win.newMapLevel ? newest : DefaultShow_LevelID,
                .needPlayLevelUnlock = win.showsUnlock};
    if (win.newMapLevel && !win.showsUnlock) DataCommon.newestLevelWon = true;
}

void GIGameOver::handOver() {
    logLine("====== GIGameOver::handleGameOver Activity begin");
    if (DataGameOver.victory) {
        uiGameLayer->setVisible(false);
        scene().setGameLayerShakeEnable(false);
        scene().boardLayer()->run(moveBy(0.5f, {1.5f * VisibleRect::getVisibleSize().width, 0}));
        scene().showWinCelebrateLayer();
    } else {
        scene().intoGameOverLayer();
    }
    logLine("====== GIGameOver::handleGameOver Activity end");
}

} // namespace

VIEW_MAKER(GIGameOver)
