#include "Monkey.h"

#include <cstdio>
#include <stdexcept>

#include <unistd.h>

#include "base/frame.h"
#include "base/missing.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "level/GameDirector.h"
#include "net/RequestFacts.h"
#include "storage/MySQLite.h"

using namespace engine;

namespace {

constexpr double kPatience = 40, kLongestStandstill = 90; // seconds

// Counts what the game tells of its player's deeds.
class Listener final : public dk::MessageObserver {
public:
    explicit Listener(Diary& diary)
        : m_diary(diary) {
        dk::MessageCenter::getInstance()->addObserver(this, "");
    }
    ~Listener() { dk::MessageCenter::getInstance()->removeObserver(this); }

    void handleMessage(std::string name, dk::MessageBase*) override {
        if (name == Msg_PurchaseSuccess) m_diary.count("did buy");
        if (name == Msg_ConsumeGoldSuccess) m_diary.count("did spend_gold");
        if (name == Msg_AwardVideoRewardSuccess) m_diary.count("did watch_video");
    }

private:
    Diary& m_diary;
};

} // namespace

Monkey::Monkey(rig::Game& game, Diary& diary, uint32_t seed)
    : m_game(game)
    , m_diary(diary)
    , m_random(seed) {}

void Monkey::live(const rig::Setup& setup, double untilSecond) {
    m_diary.step("START");
    m_diary.count("did start");
    m_game.startAsPlayer(setup);
    // An upload that was booked but not confirmed counts twice at the login that follows, and once at the
    // next.
    m_goodsMayDiffer = !m_diary.endedAtRest && !m_game.save().getOneGoodsChangeRecordJson().empty();
    m_diary.endedAtRest = false;
    m_stateSince = m_diary.seconds;
    const Listener listener(m_diary);
    DesktopJava::onCloseApp([this] { post([this] { die(); }); });

    const bool killed = oneIn(2);
    const double end = std::min(untilSecond, m_diary.seconds + 120 + below(900));
    while (m_diary.seconds < end)
        act();
    if (killed && end < untilSecond) {
        armKill();
        while (m_diary.seconds < end + 60)
            act();
        die();
    }
    checkGoods();
}

void Monkey::act() {
    static constexpr Deed kDeeds[] = {
        {400, &Monkey::tapButton},  {25, &Monkey::tapTwice},   {25, &Monkey::tapWithTwoFingers},
        {70, &Monkey::tapAnywhere}, {30, &Monkey::drag},       {25, &Monkey::pressBack},
        {5, &Monkey::type},         {25, &Monkey::linger},     {4, &Monkey::leaveAndReturn},
        {2, &Monkey::jumpInTime},   {3, &Monkey::spoilServer}, {4, &Monkey::changeJavasMood},
    };
    look();
    checkProgress();
    if (m_spoiltUntil != 0 && m_diary.seconds > m_spoiltUntil) mendServer();

    if (m_sight.front == "CSceneGame" && !oneIn(6)) {
        playOn();
    } else {
        int total = 0;
        for (const Deed& deed : kDeeds)
            total += deed.weight;
        int drawn = below(total);
        const Deed* deed = kDeeds;
        while ((drawn -= deed->weight) >= 0)
            ++deed;
        (this->*deed->act)();
    }
    wait(oneOf({0.0, 0.1, 0.3, 0.6, 1.0, 1.5}));
}

void Monkey::wait(double seconds) {
    m_game.run(seconds);
    m_diary.seconds += std::max(seconds, 1.0 / 60);
}

void Monkey::look() {
    const Sight before = std::exchange(m_sight, Sight::take());
    for (const std::string& screen : m_sight.screens)
        if (!before.screens.contains(screen)) m_diary.count("reached " + screen);
    if (const auto missing = missingResources(); !missing.empty())
        throw std::runtime_error("Missing: " + missing.front());

    std::string state;
    for (const std::string& screen : m_sight.screens)
        state += screen + " ";
    if (m_sight.screens.contains("GameScene"))
        state += std::to_string(GameDirector::getInstance()->getRemainStep());
    if (std::exchange(m_state, state) != state || m_spoiltUntil != 0) m_stateSince = m_diary.seconds;
}

void Monkey::checkProgress() {
    if (m_diary.seconds - m_stateSince < kPatience) return;
    m_diary.step("looks for a way out of " + m_state);
    const std::string stuck = m_state;
    while (m_state == stuck && m_diary.seconds - m_stateSince < kLongestStandstill)
        tryEveryWayOn();
    if (m_state == stuck) throw std::runtime_error("Nothing leads on from " + stuck + "\n" + m_game.dump());
}

// The back key, every button from the top down, a swap, and then a tap here and there.
void Monkey::tryEveryWayOn() {
    const std::string stuck = m_state;
    const auto ledOn = [&] {
        wait(0.7);
        look();
        return m_state != stuck;
    };
    pressBack();
    if (ledOn()) return;
    for (std::vector<Sight::Button> left = m_sight.buttons; !left.empty(); left.pop_back()) {
        m_game.kit().tap(left.back().middle);
        if (ledOn()) return;
    }
    playOn();
    for (int tries = 0; tries < 5 && !ledOn(); ++tries)
        tapAnywhere();
}

void Monkey::checkGoods() {
    m_diary.step("lets everything be delivered");
    mendServer();
    DesktopJava::deliverPurchases();
    wait(70); // a receipt that was put off is sent again after a minute
    m_game.settle();
    m_diary.endedAtRest = true;
    if (m_goodsMayDiffer || PublicKey.empty()) return;
    m_diary.count("did compare_goods");
    if (const std::string difference = m_game.goodsDifference(); !difference.empty())
        throw std::runtime_error("The goods differ from the books: " + difference);
}

// Right before or after one of the next commits.
void Monkey::armKill() {
    Common::MySQLite::setCommitHook([this, left = 1 + below(40)]() mutable {
        if (--left == 0) die();
    });
}

void Monkey::die() {
    m_diary.step("END");
    m_game.server().books().commit();
    std::fflush(nullptr);
    _exit(0);
}
