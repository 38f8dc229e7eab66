#include "base/http.h"
#include "base/settings.h"
#include "core/text/Text.h"
#include "core/time/TimeRecover.h"
#include "gamedata/DataGame.h"
#include "net/BuildAddresses.h"
#include "net/CountryCodeManager.h"
#include "net/RequestFacts.h"
#include "net/RequestWait.h"
#include "tests/net/net_test.h"

using engine::Settings;
using testing::ElementsAre;

namespace {

using Pipeline = NetTest;
using enum ServerDataManager::Result;

TEST_F(Pipeline, theGateLetsThroughWhatMayGoOut) {
    start({.loggedIn = false});
    EXPECT_EQ(net().requestForceUpdateCheck(), NotSent); // no address yet
    run(0.5);
    EXPECT_EQ(net().requestForceUpdateCheck(), Sent);
    EXPECT_EQ(net().requestVersionUpdateCheck(), NotSent);
    ASSERT_TRUE(logIn());

    for (const int noKind : {0, 1, 83})
        EXPECT_EQ(net().requestNetData(RequestNetEnum(noKind)), NothingToSend);
    EXPECT_EQ(net().requestVersionUpdateCheck(), Sent);
    EXPECT_EQ(net().requestVersionUpdateCheck(), Duplicate);
    finish(RequestNet_VersionUpdateCheck);
    EXPECT_EQ(net().requestVersionUpdateCheck(), Sent);
    EXPECT_EQ(net().requestNetData(RequestNet_NoobPurchaseGiftData), Sent);
    EXPECT_EQ(net().requestNetData(RequestNet_NoobPurchaseGiftData), Sent);
    DesktopJava::setNetwork(false);
    EXPECT_EQ(net().requestNetData(RequestNet_NoobPurchaseGiftData), NotSent);

    EXPECT_EQ(net().getRequestNameWithType(RequestNetEnum(81)), "RequestNet_SorbelCup_GetAwardWithRankInfo");
    EXPECT_EQ(net().getRequestNameWithType(RequestNetEnum(83)), "83");
}

TEST_F(Pipeline, queuedKindsWaitForEachOtherAndTheRestPassesThem) {
    start();
    server().forgetHeard();
    server().setFault(Kind::UploadLevels, Fault::slow(3).once());
    net().uploadLevelData();
    net().updateControlCondition("Event_ControlAds_3");
    net().requestGetTurnTable();
    run(1);
    EXPECT_EQ(sent(RequestNet_GetTurnTable), 1);
    ASSERT_EQ(sent(RequestNet_UploadControl), 0);
    run(3);
    ASSERT_EQ(sent(RequestNet_UploadControl), 1);
}

TEST_F(Pipeline, everyRequestEndsForWhoeverWaits) {
    start();
    std::vector<RequestEnd> ends;
    RequestWait wait;
    const auto ask = [&](RequestWait& waiter) {
        net().requestGetIapItemData();
        return waiter.start(RequestNet_GetIAPItemData, [&](RequestEnd end) { ends.push_back(end); });
    };
    answer(RequestNet_GetIAPItemData, R"({"status":0})");
    EXPECT_TRUE(ask(wait));
    {
        RequestWait closedEarly;
        EXPECT_TRUE(ask(closedEarly)); // a duplicate waits for the first one
    }
    EXPECT_TRUE(wait.waiting());
    settle();
    EXPECT_FALSE(wait.waiting());

    server().setFault(RequestNet_GetIAPItemData, Fault::down());
    ask(wait);
    settle();

    DesktopJava::setNetwork(false);
    EXPECT_FALSE(ask(wait));
    EXPECT_EQ(ends.size(), 2u); // never inside the call
    settle();

    DesktopJava::setNetwork(true);
    answer(RequestNet_GetIAPItemData, R"({"status":0})");
    messages.clear();
    ask(wait);
    net().requestSpinTurnTable();
    net().deleteFixedTagRequest(StrDataBase::kAccountTag);
    settle();
    EXPECT_EQ(posted(Msg_GetIapConfig), 0);    // its late reply was ignored,
    EXPECT_EQ(posted(Msg_UpdateTurnTable), 1); // the one behind it was not
    EXPECT_THAT(ends, ElementsAre(RequestEnd::Answered, RequestEnd::Failed, RequestEnd::NotSent,
                                  RequestEnd::Dropped));
}

TEST_F(Pipeline, aRequestCanBeDroppedWhileItsReplyWaitsInTheSameFrame) {
    start();
    answer(RequestNet_GetIAPItemData, R"({"status":0})");
    messages.clear();
    RequestWait first, second;
    int retry = Sent;
    net().requestVersionUpdateCheck();
    first.start(RequestNet_VersionUpdateCheck,
                [](RequestEnd) { net().deleteFixedTagRequest(StrDataBase::kAccountTag); });
    net().requestGetIapItemData();
    second.start(RequestNet_GetIAPItemData,
                 [&](RequestEnd) { retry = net().requestNetData(RequestNet_GetIAPItemData); });
    settle();
    EXPECT_EQ(retry, NotSent);
    EXPECT_EQ(posted(Msg_GetIapConfig), 0);
}

TEST_F(Pipeline, aPackedReplyHasALimitOfSize) {
    const auto unpackedSize = [](size_t bytes) {
        MessageHttp reply;
        reply.responseCode = 200;
        reply.responseData = R"({"iscompress":1,"data":")" +
                             dk::url_custom_encode(dk::strZipCompressBase64(std::string(bytes, ' '))) + "\"}";
        ServerDataManager::uncompressResponseData(&reply);
        return reply.responseData.size();
    };
    EXPECT_EQ(unpackedSize(1 << 20), 1u << 20);
    EXPECT_EQ(unpackedSize(17 << 20), 0u);
}

// --- The address ---

TEST_F(Pipeline, theAddressIsConfirmedOnceAndNeverAskedForInAHurry) {
    earlierRun([this] {
        server().setFault(Fault::down());
        start({.loggedIn = false});
        EXPECT_EQ(net().requestNetData(RequestNet_LoginUser), NotSent);
        run(600);
        EXPECT_THAT(sent(RequestNet_ConfirmDomain), testing::AllOf(testing::Ge(10), testing::Le(20)));
        server().clearFaults();
        run(65);
        EXPECT_EQ(Url_HttpClient, serviceAddresses().gameServer);
        EXPECT_FALSE(PublicKey.empty()); // the login that was turned away has followed by itself
    });
    start();
    EXPECT_FALSE(PublicKey.empty());
    EXPECT_EQ(sent(RequestNet_ConfirmDomain), 0);
}

TEST_F(Pipeline, aVersionThatNamesAnotherServerGoesThere) {
    earlierRun([this] { start(); });
    setServiceAddresses({"https://new.example", "https://new.example/country", "https://new.example/update"});
    start();
    EXPECT_EQ(Url_HttpClient, "https://new.example");
    EXPECT_FALSE(PublicKey.empty());
}

TEST_F(Pipeline, anErrorReportAndTheProbeGoBesideIt) {
    start();
    net().sendErrorRecord("abc");
    EXPECT_EQ(engine::HttpClient::sent().back().url, Url_HttpClient + "/api/updateErrorMessage.php");
    EXPECT_EQ(engine::HttpClient::sent().back().body, "error_message=YWJj");

    engine::HttpClient::clearScript();
    engine::HttpClient::script({});
    net().sendNextWorkTest();
    EXPECT_FALSE(net().networkTestPassed());
    run(0.2);
    EXPECT_TRUE(net().networkTestPassed());
}

// --- The jobs ---

TEST_F(Pipeline, theJobsAskAFailingServerAtGrowingPauses) {
    restless = false; // counts requests
    for (const Kind kind : {Kind::ForceUpdateCheck, Kind::Wheel, Kind::Catalogue, Kind::FirstList,
                            Kind::NewPlayerGift, Kind::VersionCheck, Kind::AdRevenue})
        server().setFault(kind, Fault::down());
    start();
    EXPECT_EQ(sent(RequestNet_UploadPlayerInfo), 1);
    server().setFault(Kind::UploadProfile, Fault::down());
    save().setPlayerProfile("Ann", "head_icon_1.png");
    run(1);
    server().forgetHeard();
    run(610);

    const std::pair<RequestNetEnum, int> expected[] = {
        {RequestNet_ForceUpdateCheck, 12},     {RequestNet_GetTurnTable, 12},
        {RequestNet_GetIAPItemData, 12},       {RequestNet_OnlineActivity, 12},
        {RequestNet_NoobPurchaseGiftData, 12}, {RequestNet_VersionUpdateCheck, 12},
        {RequestNet_GetAdsRevenue, 12},        {RequestNet_UploadEnergyTime, 10},
        {RequestNet_Playerinfo_Profile, 1},    {RequestNet_UploadPlayerInfo, 0},
        {RequestNet_UploadGoodsChange, 0},
    };
    for (const auto& [kind, times] : expected)
        EXPECT_NEAR(sent(kind), times, times > 10) << net().getRequestNameWithType(kind);
}

// Each answer lacks something that the player would miss until his next visit.
TEST_F(Pipeline, theJobsAskAgainForWhatCameGarbled) {
    restless = false; // counts requests
    const std::pair<Kind, const char*> garbled[] = {
        {Kind::Catalogue,
         R"({"status":0,"iapdata":[{"type":1,"id":1,"identifier":"sorbel_gold_1","price":{}}]})"},
        {Kind::Wheel, R"({"state":1,"list":[[1,"Gold=5"],[2,{}]]})"},
        {Kind::NewPlayerGift,
         R"({"status":1,"identifier":"sorbel_noobgift","gift_enable":1,"deadline":"soon"})"},
    };
    for (const auto& [kind, body] : garbled)
        server().setFault(kind, Fault::answers(body).once());
    start();
    run(5);
    EXPECT_GT(CDataGame::getInstance()->getFixedIdentifierIapData("sorbel_gold_1")->price, 0);
    EXPECT_THAT(DataSpin.list, testing::AllOf(testing::SizeIs(8), testing::Not(testing::Contains(""))));
    EXPECT_GT(TimeRecover::getInstance()->getRemainTime(DataNoobPurchaseGift.countdown), 0);
    server().forgetHeard();
    run(70);
    for (const auto& [kind, body] : garbled)
        EXPECT_EQ(server().heard(kind).size(), 0u) << body;
}

TEST_F(Pipeline, whatAlwaysComesGarbledIsAskedForOnceAMinute) {
    restless = false; // counts requests
    server().setFault(Kind::Wheel, Fault::answers(R"({"state":1,"list":{"1":"Gold=5"}})"));
    server().setFault(Kind::FirstList, Fault::answers(R"([{"id":35,"deadline":600,"cycling":{}}])"));
    start();
    run(60);
    server().forgetHeard();
    run(610);
    for (const RequestNetEnum kind : {RequestNet_GetTurnTable, RequestNet_OnlineActivity})
        EXPECT_NEAR(sent(kind), 11, 1) << net().getRequestNameWithType(kind);
}

TEST_F(Pipeline, anIdleSecondSendsNothingAndTouchesNoFile) {
    start();
    run(15);
    server().forgetHeard();
    const Settings::Counters before = Settings::counters();
    int commits = 0;
    Common::MySQLite::setCommitHook([&commits] { ++commits; });
    for (int second = 0; second < 30; ++second)
        net().update(1);
    Common::MySQLite::setCommitHook({});
    EXPECT_EQ(commits, 0);
    EXPECT_EQ(Settings::counters().appends, before.appends);
    EXPECT_EQ(server().heard().size(), 0u);
}

TEST_F(Pipeline, aForcedUpdateIsRememberedForItsVersion) {
    const auto startAs = [this](const char* version) {
        rig::Setup setup{.loggedIn = false};
        setup.device.version = version;
        start(setup);
        run(3);
    };
    earlierRun([&] {
        startAs(""); // the Java side doesn't tell it
        EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::None);
    });
    earlierRun([&] {
        server().offer("app")["update_mode"] = "Force";
        startAs("1.0");
        EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::Force);
    });
    earlierRun([&] {
        server().setFault(Fault::down());
        startAs("1.0");
        EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::Force);
    });
    earlierRun([&] { // it was a mistake
        startAs("1.0");
        EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::None);
    });
    server().offer("app")["update_mode"] = "Tips";
    server().offer("app")["version_check"] = {{"status", 1}, {"update_image_id", "7"}};
    startAs("1.1");
    EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::Tips);
    logIn();
    run(5);
    EXPECT_EQ(DataVersionUpdate.status, 1);
    EXPECT_EQ(DataVersionUpdate.update_image_id, "7");
}

// --- The country ---

TEST_F(Pipeline, theCountryIsAskedForUntilItIsKnown) {
    const auto asked = [this] { return server().heard(Kind::Country).size(); };
    server().offer("app")["country"] = "de";
    earlierRun([&] {
        start();
        server().forgetHeard();
        CountryCodeManager& country = *CountryCodeManager::getInstance();
        EXPECT_FALSE(country.checkInEU());
        server().setFault(Kind::Country, Fault::answers(R"({"data":{"country":"FR"}})", 500));
        country.requestCountryCode();
        run(14);
        for (const char* body : {R"({"data":"FR"})", R"({"country":"FR"})", "FR"}) {
            server().setFault(Kind::Country, Fault::answers(body));
            run(15);
        }
        EXPECT_EQ(G_Country, "US");
        server().clearFaults();
        run(60);
        EXPECT_EQ(asked(), 5u);
        EXPECT_EQ(G_Country, "de");
        EXPECT_TRUE(country.checkInEU());
        EXPECT_EQ(sent(RequestNet_UploadLevelData), 1);
    });
    server().offer("app")["country"] = "de";
    start();
    server().forgetHeard();
    EXPECT_EQ(CountryCodeManager::getInstance()->getCountryCode(), "de");
    CountryCodeManager::getInstance()->requestCountryCode();
    run(40);
    EXPECT_EQ(asked(), 1u);
    EXPECT_EQ(sent(RequestNet_UploadLevelData), 0);
}

} // namespace
