/*
 * Taps through the account, profile, feedback and leaderboard screens and checks what they show
 * against the player's save and the simulated server's books. Progress passes between runs and
 * devices through the save and the server, so it has to be settled there before another device
 * starts. Some leaderboard tests put ranks straight into DataWorldRank; others make the server
 * fail or stall, or take the network away, and watch when pages are asked for.
 */
#include "base/files.h"
#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "platform/DesktopJava.h"
#include "platform/PlatformInterface.h"
#include "social/AntiAddictionManager.h"
#include "social/SorbelFacebookManager.h"
#include "storage/PlayerInfo.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/Kit.h"

namespace {

using namespace testing;
using engine::TestKit;

class AccountScreens : public ScreenTest {
protected:
    // Empties the box after the tap has opened it, so that the typed text replaces the old one.
    // The box must be an EditBox, as the cast does not check.
    void typeInto(const char* box, const std::string& text) {
        tap(box, 0.1);
        auto* editBox = static_cast<engine::EditBox*>(find(box));
        editBox->setString("");
        kit().type(text);
        editBox->closeKeyboard();
    }

    void connectAtHome() {
        toHome();
        run(2);
        // The login popup may have come up by itself at home; then the button is not needed.
        if (!shows("PopupLayerSocialLogin")) tap("btn_social");
        tap("PopupLayerSocialLogin/btnFacebook", 3);
    }

    void confirmOverlay() { tap("SocialLoginLayer/confirmBtn"); }
    static const SPlayerInfo& player() { return save().getPlayerInfo(); }
    static AntiAddictionManager& minors() { return *AntiAddictionManager::getInstance(); }
};

TEST_F(AccountScreens, anAccountIsBoundFoundOnASecondDeviceAndDeletedForGood) {
    earlierRun([this] {
        start({.level = 12});
        // With a dialog that does not answer, the login hangs: the back key must leave "Loading"
        // up until the cancel arrives by hand.
        DesktopJava::setFacebook(DesktopJava::Dialogs::Unanswered);
        connectAtHome();
        back();
        EXPECT_TRUE(says("Loading"));
        SorbelFacebookManager::getInstance()->loginDidCancel();
        EXPECT_TRUE(says("The connection was lost."));
        back();

        DesktopJava::setFacebook(DesktopJava::Dialogs::Succeed);
        const int gold = account().count("Gold");
        connectAtHome();
        EXPECT_TRUE(says("Connected! Enjoy your gift."));
        EXPECT_EQ(account().count("Gold"), gold + 25);
        EXPECT_EQ(goodsDifference(), "");
        confirmOverlay();
        // The server has to know level 12 before the tablet connects, or there would be nothing to
        // find there.
        ServerDataManager::getInstance()->uploadLevelData();
        settle();
    });
    useDevice("tablet");
    earlierRun([this] {
        start();
        connectAtHome();
        EXPECT_TRUE(says("Connected!"));
        confirmOverlay();
        EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 12);

        tap("btn_facebook");
        tap("acceptButton", 2);
        EXPECT_TRUE(says("You are disconnected."));
        confirmOverlay();
        EXPECT_FALSE(save().getConnetedServer(SocialType_Facebook));

        toEmptyScene();
        G_IapChannel = IapChannel::AppStore;
        open(PopupLayerEnum_SettingStage);
        tap("btnDeleteAccount", 1.5);
        tap("deleteButton", 1.5);
        // A trailing space keeps the button grey, while a capital D is accepted below.
        typeInto("editBox", "delete ");
        EXPECT_TRUE(shows("deleteButtonGray"));
        typeInto("editBox", "Delete");
        // An answer that is no proper reply must not pass for a deletion: the app stays open, and
        // the second tap, which meets no fault, closes it.
        server().setFault(Kind::DeleteAccount, Fault::answers("<html>").once());
        tap("deleteButton", 2);
        tap("exceptionLayer/confirmBtn");
        EXPECT_THAT(callsOf("CloseApp"), IsEmpty());

        tap("deleteButton", 2);
        EXPECT_THAT(callsOf("CloseApp"), SizeIs(1));
        // Going to the background must not write the save again, or the deleted progress would be
        // back at the next start.
        kit().app().goToBackground();
        EXPECT_FALSE(engine::Files::exists(engine::Files::writablePath() + "data/sorbelmatch_save.sqlite"));
    });
    // Still the tablet, now as good as new. The same Facebook login leads to a fresh account at
    // level 1, not to the deleted one at 12.
    start();
    EXPECT_FALSE(engine::Settings::has("RecordLoginPostTime"));
    connectAtHome();
    EXPECT_TRUE(save().getConnetedServer(SocialType_Facebook));
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 1);
}

TEST_F(AccountScreens, theProfileKeepsWhatIsFitToKeep) {
    start();
    const struct {
        const char *typed, *head, *leaveBy, *name, *storedHead, *told;
    } kSteps[] = {
        // Saves too, as there is none yet.
        {"   ", "head_icon_1.png", "back key", "Player", "head_icon_1.png", ""},
        {"  Tom & \"J\"  ", "head_icon_3.png", "btnOK", "Tom ＆ \"J\"", "head_icon_3.png",
         "popup_option_success"},
        {"Ann", "head_icon_2.png", "closeBtn", "Tom ＆ \"J\"", "head_icon_3.png", ""},
        {"xBastardx", "head_icon_4.png", "btnOK", "Tom ＆ \"J\"", "head_icon_4.png", "popup_option_failed"},
    };
    // Each step starts from what the last one stored. So "Ann", left by closeBtn, changes nothing,
    // and the refused fourth name leaves "Tom ＆ "J"" in place while its head is still kept.
    for (const auto& step : kSteps) {
        open(PopupLayerEnum_SettingPlayerInfo);
        typeInto("editBox", step.typed);
        tap(step.head);
        step.leaveBy == std::string_view("back key") ? back() : tap(step.leaveBy);
        // Both tips are looked for each time, so a step with an empty told must show neither.
        for (const char* tip : {"popup_option_success", "popup_option_failed"})
            EXPECT_EQ(says(ui::translated(tip)), tip == std::string_view(step.told)) << step.typed;
        run(2);
        EXPECT_EQ(player().pet_name, step.name);
        EXPECT_EQ(player().head_url, step.storedHead);
    }

    // This Facebook profile has no picture.
    open(PopupLayerEnum_SettingPlayerInfo);
    tap("head_fb.png", 3);
    confirmOverlay();
    tap("closeBtn");
    EXPECT_EQ(player().head_url, "head_icon_4.png");

    open(PopupLayerEnum_SettingPlayerInfo);
    // The player is connected since the last tap on this head, so a picture that turns up now is
    // taken at once, and its address is stored as the head.
    DataFacebook.picture = "https://example.com/robin.jpg";
    tap("head_fb.png");
    tap("btnOK");
    EXPECT_EQ(player().head_url, DataFacebook.picture);
}

TEST_F(AccountScreens, theProfileShowsOfANameWhatOthersSeeAndKeepsAllOfIt) {
    start();
    save().setPlayerProfile("Ali علي", "head_icon_2.png");
    open(PopupLayerEnum_SettingPlayerInfo);
    EXPECT_TRUE(says("Ali"));
    // A name in Arabic script alone is shown as "Player", and a mixed one by its Latin part, yet
    // the save gets the whole text.
    typeInto("editBox", "علي");
    EXPECT_TRUE(says("Player"));
    tap("btnOK", 2);
    EXPECT_EQ(player().pet_name, "علي");
}

TEST_F(AccountScreens, aLoginInTheProfileLeavesTheOtherAccountItsNameAndHead) {
    earlierRun([this] {
        start({.level = 12});
        connectAtHome();
        save().setPlayerProfile("Robin", "head_icon_3.png");
        settle();
    });
    for (const char* leaveBy : {"btnOK", "closeBtn"}) {
        // The button's name serves as the device's name, so each way of leaving starts on a device
        // of its own, as a guest.
        useDevice(leaveBy);
        earlierRun([&] {
            start(); // as a guest, who has no head yet
            open(PopupLayerEnum_SettingPlayerInfo);
            // Chosen before the login and therefore meant for the guest. Once the login has
            // brought Robin's account, neither button may write this head or the guest's name over
            // it.
            tap("head_icon_2.png");
            tap("head_fb.png", 3); // this Facebook profile has no picture
            confirmOverlay();
            tap(leaveBy, 3);
            EXPECT_EQ(player().pet_name, "Robin") << leaveBy;
            EXPECT_EQ(player().head_url, "head_icon_3.png") << leaveBy;
        });
    }
}

TEST_F(AccountScreens, feedbackIsCheckedSentAndThenHasToWait) {
    start();
    open(PopupLayerEnum_Feedback);
    typeInto("editBox_name", "A");
    typeInto("textField", "C");
    // A plus sign, a capital in the domain, an unlisted ending and a subdomain each stop the form
    // before anything is sent. Name and text are filled in already, so the address alone decides.
    for (const char* wrong : {"a+b@mail.com", "a@Mail.com", "a@mail.info", "a@my.mail.com"}) {
        typeInto("editBox_email", wrong);
        tap("submitBtn");
    }
    EXPECT_THAT(server().heard(Kind::Feedback), IsEmpty());

    typeInto("editBox_email", "a-b_c.D@mail.co.uk");
    server().setFault(Kind::Feedback, Fault::down().once());
    tap("submitBtn", 2);
    back();
    tap("submitBtn", 2);
    // The text travels as Base64: "C" becomes "Qw==". This is the second try, after the server was
    // down for the first.
    EXPECT_EQ(server().heard(Kind::Feedback).back().text("content"), "Qw==");

    back();
    open(PopupLayerEnum_Feedback);
    EXPECT_TRUE(shows("timeRecoverLable"));
    skip(120);
    EXPECT_FALSE(shows("timeRecoverLable"));
}

TEST_F(AccountScreens, aMinorRegistersConfirmsAndPlaysUntilTheTimeIsOver) {
    start();
    // Amounts are in hundredths of a yuan and shown in whole yuan: 20099 reads as 200 and 199 as
    // 1. The 61 seconds left read as "1 min 1 s".
    minors().setAnswers(
        {.userType = 2, .maxTime = 600, .leftTime = 61, .maxAmount = 20099, .leftAmount = 199});
    minors().Callback_completion(true);
    open(PopupLayerEnum_AntiAddictionRegist);
    typeInto("editBoxName", "Li");
    tap("btnRegist");
    // A name without a number does not start a registration.
    EXPECT_EQ(minors().getState(), AntiAddictionManager::ServiceReady);
    typeInto("editBoxId", "123");
    for (const bool accepted : {false, true}) {
        tap("btnRegist");
        minors().Callback_regist(accepted);
        run(2);
        back();
        EXPECT_EQ(shows("lbTip1"), accepted);
    }
    tap("btnLogin");
    minors().Callback_login(true);
    run(1);
    back();
    EXPECT_TRUE(says("1 min 1 s"));
    tap("confirmBtn");

    minors().tipPlayExceed(600);
    run(1);
    EXPECT_TRUE(says("Players under 16 can spend up to 200 yuan a month. You have 1 yuan left."));
    back();
    EXPECT_TRUE(touchGetsThrough());
    EXPECT_THAT(callsOf("CloseApp"), IsEmpty());

    // Leaves no playing time, so the next updates bring up the popup whose button closes the app.
    // The spending notice before it could be dismissed and play went on.
    minors().setAnswers({.userType = 2});
    run(2);
    tap("PopupLayerAntiAddictionTimeOut/closeBtn");
    EXPECT_THAT(callsOf("CloseApp"), SizeIs(1));
}

// ---- the leaderboard

class Leaderboard : public ScreenTest {
protected:
    // The player has won 39 levels, stands at `rank`, and has passed all from `deserved` on.
    void openWith(int rows, int rank, int deserved) {
        // Rivals ahead of `deserved` get 500 and the rest 10, with the player's 39 in between. The
        // list still has the old order, and opening the popup sets off the climb from `rank` to
        // `deserved`.
        auto& list = DataWorldRank.rankLists[0];
        list.clear();
        for (int place = 1; place <= rows; ++place)
            list.push_back({"Rival " + std::to_string(place), "", place < deserved ? 500 : 10});
        DataWorldRank.selfRanks[0] = rank;
        open(PopupLayerEnum_WorldRank, 0.3);
    }

    static engine::ScrollView* list() { return static_cast<engine::ScrollView*>(find("TAG_SV_SHOWED")); }
    static engine::Node* banner() { return find("myBanner"); }
    static std::string rankOn(engine::Node* row) {
        return static_cast<engine::Label*>(row->child("TAG_LAB_ORDER_4"))->string();
    }
};

TEST_F(Leaderboard, thePlayersRowClimbsAndTheListScrollsAgain) {
    start({.level = 40});
    const struct {
        int rows, from, to;
        float lateFrame;
    } kClimbs[] = {{100, 7, 4, 0}, {100, 100, 1, 0}, {3, 3, 2, 0}, {100, 60, 10, 2}};
    for (const auto& [rows, from, to, lateFrame] : kClimbs) {
        SCOPED_TRACE(from);
        openWith(rows, from, to);
        EXPECT_EQ(rankOn(banner()), std::to_string(from));
        EXPECT_FALSE(list()->touchEnabled());
        run(0.6);
        // Feeds long frames in the middle of the climb; a lateFrame of 2 makes four of them. The
        // climb must still end at the right place.
        for (float spent = 0; spent < lateFrame; spent += 0.5f)
            kit().frame(0.5f);
        ASSERT_TRUE(runUntil([] { return list()->touchEnabled(); }, 15));

        EXPECT_EQ(DataWorldRank.rankLists[0][to - 1].score, 39);
        EXPECT_EQ(rankOn(banner()), std::to_string(to));
        EXPECT_EQ(banner()->parent()->tag(), to - 1);
        // The rival who stood at the player's new place has moved down by one: after a climb to 4,
        // "Rival 4" shows 5 and lies one row height, 216, below.
        engine::Node* passed = TestKit::findText("Rival " + std::to_string(to))->parent();
        EXPECT_EQ(rankOn(passed), std::to_string(to + 1));
        EXPECT_NEAR(banner()->parent()->position().y - passed->position().y, 216, 1);
        // However long the list is, few rows exist as nodes at a time.
        EXPECT_LE(list()->children().size(), 11u);
        back(0.1);
        EXPECT_TRUE(touchGetsThrough());
    }
}

TEST_F(Leaderboard, theBannerDocksOnTheSideOfThePlayersRow) {
    start({.level = 40});
    // Scrolls and then tells where the banner is. Near the top, row 50 is still below the view and
    // the banner docks at the bottom, at 140; at the end of the list the row is above and the
    // banner docks at the top.
    const auto heightAt = [this](float percent) {
        list()->jumpToPercent(percent);
        run(0.1);
        return TestKit::middle(*banner()).y;
    };
    openWith(100, 50, 50);
    EXPECT_EQ(banner()->parent()->tag(), 49);
    EXPECT_NEAR(heightAt(10), 140, 1);
    EXPECT_GT(heightAt(100), 1200);
    back(0.1);

    openWith(100, 101, 101);
    // A rank past the 100 listed rows has no row to dock to, so the banner stays at the bottom and
    // joins the list's content once the end is reached.
    EXPECT_EQ(rankOn(banner()), "100+");
    EXPECT_NEAR(heightAt(50), 140, 1);
    heightAt(100);
    EXPECT_EQ(banner()->parent(), list()->content());
}

TEST_F(Leaderboard, aNameHasTwoLines) {
    start({.level = 40});
    DataWorldRank.rankLists[0] = {{"Isabella Josephine", "", 500}};
    DataWorldRank.selfRanks[0] = 2;
    open(PopupLayerEnum_WorldRank, 0.3);
    EXPECT_TRUE(says("Isabella Josephine"));
}

TEST_F(Leaderboard, aPageChosenWhileAnotherLoadsComesToo) {
    start({.level = 40});
    server().setFault(Kind::WorldRank, Fault::slow(2).once());
    open(PopupLayerEnum_WorldRank, 0.2);
    tap("pageButton_1", 6);
    EXPECT_FALSE(shows("TAG_SP_LOADING"));
    EXPECT_EQ(DataWorldRank.rankLists[1].size(), 100u);
}

TEST_F(Leaderboard, aServerThatFailsIsAskedLessAndLessOften) {
    start({.level = 40});
    server().setFault(Kind::WorldRank, Fault::down());
    open(PopupLayerEnum_WorldRank, 60);
    // The waits double: 2, 4, 8 and 16 seconds. The next would be 32, at second 62, just after
    // this minute ends.
    EXPECT_THAT(server().heard(Kind::WorldRank), SizeIs(5)); // after 2, 6, 14 and 30 seconds
    tap("pageButton_1");
    tap("pageButton_0");
    // Changing the page asks at once and does not sit out the wait, which adds one request per
    // tap.
    EXPECT_THAT(server().heard(Kind::WorldRank), SizeIs(7));
    server().clearFaults();
    run(60);
    EXPECT_FALSE(shows("TAG_SP_LOADING"));
}

TEST_F(Leaderboard, comesAsSoonAsThereIsANetwork) {
    start({.level = 40});
    DesktopJava::setNetwork(false);
    open(PopupLayerEnum_WorldRank, 40);
    EXPECT_TRUE(shows("TAG_SP_LOADING"));
    DesktopJava::setNetwork(true);
    // Two seconds are enough, though a failing server would not be asked again until second 62. So
    // the return of the network itself must set off the request.
    run(2);
    EXPECT_FALSE(shows("TAG_SP_LOADING"));
}

TEST_F(Leaderboard, pagesAreAskedForWhenNeededAndFriendsFollowTheLogin) {
    start({.level = 40});
    server().setFault(Kind::WorldRank, Fault::down().once());
    open(PopupLayerEnum_WorldRank, 3);
    EXPECT_TRUE(says("100+"));

    tap("typeButton_1");
    tap("connectButton", 4);
    tap("SocialLoginLayer/confirmBtn");
    tap("pageButton_3");
    EXPECT_TRUE(says(DataWorldRank.rankLists[3].at(1).name));
    EXPECT_FALSE(shows("TAG_SP_LOADING"));
    // The first page took two, the failed one and its repeat, which leaves two for the friends'
    // pages after the login.
    EXPECT_THAT(server().heard(Kind::WorldRank), SizeIs(4));

    // Copied before the logout, since the check below needs the name even if the list is emptied.
    const std::string second = DataWorldRank.rankLists[3].at(1).name;
    ServerDataManager::getInstance()->logout(SocialType_Facebook);
    run(0.1);
    EXPECT_FALSE(says(second));
    EXPECT_TRUE(shows("connectButton"));
}

} // namespace
