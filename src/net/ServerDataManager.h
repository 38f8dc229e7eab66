#pragma once

#include <map>
#include <string>

#include "base/log.h"

struct MessageHttp;
struct RequestProperty;

// The requests to the game server by kind, as far as they are called.
enum RequestNetEnum : int {
    RequestNet_LoginUser = 2,
    RequestNet_LoginWithSocialID = 4,
    RequestNet_UploadLevelData = 7,
    RequestNet_UpLoadCollectedLine = 21,
    RequestNet_UpLoadRedeemCL = 22,
    RequestNet_GetCollectedLineAward = 24,
    RequestNet_UploadEnergyTime = 32,
    RequestNet_Playerinfo_Profile = 64,
};

// The door to the game server. There is no connection yet, so nothing is sent and nothing waits.
class ServerDataManager {
public:
    enum Result { NotSent, NothingToSend, Duplicate, Sent };

    static ServerDataManager* getInstance() {
        static ServerDataManager manager;
        return &manager;
    }

    int requestNetData(RequestNetEnum kind, std::map<std::string, std::string>* = nullptr) {
        engine::logLine("Request %d is not sent: no connection", kind);
        return NotSent;
    }
    bool existFixedTypeRequest(RequestNetEnum) const { return false; }
    void deleteFixedTagRequest(int) {}
    void uploadEnergyTime() { requestNetData(RequestNet_UploadEnergyTime); }
    void uploadLevelData() { requestNetData(RequestNet_UploadLevelData); }

    // --- ServerBodies.cpp ---
    static void compressRequestData(RequestProperty* request);
    static void uncompressResponseData(MessageHttp* reply); // leaves plain replies and errors as they are
};
