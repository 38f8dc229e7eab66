#pragma once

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
        Repeated, // under way for a player who is logged in
        Refused,  // until the player tries again
    };

    static NetDataLogin* getInstance() { return Singleton<NetDataLogin>::getInstance(); }

    static bool getLoginRequest(RequestNetEnum kind, Parameters& parameters); // false: none is to go out now
    void handleData(const RequestProperty* request, const MessageHttp* reply);
    void handleNetDisable(RequestNetEnum kind); // it could not go out

    bool checkAutoLogin() const { return m_loginState == Retry; }
    bool wasRefused() const { return m_loginState == Refused; }
    void cleanLoginState() { m_loginState = Idle; }

    bool repeat(); // once more, for GoodsDoubt, which reads the reply; whether it was sent

private:
    bool beginDeviceLogin(Parameters& parameters);
    bool beginSocialLogin(const std::string& socialType) const;
    void accept(RequestNetEnum kind);

    State m_loginState = Idle;
};
