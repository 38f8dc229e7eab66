#pragma once

#include "core/Singleton.h"
#include "net/ServerRecords.h"

// Reads the replies that belong to no feature: the two checks of the app's version, the deletion of the
// account, feedback, and the award of a deep link, which it grants.
class NetDataOther {
public:
    static NetDataOther* getInstance() { return Singleton<NetDataOther>::getInstance(); }

    static void handleVersionUpdateCheck(const RequestProperty* request, const MessageHttp* reply);
    static void handleForceUpdateCheck(const RequestProperty* request, const MessageHttp* reply);
    static bool isVersionRefused(); // by the last answer of the latter, perhaps in an earlier run
    static void handleDeleteAccount(const RequestProperty* request, const MessageHttp* reply);
    static void handleSendFeedback(const RequestProperty* request,
                                   const MessageHttp* reply); // Msg_UpdateFeedback carries a bool
    void handleClaimDeeplinkAward(const RequestProperty* request, const MessageHttp* reply);

private:
    std::string m_failedLink; // the code whose failure the player has been told of
};
