#include <thread>

#include "ads/AdsControler.h"
#include "base/http.h"
#include "core/codes/RequestCode.h"
#include "gamedata/EventRecords.h"
#include "net/NetDataBase.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerRecords.h"
#include "platform/StatisticManager.h"
#include "storage/PlayerInfo.h"
#include "tests/platform/phone_test.h"

using engine::HttpClient, engine::HttpRequest;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class Statistics : public PhoneTest {
protected:
    Statistics() {
        openSave();
        CDataSave::getInstance()->setPlayerID("77");
        OpendUDID = "device";
        PublicKey = "key";
    }

    ~Statistics() override { HttpClient::clearScript(); }

    // From now on the server says this.
    static void answer(std::function<int(const HttpRequest&)> status) {
        HttpClient::clearScript();
        HttpClient::script({.choose = [status = std::move(status)](const HttpRequest& request) {
            return HttpClient::Script{.status = status(request)};
        }});
    }
    // Updates, a minute apart, until it is true; false after a day.
    bool updateUntil(const std::function<bool()>& done) {
        for (int i = 0; i < 1440 && !done(); ++i) {
            engine::Clock::pass(60);
            log.update(60);
            engine::runFrame();
        }
        return done();
    }
    static size_t stored() { return rows("select id from statisticsrecord").size(); }

    StatisticManager& log = *StatisticManager::getInstance();
};

TEST_F(Statistics, ALongStayInTheBackgroundEndsTheRun) {
    const auto stayAway = [&](int seconds) {
        log.applicationDidEnterBackground();
        engine::Clock::pass(seconds);
        log.applicationWillEnterForeground();
    };
    const auto runs = [] { return rows("select * from recordgameusetime"); };
    CDataSave::getInstance()->getSqliteDataSave()->execSQL(
        "insert into recordgameusetime values ('1', 60, '2')");
    log.start();
    EXPECT_THAT(runs(), IsEmpty()); // the last process's is reported
    stayAway(1801);                 // from here on the clock is known

    const std::string run = std::to_string(kNow + 1801);
    log.update(12.5f);
    log.applicationWillEnterForeground(); // without a stay in the background
    stayAway(1800);
    EXPECT_THAT(runs(), ElementsAre(run + "|12|" + run + "000"));
    log.update(1);
    log.applicationDidEnterBackground();
    EXPECT_THAT(runs(), ElementsAre(run + "|13|" + std::to_string(kNow + 3601) + "000"));
    stayAway(1801);
    EXPECT_THAT(runs(), IsEmpty());
    stayAway(1);
    EXPECT_THAT(runs(), ElementsAre(testing::StartsWith(std::to_string(kNow + 5402) + "|0|")));
}

TEST_F(Statistics, TheQuitButtonComesAfterTheAccountWasDeleted) {
    log.start();
    log.applicationDidEnterBackground();
    CDataSave::getInstance()->closeDB();
    std::thread([&] { log.applicationDidEnterBackground(); }).join();
    log.applicationWillEnterForeground();
}

TEST_F(Statistics, RecordsStayUntilTheServerHasThem) {
    Url_HttpClient = "http://game";
    answer([](const auto&) { return -1; });
    log.statisticCheckIn(1);
    log.statisticCheckIn(2);
    EXPECT_FALSE(updateUntil([] { return stored() != 2; }));

    int refusals = 3;
    answer([&refusals](const auto&) { return refusals-- > 0 ? 500 : 200; });
    ASSERT_TRUE(updateUntil([] { return stored() == 0; }));
    const std::vector<HttpRequest> sent = HttpClient::sent();
    ASSERT_EQ(sent.size(), 5u);
    EXPECT_EQ(sent[0].url, "http://game/api/updateLogInfo2.php");
    EXPECT_EQ(sent[0].method, HttpRequest::Method::Post);
    EXPECT_THAT(sent.back().body, HasSubstr("&day="));
}

TEST_F(Statistics, RefusedRecordsKeepNoOtherAway) {
    constexpr size_t kRefused = 120; // more than are loaded at a time
    answer([](const HttpRequest& request) { return request.body.ends_with("&day=1") ? 500 : 200; });
    for (size_t i = 0; i < kRefused; ++i)
        log.statisticCheckIn(1);
    ASSERT_TRUE(updateUntil([&] { return !HttpClient::sent().empty(); }));
    log.statisticCheckIn(2);
    EXPECT_TRUE(updateUntil([] { return stored() == kRefused; }));
}

// It has the logins and payments of all phones to serve too.
TEST_F(Statistics, AServerInTroubleHearsLittleOfThem) {
    const auto postsIn = [&](int seconds, int status) {
        answer([status](const auto&) { return status; });
        for (int halves = 2 * seconds; halves > 0; --halves) {
            engine::Clock::pass(0.5);
            log.update(0.5f);
            engine::runFrame(0.5f);
        }
        return HttpClient::sent().size();
    };
    for (int day = 1; day <= 30; ++day)
        log.statisticCheckIn(day);
    EXPECT_LT(postsIn(3600, 503), 80u);
    EXPECT_EQ(postsIn(120, 200), 30u);
    EXPECT_EQ(stored(), 0u);
}

TEST_F(Statistics, NothingGoesOutWithoutNetworkLoginOrPlayer) {
    answer([](const auto&) { return 200; });
    const auto tries = [&] {
        for (int i = 0; i < 60; ++i)
            log.update(0.5f);
        return HttpClient::sent().size();
    };
    CDataSave::getInstance()->setPlayerID("0");
    log.statisticCheckIn(1);
    EXPECT_EQ(tries(), 0u);

    // The login gives the rows their player, and the text follows when it is sent.
    CDataSave::getInstance()->getSqliteDataSave()->execSQL(
        "update statisticsrecord set userid = '42', resetuserid = 1 where userid = '0'");
    DesktopJava::setNetwork(false);
    EXPECT_EQ(tries(), 0u);
    DesktopJava::setNetwork(true);
    PublicKey.clear();
    EXPECT_EQ(tries(), 0u);
    PublicKey = "key";
    ASSERT_TRUE(updateUntil([] { return stored() == 0; }));
    EXPECT_THAT(HttpClient::sent()[0].body, testing::StartsWith("user_id=42&openudid=device&"));
}

TEST_F(Statistics, FieldsOfTheRecords) {
    const auto last = [] {
        const std::string text = rows("select message from statisticsrecord order by id desc limit 1")[0];
        return text.substr(text.find("&msgType="));
    };
    const std::string time = "&record_time=" + std::to_string(kNow * 1000);
    statisLevelInfo = {.stageType = 3, .levelId = 12, .useTime = 90, .useStep = 20, .remainStep = 7};
    statisLevelInfo.targets = {{5, 4}, {9, 9}};
    log.statisticQuitLevel();
    EXPECT_EQ(last(),
              "&msgType=level_quit" + time +
                  "&stage_type=stagetype_daily&level_id=12&use_time=90&use_step=20&remain_step=7&lv_ab=a"
                  "&reborn_time=0&target1_total=5&target1_complete=4&target2_total=9&target2_complete=9"
                  "&target3_total=0&target3_complete=0&target4_total=0&target4_complete=0");
    log.statisticIapSuccess("gold", false, 0.99f, 17, 3);
    EXPECT_EQ(last(),
              "&msgType=purchase_success" + time +
                  "&production_id=gold&sandbox=false&price=0.990000&stage_type=stagetype_none&level_id=3"
                  "&lv_ab=a&in_level=false");
    AdsControler::getInstance()->recordAdIncomeRewardVideo(0.25);
    log.statisticWatchVideo(AwardVideoPTType::PiggyBank, 0);
    EXPECT_EQ(last(),
              "&msgType=watch_video" + time + "&video_pt=10&internalAd=false&count=1&revenue=0.250000");
    log.statisticWatchVideo(AwardVideoPTType::PiggyBank, 0);
    EXPECT_THAT(last(), HasSubstr("&revenue=0.000000"));
    log.addStatisticRecord("");
    EXPECT_EQ(stored(), 4u);
}

TEST_F(Statistics, TheTextOfARequest) {
    G_AppVersion = "1.2.3";
    G_Country = "DE";
    G_Platform = "GP";
    G_TimeZone = 1;
    std::string text;
    EXPECT_EQ(NetDataBase::addCommonData(text, DynamicCode_Login), kNow * 1000);
    char code[8];
    std::snprintf(code, sizeof code, "%06d", generateCode("key", kNow));
    EXPECT_EQ(
        text,
        "user_id=77&openudid=device&appname=sorbeltolvan&client_time=1735689600&appversion=1.2.3&platform=GP"
        "&packagename=&dataversion=0&adjust_adid=&adjust_gpsadid=&adjust_idfa=&onesignal_playerid="
        "&fbase_forecast_pay=0&fbase_forecast_away=0&timezone_offset=1&dynamic_code=" +
            std::string(code));
    PublicKey.clear();
    EXPECT_EQ(NetDataBase::getDynamicCode(DynamicCode_Login, kNow), "");
    EXPECT_THAT(NetDataBase::getDynamicCode(DynamicCode_Device, kNow), testing::MatchesRegex("[0-9]{6}"));
    EXPECT_NE(NetDataBase::getDynamicCode(DynamicCode_Device, kNow),
              NetDataBase::getDynamicCode(DynamicCode_Device, kNow + 1));

    text.clear();
    CDataSave::getInstance()->getPlayerInfo().social_id = "0";
    NetDataBase::addOptionData(text, "null", false);
    EXPECT_EQ(text, "country=DE");
    DataFacebook.facebookid = "fb";
    DataFacebook.name = "Zoë";
    DataFacebook.picture = "abc";
    NetDataBase::addOptionData(text, "fb", true);
    EXPECT_EQ(text, "country=DE&country=DE&facebook_id=fb&name=Zoë&picture_url=YWJj");
    const std::map<std::string, std::string> parameters{{"b", "2"}, {"a", "1 &"}};
    text.clear();
    NetDataBase::addAdditionalData(text, &parameters);
    EXPECT_EQ(text, "&a=1 &&b=2");
}

TEST_F(Statistics, ARequestAndItsReply) {
    CDataSave::getInstance()->getPlayerInfo().social_id = "0";
    G_Country = "DE";
    std::map<std::string, std::string> parameters{{"b", "2"}, {"a", "1"}};
    const auto request = NetDataBase::getRequestProperty(RequestNet_UploadLevelData, &parameters);
    EXPECT_EQ(request->requestType, RequestNet_UploadLevelData);
    EXPECT_EQ(request->userId, "77");
    EXPECT_THAT(request->requestData,
                testing::MatchesRegex("user_id=77&openudid=device&.*&dynamic_code=[0-9]{6}"
                                      "&country=DE&a=1&b=2"));

    request->requestData = "abc";
    ServerDataManager::compressRequestData(request.get());
    EXPECT_EQ(request->requestData, "iscompress=1&data=eJxLTEoGAAJNASc)");

    const std::string packed = R"json({"iscompress":1,"data":"eJxLTEoGAAJNASc)"})json";
    const struct {
        int status;
        std::string body, read;
    } replies[] = {
        {200, packed, "abc"},
        {404, packed, packed},
        {200, R"({"iscompress":0,"data":"x"})", R"({"iscompress":0,"data":"x"})"},
        {200, R"({"iscompress":1})", R"({"iscompress":1})"},
        {200, R"({"status":1)", R"({"status":1)"},
        {200, "errorcode 11003", "errorcode 11003"},
    };
    for (const auto& [status, body, read] : replies) {
        MessageHttp reply;
        reply.responseCode = status;
        reply.responseData = body;
        ServerDataManager::uncompressResponseData(&reply);
        EXPECT_EQ(reply.responseData, read);
    }
}

} // namespace
