/*
 * Loads what the game needs at its start along two paths. One worker thread preloads the sound
 * effects, while the steps in kTasks go one after another to MainThreadHandler. Each path reports
 * its end through its own flag in DataCommon, asyncLoadDone or syncLoadDone, so both must be set
 * before everything is in. The order of the steps matters, as later ones use what earlier ones
 * have fetched.
 */
#include "app/StartUp.h"

#include <thread>

#include "app/update/UpdateCtrl.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/random.h"
#include "base/settings.h"
#include "core/messages/MainThreadHandler.h"
#include "engine/font.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/Switches.h"
#include "net/CountryCodeManager.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/DeviceIdentity.h"
#include "platform/PlatformInterface.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/AntiAddictionManager.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"
#include "ui/nodes/UIEdit.h"
#include "ui/resources/VoiceControl.h"

using namespace engine;

namespace {

void identifyDevice() {
    PlatformInterface::loadDataFromAndroid();
    Random::seed(static_cast<uint32_t>(Clock::now()));
    OpendUDID = DKCountly::getOpenUDID();
    // A missing setting reads as 1, so a player without a stored value counts as new.
    GameAnalyticsManager::getInstance()->setNewUser(Settings::getInt("is_first_launch", 1) != 0);
}

void askThePlatform() {
    PlatformInterface::checkIapChannel();
    BrivaneAdjustManager::getInstance()->checkAdjustFlag();
    BrivaneFirebaseManager::getInstance()->checkFirebaseFlag();
    G_Platform = PlatformInterface::getPlatform();
    G_PackageName = PlatformInterface::getPackageName();
    G_TimeZone = PlatformInterface::getTimeZone();
    G_AppVersion = PlatformInterface::getAppVersion();
    G_SystemVersion = PlatformInterface::getSystemVersion();
    G_DeviceModle = PlatformInterface::getDeviceModle();
    G_DeviceEmail = PlatformInterface::getDeviceEmail();
    G_Country = CountryCodeManager::getInstance()->getCountryCode();
    BrivaneFirebaseManager::getInstance()->setUserProperty("country", G_Country);
    DataFromSDK.adjust_adid = PlatformInterface::getAdjustAdid();
    DataFromSDK.adjust_gpsadid = PlatformInterface::getAdjustGpsAdid();
    DataFromSDK.adjust_idfa = PlatformInterface::getAdjustIdfa();
    // Set after the three Adjust ids, so whoever sees it true finds them already asked for.
    DataFromSDK.loaded = true;
    AntiAddictionManager::getInstance()->tryCompletion();
}

void removePartnersLaunchImage() {
    if (currentIapChannel() == IapChannel::TaVik) PlatformInterface::removeLaunchImage();
}

void prepareLayoutEditor() {
    CUIEdit::enableUIEdit(Switch_Game_UIEdit);
    CUIEdit::m_strUIConfigOutputPath = Files::writablePath() + "uiconfig.json";
}

void startManagers() {
    // Inclusive: channel 7 still requests its products, channel 8 does not.
    constexpr int kLastChannelWithProductList = 7;
    // The manager is started before the launch is recorded through it.
    StatisticManager::getInstance()->start();
    StatisticManager::getInstance()->statisticGameLaunch();
    BrivaneAdjustManager::getInstance()->recordGameLaunch();
    BrivaneFirebaseManager::getInstance()->recordGameLaunch();
    ServerDataManager::getInstance()->start();
    ActivityManager::getInstance()->start();
    if (currentIapChannel() <= kLastChannelWithProductList) IapManager::getInstance()->requestProducts();
}

void beginHotUpdate() {
    Common::UpdateCtrl::getInstance()->beginUpdate();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_Launch);
}

// Keep the order when adding a row: the channel is checked in AAA-1 before BBB-1 and FFF read it,
// and the database is upgraded in DDD before DDD-1 and GGG load from it. The work is a plain
// function pointer, so a lambda here cannot capture anything. The last row alone has a done step,
// which marks the whole chain as finished.
const struct Task {
    const char* tag;
    void (*work)();
    void (*done)(std::string) = nullptr;
} kTasks[] = {
    {"AAA", identifyDevice},
    {"AAA-1", askThePlatform},
    {"BBB", [] { G_DataVersion = Common::UpdateCtrl::getInstance()->loadLocal(); }},
    {"BBB-1", removePartnersLaunchImage},
    {"CCC", [] { CDataGame::getInstance()->loadData(); }},
    {"DDD", [] { CDataSave::getInstance()->tryUpgradeDB(); }},
    {"DDD-1", [] { CDataSave::getInstance()->loadDataGameStart(); }},
    {"EEE", prepareLayoutEditor},
    {"FFF", startManagers},
    {"GGG", [] { CDataSave::getInstance()->loadData(); }},
    {"HHH", beginHotUpdate, [](std::string) { DataCommon.syncLoadDone = true; }},
};

} // namespace

// The thread is waited for when the process ends, so that it never outlives the sounds.
void StartUp::loadDataMultiThreadAsync() {
    // Fetched before the thread starts, so the worker is given a finished object and does not have
    // to create it.
    VoiceControl* const sound = VoiceControl::shared();
    // A static local is built once, so a second call starts no second thread.
    static struct Reader {
        std::thread thread;
        // Destroying a std::thread that is still joinable would terminate the process, so the join
        // is needed even if the work ended long ago.
        ~Reader() { thread.join(); }
    } reader{std::thread([sound] {
        sound->preloadEffect();
        // The worker leaves the flag and the board effects to posted work, which is handed over
        // only after preloadEffect has returned.
        post([sound] {
            DataCommon.asyncLoadDone = true;
            sound->prepareBoardEffects();
        });
    })};
}

void StartUp::loadDataSync() {
    Font::openHelpers();
    // The handler receives the rows from first to last; a row without a done step passes null for
    // it.
    for (const Task& task : kTasks)
        Singleton<MainThreadHandler>::getInstance()->newTask(task.work, task.tag, task.done);
}
