#pragma once

#include "core/Singleton.h"
#include "social/SocialProvider.h"

namespace engine {
struct HttpResponse;
}

// Signing in with WeChat: its app returns to the game with a code, for which its service gives the player's
// id. This platform lacks the app's kit, so it is never offered: a port supplies checkWXAppInstalled() and
// registWX(), and hands the request for a code to the app.
class SorbelWechatManager final : public StoredSocialProvider, public Singleton<SorbelWechatManager> {
public:
    SorbelWechatManager()
        : StoredSocialProvider("Wechat", "Wechat_User_ID") {}

    bool checkWXAppInstalled() const { return false; }
    bool registWX() { return false; }
    bool checkEnable() const;

    void login() override;
    void onUrl(const char* appId, const char* query); // by which the app returns
    void requestOpenid(const char* code);
    void onHttpRequestCompleted(const engine::HttpResponse& response);
    void onLogin(const std::string& openid);
    void applicationWillEnterForeground();

private:
    bool registered = false;
    bool waitingAuthResult = false; // the app has been asked for a code
};
