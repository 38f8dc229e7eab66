#include "net/NewDay.h"

#include <functional>
#include <optional>

#include "base/clock.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SceneFlags.h"
#include "gamedata/ThisDay.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "net/NetDataLogin.h"
#include "net/RequestFacts.h"
#include "platform/PlatformInterface.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "store/SorbelSubscribeManager.h"

namespace {

double s_lastCheck = 0; // running time; no frames run in the background, so a gap is a stay there
bool s_returned = false;

// By the server's clock, since a phone's may be wrong, and be set right amid the day; 0 before a login has
// told it. Those who play at midnight don't all ask at once: each device has its own second in the minutes
// after it.
int today() {
    constexpr int kFirst = 60, kSpread = 240; // seconds
    const std::optional<int64_t> now = dk::serverSecond();
    if (!now) return 0;
    const auto delay = int64_t(kFirst + std::hash<std::string>{}(OpendUDID) % kSpread);
    return int((*now - delay) / dk::one_day_second);
}

// Who plays a level, reads a popup or buys something keeps what is on the screen. What was left open before
// a long stay in the background is no reason to wait, but a level is.
bool wouldDisturb() {
    return G_SceneInGame || (!s_returned && DataCommon.modalLayers > 0);
}

void beginVisit() {
    thisDay.visit = {};
    NetDataLogin::getInstance()->repeat(); // for what the player has reached on another device
    DataIAPItem.received = false;
    NetDataActivity::readAnew();
    NetDataActivity2::getInstance()->readAnew();
    DataWorldRank.reset();
    CDataSave::getInstance()->clearFriendsRanks();
    SorbelFacebookManager::getInstance()->askAnew();
    CSorbelSubscribeManager::tryCheckAllAccountState();
    dk::post(Msg_VisitBegins);
}

void beginDay() {
    thisDay = {.number = today()};
    beginVisit();
}

} // namespace

void NewDay::check() {
    const double now = engine::Clock::runTime();
    if (s_lastCheck > 0 && now > s_lastCheck + kLongAway) s_returned = true;
    s_lastCheck = now;
    if (thisDay.number == 0) thisDay.number = today();
    if (!G_SceneInGame && DataCommon.modalLayers == 0) {
        NetDataActivity::endUnnamed();
        NetDataActivity2::getInstance()->endUnnamed();
    }
    const bool dayIsOver = today() > thisDay.number; // the clock may go back a second with a login
    if ((!dayIsOver && !s_returned) || wouldDisturb() || !PlatformInterface::nextWorkEnable()) return;
    dayIsOver ? beginDay() : beginVisit();
    s_returned = false;
}
