#include "net/NetDataLogin.h"

#include <utility>

#include "base/clock.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/SocialProvider.h"
#include "storage/DataSave.h"

namespace {

constexpr char kUnknownPlayer[] = "errorcode 11003";
constexpr double kRecountPause = 10; // seconds

void post(const char* name) {
    dk::MessageCenter::getInstance()->postMessage(name);
}

} // namespace

bool NetDataLogin::getLoginRequest(RequestNetEnum kind, Parameters& parameters) {
    NetDataLogin& login = *getInstance();
    const bool goesOut = kind == RequestNet_LoginUser ? login.beginDeviceLogin(parameters)
                                                      : login.beginSocialLogin(parameters["social_type"]);
    if (goesOut) parameters["sandbox"] = "0";
    return goesOut;
}

bool NetDataLogin::beginDeviceLogin(Parameters& parameters) {
    if (m_loginState == UnderWay || m_loginState == LoggedIn) return false;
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
    const bool mayGo = m_loginState != UnderWay;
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
    if (kind == RequestNet_LoginUser && m_countsAtRecount) return handleRecount(reply);
    const bool answered = reply->responseCode == MessageHttp::kOk;
    if (answered && save.loginSuccess(kind, reply->responseData)) {
        accept(kind);
    } else if (kind == RequestNet_LoginWithSocialID) {
        post(Msg_LoginFacebookFailed);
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
    if (kind == RequestNet_LoginUser) {
        post(Msg_LoginUserSuccess);
    } else {
        CDataSave::getInstance()->setChangeSocialType(false);
        post(Msg_LoginFacebookSuccess);
        BrivaneAdjustManager::getInstance()->recordBindFacebook();
        BrivaneFirebaseManager::getInstance()->recordBindFacebook();
    }
    post(Msg_ActivityUpdate);
}

void NetDataLogin::recount() {
    CDataSave& save = *CDataSave::getInstance();
    if (!save.getGoodsInDoubt() || m_loginState != LoggedIn || engine::Clock::runTime() < m_nextRecount)
        return;
    if (!save.getOneGoodsChangeRecordJson().empty()) return;

    m_loginState = Idle;
    if (ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser) != ServerDataManager::Sent) {
        m_loginState = LoggedIn;
        return;
    }
    m_countsAtRecount = save.getPlayerInfo().goodsCounts;
    save.setGoodsInDoubt(false);
}

void NetDataLogin::handleRecount(const MessageHttp* message) {
    CDataSave& save = *CDataSave::getInstance();
    const bool changed = std::exchange(m_countsAtRecount, std::nullopt) != save.getPlayerInfo().goodsCounts;
    m_loginState = LoggedIn;

    const ServerReply reply(message);
    const std::string key = reply.text("pkey").value_or("");
    if (reply.text("user_id") != save.getPlayerID() || key.empty()) {
        m_nextRecount = engine::Clock::runTime() + kRecountPause;
        return save.setGoodsInDoubt(true);
    }
    PublicKey = key;
    // What was granted meanwhile, or is about to be, may lie on either side of the server's count.
    if (changed || !ServerDataManager::getInstance()->atRest()) save.setGoodsInDoubt(true);
    if (!save.getGoodsInDoubt()) save.goodsDataSyncWithJson(reply["goods"]);
}

// The game server is not told: the player stays logged in there.
void ServerDataManager::logout(SocialType type) {
    CDataSave::getInstance()->logoutClear(type);
    if (SocialProvider* service = SocialProvider::of(type)) service->logout();
}
