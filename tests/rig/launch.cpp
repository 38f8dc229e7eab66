/*
 * Brings up the game's process-wide state without a window: search paths, then the platform
 * globals, then the game data, the upgrade of the save's database ahead of its first load, the
 * managers, and the rest of the save. Phone::start() calls this once it has set the paths, the
 * settings and the Java side.
 */
#include "tests/rig/phone.h"

#include "base/files.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/DataGame.h"
#include "gamedata/SceneFlags.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/DeviceIdentity.h"
#include "platform/PlatformInterface.h"
#include "platform/StatisticManager.h"

namespace rig {

// In the order of the app's start-up tasks.
void Phone::launch() {
    m_screens.emplace();
    for (const char* folder : {"autores/single", "data"}) // the jigsaw looks whether it has its pictures
        engine::Files::addSearchPath(folder);

    PlatformInterface::loadDataFromAndroid();
    OpendUDID = DKCountly::getOpenUDID();
    PlatformInterface::checkIapChannel();
    G_Platform = PlatformInterface::getPlatform();
    G_PackageName = PlatformInterface::getPackageName();
    G_AppVersion = PlatformInterface::getAppVersion();
    G_Country = PlatformInterface::getCountry();

    CDataGame::getInstance()->loadData();
    save().tryUpgradeDB();
    save().loadDataGameStart();
    StatisticManager::getInstance()->start();
    ServerDataManager::getInstance()->start();
    ActivityManager::getInstance()->start();
    save().loadData();
    // Set last, when everything above has been loaded.
    G_HadEnterGame = true;
}

} // namespace rig
