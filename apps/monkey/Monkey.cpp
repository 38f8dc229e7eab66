/*
 * Leads one process's life: start() prepares phone, server and mood, and live() repeats act()
 * until the time is up. Each act() looks, checks for progress, does something and waits. wait()
 * moves the game and the diary's clock together, and all time limits here are measured by that
 * clock. look() renews m_sight and m_state, which the deeds and checks go by, and compares the
 * game's goods with the server's books. What is wrong is thrown as a runtime_error, while die()
 * ends the process at once.
 */
#include "Monkey.h"

#include <cstdio>
#include <stdexcept>

#include <unistd.h>

#include "base/frame.h"
#include "base/missing.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Texts.h"
#include "level/GameDirector.h"
#include "net/GoodsDoubt.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/JavaEntries.h"
#include "platform/PlatformInterface.h"
#include "storage/MySQLite.h"
#include "storage/PlayerInfo.h"
#include "tests/rig/screens/level_play.h"

using namespace engine;

namespace {

// For one unchanged state the limits follow each other: after 15 seconds the store has to deliver,
// after 40 the search for a way out begins, and after 100 it is given up.
constexpr double kLongestVisitToStore = 15, kPatience = 40, kLongestStandstill = 100; // seconds
constexpr double kLongestDelivery = 150; // a silent server's minute, and that of a receipt that was put off
constexpr double kLongestDoubt = 65; // a new cup is heard of when the second list is read again, each 61 s
constexpr double kVisit = 600;
constexpr char kNoAccount[] = "0";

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

// No request is under way, and the game has nothing more to tell or ask the server about its goods.
bool isSettled() {
    CDataSave& save = rig::Game::save();
    return ServerDataManager::getInstance()->atRest() && save.getOneGoodsChangeRecordJson().empty() &&
           save.getIapRecordSize() == 0 && !GoodsDoubt::getInstance()->isRaised();
}

} // namespace

// Members are initialised in the order of their declaration, and m_line's seed is a throw of
// m_dice, so m_dice must stay declared before m_line.
Monkey::Monkey(rig::Game& game, const Player& player, Diary& diary, uint32_t seed)
    : m_game(game)
    , m_player(player)
    , m_diary(diary)
    , m_dice(seed)
    , m_line(game, diary, m_dice.seed()) {
    game.beforeFrame = [this] { interrupt(); };
}

// A steady life is drawn 1800 to 5399 seconds long, another one 120 to 1019. One that untilSecond
// cuts short isn't killed, but goes on to awaitDelivery().
void Monkey::live(double untilSecond) {
    start();
    const Listener listener(m_diary);
    const bool killed = m_dice.oneIn(2);
    const double length = m_mood.steady ? 1800 + m_dice.below(3600) : 120 + m_dice.below(900);
    const double end = std::min(untilSecond, m_diary.seconds + length);
    while (m_diary.seconds < end)
        act();
    if (killed && end < untilSecond) {
        armKill();
        if (*m_player.pays) DesktopJava::setPurchases(DesktopJava::Purchases::PaidUnreported);
        // The commit hook may end the process inside one of these acts. If too few commits come
        // within the 60 seconds, the die() below does it.
        while (m_diary.seconds < end + 60)
            act();
        die();
    }
    awaitDelivery();
}

void Monkey::start() {
    m_mood = {.keen = m_dice.oneIn(2), .clumsy = m_dice.oneIn(3), .steady = m_dice.oneIn(3)};
    m_framesToCall = m_dice.oneOf({0, 1, 1 + m_dice.below(300), 1 + m_dice.below(3000)});
    m_framesToReport = 1 + m_dice.below(m_dice.oneOf({10, 1000}));
    m_diary.step("START");
    m_diary.count("did start");
    const rig::Setup setup = m_player.beginDay(m_game, m_dice, m_diary.countOf("did update_app"));
    if (m_dice.oneIn(6)) spoilServer();
    // Without a network the game can't reach the server, so this counts as a spoilt time too: no
    // standstill and no difference is held against the game until act() calls mendAll().
    if (!setup.device.network) m_spoiltUntil = m_diary.seconds + 30;
    m_game.startAsPlayer(setup);

    DesktopJava::onCloseApp([this] { post([this] { die(); }); });
    changeJavasMood();
    JavaEntries::FirebaseRemoteConfigCallback("churn", m_dice.oneOf({"true", "false"}));
    // The diary's clock runs on from earlier lives. With m_agreedAt left at 0, the first
    // difference in a later life would look far older than kLongestDoubt and throw at once.
    m_stateSince = m_agreedAt = m_diary.seconds;
    m_visitEnds = m_diary.seconds + kVisit;
    // The account and language found at the start are what countNews() compares with, so that only
    // changes within this life count as switches.
    m_account = m_game.save().getPlayerID();
    m_language = Texts::CurLanguage;
}

void Monkey::act() {
    look();
    checkProgress();
    if (m_spoiltUntil != 0 && m_diary.seconds > m_spoiltUntil) mendAll();
    if (m_mood.steady && m_diary.seconds > m_visitEnds) {
        awaitNextVisit();
        m_visitEnds = m_diary.seconds + kVisit;
    }

    // In a level a keen monkey plays on in 29 of 30 acts, another in 5 of 6. Otherwise a keen one
    // heads for a level half of the time, and does anything if headForLevel() fails.
    if (m_sight.front == "CSceneGame" && !m_dice.oneIn(m_mood.keen ? 30 : 6))
        playOn();
    else if (!m_mood.keen || m_dice.oneIn(2) || !headForLevel())
        doAnything();
    wait(m_dice.oneOf({0.0, 0.1, 0.3, 0.6, 1.0, 1.5}));
}

void Monkey::doAnything() {
    static constexpr struct {
        int weight;
        void (Monkey::*act)();
    } kDeeds[] = {
        {400, &Monkey::tapButton},  {25, &Monkey::tapTwice},   {25, &Monkey::tapWithTwoFingers},
        {70, &Monkey::tapAnywhere}, {20, &Monkey::drag},       {25, &Monkey::pressBack},
        {15, &Monkey::type},        {25, &Monkey::linger},     {4, &Monkey::leaveAndReturn},
        {2, &Monkey::jumpInTime},   {3, &Monkey::spoilServer}, {4, &Monkey::changeJavasMood},
        {2, &Monkey::stayUpLate},   {8, &Monkey::signIn},      {8, &Monkey::buy},
        {1, &Monkey::followLink},   {4, &Monkey::endEvent},    {10, &Monkey::withdrawVideoGifts},
        {50, &Monkey::scroll},      {3, &Monkey::fillDisk},
    };
    int total = 0;
    for (const auto& deed : kDeeds)
        total += deed.weight;
    // Takes off one weight after the other until the draw falls below zero. A draw of 410 leaves
    // 10 after the 400 of tapButton and -15 after the 25 of tapTwice, so it taps twice. As the
    // draw is less than the total, the walk ends inside the table.
    int drawn = m_dice.below(total);
    const auto* deed = kDeeds;
    while ((drawn -= deed->weight) >= 0)
        ++deed;
    (this->*deed->act)();
}

void Monkey::wait(double seconds) {
    m_game.run(seconds);
    // A wait of 0 still counts as a frame, so that loops which end by the diary's clock do end.
    m_diary.seconds += std::max(seconds, 1.0 / 60);
}

void Monkey::look() {
    const Sight before = std::exchange(m_sight, Sight::take());
    countNews(before);
    if (const auto missing = missingResources(); !missing.empty())
        throw std::runtime_error("Missing: " + missing.front());
    if (isSettled()) checkGoods();
    checkBooks();

    std::string state;
    for (const std::string& screen : m_sight.screens)
        state += screen + " ";
    // The moves left belong to the state, because in a level a swap is progress although the
    // screens stay the same.
    if (m_sight.screens.contains("GameScene"))
        state += std::to_string(GameDirector::getInstance()->getRemainStep());
    // The exchange has to stand first, since it also stores the new state: behind the other test
    // it would be skipped in spoilt times. These push m_stateSince along, so that patience starts
    // anew once all is mended.
    if (std::exchange(m_state, state) != state || m_spoiltUntil != 0) m_stateSince = m_diary.seconds;
}

void Monkey::countNews(const Sight& before) {
    for (const auto names : {&Sight::screens, &Sight::layers})
        for (const std::string& name : m_sight.*names) {
            // A layer that stays open over many looks counts once, and again only after a look
            // that didn't find it.
            if ((before.*names).contains(name)) continue;
            m_diary.count("reached " + name);
            if (name == "GameWinLayer") m_diary.count("did win_level");
            if (name == "GameLoseLayer") m_diary.count("did lose_level");
        }
    if (std::exchange(m_continues, Times_Reborn) < Times_Reborn) m_diary.count("did continue_level");
    if (std::exchange(m_language, Texts::CurLanguage) != Texts::CurLanguage)
        m_diary.count("did switch_language");
    const std::string account = m_game.save().getPlayerID();
    if (account == kNoAccount) return;
    // Going from no account to one is no switch. As the return above leaves m_account as it was,
    // signing out of one account and later into another still counts.
    if (m_account != account && m_account != kNoAccount) m_diary.count("did switch_account");
    m_account = account;
}

void Monkey::checkProgress() {
    // The game rightly waits for as long as the player stays in the store.
    if (m_diary.seconds - m_stateSince > kLongestVisitToStore) DesktopJava::deliverPurchases();
    if (m_diary.seconds - m_stateSince < kPatience) return;
    // Dying here lets the next start come with a newer app, since beginDay() makes its version
    // from this count.
    if (isUpdateForced()) {
        m_diary.count("did update_app");
        die();
    }
    m_diary.step("looks for a way out of " + m_state);
    const std::string stuck = m_state;
    wait(11); // the last tap may have begun a video, and one that stays silent is given up after ten seconds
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
    // A copy, because ledOn() looks again and replaces m_sight.
    for (std::vector<Sight::Button> left = m_sight.buttons; !left.empty(); left.pop_back()) {
        m_game.kit().tap(left.back().middle);
        if (ledOn()) return;
    }
    rig::level::makeGoodSwap(m_game); // the only one that a lesson takes
    // The first ledOn() judges the swap, each later one the tap before it.
    for (int tries = 0; tries < 5 && !ledOn(); ++tries)
        tapAnywhere();
}

// The server turns this version away, now or since an earlier start.
bool Monkey::isUpdateForced() const {
    return m_sight.screens.contains("PopupLayerForceUpdate") &&
           Settings::getText(DataForceUpdate.versionKey) == G_AppVersion;
}

// Whenever nothing is on its way, and so also before each login, which would cover a difference up.
void Monkey::checkGoods() const {
    if (PublicKey.empty()) return;
    m_diary.count("did compare_goods");
    if (const std::string difference = m_game.goodsDifference(); !difference.empty())
        throw std::runtime_error("The goods differ from the books: " + difference);
}

// Something is always on its way while he plays, but every minute there must be a moment at which nothing is
// in doubt.
void Monkey::checkBooks() {
    constexpr double kPause = 3;
    // While there is a reason to differ, the time of the last agreement moves along, so that the
    // full limit counts from the end of the trouble.
    if (PublicKey.empty() || m_spoiltUntil != 0 || !m_line.isSound()) m_agreedAt = m_diary.seconds;
    // After an agreement at second 200 the next comparison comes at 203 or later. If that one
    // differs, m_agreedAt stays at 200, each further look compares again, and past second 265 a
    // difference throws.
    if (m_diary.seconds - m_agreedAt < kPause) return;
    const std::string difference = m_game.goodsDifference() + m_game.eventsDifference();
    if (difference.empty())
        m_agreedAt = m_diary.seconds;
    else if (m_diary.seconds - m_agreedAt > kLongestDoubt)
        throw std::runtime_error("Game and books differ for a minute: " + difference);
}

void Monkey::awaitDelivery() {
    m_diary.step("lets everything be delivered");
    mendAll();
    DesktopJava::deliverPurchases();
    const auto delivered = [] { return PublicKey.empty() || isSettled(); };
    const double end = m_diary.seconds + kLongestDelivery;
    // Waits before it asks for the first time, so that the game can take up what the mending and
    // the store have just set going. Nobody taps meanwhile, so no new deeds delay the end.
    do
        wait(1.3);
    while (!delivered() && m_diary.seconds < end);
    if (!delivered()) throw std::runtime_error("A receipt or a change of goods doesn't reach the server");
    checkGoods();
}

// Right before or after one of the next commits.
void Monkey::armKill() {
    // The count lives in the lambda, which is why that is mutable. It dies at the first to
    // fortieth call.
    Common::MySQLite::setCommitHook([this, left = 1 + m_dice.below(40)]() mutable {
        if (--left == 0) die();
    });
}

void Monkey::die() {
    m_diary.step("END");
    // _exit() runs no destructors and flushes no streams, so the server's books and the buffered
    // output have to be written out before it.
    m_game.server().books().commit();
    std::fflush(nullptr);
    _exit(0);
}
