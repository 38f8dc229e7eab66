/*
 * Runs the game against a server in the same process, on a clock that step(), skip() and inChild()
 * move. Requests go through a script that connect() installs: it asks the server at once, hands
 * the reply back some frames later and pushes on m_busyUntil, which settle() watches. Earlier runs
 * take place in forked children, which share the folder, the books and the time in m_nowMs with
 * the parent; it opens the books anew after each.
 */
#include "tests/rig/phone.h"
#include "apps/folders.h"

#include <cmath>
#include <filesystem>
#include <set>
#include <stdexcept>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/clock.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/http.h"
#include "base/java.h"
#include "base/random.h"
#include "base/settings.h"
#include "gamedata/EventRecords.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "social/SorbelFacebookManager.h"
#include "standin/Rivals.h"
#include "standin/Wire.h"
#include "storage/PlayerInfo.h"
#include "storage/SkipLevels.h"

using engine::Clock;
using engine::Files;
using engine::HttpClient;
namespace fs = std::filesystem;

namespace rig {

namespace {

constexpr double kQuietSeconds = 2.2; // two rounds of the job that runs every second
constexpr double kLongestSettling = 130;
constexpr double kRestlessSeconds = 2;
constexpr int kMostCommitPoints = 2000;
constexpr int kFirstOther = 1'000'000; // an id that the server doesn't come to
constexpr int kLevelsAhead = 100;      // of the other account: a chapter or two

std::string pathOf(const std::string& url) {
    const size_t host = url.find("://");
    const size_t path = url.find('/', host == url.npos ? 0 : host + 3);
    return path == url.npos ? "/" : url.substr(path);
}

} // namespace

// The time is in shared memory, so what a forked child writes there outlives it and reaches the
// parent. An ordinary member would be copied at the fork.
Phone::Phone()
    : m_nowMs(static_cast<int64_t*>(
          mmap(nullptr, sizeof(int64_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {
    std::string folder = (fs::temp_directory_path() / "phone-XXXXXX").string();
    if (m_nowMs == MAP_FAILED || !mkdtemp(folder.data())) throw std::runtime_error("No room for a phone");
    m_folder = folder + "/";
    const std::string line = std::getenv("PHONE_LINE") ? std::getenv("PHONE_LINE") : "";
    if (line == "slow") answerSeconds = 0.3;
    restless = line == "restless";
    setenv("TZ", "UTC", 1);
    tzset();
    wipe();
}

// The script goes first, as its function uses this and m_server. The save and the books are closed
// before their folder is removed.
Phone::~Phone() {
    HttpClient::clearScript();
    if (m_started) save().closeDB();
    m_server.reset();
    std::error_code ignored;
    fs::remove_all(m_folder, ignored);
    munmap(m_nowMs, sizeof(int64_t));
}

// A new phone and a new server: the books are let go before their file is deleted, and the clock
// returns to 10:00 on the first day. m_started stays as it is, so this doesn't allow a second
// start.
void Phone::wipe() {
    m_server.reset();
    fs::remove_all(m_folder);
    fs::create_directories(m_folder);
    Clock::freeze(*m_nowMs = kFirstStart * 1000);
}

// --- The start ---

void Phone::start(const Setup& setup) {
    // The flag is set before anything else can fail, so a start that throws can't be repeated
    // either.
    if (std::exchange(m_started, true)) throw std::logic_error("A process can start the game once");
    for (const std::string& event : setup.events)
        server().switchOn(event);
    connect();

    // The seed follows from the device's name and the time, so a test that is run again draws the
    // same numbers.
    const auto seed = static_cast<uint32_t>(standin::draw(m_device + std::to_string(*m_nowMs), 1 << 30));
    engine::Random::seed(seed);
    engine::Random::fixEntropy(seed);
    fs::create_directories(home());
    Files::setPackageRoot(inBuild("pack/"));
    Files::setWritablePath(home());
    engine::Settings::reload();
    engine::JavaTable::clear();
    DesktopJava::install(setup.device);

    launch();
    skipToLevel(setup.level);
    if (setup.loggedIn) logIn();
    if (m_screens) m_screens->take();
}

// Opens the books on first use and again after wipe() or inChild() dropped the server. Only new
// books get their events cancelled; existing ones keep the calendar of the earlier run.
standin::Server& Phone::server() {
    if (m_server) return *m_server;
    const std::string books = m_folder + "books.sqlite";
    const bool fresh = !fs::exists(books);
    m_server = std::make_unique<standin::Server>(inProject("resources"), books);
    if (fresh)
        for (const std::string& event : m_server->eventNames())
            m_server->calendar().cancel(event);
    return *m_server;
}

// The server hears a request at once; its reply takes at least until the next frame.
void Phone::connect() {
    server();
    HttpClient::clearScript();
    HttpClient::script({.choose = [this](const engine::HttpRequest& request) {
        const std::string path = pathOf(request.url);
        standin::Reply reply = carrier ? carrier(path, request.body) : m_server->handle(path, request.body);
        reply.delay = std::max(reply.delay, answerSeconds);
        // With frames of 0.1 s, a delay of 0.3 s becomes 3 frames. The latest of these times
        // counts for settle().
        m_busyUntil = std::max(m_busyUntil, Clock::runTime() + reply.delay);
        return HttpClient::Script{.status = reply.status,
                                  .body = reply.body,
                                  .delayFrames = static_cast<int>(std::lround(reply.delay / m_frameSeconds))};
    }});
}

bool Phone::logIn() {
    runUntil([] { return !Url_HttpClient.empty(); }, 1);
    ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser, nullptr);
    settle();
    return !PublicKey.empty();
}

standin::Account Phone::addAccount(const std::string& facebookId, int level) {
    int id = kFirstOther;
    while (server().account(std::to_string(id)).exists())
        ++id;
    standin::Account account = server().account(std::to_string(id));
    account.change("account") = {{"key", standin::newLoginKey()},
                                 {"created", kFirstDay},
                                 {"used", true},
                                 {"social_type", "Facebook"},
                                 {"social_id", facebookId}};
    standin::Json levels = standin::Json::list();
    // For level 3 this gives [1, 1000, 1], [2, 1000, 1] and [3, 0, 0]: the last one is reached but
    // not won.
    for (int number = 1; number <= level; ++number)
        levels.push(standin::Json::list({number, number < level ? 1000 : 0, number < level ? 1 : 0}));
    account.change("levels") = std::move(levels);
    return account;
}

void Phone::switchAccount() {
    // The current account gives up its Facebook id first, as the new one takes the same id.
    account().change("account").erase("social_id");
    const standin::Account other =
        addAccount(DesktopJava::Device{}.facebookId, save().getCurrentMaxUnlockLevel() + kLevelsAhead);
    SorbelFacebookManager::getInstance()->requestLogin();
    if (!runUntil([&] { return save().getPlayerID() == other.id(); }, 10))
        throw std::runtime_error("The login doesn't lead into the other account");
}

// --- Time ---

void Phone::frame(float seconds) {
    engine::runFrame(seconds);
}

void Phone::askAnew() {
    if (m_settling || PublicKey.empty() || Clock::runTime() < m_askedAnew + kRestlessSeconds) return;
    m_askedAnew = Clock::runTime();
    NetDataActivity::readAnew();
    NetDataActivity2::getInstance()->readAnew();
    DataIAPItem.received = false;
    GoodsDoubt::getInstance()->raise();
}

void Phone::step() {
    // The clock moves first, so the hook and the frame see the new time. Its copy in shared memory
    // is as recent as the last step when a child crashes.
    Clock::pass(m_frameSeconds);
    *m_nowMs = Clock::nowMs();
    if (restless) askAnew();
    if (beforeFrame) beforeFrame();
    frame(m_frameSeconds);
}

void Phone::run(double seconds) {
    // At least one frame: run(0) and run(0.04) both pass one, run(0.5) passes five.
    for (long frames = std::max(1L, std::lround(seconds / m_frameSeconds)); frames > 0; --frames)
        step();
}

bool Phone::runUntil(const std::function<bool()>& done, double mostSeconds) {
    for (long frames = std::lround(mostSeconds / m_frameSeconds); frames > 0 && !done(); --frames)
        step();
    return done();
}

void Phone::settle() {
    // Quiet counts from now at the earliest. If the last reply is due at 5.0 s, this ends just
    // after 7.2 s; a new request in between can push the end on. After 130 s it returns all the
    // same, without saying so.
    m_busyUntil = std::max(m_busyUntil, Clock::runTime());
    m_settling = true;
    runUntil([this] { return Clock::runTime() > m_busyUntil + kQuietSeconds; }, kLongestSettling);
    m_settling = false;
}

void Phone::skip(double seconds) {
    Clock::pass(seconds);
    settle();
}

void Phone::fetchEvents() {
    DataActivity.reset();
    NetDataActivity2::getInstance()->setDownloadFlag(false);
    settle();
}

// --- Goods ---

standin::Account Phone::account() {
    return server().account(save().getPlayerID());
}

void Phone::give(const std::string& award) {
    save().playerGetAward(award, true, "rig");
    settle();
}

std::string Phone::goodsDifference() {
    std::set<std::string> keys;
    for (const auto& [key, count] : save().getPlayerInfo().goodsCounts)
        keys.insert(key);
    const standin::Account account = this->account();
    for (const auto& [key, count] : account.read("goods").members())
        keys.insert(key);

    std::string difference;
    for (const std::string& key : keys) {
        const int here = save().getFixedIdGoodsCount(key), there = account.count(key);
        if (here != there)
            difference += key + ": " + std::to_string(here) + " here, " + std::to_string(there) + " there; ";
    }
    return difference;
}

// --- Other runs ---

// The child takes the server over as it is, with changed offers and faults; afterwards it is opened anew.
Phone::End Phone::inChild(const std::function<void()>& life) {
    if (m_started) throw std::logic_error("This process has started the game already");
    // The books are committed before the fork, since the child goes on with the same file. The
    // flush keeps buffered output from being written by both processes.
    if (m_server) m_server->books().commit();
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        dup2(STDERR_FILENO, STDOUT_FILENO); // what the game says there joins its log
        try {
            life();
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "%s\n", failure.what());
            endChild(End::Failed);
        }
        endChild(End::Good);
    }
    int result = -1;
    waitpid(child, &result, 0);
    m_server.reset();
    constexpr int kRestartMs = 5000;
    Clock::freeze(*m_nowMs += kRestartMs);
    const End end = static_cast<End>(WEXITSTATUS(result));
    return WIFEXITED(result) && (end == End::Good || end == End::Killed) ? end : End::Failed;
}

// _exit runs no destructors, so the child leaves the folder to its parent, and the books have to
// be committed here. A failed check outweighs the given end, even Killed.
void Phone::endChild(End end) {
    if (m_server) m_server->books().commit();
    *m_nowMs = Clock::nowMs();
    std::fflush(nullptr);
    _exit(static_cast<int>(failed() ? End::Failed : end));
}

bool Phone::earlierRun(const std::function<void()>& life) {
    return inChild(life) == End::Good;
}

int Phone::killAtEachCommit(const std::function<void()>& prepare, const std::function<void()>& play,
                            const std::function<void()>& check, int first, int slices) {
    // With first 2 and 3 slices the points are 2, 5, 8 and so on, each on a wiped phone.
    for (int point = first; point < kMostCommitPoints; point += slices) {
        wipe();
        const End end = inChild([&] {
            prepare();
            // Set after prepare(), whose commits therefore don't count. With point 3, the third
            // call of the hook ends the child.
            Common::MySQLite::setCommitHook([this, left = point]() mutable {
                if (--left == 0) endChild(End::Killed);
            });
            play();
        });
        // The check also follows a play that got through before its point was reached; only then
        // does 0 report success. Running out of points counts as a failure.
        if (end == End::Failed || !earlierRun(check)) return point;
        if (end == End::Good) return 0;
    }
    return kMostCommitPoints;
}

} // namespace rig
