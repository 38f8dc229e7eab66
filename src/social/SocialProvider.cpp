/*
 * Finds the service that belongs to a type or a name, and carries the part of a login that all
 * services share. Whichever service signs in, its name and user id go to the game server in one
 * kind of request. For a stored service, the id in the settings store is the whole session.
 */
#include "social/SocialProvider.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "net/ServerDataManager.h"
#include "social/SorbelAppleManager.h"
#include "social/SorbelFacebookManager.h"
#include "social/SorbelWechatManager.h"
#include "storage/DataSave.h"

SocialProvider* SocialProvider::of(SocialType type) {
    switch (type) {
    case SocialType_Facebook:
        return SorbelFacebookManager::getInstance();
    case SocialType_Apple:
        return SorbelAppleManager::getInstance();
    case SocialType_Wechat:
        return SorbelWechatManager::getInstance();
    }
    return nullptr;
}

SocialProvider* SocialProvider::of(const std::string& name) {
    // The names must match exactly: "Wechat" finds its service, "wechat" gives null.
    for (const SocialType type : {SocialType_Facebook, SocialType_Apple, SocialType_Wechat})
        if (name == of(type)->m_name) return of(type);
    return nullptr;
}

void SocialProvider::requestLogin(const std::string& userId) {
    Parameters parameters{{"social_type", m_name}, {"social_id", userId}};
    ServerDataManager::getInstance()->requestNetData(RequestNet_LoginWithSocialID, &parameters);
}

void SocialProvider::tellLoginFailed() {
    dk::MessageCenter::getInstance()->postMessage(Msg_LoginFacebookFailed);
}

std::string StoredSocialProvider::getUserID() {
    return engine::Settings::getText(m_key);
}

void StoredSocialProvider::logout() {
    // isLoggedIn() takes an empty id for no session.
    engine::Settings::setText(m_key, "");
}

void StoredSocialProvider::signIn(const std::string& userId) {
    // Stored first, so that a later requestLogin() finds the id again.
    engine::Settings::setText(m_key, userId);
    requestLogin(userId);
}
