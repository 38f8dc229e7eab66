#include "base/http.h"
#include "base/log.h"
#include "base/settings.h"
#include "gamedata/SceneFlags.h"
#include "social/SocialSettings.h"
#include "social/SorbelAppleManager.h"
#include "social/SorbelFacebookManager.h"
#include "social/SorbelWechatManager.h"
#include "storage/PlayerInfo.h"
#include "tests/net/net_test.h"
#include "tests/platform/java_calls.h"

using engine::HttpClient;
using testing::ElementsAre;
using testing::IsEmpty;
using Dialogs = DesktopJava::Dialogs;

namespace {

class SignIn : public NetTest {
protected:
    static SorbelFacebookManager& facebook() { return *SorbelFacebookManager::getInstance(); }
    static SorbelWechatManager& wechat() { return *SorbelWechatManager::getInstance(); }

    void connect() {
        facebook().requestLogin();
        settle();
    }
};

TEST_F(SignIn, aGuestBindsTheAccountAndFindsItOnASecondDevice) {
    earlierRun([this] {
        start({.level = 12});
        connect();
        EXPECT_TRUE(save().getConnetedServer(SocialType_Facebook));
        net().uploadLevelData();
        settle();
    });
    useDevice("tablet");
    start();
    EXPECT_THAT(callsOf("requestFirendsList"), IsEmpty());
    connect();
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 12);
    EXPECT_EQ(DataFacebook.name, "Robin Maple");
    EXPECT_EQ(facebook().getFriendDataByID("fb_friend_2").name, "Théo Noyer");
    EXPECT_EQ(posted(Msg_UpdateSelfDetail), 1);

    net().logout(SocialType_Facebook);
    EXPECT_FALSE(facebook().isLoggedInLately());
}

TEST_F(SignIn, aNewNameOutlivesABusyServerAndTheOtherDevicesStart) {
    const auto onDevice = [this](const char* device, const std::function<void()>& life) {
        useDevice(device);
        earlierRun([&] {
            start();
            life();
            settle();
        });
    };
    for (const char* device : {"phone", "tablet"})
        onDevice(device, [&] {
            connect();
            facebook().getSelfDetailInfo(R"({"id":"fb_player","picture":{"data":{"url":"http://own"}}})");
            save().setPlayerProfile(device, "head_icon_1.png");
        });
    for (const std::string head : {"head_icon_2.png", "http://other"}) {
        const std::string name = "Nova of " + head;
        onDevice("phone", [&] {
            server().setFault(Kind::UploadProfile, Fault::answers("<html>busy</html>"));
            save().setPlayerProfile(name, head);
        });
        onDevice("phone", [] {});
        onDevice("tablet", [&] {
            EXPECT_EQ(save().getPlayerInfo().pet_name, name);
            EXPECT_EQ(account().read("profile")["user_name"].text(), name);
        });
    }
}

TEST_F(SignIn, aBindingWhoseAnswerWasLostIsPaidAllTheSame) {
    start();
    const int before = save().getPlayerGold();
    server().setFault(rig::Kind::SocialLogin, rig::Fault::replyLost().once());
    connect();
    run(15);
    EXPECT_GT(save().getPlayerGold(), before);
    EXPECT_EQ(goodsDifference(), "");
}

TEST_F(SignIn, aLoginThatDoesNotSucceedIsAlwaysTold) {
    start();
    for (const Dialogs answer : {Dialogs::Cancelled, Dialogs::Failed}) {
        DesktopJava::setFacebook(answer);
        connect();
    }
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 2);

    DesktopJava::setFacebook(Dialogs::Succeed);
    G_HadEnterGame = false; // a result before the home scene is dropped
    connect();
    EXPECT_EQ(sent(RequestNet_LoginWithSocialID), 0);

    loseJavaMethods();
    facebook().requestLogin();
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 2); // the overlay has only just opened
    run(0.1);
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 3);
}

TEST_F(SignIn, aBadAnswerOfFacebookKeepsWhatWasKnownAndIsAskedForAgain) {
    start();
    connect();
    facebook().getSelfDetailInfo(
        R"({"id":"fb_player","age_range":{},"picture":{"data":{"url":"http://p"}}})");
    EXPECT_EQ(DataFacebook.name + std::to_string(DataFacebook.age) + DataFacebook.picture,
              "Robin Maple21http://p");

    for (const char* broken : {"", "[]", R"({"name":"x","data":3})", R"({"id":"x","data":[]} 1)"}) {
        engine::JavaTable::clearCalls();
        facebook().getSelfDetailInfo(broken);
        facebook().getFriendsList(broken);
        EXPECT_FALSE(facebook().isFriendsRequestSuccess()) << broken;
        EXPECT_EQ(facebook().friendsList.size(), 5u);
        EXPECT_EQ(DataFacebook.facebookid, "fb_player");
        run(3);
        EXPECT_EQ(callsOf("getSelfDetailInfo").size() + callsOf("requestFirendsList").size(), 2u);
    }
    facebook().getSelfDetailInfo(R"({"id":"fb_player","name":"Tom & Jerry"})");
    EXPECT_EQ(DataFacebook.name, "Tom ＆ Jerry") << "a plain one would end the name on its way to the server";
    facebook().getFriendsList(R"({"data":[{"id":"1"},{"id":"\"2"}]})");
    EXPECT_EQ(facebook().getFriendIDs(), R"(["1","\"2"])");
}

// Facebook limits the requests of all players together.
TEST_F(SignIn, anExpiredSessionIsAskedForEverMoreRarely) {
    start();
    connect();
    facebook().logout(); // by Facebook: the account stays bound
    facebook().handleLoginWithChangeAccount();
    engine::JavaTable::clearCalls();
    run(300);
    EXPECT_THAT(callsOf("getSelfDetailInfo").size(), testing::AllOf(testing::Ge(5u), testing::Le(10u)));
    EXPECT_FALSE(facebook().isFriendsRequestSuccess());
    connect();
    EXPECT_TRUE(facebook().isFriendsRequestSuccess());
}

TEST_F(SignIn, aShareForEnergyPaysOnceADay) {
    const auto share = [this](ShareDialogEnum type) {
        const int before = save().getPlayerEnergy();
        facebook().showShareDialog(type);
        run(0.2);
        return save().getPlayerEnergy() - before;
    };
    earlierRun([&] {
        start();
        EXPECT_EQ(share(ShareDialog_LevelWin), 0);
        DesktopJava::setFacebook(Dialogs::Cancelled);
        EXPECT_EQ(share(ShareDialog_Energy), 0);
        DesktopJava::setFacebook(Dialogs::Succeed);
        EXPECT_EQ(share(ShareDialog_Energy), 5);
        EXPECT_EQ(share(ShareDialog_Energy), 0);
        EXPECT_EQ(posted(Msg_OnSharedSuccess), 3);
        settle();
    });
    start();
    EXPECT_EQ(share(ShareDialog_Energy), 0);
    skip(86400);
    EXPECT_EQ(share(ShareDialog_Energy), 5);
    EXPECT_EQ(save().getFixedTypeCountTimes(5), 5);
}

TEST_F(SignIn, whatWechatReturnsWith) {
    start({.loggedIn = false});
    HttpClient::clearScript();
    HttpClient::script({.urlPart = "/sns/oauth2/access_token", .body = R"({"openid":7})"});
    const struct {
        const char* query;
        const char* code; // that is sent
        bool lost;
    } cases[] = {
        {"code=AB&state=Wechat_Login", "AB", false},
        {"state=Wechat_Login&code=A&code=B=/", "B%3D%2F", false},
        {"code=AB&state=other", nullptr, false},
        {"state=Wechat_Login&code", nullptr, true},
        {nullptr, nullptr, true},
    };
    for (const auto& test : cases) {
        const size_t before = HttpClient::sent().size();
        wechat().onUrl("another app", test.query);
        wechat().onUrl(WechatAppId, test.query);
        ASSERT_EQ(HttpClient::sent().size() - before, test.code ? 1u : 0u);
        if (test.code) {
            EXPECT_THAT(HttpClient::sent().back().url,
                        testing::HasSubstr("&code=" + std::string(test.code) + "&"));
        }
        EXPECT_EQ(screens().take().size(), test.lost ? 1u : 0u);
    }
    run(1);
    EXPECT_FALSE(wechat().isLoggedIn());
    EXPECT_FALSE(engine::logHas(WechatAppSecret));

    wechat().login();
    run(0.1);
    EXPECT_THAT(screens().take(), ElementsAre("showSocialLoginLayer(3)"));
}

TEST_F(SignIn, theOtherServicesKeepTheirUserAndBindTheAccount) {
    start();
    SorbelAppleManager& apple = *SorbelAppleManager::getInstance();
    apple.onLogin(0, "nobody");
    wechat().onHttpRequestCompleted({.ok = true, .status = 200, .body = R"({"openid":""})"});
    EXPECT_EQ(posted(Msg_LoginFacebookFailed), 2);
    EXPECT_FALSE(apple.isLoggedIn() || wechat().isLoggedIn());

    wechat().onHttpRequestCompleted({.ok = true, .status = 200, .body = R"({"openid":"open"})"});
    settle();
    EXPECT_TRUE(save().getConnetedServer(SocialType_Wechat));
    net().logout(SocialType_Wechat);
    EXPECT_EQ(engine::Settings::getText("Wechat_User_ID", "missing"), "");

    apple.onLogin(SorbelAppleManager::kSuccess, "pie");
    settle();
    EXPECT_TRUE(save().getConnetedServer(SocialType_Apple));
    EXPECT_EQ(engine::Settings::getText("Apple_User_ID"), "pie");
}

} // namespace
