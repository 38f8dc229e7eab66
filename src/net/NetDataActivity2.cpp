#include "net/NetDataActivity2.h"

#include <algorithm>

#include "ads/AdsControler.h"
#include "events/EventJson.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "net/NetDataActivity.h"
#include "net/ServerDataManager.h"

namespace {

constexpr int kAdRules[] = {6, 7, 12, 15, 31, 35, 46};

void readEntry(const rapidjson::Value& entry) {
    int id = 0;
    readField(entry, "event_id", id);
    if (id == NetDataActivity2::SorbelCup)
        UserDataActivitySorbelCup::getInstance()->parseActivityData(entry);
    else if (id == NetDataActivity2::SorbelPass)
        UserDataActivitySorbelPass::getInstance()->parseActivityData(entry);
    else if (std::ranges::find(kAdRules, id) != std::end(kAdRules))
        AdsControler::getInstance()->parseControlConditionData(entry);
}

} // namespace

std::array<UserDataActivity2Base*, 2> NetDataActivity2::events() {
    return {UserDataActivitySorbelPass::getInstance(), UserDataActivitySorbelCup::getInstance()};
}

void NetDataActivity2::checkActivityValid() {
    for (UserDataActivity2Base* event : events()) {
        if (!event->checkDataUpdateNow()) continue;
        event->resetData();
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
    for (UserDataActivity2Base* event : events())
        event->resetData();
    m_downloaded = false;
}

void NetDataActivity2::handleDataOnlineActivity(const RequestProperty* request, const MessageHttp* reply) {
    if (NetDataActivity::readList(request, reply, readEntry)) m_downloaded = true;
}
