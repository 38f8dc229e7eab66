#include "net/NetDataActivity2.h"

#include "ads/AdsControler.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataActivity.h"
#include "net/ServerDataManager.h"

namespace {

std::set<int> s_named; // by the list that is being read

StrDataBase* readEntry(const rapidjson::Value& entry) {
    int id = 0;
    readField(entry, "event_id", id);
    s_named.insert(id);
    if (id == NetDataActivity2::SorbelCup) {
        UserDataActivitySorbelCup::getInstance()->parseActivityData(entry);
        return &DataSorbelCup;
    }
    if (id == NetDataActivity2::SorbelPass) {
        UserDataActivitySorbelPass::getInstance()->parseActivityData(entry);
        return &DataSorbelPass;
    }
    AdsControler::getInstance()->parseControlConditionData(entry);
    return nullptr;
}

} // namespace

std::array<NetDataActivity2::Event, 2> NetDataActivity2::events() {
    return {{{SorbelPass, UserDataActivitySorbelPass::getInstance(), &DataSorbelPass},
             {SorbelCup, UserDataActivitySorbelCup::getInstance(), &DataSorbelCup}}};
}

void NetDataActivity2::checkActivityValid() {
    for (const Event& event : events()) {
        if (!event.rules->checkDataUpdateNow()) continue;
        event.rules->resetData();
        m_downloaded = false;
    }
}

bool NetDataActivity2::tryDownloadAllActivity() {
    ServerDataManager& server = *ServerDataManager::getInstance();
    if (m_downloaded || server.existFixedTypeRequest(RequestNet_OnlineActivity2)) return false;
    server.requestNetData(RequestNet_OnlineActivity2);
    return true;
}

void NetDataActivity2::resetAllActivity() {
    for (const Event& event : events())
        event.rules->resetData();
    m_downloaded = false;
}

void NetDataActivity2::readAnew() {
    m_downloaded = false;
    for (const Event& event : events())
        if (event.record->valid) GoodsDoubt::getInstance()->readAnew(*event.record);
}

void NetDataActivity2::endUnnamed() {
    if (m_unnamed.empty()) return;
    for (const Event& event : events())
        if (m_unnamed.contains(event.id)) event.rules->resetData();
    m_unnamed.clear();
    dk::post(Msg_ActivityUpdate);
}

void NetDataActivity2::handleDataOnlineActivity(const RequestProperty* request, const MessageHttp* reply) {
    s_named.clear();
    const NetDataActivity::List list = NetDataActivity::readList(request, reply, readEntry);
    if (list == NetDataActivity::List::Missing) return;
    m_downloaded = true;
    if (list != NetDataActivity::List::Whole || reply->responseCode != MessageHttp::kOk)
        return; // with gaps, or turned down for now

    AdsControler::getInstance()->forgetOtherRules(s_named);
    // What is over may still have awards for the player.
    m_unnamed.clear();
    for (const Event& event : events())
        if (!s_named.contains(event.id) && NetDataActivity::endsEarly(event.rules->secondsToPlay()))
            m_unnamed.insert(event.id);
}
