#include "net/GoodsDoubt.h"

#include <map>
#include <string>
#include <utility>

#include "base/clock.h"
#include "base/frame.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/ServerClock.h"
#include "gamedata/AppRecords.h"
#include "net/NetDataActivity2.h"
#include "net/NetDataLogin.h"
#include "net/NetDataShop.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"
#include "storage/GoldPayment.h"
#include "storage/PlayerInfo.h"

namespace {

// Seconds after a recount that was of no use: the server has others to serve.
constexpr double kPause = 10;

ServerDataManager& server() {
    return *ServerDataManager::getInstance();
}

} // namespace

void GoodsDoubt::raise() {
    m_goods = true;
    if (StrDataBase* event = server().eventBeingRead()) readAnew(*event);
}

void GoodsDoubt::readAnew(StrDataBase& event) {
    m_events.insert(&event);
    m_listsDue = true;
}

bool GoodsDoubt::mayRead(StrDataBase& event) {
    if (server().mayBeOutdated(&event)) {
        readAnew(event);
        return false;
    }
    // Screens that are open show it anew once it is filled.
    if (m_events.erase(&event) > 0)
        engine::post([] { dk::MessageCenter::getInstance()->postMessage(Msg_ActivityUpdate); });
    return true;
}

bool GoodsDoubt::wantsEntry(StrDataBase& event) {
    return (!event.valid || m_events.contains(&event)) && mayRead(event);
}

bool GoodsDoubt::recount() {
    if (server().existFixedTypeRequest(RequestNet_LoginUser)) return true;
    const bool quiet = !server().changesGoods();
    if (quiet && std::exchange(m_listsDue, false)) askForLists();

    const bool due = m_goods && engine::Clock::runTime() >= m_nextRecount;
    if (!due || !CDataSave::getInstance()->getOneGoodsChangeRecordJson().empty()) return false;
    if (!quiet) return true; // two jobs that fail in turn would keep it waiting for ever
    if (!NetDataLogin::getInstance()->repeat()) return false;
    m_goods = false;
    return true;
}

void GoodsDoubt::askForLists() {
    DataActivity.received = false;
    NetDataActivity2::getInstance()->setDownloadFlag(false);
}

void GoodsDoubt::readRecount(const MessageHttp* message) {
    m_nextRecount = engine::Clock::runTime() + kPause;
    CDataSave& save = *CDataSave::getInstance();
    const ServerReply reply(message);
    const std::string key = reply.text("pkey").value_or("");
    const bool usable = reply.text("user_id") == save.getPlayerID() && !key.empty();
    if (usable) PublicKey = key;
    if (!usable || server().mayBeOutdated()) m_goods = true;
    if (m_goods) return;

    const std::map<std::string, int> before = save.getPlayerInfo().goodsCounts;
    dk::hearServerClock(engine::json::getInt64(reply.root(), "cur_time"));
    save.energyTimeDataSync(reply["energytime"]);
    save.goodsDataSyncWithJsonUnlimit(reply["unlimit_goods"]);
    save.goodsDataSyncWithJson(reply["goods"]);
    if (m_goods) return; // a change from the log may count twice
    if (save.getPlayerInfo().goodsCounts != before) m_nextRecount = 0;
    m_spendingHeld = false;
    NetDataShop::settlePayment();
}

void GoodsDoubt::followLogin() {
    m_spendingHeld = GoldPayment::unanswered().has_value();
    if (m_spendingHeld || server().mayBeOutdated()) raise();
}
