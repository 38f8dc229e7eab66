#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/DesktopJava.h"
#include "standin/Server.h"
#include "storage/DataSave.h"
#include "tests/rig/written_screens.h"

namespace rig {

using standin::Fault;
using standin::Kind;

struct Setup {
    int level = 1;                   // a save that is behind gets all levels below this one won
    std::vector<std::string> events; // switched on by the names of their files, or "all"; no others run
    bool loggedIn = true;            // and all that a login sets off has come to rest
    DesktopJava::Device device;
};

// A phone with the game on it, and the server that it talks to, in simulated time.
//
//     phone.start({.level = 30, .events = {"jigsaw"}});
//     phone.server().setFault(Kind::JigsawGift, Fault::replyLost().once());
//     ...
//     phone.settle();
//
// The game is full of managers that live as long as the process, so a process can start it once. Earlier runs
// take place in child processes; the home folder, the server's books and the time go on from one to the next.
class Phone {
public:
    static constexpr int64_t kFirstDay = 1'735'689'600; // 1 January 2025, 0:00 UTC
    static constexpr int64_t kFirstStart = kFirstDay + 10 * 3600;

    Phone();
    Phone(const Phone&) = delete;
    Phone& operator=(const Phone&) = delete;
    virtual ~Phone();

    void start(const Setup& setup = {});
    bool logIn(); // as the start button does, then settle(); whether the player is logged in
    // A Facebook login that leads into another account, a new one each time, with a hundred levels more won
    // and nothing else. Returns in the frame of its reply, and throws when the player stays the same.
    virtual void switchAccount();
    // An account that was played on another phone, up to `level`, and is bound to that Facebook account.
    standin::Account addAccount(const std::string& facebookId, int level);
    // When set, it takes each request to the server and may tamper with the reply.
    std::function<standin::Reply(const std::string& path, const std::string& body)> carrier;
    std::function<void()> beforeFrame; // each one, from the launch's first on
    // A line as phones have it. The variable PHONE_LINE sets these for tests that don't: "slow", "restless".
    double answerSeconds = 0; // that the server takes at least
    // Both lists of events, the catalogue and the counts of goods arrive anew every other second. Not while
    // the phone settles, which else would never end.
    bool restless = false;

    // --- Time ---
    void run(double seconds); // frame by frame
    bool runUntil(const std::function<bool()>& done, double mostSeconds = 120);
    void settle();             // until nothing has been under way for two seconds; 130 s at most
    void skip(double seconds); // the clocks jump, as behind another app; then settle()
    void fetchEvents();        // both lists are asked for again, then settle()

    // --- Who is there ---
    static CDataSave& save() { return *CDataSave::getInstance(); }
    standin::Server& server();  // also before start(), to change what it offers
    standin::Account account(); // the current player in the server's books
    WrittenScreens& screens() { return *m_screens; }
    std::string home() const { return m_folder + m_device + "/"; }

    // To the player, and to the books once the upload is through: settle().
    void give(const std::string& award);
    std::string goodsDifference(); // "" when save and books agree, else "Gold: 300 here, 400 there; ..."
    // Likewise, on what was reached, claimed and bought in the events that run.
    std::string eventsDifference();

    // --- Other runs; only before this process has started the game ---
    // Runs `life`, which calls start(), in a child process that then ends without a word, as if killed. False
    // when it crashed or `failed` says so.
    bool earlierRun(const std::function<void()>& life);
    // On a new phone and server each time: `prepare` (which calls start()) and `play`, killed right before or
    // after the first, second, third... commit of `play`, and then `check` (which calls start() too) in the
    // next run. Ends with the play that got through. 0, or the point at which something failed. A long play
    // can be cut into `slices`: each takes every so many-th point, from `first` on.
    int killAtEachCommit(const std::function<void()>& prepare, const std::function<void()>& play,
                         const std::function<void()>& check, int first = 1, int slices = 1);
    void useDevice(const std::string& name) { m_device = name; } // another phone, with a home of its own

protected:
    virtual void launch(); // what the start-up does that needs no screen
    virtual void frame(float seconds);
    virtual bool failed() const { return false; } // asked at the end of a child process

    float m_frameSeconds = 0.1f;
    std::optional<WrittenScreens> m_screens; // made by launch()

private:
    enum class End { Good, Failed, Killed };

    End inChild(const std::function<void()>& life);
    [[noreturn]] void endChild(End end);
    void wipe();
    void connect();
    void askAnew();
    void step();

    std::string m_folder;
    std::string m_device = "phone";
    int64_t* m_nowMs; // shared with the child processes
    std::unique_ptr<standin::Server> m_server;
    double m_busyUntil = 0; // running time at which the last reply that matters is due
    double m_askedAnew = 0; // likewise; when a restless line did so last
    bool m_settling = false;
    bool m_started = false;
};

} // namespace rig
