#pragma once

#include <map>
#include <optional>

#include "core/Singleton.h"
#include "net/ServerRecords.h"

// Logs the player in, by the device or by a social account, and knows whether to try again.
class NetDataLogin {
public:
    enum State {
        Idle,     // the device login has not been tried
        UnderWay, // the device login
        Retry,    // the one-second job sends it
        LoggedIn,
        Refused, // until the player tries again
    };

    static NetDataLogin* getInstance() { return Singleton<NetDataLogin>::getInstance(); }

    static bool getLoginRequest(RequestNetEnum kind, Parameters& parameters); // false: none is to go out now
    void handleData(const RequestProperty* request, const MessageHttp* reply);
    void handleNetDisable(RequestNetEnum kind); // it could not go out

    bool checkAutoLogin() const { return m_loginState == Retry; }
    void cleanLoginState() { m_loginState = Idle; }

    // No reply tells which of the logged changes the server's counts hold, and only a login brings them all.
    // So while the save doubts its goods, the device login goes out once more as soon as the log is
    // delivered, and nothing but the goods and the key is taken from its reply.
    void recount();

private:
    bool beginDeviceLogin(Parameters& parameters);
    bool beginSocialLogin(const std::string& socialType) const;
    void accept(RequestNetEnum kind);
    void handleRecount(const MessageHttp* message);

    State m_loginState = Idle;
    std::optional<std::map<std::string, int>> m_countsAtRecount; // while one is under way
    double m_nextRecount = 0;                                    // running time; after a failed one
};
