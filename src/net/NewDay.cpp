#include "net/NewDay.h"

#include <functional>
#include <utility>

#include "base/clock.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/Days.h"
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

// The phone's clock may be ahead of the server's. And those who play at midnight don't all ask at once: each
// device has its own second in the five minutes after it.
int today() {
    constexpr int kClocksDiffer = 60, kSpread = 240; // seconds
    const auto delay = int(kClocksDiffer + std::hash<std::string>{}(OpendUDID) % kSpread);
    return int((dk::currentSecond() - delay) / dk::one_day_second);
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
    const double away = now - std::exchange(s_lastCheck, now);
    if (thisDay.number == 0) {
        thisDay.number = today();
        return;
    }
    if (!G_SceneInGame && DataCommon.modalLayers == 0) {
        NetDataActivity::endUnnamed();
        NetDataActivity2::getInstance()->endUnnamed();
    }
    if (away > kLongAway) s_returned = true;
    const bool dayIsOver = thisDay.number != today();
    if ((!dayIsOver && !s_returned) || wouldDisturb() || !PlatformInterface::nextWorkEnable()) return;
    dayIsOver ? beginDay() : beginVisit();
    s_returned = false;
}
