#include "net/NetDataLogin.h"

#include "core/Constants.h"
#include "core/Screens.h"
#include "net/GoodsDoubt.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/SocialProvider.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

namespace {

constexpr char kUnknownPlayer[] = "errorcode 11003";

} // namespace

bool NetDataLogin::getLoginRequest(RequestNetEnum kind, Parameters& parameters) {
    NetDataLogin& login = *getInstance();
    const bool goesOut = kind == RequestNet_LoginUser ? login.beginDeviceLogin(parameters)
                                                      : login.beginSocialLogin(parameters["social_type"]);
    if (goesOut) parameters["sandbox"] = "0";
    return goesOut;
}

bool NetDataLogin::beginDeviceLogin(Parameters& parameters) {
    if (m_loginState != Idle && m_loginState != Retry && m_loginState != Refused) return false;
    const SPlayerInfo& player = CDataSave::getInstance()->getPlayerInfo();
    parameters["social_id"] = player.social_id;
    parameters["social_type"] = player.social_type;
    m_loginState = UnderWay;
    return true;
}

// The service comes first: it sends this login again when the player has signed in there.
bool NetDataLogin::beginSocialLogin(const std::string& socialType) const {
    SocialProvider* service = SocialProvider::of(socialType);
    if (!service) return true;
    if (!service->isLoggedIn()) {
        screens().showSocialLoginLayer(SocialLoginState_Connecting); // first: a service may fail at once
        service->login();
        return false;
    }
    const bool mayGo = m_loginState != UnderWay && m_loginState != Repeated;
    screens().showSocialLoginLayer(mayGo ? SocialLoginState_Connecting : SocialLoginState_ConnectionLost);
    return mayGo;
}

void NetDataLogin::handleNetDisable(RequestNetEnum kind) {
    if (kind == RequestNet_LoginWithSocialID)
        screens().showSocialLoginLayer(SocialLoginState_ConnectionLost);
    else if (m_loginState == Idle)
        m_loginState = Retry;
}

void NetDataLogin::handleData(const RequestProperty* request, const MessageHttp* reply) {
    CDataSave& save = *CDataSave::getInstance();
    const RequestNetEnum kind = request->requestType;
    if (kind == RequestNet_LoginUser && m_loginState == Repeated) {
        m_loginState = LoggedIn;
        return GoodsDoubt::getInstance()->readRecount(reply);
    }
    const bool answered = reply->responseCode == MessageHttp::kOk;
    if (answered && save.loginSuccess(kind, reply->responseData)) {
        accept(kind);
    } else if (kind == RequestNet_LoginWithSocialID) {
        GoodsDoubt::getInstance()->raise(); // the server may have bound the account, and paid for it
        dk::post(Msg_LoginFacebookFailed);
    } else if (!answered) {
        m_loginState = Retry;
    } else if (reply->responseData == kUnknownPlayer) {
        save.changeLocalPlayerID("0", "", "", false); // the next try is a new player's
        m_loginState = Retry;
    } else {
        m_loginState = Refused;
    }
}

// Facebook's names stand for all three services.
void NetDataLogin::accept(RequestNetEnum kind) {
    m_loginState = LoggedIn;
    GoodsDoubt::getInstance()->followLogin();
    if (kind == RequestNet_LoginUser) {
        dk::post(Msg_LoginUserSuccess);
    } else {
        CDataSave::getInstance()->setChangeSocialType(false);
        dk::post(Msg_LoginFacebookSuccess);
        BrivaneAdjustManager::getInstance()->recordBindFacebook();
        BrivaneFirebaseManager::getInstance()->recordBindFacebook();
    }
    dk::post(Msg_ActivityUpdate);
}

bool NetDataLogin::repeat() {
    if (m_loginState != LoggedIn) return false;
    m_loginState = Idle;
    const bool sent =
        ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser) == ServerDataManager::Sent;
    m_loginState = sent ? Repeated : LoggedIn;
    return sent;
}

// The game server is not told: the player stays logged in there.
void ServerDataManager::logout(SocialType type) {
    CDataSave::getInstance()->logoutClear(type);
    if (SocialProvider* service = SocialProvider::of(type)) service->logout();
}
