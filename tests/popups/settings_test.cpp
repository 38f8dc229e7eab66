/*
 * Opens the popups for settings, help, agreement, real name, rating, quitting and updates, taps
 * through them and checks what they leave behind in settings, files, the log and the calls to
 * Java. Most checks end by asking whether a touch gets through, which shows that no closed popup
 * still covers the screen. The fixture for broken files puts a writable folder in front of the
 * package, so a test can replace one file and let the game read the rest as usual.
 */
#include "apps/folders.h"
#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/minor/DataStoryGarden.h"
#include "events/minor/UserDataActivityNine.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Texts.h"
#include "platform/PlatformInterface.h"
#include "popups/settings/HelpCards.h"
#include "social/AntiAddictionManager.h"
#include "storage/PlayerInfo.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/resources/VoiceControl.h"

namespace {

using namespace testing;
using engine::Files, engine::Settings;
using SettingsPopup = ScreenTest;
using SystemPopups = ScreenTest;

// The first part runs as an earlier session. What the second start finds can therefore only come
// from what was stored.
TEST_F(SettingsPopup, languageMusicAndSoundHoldOverARestart) {
    earlierRun([this] {
        start();
        open(PopupLayerEnum_SettingStage);
        tap("musicSwitch");
        EXPECT_TRUE(VoiceControl::shared()->getEffectEnable());
        tap("soundSwitch");
        // The place is remembered because the switch can't be found once the help page covers it.
        // If the hidden switch still took the tap, the music would be on again and the check after
        // the restart would fail.
        const Vec2 musicSwitch = engine::TestKit::middle(*find("musicSwitch"));
        tap("m_btnHowto");
        kit().tap(musicSwitch); // hidden now
        tap("m_btnSetting");

        // A longer or shorter word in another language must not move the tab, so its place is
        // compared across the change.
        const Vec2 tab = find("m_btnSetting")->position();
        tap("btnLanguage", 1.5);
        tap("language_text_th", 1.5);
        EXPECT_TRUE(says("การตั้งค่า"));
        EXPECT_EQ(find("m_btnSetting")->position(), tab);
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
    // The first card has only a link. The second tries its app first and falls back to its link,
    // so there are two links but one attempt to open an app.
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
    // A card that lacks fields, a number, a list and a null. Each stands between two good cards,
    // so the count of 2 also shows that reading goes on after it.
    for (const char* broken : {"- {mainicon: a}\n", "- 7\n", "- [1, 2]\n", "- ~\n"})
        EXPECT_THAT(readHelpCards(good + broken + good), SizeIs(2)) << broken;
    // Here the file as a whole is no list of cards or can't be parsed, and the result is empty
    // instead of an error.
    for (const char* file : {"", "words", "a: b", "- [{"})
        EXPECT_THAT(readHelpCards(file), IsEmpty()) << file;
}

class BrokenFiles : public ScreenTest {
protected:
    void SetUp() override {
        start({.level = 60, .events = {"nine"}});
        // From here on a file in the home folder hides the one of the same name in the pack. The
        // loop repeats the known folders under the pack, so whatever wasn't replaced is still
        // found.
        Files::setPackageRoot(home()); // the pack comes second
        for (const std::string& folder : Files::searchPaths())
            Files::addSearchPath(inBuild("pack/" + folder));
        Files::addSearchPath(inBuild("pack/"));
    }
    // Clearing the log after the write means that a later logHas() can only find what reading the
    // new contents has caused.
    void replace(const std::string& name, std::string_view contents) {
        Files::write(home() + name, contents);
        engine::clearLog();
    }
};

TEST_F(BrokenFiles, theHelpPageAndTheAgreementOpenWithWhatIsLeft) {
    // Read before the first replacement, as afterwards the same name leads to the broken copy.
    const std::string cards = Files::readText("settinghelp.yaml");
    // First a broken card in front of the good ones, then a file that can't be parsed. Both are
    // logged, but only the second leaves the page without cards.
    for (const auto& [file, hasCards] : {std::pair{"- {title: a}\n" + cards, true}, {"- [{", false}}) {
        replace("settinghelp.yaml", file);
        open(PopupLayerEnum_SettingStage);
        tap("m_btnHowto");
        EXPECT_EQ(shows("card_0"), hasCards);
        EXPECT_TRUE(engine::logHas("help cards"));
        back();
    }
    // The second text mixes bytes that are not valid UTF-8, empty sections and printf directives.
    // It must be shown without a log entry; only the empty file is reported.
    for (const std::string_view file : {"", "&&&&\xFF\xE4 broken&&%s%n\xF0\x9F"}) {
        replace("licensecontent_en.txt", file);
        open(PopupLayerEnum_License);
        EXPECT_EQ(engine::logHas("licensecontent_en.txt"), file.empty());
        tap("acceptButton");
    }
    EXPECT_TRUE(touchGetsThrough());
}

TEST_F(BrokenFiles, aStoryWithoutTextsEndsAndOneWithoutLinesIsNotWaitedFor) {
    replace("StoryGarden_MultiLanguage_EN.json", "{}");
    DataStoryGarden::getInstance()->loadData();
    EXPECT_TRUE(engine::logHas("StoryGarden_MultiLanguage_EN.json"));
    UserDataActivityNine::getInstance()->showStoryLayer(0, "");
    run(1);
    // Without texts the story still takes its taps and has to be over after three of them.
    for (int line = 0; line < 3; ++line)
        tap("dialogBox");
    EXPECT_TRUE(touchGetsThrough());

    // Cut off in the middle of the JSON, so no lines are loaded. The level button must then open
    // the level's popup directly and not wait for a story.
    replace("StoryGarden_dialogues.json", R"([{"id": "1_1")");
    DataStoryGarden::getInstance()->loadData();
    EXPECT_TRUE(engine::logHas("StoryGarden_dialogues.json"));
    shownMap.stageType = StageType_ActivityNine;
    toMap();
    run(3);
    tap("level_btn_1");
    EXPECT_TRUE(shows("btnStart"));
}

TEST_F(SystemPopups, aRealNameGoesIntoNoLogNoFileAndNotToJava) {
    start();
    open(PopupLayerEnum_AntiAddictionRegist);
    // Cleared after the popup is open, so the search below covers just the typing, the
    // registration and the way to the background.
    engine::clearLog();
    engine::JavaTable::clearCalls();
    for (const auto& [field, text] : {std::pair{"editBoxName", "Mingzhu"}, {"editBoxId", "110101200801"}}) {
        tap(field, 0.1);
        kit().type(text);
    }
    tap("btnRegist");
    AntiAddictionManager::getInstance()->Callback_regist(true);
    run(4);
    EXPECT_TRUE(touchGetsThrough());
    // The files are read only after this, so that anything written on leaving the app is searched
    // as well.
    kit().app().goToBackground();

    std::string name, number;
    AntiAddictionManager::getUserInfo(name, number);
    // If the two values couldn't be read back, their absence from the files would say nothing.
    ASSERT_EQ(name + number, "Mingzhu110101200801");
    std::vector<std::string> files;
    for (const std::string& file : Files::list(home()))
        files.push_back(Files::readText(home() + file));
    // The entry for the number must exist in some file. Only then does not finding the number
    // itself mean that it isn't stored as typed.
    ASSERT_THAT(files, Contains(HasSubstr("AntiAddictionManager_Key_IdNumber")));
    for (const auto& place : {files, engine::recentLog(), callsOf("")}) {
        EXPECT_THAT(place, Each(Not(AnyOf(HasSubstr(name), HasSubstr(number)))));
    }
}

TEST_F(SystemPopups, onlyQuitClosesTheApp) {
    start();
    // The calls add up over both rounds: none after cancelling, one after confirming.
    for (const auto& [button, closings] : {std::pair{"cancelBtn", 0}, {"confirmBtn", 1}}) {
        open(PopupLayerEnum_ExitGame);
        tap(button);
        EXPECT_THAT(callsOf("CloseApp"), SizeIs(closings));
    }
}

TEST_F(SystemPopups, theRatePromptHasItsLayoutOnEveryStoreChannel) {
    start();
    // The loop counter is the game's own global, so each round opens the prompt under another
    // channel.
    for (G_IapChannel = 7; G_IapChannel <= 9; ++G_IapChannel) {
        open(PopupLayerEnum_Rate);
        tap("jumpBtn");
        EXPECT_TRUE(touchGetsThrough()) << G_IapChannel;
    }
    EXPECT_THAT(callsOf("commentApp"), IsEmpty());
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
    // Returning before anything was tapped must leave the prompt open, or the next tap would find
    // no button. After the tap, the win waits for the player to come back from the store.
    leaveAndReturn();
    tap("rateBtn");
    EXPECT_FALSE(shows("WinLayer"));
    leaveAndReturn();
    EXPECT_EQ(Settings::getInt("Key_Close_RateLayer"), 1);
    EXPECT_TRUE(shows("WinLayer"));

    toEmptyScene();
    open(PopupLayerEnum_FanPagePost);
    // Going back follows almost at once, while the button's action may still be under way. Both
    // records must be kept and nothing may be left on screen.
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
    // A forced update ignores the back button, so the install button can still be tapped. Even
    // after the store was called the popup stays, although the mode is already reset.
    back();
    tap("btnInstall");
    EXPECT_THAT(callsOf("commentApp"), SizeIs(1));
    EXPECT_TRUE(shows("PopupLayerForceUpdate"));
    EXPECT_FALSE(shows("closeBtn"));
    EXPECT_EQ(DataForceUpdate.mode, StrDataForceUpdate::None);
}

} // namespace
