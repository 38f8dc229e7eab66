#include "net/NetDataNoobPurchaseGift.h"

#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"

void NetDataNoobPurchaseGift::handleRequestStatusData(const RequestProperty*, const MessageHttp* message) {
    constexpr int kRunning = 1;
    const ServerReply reply(message);
    const std::optional<int> status = reply.result(0);
    if (!status) return;

    StrNoobPurchaseGift& offer = DataNoobPurchaseGift;
    thisDay.visit.newPlayerGiftKnown = true;
    offer.status = *status;
    offer.identifier = reply.text("identifier").value_or("");
    offer.gift_enable = engine::json::toInt(reply["gift_enable"]);
    const int seconds = engine::json::toInt(reply["deadline"]);
    if (seconds > 0 && status == kRunning)
        TimeRecover::getInstance()->addRecover(offer.countdown, seconds, TimeRecover::kAccountTag);
    checkEnable();
}

bool NetDataNoobPurchaseGift::checkEnable() {
    StrNoobPurchaseGift& offer = DataNoobPurchaseGift;
    if (offer.gift_enable == 0) return false;
    const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(offer.identifier);
    const float spent = CDataSave::getInstance()->getPurchaseSum();
    if (!product || (product->purchase_limit_cost > 0 && product->purchase_limit_cost <= spent))
        offer.gift_enable = 0;
    return offer.gift_enable != 0;
}
