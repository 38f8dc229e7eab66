/*
 * Tests how waiting for a server reply or a video ends, with the asking screen still there or
 * gone. A test starts the state, asks on a fresh screen, lets time pass and compares the words
 * that the callbacks left in notes, in their order. Beside that it checks whether the waiting
 * layer came up and went away again.
 */
#include "ads/AdsControler.h"
#include "core/Constants.h"
#include "engine/testkit.h"
#include "net/ServerDataManager.h"
#include "tests/rig/full_storage.h"
#include "tests/rig/state_test.h"
#include "ui/Kit.h"

using namespace ui;
using testing::ElementsAre;
using Videos = DesktopJava::Videos;

namespace {

// A phone with its server, and one empty screen on it.
class WaitsTest : public StateTest {
protected:
    void frame(float seconds) override { kit.app().frame(seconds); }
    Node* newScreen() { return Ui<Node>{kit.scene()}.group(); }
    // Keeps the pointer and not the text, so the word must outlive the callback, as a literal
    // does.
    Call note(const char* word) {
        return [=, this] { notes.push_back(word); };
    }

    engine::TestKit kit;
    std::vector<std::string> notes;
};

TEST_F(WaitsTest, aClaimAlwaysEnds) {
    start({.level = 30});
    // Returns whether the waiting layer is up right after the claim, before any time has passed.
    const auto spin = [this](Node* screen, Name reply) {
        ServerDataManager::getInstance()->requestSpinTurnTable();
        claim(screen,
              {.request = RequestNet_SpinTurnTable,
               .reply = reply,
               .good = anyReply,
               .granted = [this](void*) { notes.push_back("granted"); },
               .failed = [this](ExceptionState state) { notes.push_back(filled("error %d", state)); }});
        return UiUtils::checkShowWaitingLayer();
    };
    EXPECT_TRUE(spin(newScreen(), Msg_UpdateTurnTable));
    settle();

    server().setFault(Kind::WheelSpin, Fault::down().once());
    EXPECT_TRUE(spin(newScreen(), "a message that never comes"));
    settle();

    // This screen leaves before its reply, which takes the waiting layer down at once and adds no
    // note. So four claims give three notes.
    Node* leaver = newScreen();
    spin(leaver, Msg_UpdateTurnTable);
    leaver->leaveParent();
    EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
    settle();

    // Without a network no waiting layer comes up, yet the failure is still told, here as error 1.
    DesktopJava::setNetwork(false);
    run(2);
    EXPECT_FALSE(spin(newScreen(), Msg_UpdateTurnTable));
    settle();
    EXPECT_THAT(notes, ElementsAre("granted", "error 2", "error 1"));
}

TEST_F(WaitsTest, aVideoPaysWhoAskedEvenWhenTheScreenIsGone) {
    start({.level = 30});
    // covers says whether a waiting layer shows up during the wait. In the third case the screen
    // is gone before the late reward: the grant still runs, but rewarded does not.
    const struct {
        Videos answer;
        bool screenStays, covers;
        std::vector<std::string> notes;
    } cases[] = {{Videos::Rewarded, true, false, {"grant", "rewarded"}},
                 {Videos::RewardedLate, true, true, {"grant", "rewarded"}},
                 {Videos::RewardedLate, false, false, {"grant"}},
                 {Videos::ClosedEarly, true, true, {"failed"}},
                 {Videos::NoneReady, true, false, {"failed"}}};
    for (const auto& one : cases) {
        DesktopJava::setVideos(one.answer);
        run(2);
        Node* screen = newScreen();
        offerVideo(screen, "QianDao");
        showVideo(screen, {AdsControler::LevelStart, note("grant"), note("rewarded"), note("failed")});
        if (!one.screenStays) screen->leaveParent();
        EXPECT_EQ(runUntil(UiUtils::checkShowWaitingLayer, 10), one.covers);
        run(2);
        // Taking the notes also empties them, so the next case starts with none.
        EXPECT_EQ(std::exchange(notes, {}), one.notes);
        EXPECT_FALSE(UiUtils::checkShowWaitingLayer());
    }
}

TEST_F(WaitsTest, nobodyWatchesAVideoWhoseRewardCouldNotBeStored) {
    start({.level = 30});
    run(2);
    rig::fillStorage(true);
    showVideo(newScreen(), {AdsControler::Reborn, note("moves")});
    run(2);
    EXPECT_FALSE(kit.find("PopupLayerException"));
    // Storage is full for both videos. Reborn above still got its grant without a popup; this one
    // ends in failed with a popup, and neither grant nor rewarded runs.
    showVideo(newScreen(), {AdsControler::EnergyShop, note("grant"), note("rewarded"), note("failed")});
    run(2);
    EXPECT_THAT(notes, ElementsAre("moves", "failed"));
    EXPECT_TRUE(kit.find("PopupLayerException"));
}

} // namespace
