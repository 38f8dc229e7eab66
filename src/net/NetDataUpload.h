#pragma once

#include "net/ServerRecords.h"

// The player's state is copied to the server in the background. Two of these uploads care for their reply.
class NetDataUpload {
public:
    static void handleDataUploadGoodsChange(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataPlayerProfile(const RequestProperty* request, const MessageHttp* reply);
};
