#include "base/java.h"
#include "core/JavaSide.h"
#include "events/coins/UserDataActivityMoment.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "gamedata/Texts.h"
#include "net/RequestFacts.h"
#include "platform/AIHelp.h"
#include "platform/DeviceIdentity.h"
#include "platform/SystemFeature.h"
#include "storage/PlayerInfo.h"
#include "tests/platform/phone_test.h"

using engine::JavaTable;
using engine::Settings;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Platform : public PhoneTest {};

TEST_F(Platform, StoreChannelsAndTheirCodes) {
    const struct {
        const char* name;
        int channel;
        const char* code;
    } cases[] = {{"GooglePlay", 1, "GP"}, {"Amazon", 2, "AM"},        {"Catappult", 3, "CA"},
                 {"ShareIt", 4, "SI"},    {"AriesAha", 5, "AHA"},     {"AriesPs", 6, "PS"},
                 {"TaVik", 9, "TV"},      {"googleplay", 10, "Error"}};
    for (const auto& store : cases) {
        G_IapChannel = 10;
        useStore(store.name);
        EXPECT_EQ(currentIapChannel(), store.channel) << store.name;
        EXPECT_EQ(PlatformInterface::getPlatform(), store.code);
    }
    EXPECT_TRUE(engine::logHas("currentIapChannel is IapChannel::FLAG_Error!"));
}

TEST_F(Platform, OnlyThePartnerStoreIsAskedWhetherItTakesRatings) {
    JavaTable::set(AppActivity, "commentAvailable", "()I", [](const auto&) { return 2; });
    EXPECT_TRUE(PlatformInterface::rateAvailable());
    EXPECT_THAT(javaCalls(), IsEmpty());
    G_IapChannel = 9;
    EXPECT_FALSE(PlatformInterface::rateAvailable());
    JavaTable::set(AppActivity, "commentAvailable", "()I", [](const auto&) { return 1; });
    EXPECT_TRUE(PlatformInterface::rateAvailable());
}

TEST_F(Platform, MissingMethodsGiveDefaultsAndALogLine) {
    JavaTable::clear();
    EXPECT_FALSE(PlatformInterface::nextWorkEnable());
    EXPECT_EQ(PlatformInterface::getSystemRunTime(), 0);
    EXPECT_EQ(PlatformInterface::getCountry(), "");
    EXPECT_FALSE(PlatformInterface::openApp("a", "b"));
    PlatformInterface::removeLaunchImage();
    PlatformInterface::checkIapChannel();
    EXPECT_EQ(G_IapChannel, 1);
    FunctionForJava::ExchangeCode_TaVik("code");
    EXPECT_EQ(engine::recentLog().size(), 7u);
    for (const char* line :
         {"jni: isNetworkAvailable 未找到", "getCountry error", "openApp error",
          "Can not find method RemoveStartImage...", "Can not find method ExchangeWithCode..."})
        EXPECT_TRUE(engine::logHas(line)) << line;
}

TEST_F(Platform, VersionWithoutDots) {
    EXPECT_EQ(Common::SystemFeature::getVersionNameExceptDot(), "100");
}

TEST_F(Platform, IdentityComesFromTheSettingsThenJavaThenChance) {
    JavaTable::set(AppActivity, "getOpenUDID", "()Ljava/lang/String;",
                   [](const auto&) { return std::string("from java"); });
    EXPECT_EQ(DKCountly::getOpenUDID(), "from java");
    EXPECT_FALSE(Settings::has("Auto_OpenUDID"));

    JavaTable::clear();
    const std::string made = DKCountly::getOpenUDID();
    EXPECT_THAT(made, testing::MatchesRegex("[A-Z]{32}"));
    EXPECT_EQ(DKCountly::getOpenUDID(), made);
    JavaTable::clearCalls();
    engine::Settings::reload();
    EXPECT_EQ(DKCountly::getOpenUDID(), made);
    EXPECT_THAT(javaCalls(), IsEmpty());
}

TEST_F(Platform, WhatCustomerSupportIsTold) {
    CDataSave& save = *CDataSave::getInstance();
    AIHelp::showHelp();
    EXPECT_THAT(javaCalls(), ElementsAre("showHelp(0, , en, , 0, , )"));

    Texts::CurLanguage = Texts::JP;
    G_AppVersion = "1.2";
    save.setPlayerID("7");
    save.setPurchaseCount(1);
    save.getPlayerInfo().goodsCounts["SorbelCoin"] = 1234567;
    const int coins = save.getPlayerSorbelCoin();
    const std::string player = "(7, , jp, 1.2, " + Texts::int2String(coins);
    DataActivityMoment.goodsList = {{.price = 0, .totalNum = 2, .exchangeNum = 2},
                                    {.price = coins + 1, .totalNum = 1}};
    AIHelp::showFeedback();
    DataActivityMoment.goodsList.push_back({.price = coins, .totalNum = 1});
    AIHelp::showMoment();
    AIHelp::updateLanguage();
    EXPECT_THAT(javaCalls(),
                ElementsAre("showFeedback" + player + ", , payer)",
                            "showMoment" + player + ", exchange true, payer)", "updateLanguage(jp)"));
    EXPECT_EQ(Texts::int2String(1234567), "1,234,567");
    EXPECT_EQ(Texts::int2String(-1005), "-1,005");
    EXPECT_EQ(Texts::int2String(-100), "-100");
}

} // namespace
