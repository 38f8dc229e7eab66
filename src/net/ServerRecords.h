#pragma once

#include <cstdint>
#include <string>

#include "core/messages/MessageCenter.h"
#include "net/RequestKinds.h"

// One request to the game server, from the moment it was written until its reply was read.
struct RequestProperty {
    uint64_t requestId = 0; // given when it is sent
    uint32_t tag = 0;       // 999: dropped when the account changes
    RequestNetEnum requestType{};
    std::string userId;      // the player for whom it was written
    std::string requestData; // the query; the packed body from sending on
    std::string url;
    bool allowDuplicate = true;  // false: dropped while another one of its kind waits for a reply
    bool sendImmediately = true; // false: waits for its turn
    uint64_t sendTimeMs = 0;
    std::string extraData1; // what the handler needs to read the reply
    std::string extraData2;
};

// One reply of the game server.
struct MessageHttp : dk::MessageBase {
    static constexpr int kOk = 200;
    static constexpr int kNoAnswer = -1;

    MessageHttp()
        : MessageBase("Msg_MessageHttp") {}

    std::string tag; // the request's id
    bool succeed = false;
    int64_t responseCode = 0; // HTTP status
    std::string responseData;
    std::string errorBuffer; // why it did not succeed
};
