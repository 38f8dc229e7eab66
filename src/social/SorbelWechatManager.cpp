/*
 * Signs the player in with WeChat in two stages: the app's return brings a code, and an HTTP
 * request trades that code for an openid. onUrl() checks the return and hands the code to
 * requestOpenid(), whose answer passes through onHttpRequestCompleted() to onLogin(). There the
 * openid is stored and sent to the game server, while the login layer shows that it is connecting.
 */
#include "social/SorbelWechatManager.h"

#include <map>
#include <string_view>
#include <utility>

#include "base/frame.h"
#include "base/http.h"
#include "base/json.h"
#include "base/log.h"
#include "core/Screens.h"
#include "core/text/Text.h"
#include "gamedata/Switches.h"
#include "net/RequestFacts.h"
#include "social/SocialSettings.h"

namespace json = engine::json;

namespace {

constexpr float kAnswerSeconds = 10; // for the app's answer, once the game is in front again

void showConnectionLost() {
    screens().showSocialLoginLayer(SocialLoginState_ConnectionLost);
}

bool isConnecting() {
    return screens().getSocialLoginState() == SocialLoginState_Connecting;
}

std::map<std::string, std::string> readQuery(const std::string& query) {
    std::vector<std::string> pieces;
    dk::split(query, pieces, "&");
    std::map<std::string, std::string> values;
    for (const std::string& piece : pieces) {
        std::string key, value;
        dk::split(piece, key, value, "=");
        // "code=abc&state=Wechat_Login" gives two entries. Of a repeated key, the last value
        // stays.
        values[key] = value;
    }
    return values;
}

} // namespace

bool SorbelWechatManager::checkEnable() const {
    return checkWXAppInstalled() && G_Country == "CN";
}

void SorbelWechatManager::login() {
    engine::post([] {
        SorbelWechatManager& wechat = *getInstance();
        if (wechat.registered) return;
        if (!wechat.registWX()) return showConnectionLost();
        wechat.registered = true;
        wechat.login();
    });
}

void SorbelWechatManager::onUrl(const char* appId, const char* query) {
    // The view makes this compare characters, not pointers. A return for another app id is ignored
    // without a message.
    if (!appId || std::string_view(appId) != WechatAppId) return;
    if (!query) return showConnectionLost();
    auto values = readQuery(query);
    // A missing state reads as empty here and fails the comparison. This test comes before the one
    // for the code, so that a return which doesn't belong to a login is dropped quietly and not
    // shown as a lost connection.
    if (values["state"] != "Wechat_Login") return;
    if (!values.contains("code")) return showConnectionLost();
    requestOpenid(values["code"].c_str());
}

void SorbelWechatManager::requestOpenid(const char* code) {
    engine::HttpRequest request;
    // The service wants the secret in the address, which therefore stays out of the log.
    request.url = std::string(WechatAddress) + "/sns/oauth2/access_token?appid=" + WechatAppId +
                  "&secret=" + WechatAppSecret + "&code=" + engine::urlEncode(code) +
                  "&grant_type=authorization_code";
    engine::HttpClient::send(std::move(request), [](const engine::HttpResponse& response) {
        getInstance()->onHttpRequestCompleted(response);
    });
}

void SorbelWechatManager::onHttpRequestCompleted(const engine::HttpResponse& response) {
    // Only a complete answer with status 200 is parsed.
    if (!response.ok || response.status != 200) return;
    json::Document reply;
    if (!json::parse(response.body, reply, "WeChat's reply")) {
        if (Switch_Game_Log) engine::logLine("GetParseError: %u\n", unsigned{reply.GetParseError()});
        return;
    }
    // The type is checked first, since the openid is passed on as text.
    if (const json::Value& openid = json::member(reply, "openid"); openid.IsString())
        onLogin(json::toText(openid));
}

void SorbelWechatManager::onLogin(const std::string& openid) {
    if (openid.empty()) return tellLoginFailed();
    signIn(openid);
    screens().showSocialLoginLayer(SocialLoginState_Connecting);
}

void SorbelWechatManager::applicationWillEnterForeground() {
    if (!isConnecting()) {
        waitingAuthResult = false;
        return;
    }
    screens().afterOnScene(kAnswerSeconds, [] {
        if (std::exchange(getInstance()->waitingAuthResult, false) && isConnecting()) showConnectionLost();
    });
}
