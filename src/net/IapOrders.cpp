#include <algorithm>

#include "gamedata/DataGame.h"
#include "net/NetDataInAppPurchase.h"
#include "net/ServerReply.h"
#include "platform/PlatformInterface.h"
#include "store/IapLayer.h"
#include "store/IapManager.h"
#include "store/ReportedReceipts.h"

namespace json = engine::json;

namespace {

// Takes the purchase up again, now with its order. Without a number the store would ask for one again and
// again.
void followOrder(const ServerReply& reply, bool accepted, bool withToken) {
    const auto text = [&reply](const char* key) { return reply.text(key).value_or(""); };
    if (!accepted || text("identifier").empty() || text("order_id").empty())
        IapLayer::getInstance()->showIapLayer(IAPState_AccountProblem);
    else if (withToken)
        IapManager::getInstance()->purchase(text("identifier"), text("order_id"), text("token"),
                                            text("callback_url"));
    else
        IapManager::getInstance()->purchase(text("identifier"), text("order_id"));
}

} // namespace

void NetDataInAppPurchase::handleDataCustomOrderId(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    followOrder(reply, reply.says(1), false);
}

void NetDataInAppPurchase::handleDataShareItToken(const RequestProperty*, const MessageHttp* message) {
    if (currentIapChannel() != IapChannel::ShareIt) return;
    const ServerReply reply(message);
    followOrder(reply, reply.saysOrOmits(0), true);
}

void NetDataInAppPurchase::handleDataAriesIapOrder(const RequestProperty*, const MessageHttp* message) {
    if (currentIapChannel() != IapChannel::AriesAha && currentIapChannel() != IapChannel::AriesPs) return;
    const ServerReply reply(message);
    followOrder(reply, reply.saysOrOmits(0), false);
}

// Orders whose goods the server still owes become receipts, and are verified like all others. Each is written
// to the disk, so a frame can't take any number of them; the server names the others again.
void NetDataInAppPurchase::handleDataNoPamentIapOrder(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    constexpr size_t kMostOrders = 20;
    const json::Value& orders = reply["order_id"];
    for (size_t i = 0; i < std::min(json::size(orders), kMostOrders); ++i) {
        const json::Value& orderId = json::element(json::element(orders, i), 0);
        const json::Value& identifier = json::element(json::element(orders, i), 1);
        if (orderId.IsString() && identifier.IsString())
            ReportedReceipts::add({orderId.GetString(), identifier.GetString(), "", ""});
    }
    ReportedReceipts::moveIntoSave();
}
