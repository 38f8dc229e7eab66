#include "base/settings.h"
#include "gamedata/AppRecords.h"
#include "gamedata/Texts.h"
#include "popups/settings/HelpCards.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/resources/VoiceControl.h"

namespace {

using namespace testing;
using engine::Settings;
using SettingsPopup = ScreenTest;
using SystemPopups = ScreenTest;

TEST_F(SettingsPopup, languageMusicAndSoundHoldOverARestart) {
    earlierRun([this] {
        start();
        open(PopupLayerEnum_SettingStage);
        tap("musicSwitch");
        EXPECT_TRUE(VoiceControl::shared()->getEffectEnable());
        tap("soundSwitch");
        const Vec2 musicSwitch = engine::TestKit::middle(*find("musicSwitch"));
        tap("m_btnHowto");
        kit().tap(musicSwitch); // hidden now
        tap("m_btnSetting");

        tap("btnLanguage", 1.5);
        tap("language_text_th", 1.5);
        EXPECT_TRUE(says("การตั้งค่า"));
        tap("m_btnClose");
        EXPECT_TRUE(touchGetsThrough());
    });
    start();
    EXPECT_EQ(Texts::CurLanguage, Texts::TH);
    EXPECT_FALSE(VoiceControl::shared()->getMusicEnable());
    EXPECT_FALSE(VoiceControl::shared()->getEffectEnable());
}

TEST_F(SettingsPopup, itsButtonsLeadOutOfTheGame) {
    start();
    open(PopupLayerEnum_SettingStage);
    tap("btnCopyId");
    EXPECT_THAT(callsOf("Pasteboard"), ElementsAre("0000" + save().getPlayerInfo().playerid));

    tap("btnShare", 3); // a guest logs in first
    EXPECT_THAT(callsOf("shareDialog"), SizeIs(1));
    tap("SocialLoginLayer/confirmBtn");

    tap("m_btnHowto");
    tap("card_0/btnGo");
    EXPECT_THAT(callsOf("openApp"), IsEmpty());
    tap("card_1/btnGo"); // its app isn't there
    EXPECT_THAT(callsOf("openApp"), SizeIs(1));
    EXPECT_THAT(callsOf("gotoUrl"), ElementsAre(EndsWith("videos"), EndsWith("fans")));

    tap("m_btnSetting");
    tap("btnBackHome");
    awaitScene("HomeScene");
}

TEST(HelpCards, aBrokenOneCostsOnlyItself) {
    const std::string good = "- {mainicon: a, cornericon: b, button: c, title: d, content: e, appurl: 5}\n";
    for (const char* broken : {"- {mainicon: a}\n", "- 7\n", "- [1, 2]\n", "- ~\n"})
        EXPECT_THAT(readHelpCards(good + broken + good), SizeIs(2)) << broken;
    for (const char* file : {"", "words", "a: b", "- [{"})
        EXPECT_THAT(readHelpCards(file), IsEmpty()) << file;
}

TEST_F(SystemPopups, theWinGoesOnAfterEachPrompt) {
    start({.level = 40});
    toLevel(40);
    rig::level::awaitTurn(*this);
    open(PopupLayerEnum_Rate);
    const auto leaveAndReturn = [this] {
        kit().app().goToBackground();
        kit().app().comeToForeground();
        run(2);
    };
    leaveAndReturn();
    tap("rateBtn");
    EXPECT_FALSE(shows("WinLayer"));
    leaveAndReturn();
    EXPECT_EQ(Settings::getInt("Key_Close_RateLayer"), 1);
    EXPECT_TRUE(shows("WinLayer"));

    toEmptyScene();
    open(PopupLayerEnum_FanPagePost);
    tap("btnContinue", 0.1);
    back();
    EXPECT_TRUE(Settings::getBool("fanPagePost"));
    EXPECT_EQ(Settings::getInt("Key_Close_FanPagePost"), 1);
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(SystemPopups, aForcedUpdateLeadsOnlyToTheStore) {
    start();
    DataVersionUpdate.update_image_id = "../of_a_later_version.png";
    open(PopupLayerEnum_VersionUpdate);
    back();

    DataForceUpdate.mode = StrDataForceUpdate::Force;
    open(PopupLayerEnum_ForceUpdate);
    back();
    tap("btnInstall");
    EXPECT_THAT(callsOf("commentApp"), SizeIs(1));
    EXPECT_TRUE(shows("PopupLayerForceUpdate"));
    EXPECT_FALSE(shows("closeBtn"));
    EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::None);
}

} // namespace
