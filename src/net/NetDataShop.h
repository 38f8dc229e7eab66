#pragma once

#include "net/ServerRecords.h"

// Spending gold. The server keeps the balance: its reply sets ours and grants what was bought, in one step.
// Msg_ConsumeGoldSuccess then carries the purchase text, a std::string.
class NetDataShop {
public:
    static void handleDataConsumeGold(const RequestProperty* request, const MessageHttp* reply);
    // The one whose answer was lost, if there is one. The player's goods have just been counted. False: the
    // save refuses.
    static bool settlePayment();
};
