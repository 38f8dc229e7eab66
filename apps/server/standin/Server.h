#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "standin/Side.h"

namespace standin {

struct Reply {
    static constexpr int kNoConnection = -1;

    int status = 200;
    std::string body;
    double delay = 0; // seconds that whoever carries it lets pass first
};

// How a test wants the server to go wrong.
struct Fault {
    static constexpr int kAlways = -1;

    int status = 200;
    std::optional<std::string> body; // in place of the true one
    double delay = 0;
    bool booked = false; // the server does the work all the same
    int times = kAlways;

    static Fault down() { return {.status = Reply::kNoConnection}; }
    static Fault silent() {
        return {.status = Reply::kNoConnection, .delay = 60};
    } // until the client gives up
    static Fault replyLost() { return {.status = Reply::kNoConnection, .booked = true}; }
    static Fault slow(double seconds) { return {.delay = seconds, .booked = true}; }
    static Fault answers(std::string body, int status = 200) { return {status, std::move(body)}; }
    Fault once() const { return {status, body, delay, booked, 1}; }
};

// Stands in for the game server, the country service and the update service. It keeps real books, by the
// game's clock. `handle` may be called from any thread; the rest is for the moments between two requests.
class Server {
public:
    // `resources` holds the folder "server" with the offers. Throws when offers or books can't be read.
    explicit Server(std::string resources, const std::string& booksFile = "");

    // The one door. `target` is the path, with its query if it has one.
    Reply handle(std::string_view target, std::string_view body);

    // --- What it offers ---
    Json& offer(const std::string& name); // server/NAME.json, read once; a test may change it
    const Json& products() const { return m_products; }
    Json catalogueFor(const std::string& package) const; // with the prices of its store
    const Json& product(int type, int id) const;         // null when there is none
    std::vector<std::string> eventNames() const;
    Event& event(const std::string& name);    // throws when there is none
    void switchOn(const std::string& event);  // "all": every one
    void switchOff(const std::string& event); // likewise
    // These are switched on, the rest follow their plan.
    void runEvents(const std::vector<std::string>& events);
    void publish(int dataVersion, std::map<std::string, std::string> files); // a hot update: contents by name

    // --- What it knows ---
    Books& books() { return m_books; }
    Calendar& calendar() { return m_calendar; }
    Account account(std::string id) { return {m_books, std::move(id)}; }

    // --- For tests; `kind` is a Kind or one of the game's numbers ---
    template <class Number>
    void setFault(Number kind, Fault fault) {
        m_faults[static_cast<Kind>(kind)] = std::move(fault);
    }
    void setFault(Fault fault) {
        setFault(Kind::Unknown, std::move(fault));
    } // for all kinds without their own
    void clearFaults() { m_faults.clear(); }

    struct Heard {
        Kind kind;
        Query query;
        int64_t second;
    };
    const std::vector<Heard>& heard() const { return m_heard; } // the latest few thousand, oldest first
    template <class Number>
    std::vector<Query> heard(Number kind) const {
        return heardOf(static_cast<Kind>(kind));
    }
    void forgetHeard() { m_heard.clear(); }
    // Requests that no sound game sends: unknown, unreadable or with a wrong code.
    const std::vector<std::string>& complaints() const { return m_complaints; }

    // --- For the sides ---
    template <class Own>
    void add() {
        m_sides.push_back(std::make_unique<Own>(*this));
    }
    const std::vector<std::unique_ptr<Side>>& sides() const { return m_sides; }

private:
    friend class Side;

    void addPlainEvents();
    std::vector<Event*> events() const;
    std::vector<Query> heardOf(Kind kind) const;
    std::optional<Fault> takeFault(Kind kind);
    Reply answer(Kind kind, std::string_view path, const Query& query);
    Reply answerGame(Kind kind, std::string_view path, const Query& query);
    Reply answerUpdate(Kind kind, std::string_view path);
    Reply complain(int status, std::string_view path, const char* why);

    std::mutex m_mutex;
    std::string m_resources;
    Books m_books;
    Calendar m_calendar;
    std::map<std::string, Json> m_offers;
    Json m_products;
    std::map<Kind, std::function<Json(Call&)>> m_answers;
    std::vector<std::unique_ptr<Side>> m_sides;
    std::map<std::string, std::string> m_updateFiles;
    std::map<Kind, Fault> m_faults;
    std::vector<Heard> m_heard;
    std::vector<std::string> m_complaints;
};

} // namespace standin
