#pragma once

#include "core/Singleton.h"
#include "core/time/GrowingPause.h"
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
    bool isLinkDue(const std::string& code) const { return code != m_failedLink || m_linkPause.isOver(); }

private:
    std::string m_failedLink; // the code whose failure the player has been told of
    GrowingPause m_linkPause; // until it is tried again
};
