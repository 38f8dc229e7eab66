#include <ranges>

#include "Monkey.h"
#include "base/clock.h"
#include "board/model/MatchDataPool.h"
#include "engine/screen.h"
#include "gamedata/PlayedLevel.h"
#include "level/GameDirector.h"
#include "platform/JavaEntries.h"
#include "tests/rig/full_storage.h"
#include "tests/rig/screens/level_play.h"

using namespace engine;

namespace {

// The buttons of the map's levels count as one, or they would be new for ever.
std::string habitOf(const Sight::Button& button) {
    return "button " + (button.name.find("levelBtn_") == std::string::npos ? button.name : "level");
}

} // namespace

// --- Fingers ---

// Mostly one of the front screen, and of a few the one that was tried least often. Null when there is none.
const Sight::Button* Monkey::pickButton() {
    const size_t first = m_dice.oneIn(10) ? 0 : m_sight.firstInFront;
    if (first == m_sight.buttons.size()) return nullptr;
    const auto tries = [this](const Sight::Button* button) { return m_diary.countOf(habitOf(*button)); };
    const Sight::Button* picked = nullptr;
    for (int draws = m_dice.oneOf({1, 2, 4}); draws > 0; --draws) {
        const Sight::Button* other = &m_sight.buttons[first + m_dice.below(m_sight.buttons.size() - first)];
        if (!picked || tries(other) < tries(picked)) picked = other;
    }
    m_diary.count(habitOf(*picked));
    m_diary.step("taps " + picked->name);
    return picked;
}

// False when the front screen has no button whose name ends so; the first ending goes first.
bool Monkey::goOnWith(std::initializer_list<std::string_view> endings) {
    for (const std::string_view ending : endings)
        for (const Sight::Button& button : m_sight.buttons | std::views::drop(m_sight.firstInFront)) {
            if (!button.name.ends_with(ending)) continue;
            m_diary.step("goes on with " + button.name);
            m_game.kit().tap(button.middle);
            return true;
        }
    return false;
}

// Towards the next level.
bool Monkey::headForLevel() {
    CDataSave& save = m_game.save();
    const bool spent = save.getPlayerEnergy() == 0 && !save.checkEnergyUnLimit();
    const std::string onMap =
        spent ? "btnEnergy" : "levelBtn_" + std::to_string(save.getCurrentMaxUnlockLevel());
    return goOnWith(
        {"start_game_btn", "endlessBtn", onMap, "btnStart", "playBtn", "next_btn", "retry_btn", "btnPlayOn"});
}

Vec2 Monkey::anywhere() {
    const Size size = Screen::size();
    return {float(m_dice.below(int(size.width))), float(m_dice.below(int(size.height)))};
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
    wait(m_dice.oneOf({0.0, 0.05, 0.2}));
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
    wait(m_dice.oneOf({0.0, 0.0, 0.5}));
    kit.up(other->middle, 1);
}

void Monkey::tapAnywhere() {
    m_diary.step("taps somewhere on " + m_sight.front);
    m_game.kit().tap(anywhere());
}

void Monkey::drag() {
    m_diary.step("drags on " + m_sight.front);
    const Vec2 from = anywhere(), to = anywhere();
    m_game.kit().drag(from, to, 2 + m_dice.below(10));
}

void Monkey::scroll() {
    m_diary.step("scrolls on " + m_sight.front);
    const Vec2 middle{Screen::visible().midX(), Screen::visible().midY()};
    const Vec2 half{0, m_dice.oneOf({500.0f, 300.0f, -400.0f})};
    m_game.kit().drag(middle - half, middle + half, 10);
}

void Monkey::pressBack() {
    m_diary.step("back key on " + m_sight.front);
    m_game.kit().key(Key::Back);
}

void Monkey::type() {
    if (!Input::typist()) return;
    m_diary.step("types");
    m_game.kit().type(m_dice.oneOf({"WELCOME", "a@b.example", "Tom & \"Jerry\" %s 😀", "你好"}));
    Input::enter();
}

void Monkey::playOn() {
    if (m_mood.steady) wait(1 + m_dice.below(5)); // so that a level takes a minute and a half
    if (!rig::level::isPlayersTurn()) return m_dice.oneIn(4) ? tapAnywhere() : wait(0.3);
    m_diary.step("swaps in level " + std::to_string(Play_LevelID));
    const MatchSwap* any =
        m_mood.clumsy && !m_dice.oneIn(8) ? GameDirector::getInstance()->randomSwapOnce() : nullptr;
    if (any && any->secondPieces)
        rig::level::swipe(m_game, any->firstPieces->getCell(), any->secondPieces->getCell());
    else if (!rig::level::makeGoodSwap(m_game))
        tapAnywhere();
}

void Monkey::linger() {
    m_diary.step("waits");
    wait(2 + m_dice.below(6));
}

// --- The world around ---

// Before any frame, from the launch's first on.
void Monkey::interrupt() {
    if (m_framesToCall > 0 && --m_framesToCall == 0) {
        leaveAndReturn();
        m_framesToCall = 1 + m_dice.below(10'000);
    }
    if (m_framesToReport > 0 && --m_framesToReport == 0) DesktopJava::deliverPurchases();
}

void Monkey::leaveFor(double seconds) {
    m_game.kit().app().goToBackground();
    Clock::pass(seconds);
    m_game.kit().app().comeToForeground();
}

void Monkey::leaveAndReturn() {
    m_diary.step("leaves and returns");
    leaveFor(m_dice.oneOf({1, 10, 100, 2000}));
}

void Monkey::jumpInTime() {
    const int hours = m_dice.oneOf({1, 7, 25, 24 * 4, 24 * 15});
    m_diary.step("returns after " + std::to_string(hours) + " hours");
    leaveFor(hours * 3600.0);
}

// In the morning, at noon or in the evening.
void Monkey::awaitNextVisit() {
    constexpr int kHour = 3600, kDay = 24 * kHour;
    const int second = kDay - m_game.server().calendar().secondsToMidnight();
    int next = kDay + 8 * kHour;
    for (const int hour : {20, 13, 8})
        if (hour * kHour > second) next = hour * kHour;
    m_diary.count("did come_again");
    m_diary.step("comes again at " + std::to_string(next / kHour % 24) + " o'clock");
    leaveFor(next - second + m_dice.below(kHour));
}

// Over a midnight, with the game open.
void Monkey::stayUpLate() {
    const int toMidnight = m_game.server().calendar().secondsToMidnight();
    const int before = 5 + m_dice.below(30);
    if (toMidnight <= before) return;
    m_diary.step("is there at midnight");
    leaveFor(toMidnight - before);
    for (int seconds = before + 5; seconds > 0; --seconds) {
        wait(1);
        look();
    }
}

void Monkey::signIn() {
    if (!goOnWith({"btn_social", "btnFacebook", "btnFbConnect", "fb_connect_btn"})) tapButton();
}

void Monkey::buy() {
    if (!goOnWith({"buyBtn", "PurchaseBtn", "btnBuy"})) tapButton();
}

void Monkey::spoilServer() {
    m_diary.count("did meet_bad_server");
    m_diary.step("the server is " + m_line.spoil());
    m_spoiltUntil = m_diary.seconds + 5 + m_dice.below(m_dice.oneOf({40, 40, 300}));
    if (m_dice.oneIn(4)) DesktopJava::setNetwork(false);
}

void Monkey::fillDisk() {
    m_diary.count("did meet_full_disk");
    m_diary.step("the disk is full");
    rig::fillStorage(true);
    m_spoiltUntil = m_diary.seconds + 2 + m_dice.below(15);
}

void Monkey::mendAll() {
    m_diary.step("server and disk are sound");
    rig::fillStorage(false);
    m_line.mend();
    DesktopJava::setNetwork(true);
    m_spoiltUntil = 0;
}

void Monkey::changeJavasMood() {
    using enum DesktopJava::Videos;
    using Purchases = DesktopJava::Purchases;
    using Dialogs = DesktopJava::Dialogs;
    m_diary.step("store, ads and Facebook change their minds");
    const Purchases unpaid = m_dice.oneOf({Purchases::Cancelled, Purchases::Failed});
    const Purchases paid =
        m_dice.oneOf({Purchases::Succeed, Purchases::Succeed, Purchases::Succeed, Purchases::Succeed,
                      Purchases::ReportedTwice, Purchases::PaidUnreported});
    DesktopJava::setPurchases(*m_player.pays && !m_dice.oneIn(4) ? paid : unpaid);
    DesktopJava::setVideos(m_dice.oneOf(
        {Rewarded, Rewarded, Rewarded, RewardedLate, RewardedTooLate, ClosedEarly, Silent, NoneReady}));
    DesktopJava::setFacebook(
        m_dice.oneOf({Dialogs::Succeed, Dialogs::Succeed, Dialogs::Cancelled, Dialogs::Failed}));
}

// Before its time; the next start begins a new cycle of it.
void Monkey::endEvent() {
    const std::vector<std::string> events = m_game.server().eventNames();
    const std::string& event = events[m_dice.below(events.size())];
    m_diary.step("the server ends " + event);
    m_game.server().switchOff(event);
}

// Or offers them again. The game hears of it with its next list of events, or when it asks for a video's
// reward.
void Monkey::withdrawVideoGifts() {
    const int offered = m_dice.below(2);
    m_diary.step(offered ? "the server has gifts for videos" : "the server has no gifts for videos");
    m_game.server().offer("ads")["free_rewards"]["status"] = offered;
}

void Monkey::followLink() {
    const std::string code = m_dice.oneOf({"SWEETS", "SWEETS", "LASTYEAR", "%s&x"});
    m_diary.step("follows the link " + code);
    m_game.kit().app().goToBackground();
    JavaEntries::SetDeeplinkData(code, "mail");
    m_game.kit().app().comeToForeground();
}
