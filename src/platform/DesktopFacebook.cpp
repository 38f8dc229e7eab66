#include "platform/DesktopServices.h"

#include "base/files.h"
#include "core/JavaSide.h"
#include "platform/JavaEntries.h"

using namespace JavaEntries;
using engine::Files;
using Dialogs = DesktopJava::Dialogs;

namespace {

constexpr char Bridge[] = APP_PACKAGE "EasyPluginFacebook";
constexpr char kUserAndFields[] = "(Ljava/lang/String;Ljava/lang/Object;)V";

constexpr char kProfileAfterId[] =
    R"(","name":"Robin Maple","email":"robin@example.com","gender":"","age_range":{"min":21}})";
constexpr char kFriends[] = R"({"data":[{"id":"fb_friend_1","name":"Alma Birch"},)"
                            R"({"id":"fb_friend_2","name":"Théo Noyer"},)"
                            R"({"id":"fb_friend_3","name":"Mina O'Hazel"},)"
                            R"({"id":"fb_friend_4","name":"Jonas Linde"},)"
                            R"({"id":"fb_friend_5","name":"Yuki Kaede"}]})";

std::string s_owner;
Dialogs s_answer = Dialogs::Succeed;

// A session outlasts the process, as long as this file is there.
std::string sessionPath() {
    return Files::writablePath() + "desktop_facebook.txt";
}

bool hasSession() {
    return Files::exists(sessionPath());
}

void login() {
    if (s_answer == Dialogs::Cancelled) LoginDidCancel();
    if (s_answer == Dialogs::Failed) LoginFailed("refused");
    if (s_answer != Dialogs::Succeed) return;
    Files::write(sessionPath(), s_owner);
    LoginSuccess(s_owner);
}

void share() {
    if (s_answer == Dialogs::Cancelled) ShareDidCancel();
    if (s_answer == Dialogs::Failed) ShareDidFailed("refused");
    if (s_answer == Dialogs::Succeed) ShareDidSuccess();
}

} // namespace

void desktop::installFacebook(const DesktopJava::Device& device) {
    s_owner = device.facebookId;
    s_answer = Dialogs::Succeed;
    onCall(Bridge, "login", "()V", [](const Arguments&) { login(); });
    onCall(Bridge, "logout", "()V", [](const Arguments&) { Files::remove(sessionPath()); });
    onCall(Bridge, "shareDialog", "(Ljava/lang/String;)V", [](const Arguments&) { share(); });
    onCall(Bridge, "getSelfDetailInfo", kUserAndFields, [](const Arguments&) {
        GetSelfDetailInfo(hasSession() ? R"({"id":")" + s_owner + kProfileAfterId : "{}");
    });
    onCall(Bridge, "requestFirendsList", kUserAndFields,
           [](const Arguments&) { GetFriendsList(hasSession() ? kFriends : "{}"); });
    engine::JavaTable::set(Bridge, "isLoggedIn", "()Z", [](const Arguments&) { return hasSession(); });
    engine::JavaTable::set(Bridge, "getUserID", "()Ljava/lang/String;",
                           [](const Arguments&) { return hasSession() ? s_owner : std::string(); });
}

void DesktopJava::setFacebook(Dialogs answer) {
    s_answer = answer;
}
