/*
 * Sends event requests in two ways: at once, with an answer whether it went out, or as progress
 * whose parameters are gathered later.
 */
#include "events/EventRequest.h"

#include <map>

#include "net/GoodsDoubt.h"
#include "net/RequestTable.h"
#include "storage/Transaction.h"

namespace {

std::map<std::string, std::string> byKey(const EventParameters& parameters) {
    std::map<std::string, std::string> map;
    // If a key comes twice, the later value wins.
    for (const auto& [key, value] : parameters)
        map[key] = value;
    return map;
}

} // namespace

bool sendEventRequest(RequestNetEnum kind, const EventParameters& parameters) {
    auto map = byKey(parameters);
    // Requests that spend are held back while goods are in doubt; the caller gets false and
    // nothing goes out.
    if (findRequestKind(kind)->has(RequestKind::kSpends) && GoodsDoubt::getInstance()->holdsSpending())
        return false;
    return ServerDataManager::getInstance()->requestNetData(kind, &map) == ServerDataManager::Sent;
}

void uploadEventData(RequestNetEnum kind, std::function<EventParameters()> current) {
    Transaction::afterCommit([kind, current = std::move(current)] {
        // The parameters are made when this inner function is called, so what `current` captures
        // must live until then.
        ServerDataManager::getInstance()->uploadProgress(kind, [current] { return byKey(current()); });
    });
}
