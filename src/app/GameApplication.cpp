/*
 * Sets the game up at launch, and halts or revives its frames, sound and bookkeeping as it leaves
 * the screen and returns. onLaunch fits the screen, adds the search paths and installs the popup
 * table and scene factory before it puts the first transfer scene on stage. The background and
 * foreground handlers mirror each other through EngineLoopControl, whose count lets several
 * callers ask for a halt. Steps under G_DataLoadComplete are left out while the data is still
 * loading.
 */
#include "app/GameApplication.h"

#include "ads/AdsControler.h"
#include "app/Navigation.h"
#include "app/PopupTable.h"
#include "app/SceneFactory.h"
#include "app/StartUp.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/log.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"

#include "engine/texture.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "net/CountryCodeManager.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/DKStatisticsIntegrate.h"
#include "social/SorbelWechatManager.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"
#include "store/SorbelSubscribeManager.h"
#include "ui/nodes/ScreenScale.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using namespace engine;

namespace {

constexpr const char* kSearchPaths[] = {
    "autores", "autores/single", "autores/singlepot", "autores/json", "autospine", "music", "video",
    "fonts",   "data",           "data/configui",     "effect",       "Grid",      "shader"};

// Screens taller than 16:9 keep the width and get longer; all others keep the height.
void fitTheScreen() {
    constexpr Size kDesign{1080, 1920};
    const Size frame = Screen::frame();
    // An exact 16:9 frame gives 1.77777..., just under the limit, so it counts as not tall and
    // keeps the height.
    const bool tall = frame.height / frame.width > 1.7778f;
    Screen::setDesign(kDesign.width, kDesign.height, tall ? Screen::Keep::Width : Screen::Keep::Height);
    // A 1080 x 2400 frame keeps the width, so the design grows to 2400 high and the scale is 2400
    // / 1920 = 1.25. When the height is kept the scale is 1.
    G_LongScreeScale = Screen::size().height / kDesign.height;
    TileScaleNumber = AUTORES_SCALE;
    setContentScale(AUTORES_SCALE);
}

void resumeSoundWithTheFrames() {
    post([] {
        VoiceControl::shared()->resumeMusic();
        VoiceControl::shared()->resumeAllEffects();
    });
}

} // namespace

bool GameApplication::onLaunch() {
    fitTheScreen();
    for (const char* path : kSearchPaths)
        Files::addSearchPath(path);
    CDataGame::getInstance()->loadMultiLanguageConfig();
    DKStatisticsIntegrate::getInstance();
    PopupLayerManager::getInstance()->setTable(popupTable());
    // CommonTransferScene::update gets the next scene from this factory. Until it is set NewScene
    // answers null, and the home scene could not follow its transfer scene.
    Common::SceneFactory::GetInstance()->SetCustomFactory(mySceneFactory);
    Stage::replace(GoToHomeScene());
    Files::remove(Files::writablePath() + "FBHeadPicCachePath/");
    AdsControler::getInstance();
    CountryCodeManager::getInstance()->requestCountryCode();
    return true;
}

void GameApplication::onEnterBackground() {
    EngineLoopControl::getInstance()->stopAnimation();
    VoiceControl::shared()->pauseMusic();
    VoiceControl::shared()->pauseAllEffects();
    // The app can leave the screen before its data has loaded; the sync, the statistics and the
    // message are then skipped.
    if (G_DataLoadComplete) {
        CDataSave::getInstance()->syncUnlimitConsumeInDB();
        StatisticManager::getInstance()->applicationDidEnterBackground();
        dk::MessageCenter::getInstance()->postMessage(Msg_AppDidEnterBackground);
    }
    logLine("The game is in the background");
}

void GameApplication::onEnterForeground() {
    EngineLoopControl::getInstance()->startAnimation();
    resumeSoundWithTheFrames();
    if (G_DataLoadComplete) {
        thisDay.visit.checkInFailed = false; // the player may have made room for it
        dk::MessageCenter::getInstance()->postMessage(Msg_AppWillEnterForeground);
        StatisticManager::getInstance()->applicationWillEnterForeground();
    }
    SorbelWechatManager::getInstance()->applicationWillEnterForeground();
    CSorbelSubscribeManager::tryCheckAllAccountState();
    IapManager::getInstance()->breakPlaying();
    logLine("The game is in the foreground");
}

EngineLoopControl* EngineLoopControl::getInstance() {
    static EngineLoopControl control;
    return &control;
}

void EngineLoopControl::stopAnimation() {
    // Only the step from 0 to 1 stops the loop. After two stops, one start leaves the count at 1
    // and the frames halted.
    if (++m_stops != 1) return;
    logLine("The frames stop");
    App::get()->stopLoop();
}

void EngineLoopControl::startAnimation() {
    // A start without a stop finds 0 and is ignored, so the count never turns negative and the
    // next stop still acts. From 2, the first start gives 1 and returns; the second reaches 0 and
    // restarts the loop.
    if (m_stops <= 0 || --m_stops != 0) return;
    logLine("The frames go on");
    App::get()->startLoop();
}
