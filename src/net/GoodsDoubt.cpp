#include "net/GoodsDoubt.h"

#include <string>
#include <utility>

#include "base/clock.h"
#include "base/frame.h"
#include "base/misfits.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/ServerClock.h"
#include "gamedata/AppRecords.h"
#include "net/NetDataActivity2.h"
#include "net/NetDataShop.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"
#include "storage/GoldPayment.h"
#include "storage/Transaction.h"

namespace {

// In seconds. Without the upload of the log a count is less exact; without the count nobody can pay.
constexpr double kLongestWaitForUpload = 10;
constexpr double kLongestRest = 3;

ServerDataManager& server() {
    return *ServerDataManager::getInstance();
}

} // namespace

void GoodsDoubt::raise() {
    if (!std::exchange(m_goods, true)) m_raised = engine::Clock::runTime();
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

void GoodsDoubt::askForLists() {
    DataActivity.received = false;
    NetDataActivity2::getInstance()->setDownloadFlag(false);
}

bool GoodsDoubt::isCountDue() const {
    const bool unconfirmed = !CDataSave::getInstance()->getUnconfirmedGoodsChanges().empty();
    const bool waited = m_goods && engine::Clock::runTime() > m_raised + kLongestWaitForUpload;
    return (m_goods || m_afterUpload) && (!unconfirmed || waited) && m_pause.isOver();
}

bool GoodsDoubt::recount() {
    const double now = engine::Clock::runTime();
    const bool quiet = !server().changesGoods();
    if (quiet && std::exchange(m_listsDue, false)) askForLists();
    if (quiet && isCountDue() && !server().existFixedTypeRequest(RequestNet_LoginUser) &&
        server().requestNetData(RequestNet_CountGoods) == ServerDataManager::Sent) {
        m_overtaken = false;
        m_sent = now;
    }
    return server().existFixedTypeRequest(RequestNet_CountGoods) && now < m_sent + kLongestRest;
}

void GoodsDoubt::readCount(const RequestProperty*, const MessageHttp* reply) {
    if (takeCounts(*reply)) {
        m_goods = false;
        m_pause = {};
    } else {
        raise();
        m_pause.begin();
    }
}

bool GoodsDoubt::takeCounts(const MessageHttp& message) {
    const engine::json::Misfits misfits;
    CDataSave& save = *CDataSave::getInstance();
    const ServerReply reply(&message);
    const std::string key = reply.text("pkey").value_or("");
    if (m_overtaken || key.empty() || reply.text("user_id") != save.getPlayerID()) return false;
    PublicKey = key;
    if (server().mayBeOutdated()) return false;

    m_afterUpload = false; // the counts tell whether it has to be
    Transaction whole(save.getSqliteDataSave());
    dk::hearServerClock(engine::json::getInt64(reply.root(), "cur_time"));
    save.energyTimeDataSync(reply["energytime"]);
    save.goodsDataSyncWithJsonUnlimit(reply["unlimit_goods"]);
    save.goodsDataSyncWithJson(reply["goods"]);
    // Counts that stay garbled for a minute are taken as they are, since the player has to be able to pay.
    // The next one puts them right.
    const bool garbled = misfits.any();
    if ((garbled && !m_pause.isLongest()) || !whole.commit()) return false;
    m_spendingHeld = false;
    // Only the gold tells what became of a payment.
    const bool goldKnown = !garbled || engine::json::member(reply["goods"], "Gold").IsInt();
    return goldKnown && NetDataShop::settlePayment();
}

void GoodsDoubt::followLogin() {
    m_overtaken = true;
    m_spendingHeld = GoldPayment::unanswered().has_value();
    if (m_spendingHeld || server().mayBeOutdated()) raise();
}
