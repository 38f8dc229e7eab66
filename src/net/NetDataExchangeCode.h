#pragma once

#include "net/ServerRecords.h"

// Redeem codes: grants what the server gives for one, leaves the outcome in DataExchangeCode and wakes the
// popup with Msg_ExchangeCodeResult.
class NetDataExchangeCode {
public:
    static void handleDataExchange(const RequestProperty* request, const MessageHttp* reply);
};
