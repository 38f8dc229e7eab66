/*
 * Gives a Java test a handle on the game: it starts the engine, runs single frames, and turns what
 * the game has learned into lines of text. start opens the save, makes the rooms and takes a first
 * snapshot, so it must run before the other entries. After that the Java side steps the game with
 * frame and asks told for what is new, since each report uses up the news it holds. callOut goes
 * the other way: it makes the game call Java and returns the answers it got.
 */
#include <cstdio>
#include <map>
#include <thread>

#include "ads/AdsControler.h"
#include "base/java.h"
#include "base/log.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "platform/AIHelp.h"
#include "platform/PlatformInterface.h"
#include "platform/StatisticManager.h"
#include "platform/SystemFeature.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "social/SorbelFacebookManager.h"
#include "store/SorbelSubscribeManager.h"
#include "tests/platform/rooms.h"
#include "tests/platform/small_save.h"

// The game's side of the test with a real Java machine: runs frames, and tells Java what the rooms of
// the game have heard.

namespace {

using Lines = std::vector<std::string>;

// Null until start makes it, and told reads it without a check. It is kept for the life of the
// process.
Rooms* rooms;

// What entries change without telling a room.
std::map<std::string, std::string> records() {
    const auto& code = DataExchangeCode;
    const auto& link = DataDeepLink;
    const auto* ads = AdsControler::getInstance();
    // The price line uses at(0), so the product list must hold an entry before this runs; on an
    // empty list at() throws. start fills the list for that reason.
    std::map<std::string, std::string> result{
        {"exchange code",
         code.code + ", " + code.partnerData + ", " + code.message + ", " + std::to_string(code.state)},
        {"deep link", link.code + ", " + link.channel},
        {"forecast of purchases", std::to_string(RemoteConfigManager::getInstance()->isForecastPay())},
        {"revenue of an interstitial", std::to_string(ads->readAdIncomeInterstitial())},
        {"revenue of a video", std::to_string(ads->readAdIncomeRewardVideo())},
        {"token", CSorbelSubscribeManager::getInstance()->getSubToken("product")},
        {"name at Facebook", DataFacebook.name},
        {"friends", SorbelFacebookManager::getInstance()->getFriendIDs()},
        {"currency", G_IapCurrency},
        {"price", CDataGame::getInstance()->getTotalIapData(false).at(0).priceText},
        {"runs with a play time", std::to_string(rows("select id from recordgameusetime").size())},
    };
    // The whole row becomes the name and the value stays empty. A row that changes therefore
    // counts as a new entry in told, while a row that disappears is not reported.
    for (const std::string& row : rows("select * from exchangecode"))
        result["kept code " + row];
    return result;
}

Lines told() {
    // Filled on the first call only, before the rooms are emptied. start makes that call and drops
    // its result, so later reports leave out values that were there from the beginning.
    static std::map<std::string, std::string> known = records();
    Lines lines = rooms->take();
    // Without the level, which Java has no part in.
    for (const std::string& receipt :
         rows("select orderid, identifier, receipt, "
              "substr(extradata, instr(extradata, '&play_level')) from iaprecord")) {
        lines.push_back("receipt " + receipt);
        // The text before the first bar is the order id. Deleting the record by it keeps the same
        // receipt out of the next report.
        CDataSave::getInstance()->deleteFixedIapRecord(receipt.substr(0, receipt.find('|')));
    }
    // Reports a value that is new or differs from the last one told, then remembers it. A token
    // that goes from "a" to "b" gives one line, and none on the next call if it stays "b".
    for (const auto& [name, value] : records()) {
        const auto before = known.find(name);
        if (before == known.end() || before->second != value) lines.push_back(name + ": " + value);
        known[name] = value;
    }
    for (const std::string& line : engine::recentLog())
        lines.push_back("log: " + line);
    // Cleared only after the lines are copied, so that the next report starts with fresh log
    // lines.
    engine::clearLog();
    return lines;
}

template <class Answer>
void add(Lines& lines, const char* name, const Answer& answer) {
    // The branch is chosen at compile time, because std::to_string takes no text and a number
    // can't be appended as text. A bool is arithmetic too and reads as 1 or 0.
    if constexpr (std::is_arithmetic_v<Answer>)
        lines.push_back(std::string(name) + " = " + std::to_string(answer));
    else
        lines.push_back(std::string(name) + " = " + answer);
}

void callPlatform(Lines& answers) {
    using P = PlatformInterface;
    P::checkIapChannel();
    add(answers, "getPlatform", P::getPlatform());
    add(answers, "rateAvailable", P::rateAvailable());
    add(answers, "nextWorkEnable", P::nextWorkEnable());
    add(answers, "getSystemRunTime", P::getSystemRunTime());
    add(answers, "getTimeZone", P::getTimeZone());
    add(answers, "getDeviceHeight", P::getDeviceHeight());
    add(answers, "getNotchTop", P::getNotchTop());
    add(answers, "getDeviceModle", P::getDeviceModle());
    add(answers, "getSystemVersion", P::getSystemVersion());
    add(answers, "getCountry", P::getCountry());
    add(answers, "getLanguage", P::getLanguage());
    add(answers, "getPackageName", P::getPackageName());
    add(answers, "getAppVersion", P::getAppVersion());
    add(answers, "getAdjustAdid", P::getAdjustAdid());
    add(answers, "getAdjustGpsAdid", P::getAdjustGpsAdid());
    add(answers, "openApp", P::openApp("app", "url"));
    add(answers, "getVersionNameExceptDot", Common::SystemFeature::getVersionNameExceptDot());
    add(answers, "getChannelID, which throws", Common::SystemFeature::getChannelID());
    add(answers, "getRemoteConfigsValueAsString", DKGameAnalytics::getRemoteConfigsValueAsString("key", "A"));
    // One call with a text array, a map, a boolean and a double. The texts hold a two-byte letter,
    // a sign that takes two UTF-16 units in Java, and an empty value, so a wrong conversion shows
    // in the answer.
    add(answers, "arguments of each kind",
        engine::callJava<std::string>("com/sorbelmatch/app/Driver", "shapes",
                                      "([Ljava/lang/String;Ljava/util/Map;ZD)Ljava/lang/String;",
                                      {Lines{"é", "😀"}, engine::JavaMap{{"a", "你"}, {"b", ""}}, true, 0.5})
            .value_or("none"));
    // A call that yields no value becomes -1 here, which lets the test see that a missing method
    // or class leaves the game running.
    add(answers, "a missing method", engine::callJava<int>("org/MyFirebase", "missing", "()I").value_or(-1));
    add(answers, "a missing class", engine::callJava<int>("org/Missing", "missing", "()I").value_or(-1));
    // From here on nothing is added to the answers; these calls matter for what they set off on
    // the Java side.
    P::loadDataFromAndroid();
    P::gotoRate();
    P::gotoFacebookFanPage();
    P::gotoUrl("url");
    P::Pasteboard(P::getDeviceModle());
    P::removeLaunchImage();
    P::CloseApp();
    Common::SystemFeature::GameExit();
    Common::StatisticsIntegration::appUpdate(1, 7);
    FunctionForJava::ExchangeCode_TaVik("code");
}

void callSupport() {
    AIHelp::updateLanguage();
    AIHelp::showHelp();
    AIHelp::showFeedback();
    AIHelp::showMoment();
}

void callAnalytics() {
    DKGameAnalytics::addDesignEventWithEventId("id");
    DKGameAnalytics::addDesignEventWithEventId("id", 2);
    DKGameAnalytics::addBusinessEventWithCurrency("USD", 499, "IAP", "id", "scene", "receipt");
    DKGameAnalytics::addCustomDimensionsSpend("value");
    DKGameAnalytics::addCustomDimensionsChurn("value");
    DKGameAnalytics::addLevelStart("Normal", "1");
    DKGameAnalytics::addLevelComplete("Normal", "1", 300);
    DKGameAnalytics::addLevelFail("Normal", "1");
    DKFirebase::Event_IapSuccess(4.5);
    DKFirebase::LogEvent("name");
    DKFirebase::setUserProperty("name", "value");
    DKFirebase::setLevelUp(3);
    DKFirebase::setEarnVirtualCurrency("Gold", 30);
    DKFirebase::setSpendVirtualCurrency("Gold", 20);
    DKFirebase::setTutorialBegin();
    DKFirebase::setTutorialComplete();
    DKFirebase::setSignUp();
    DKFirebase::setLogin();
    DKAdjust::Event_IapSuccess(4.5);
    DKAdjust::LogEvent("token");
    DKFacebookEvent::IapSuccess("id", 4.5);
}

// Must run on the thread that owns env. Without lines it returns an array of length 0, not null.
jobjectArray toJava(JNIEnv* env, const Lines& lines) {
    jobjectArray array =
        env->NewObjectArray(static_cast<jsize>(lines.size()), env->FindClass("java/lang/String"), nullptr);
    for (size_t i = 0; i < lines.size(); ++i)
        env->SetObjectArrayElement(array, static_cast<jsize>(i), engine::textToJava(env, lines[i]));
    return array;
}

} // namespace

// Java finds a native method by this exact symbol name, so package, class and method must match
// the Java side. The extern "C" keeps C++ from altering the name.
#define DRIVER(result, name) extern "C" JNIEXPORT result JNICALL Java_com_sorbelmatch_app_Driver_##name

// The order matters: the writable folder is set before the save is opened, and the product list
// and rooms exist before told reads them.
DRIVER(void, start)(JNIEnv* env, jclass, jstring folder) {
    engine::Files::setWritablePath(engine::textFromJava(env, folder));
    engine::runFrame();
    openSave();
    StatisticManager::getInstance()->start();
    CDataGame::getInstance()->getTotalIapData(false) = {
        {.identifier = "product", .currencyPriceTexts = {{"EUR", "EUR5"}}}};
    rooms = new Rooms();
    told();
}

DRIVER(void, frame)(JNIEnv*, jclass) {
    engine::runFrame();
}

DRIVER(jobjectArray, told)(JNIEnv* env, jclass) {
    return toJava(env, told());
}

// The calls leave from a thread that Java didn't start. It is joined before the answers are read,
// so they need no lock, and the array is then built on the caller's thread, as env belongs to that
// thread alone.
DRIVER(jobjectArray, callOut)(JNIEnv* env, jclass) {
    Lines answers;
    std::thread([&] {
        callPlatform(answers);
        callSupport();
        callAnalytics();
    }).join();
    return toJava(env, answers);
}
