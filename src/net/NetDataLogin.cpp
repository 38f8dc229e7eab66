#include "net/NetDataLogin.h"

#include "base/misfits.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "net/GoodsDoubt.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/SocialProvider.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

namespace {

constexpr char kUnknownPlayer[] = "errorcode 11003";

} // namespace

bool NetDataLogin::getLoginRequest(RequestNetEnum kind, Parameters& parameters) {
    NetDataLogin& login = *getInstance();
    if (kind == RequestNet_LoginWithSocialID) {
        if (!login.beginSocialLogin(parameters["social_type"])) return false;
    } else {
        if (kind == RequestNet_LoginUser && !login.beginDeviceLogin()) return false;
        const SPlayerInfo& player = CDataSave::getInstance()->getPlayerInfo();
        parameters["social_id"] = player.social_id;
        parameters["social_type"] = player.social_type;
    }
    parameters["sandbox"] = "0";
    return true;
}

bool NetDataLogin::beginDeviceLogin() {
    if (m_loginState == UnderWay || m_loginState == LoggedIn) return false;
    m_loginState = UnderWay;
    return true;
}

// The service comes first: it sends this login again when the player has signed in there. It waits for no
// device login but the first.
bool NetDataLogin::beginSocialLogin(const std::string& socialType) const {
    SocialProvider* service = SocialProvider::of(socialType);
    if (!service) return true;
    if (!service->isLoggedIn()) {
        screens().showSocialLoginLayer(SocialLoginState_Connecting); // first: a service may fail at once
        service->login();
        return false;
    }
    const bool mayGo = m_loginState != UnderWay || !PublicKey.empty();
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
    GoodsDoubt& doubt = *GoodsDoubt::getInstance();
    const int refusals = doubt.refusals();
    const engine::json::Misfits misfits;
    const RequestNetEnum kind = request->requestType;
    const bool device = kind == RequestNet_LoginUser;
    if (device && m_loginState != UnderWay) return; // a social login has overtaken it
    const bool usable = reply->responseCode == MessageHttp::kOk && !(device && isLate(*request));
    if (usable && CDataSave::getInstance()->loginSuccess(kind, reply->responseData))
        accept(kind);
    else if (!device)
        dk::post(Msg_LoginFacebookFailed);
    else if (usable && ServerReply(reply).isVerdict() && !misfits.any())
        refuse(reply->responseData);
    else
        tryAgain();

    const bool garbled = misfits.any() && !m_pause.isLongest(); // a server may stay so
    if (doubt.refusals() != refusals || garbled) {
        doubt.raise(); // the save lacks some of what the reply has brought, or all
        if (m_loginState != Idle) tryAgain();
    } else if (m_loginState == LoggedIn) {
        m_pause = {};
    }
}

// Whether the reply is another player's, or older than what the game has learned of the goods since.
bool NetDataLogin::isLate(const RequestProperty& request) const {
    return request.userId != CDataSave::getInstance()->getPlayerID() ||
           (!PublicKey.empty() && ServerDataManager::getInstance()->mayBeOutdated());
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

void NetDataLogin::refuse(const std::string& answer) {
    if (!PublicKey.empty()) {
        m_loginState = LoggedIn;
    } else if (answer == kUnknownPlayer) {
        CDataSave::getInstance()->changeLocalPlayerID("0", "", "", false); // the next try is a new player's
        m_loginState = Retry;
    } else {
        m_loginState = Refused;
    }
}

void NetDataLogin::tryAgain() {
    m_loginState = Retry;
    m_pause.begin();
}

void NetDataLogin::repeat() {
    if (m_loginState == LoggedIn || m_loginState == Refused) m_loginState = Retry;
}

// The game server is not told: the player stays logged in there.
void ServerDataManager::logout(SocialType type) {
    CDataSave::getInstance()->logoutClear(type);
    if (SocialProvider* service = SocialProvider::of(type)) service->logout();
}
