#pragma once

#include "net/ServerRecords.h"

// The offer for new players. The server says whether it runs, for which product and how long; it is withdrawn
// when the player has spent as much as that product's limit. Screens read DataNoobPurchaseGift.
class NetDataNoobPurchaseGift {
public:
    static void handleRequestStatusData(const RequestProperty* request, const MessageHttp* reply);
    static bool checkEnable(); // whether it is offered now; once catalogue or purchases have changed
};
