#include "Monkey.h"
#include "base/clock.h"
#include "engine/screen.h"
#include "gamedata/PlayedLevel.h"
#include "tests/rig/screens/level_play.h"

using namespace engine;
using rig::Fault;

// --- Fingers ---

// Mostly one of the front screen, and of two the one that was tried less often. Null when there is none.
const Sight::Button* Monkey::pickButton() {
    const size_t first = oneIn(10) ? 0 : m_sight.firstInFront;
    if (first == m_sight.buttons.size()) return nullptr;
    const auto draw = [&] {
        return &m_sight.buttons[first + below(static_cast<int>(m_sight.buttons.size() - first))];
    };
    const Sight::Button *one = draw(), *other = draw();
    if (m_diary.countOf("button " + other->name) < m_diary.countOf("button " + one->name)) one = other;
    m_diary.count("button " + one->name);
    m_diary.step("taps " + one->name);
    return one;
}

Vec2 Monkey::anywhere() {
    const Size size = Screen::size();
    return {float(below(int(size.width))), float(below(int(size.height)))};
}

void Monkey::tapButton() {
    if (const Sight::Button* button = pickButton())
        m_game.kit().tap(button->middle);
    else
        tapAnywhere();
}

void Monkey::tapTwice() {
    const Sight::Button* button = pickButton();
    if (!button) return;
    m_diary.step("and once more");
    m_game.kit().tap(button->middle);
    wait(oneOf({0.0, 0.05, 0.2}));
    m_game.kit().tap(button->middle);
}

void Monkey::tapWithTwoFingers() {
    const Sight::Button* one = pickButton();
    const Sight::Button* other = pickButton();
    if (!one || !other) return;
    m_diary.step("both at once");
    TestKit& kit = m_game.kit();
    kit.down(one->middle, 0);
    kit.down(other->middle, 1);
    kit.up(one->middle, 0);
    wait(oneOf({0.0, 0.0, 0.5}));
    kit.up(other->middle, 1);
}

void Monkey::tapAnywhere() {
    m_diary.step("taps somewhere on " + m_sight.front);
    m_game.kit().tap(anywhere());
}

void Monkey::drag() {
    m_diary.step("drags on " + m_sight.front);
    const Vec2 from = anywhere();
    m_game.kit().drag(from, anywhere(), 2 + below(10));
}

void Monkey::pressBack() {
    m_diary.step("back key on " + m_sight.front);
    m_game.kit().key(Key::Back);
}

void Monkey::type() {
    if (!Input::typist()) return;
    m_diary.step("types");
    m_game.kit().type(oneOf({"WELCOME", "a@b.example", "Tom & \"Jerry\" %s 😀", "你好"}));
    Input::enter();
}

void Monkey::playOn() {
    if (!rig::level::isPlayersTurn()) return oneIn(4) ? tapAnywhere() : wait(0.3);
    if (std::exchange(m_continues, Times_Reborn) < Times_Reborn) m_diary.count("did continue_level");
    m_diary.step("swaps in level " + std::to_string(Play_LevelID));
    if (!rig::level::makeGoodSwap(m_game)) tapAnywhere();
}

void Monkey::linger() {
    m_diary.step("waits");
    wait(2 + below(6));
}

// --- The world around ---

void Monkey::leaveAndReturn() {
    m_diary.step("leaves and returns");
    m_game.kit().app().goToBackground();
    Clock::pass(oneOf({1, 10, 100, 2000}));
    m_game.kit().app().comeToForeground();
}

void Monkey::jumpInTime() {
    const int hours = oneOf({1, 7, 25, 24 * 4, 24 * 15});
    m_diary.step("returns after " + std::to_string(hours) + " hours");
    m_game.kit().app().goToBackground();
    Clock::pass(hours * 3600.0);
    m_game.kit().app().comeToForeground();
}

void Monkey::spoilServer() {
    const struct {
        const char* name;
        Fault fault;
    } moods[] = {
        {"slow", Fault::slow(8)},
        {"down", Fault::down()},
        {"silent", Fault::silent()},
        {"losing its replies", Fault::replyLost()},
        {"answering 500", Fault::answers("", 500)},
        {"answering garbage", Fault::answers("<html>\x01\xff")},
        {"answering an array", Fault::answers("[[], 1]")},
        {"answering wrong types",
         Fault::answers(
             R"({"status": "0", "state": [], "code": {}, "gold": "x", "award": 5, "goods": 1, "list": 7})")},
    };
    const auto& [name, fault] = moods[below(static_cast<int>(std::size(moods)))];
    m_diary.step(std::string("the server is ") + name);
    m_game.server().setFault(fault);
    m_goodsMayDiffer |= fault.booked && fault.status != 200;
    m_spoiltUntil = m_diary.seconds + 5 + below(40);
    if (oneIn(4)) DesktopJava::setNetwork(false);
}

void Monkey::mendServer() {
    m_diary.step("the server is sound");
    m_game.server().clearFaults();
    DesktopJava::setNetwork(true);
    m_spoiltUntil = 0;
}

void Monkey::changeJavasMood() {
    using Purchases = DesktopJava::Purchases;
    using Videos = DesktopJava::Videos;
    using Dialogs = DesktopJava::Dialogs;
    m_diary.step("store, ads and Facebook change their minds");
    DesktopJava::setPurchases(oneOf({Purchases::Succeed, Purchases::Succeed, Purchases::Cancelled,
                                     Purchases::Failed, Purchases::ReportedTwice}));
    DesktopJava::setVideos(oneOf({Videos::Rewarded, Videos::Rewarded, Videos::RewardedLate,
                                  Videos::RewardedTooLate, Videos::ClosedEarly, Videos::NoneReady}));
    DesktopJava::setFacebook(
        oneOf({Dialogs::Succeed, Dialogs::Succeed, Dialogs::Cancelled, Dialogs::Failed}));
}
