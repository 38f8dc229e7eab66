#pragma once

#include "net/ServerRecords.h"

// The daily prize wheel, which belongs to the server: its replies fill DataSpin. The award of a spin is
// granted here; after Msg_UpdateTurnTable the popup finds it in the record, to show it.
class NetDataSpin {
public:
    static void handleDataTurnTableConfig(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataSpinAward(const RequestProperty* request, const MessageHttp* reply);
};
