#pragma once

#include "core/Singleton.h"
#include "social/SocialProvider.h"

// Sign in with Apple. This platform doesn't have it: a port supplies checkValid() and login(), and reports
// the outcome to onLogin().
class SorbelAppleManager final : public StoredSocialProvider, public Singleton<SorbelAppleManager> {
public:
    static constexpr int kSuccess = 1;

    SorbelAppleManager()
        : StoredSocialProvider("Apple", "Apple_User_ID") {}

    bool checkValid() const { return false; }
    void login() override {}
    void onLogin(int result, const char* userId) {
        if (result == kSuccess && userId)
            signIn(userId);
        else
            tellLoginFailed();
    }
};
