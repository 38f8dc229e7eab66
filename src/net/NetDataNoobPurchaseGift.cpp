#include "net/NetDataNoobPurchaseGift.h"

#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "net/ServerReply.h"

void NetDataNoobPurchaseGift::handleRequestStatusData(const RequestProperty*, const MessageHttp* message) {
    constexpr int kRunning = 1;
    const ServerReply reply(message);
    const std::optional<int> status = reply.result(0);
    if (!status) return;

    StrNoobPurchaseGift& offer = DataNoobPurchaseGift;
    thisDay.visit.newPlayerGiftKnown = true;
    offer.status = *status;
    offer.identifier = reply.text("identifier").value_or("");
    offer.granted = engine::json::toInt(reply["gift_enable"]);
    const int seconds = engine::json::toInt(reply["deadline"]);
    if (seconds > 0 && status == kRunning)
        TimeRecover::getInstance()->addRecover(offer.countdown, seconds, TimeRecover::kAccountTag);
    checkEnable();
}

// The catalogue may come after the offer.
bool NetDataNoobPurchaseGift::checkEnable() {
    StrNoobPurchaseGift& offer = DataNoobPurchaseGift;
    CDataGame& game = *CDataGame::getInstance();
    const bool sold = game.checkFixedIapDataEnable(game.getFixedIdentifierIapData(offer.identifier));
    offer.gift_enable = sold ? offer.granted : 0;
    return offer.gift_enable != 0;
}
