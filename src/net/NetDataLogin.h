#pragma once

#include "core/Singleton.h"
#include "core/time/GrowingPause.h"
#include "net/ServerRecords.h"

// Logs the player in, by the device or by a social account, and knows whether to try again.
class NetDataLogin {
public:
    enum State {
        Idle,     // the device login has not been tried
        UnderWay, // the device login
        Retry,    // the one-second job sends it, at a growing pause
        LoggedIn,
        Refused, // until the player tries again, or the next visit begins
    };

    static NetDataLogin* getInstance() { return Singleton<NetDataLogin>::getInstance(); }

    // Of both logins, and of the count of goods, which asks as the device does. False: none is to go out now.
    static bool getLoginRequest(RequestNetEnum kind, Parameters& parameters);
    void handleData(const RequestProperty* request, const MessageHttp* reply);
    void handleNetDisable(RequestNetEnum kind); // it could not go out

    bool checkAutoLogin() const { return m_loginState == Retry && m_pause.isOver(); }
    bool hasFailed() const { return m_loginState == Refused || m_loginState == Retry; }
    void cleanLoginState() { m_loginState = Idle; }

    // The device login goes out once more, as at a start, and brings all that it brings there. Who is logged
    // in stays so whatever becomes of it; without a usable answer it is tried again.
    void repeat();

private:
    bool beginDeviceLogin();
    bool beginSocialLogin(const std::string& socialType) const;
    bool isLate(const RequestProperty& request) const;
    void accept(RequestNetEnum kind);
    void refuse(const std::string& answer); // to the device login
    void tryAgain();

    State m_loginState = Idle;
    GrowingPause m_pause;
};
