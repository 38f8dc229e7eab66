#pragma once

#include <string>

enum SocialType : int;

// A service that the player's account can be bound to. A login begins with requestLogin(): where there is no
// session yet, the writer of that request calls login(), and the service's answer asks again.
class SocialProvider {
public:
    // Both null for an unknown one.
    static SocialProvider* of(SocialType type);
    static SocialProvider* of(const std::string& name); // as "social_type" spells it

    virtual bool isLoggedIn() = 0;
    virtual std::string getUserID() = 0; // empty without a session
    virtual void login() = 0;
    virtual void logout() = 0;

    void requestLogin() { requestLogin(getUserID()); }

protected:
    explicit SocialProvider(const char* name)
        : m_name(name) {}
    ~SocialProvider() = default;

    void requestLogin(const std::string& userId);
    static void tellLoginFailed(); // one message for all services

private:
    const char* m_name;
};

// One whose session is nothing but a user id in the settings store.
class StoredSocialProvider : public SocialProvider {
public:
    bool isLoggedIn() override { return !getUserID().empty(); }
    std::string getUserID() override;
    void logout() override;

protected:
    StoredSocialProvider(const char* name, const char* key)
        : SocialProvider(name)
        , m_key(key) {}
    ~StoredSocialProvider() = default;

    void signIn(const std::string& userId); // keeps it, and asks the game server

private:
    const char* m_key;
};

// A screen has started a Facebook login for its own ends: no share dialog is to follow it.
inline bool G_LoginNotShare = false;
