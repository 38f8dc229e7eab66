#pragma once

#include <functional>
#include <string>

#include "standin/Account.h"
#include "standin/Calendar.h"
#include "standin/Kinds.h"
#include "standin/Wire.h"

namespace standin {

class Server;

// A request whose one-time code was right: its parameters, and who asks.
struct Call : Query {
    Kind kind;
    Account account;
    int64_t now;
};

// An answer that is a text travels as it is, any other as JSON.
inline Json errorCode(int number) {
    return "errorcode " + std::to_string(number);
}
inline Json status(int number) {
    return {{"status", number}};
}

// The server's side of one subject of the game. Its constructor says which kinds it answers; Sides.cpp lists
// all.
class Side {
public:
    Side(const Side&) = delete;
    Side& operator=(const Side&) = delete;
    virtual ~Side() = default;

    // What it adds to the reply of a login.
    virtual void greet(Call&, Json& /*reply*/) {}
    // A receipt for `product` ("type", "id", "identifier", "goods", ...) is booked, once. What the reply's
    // "goods", "activity_get" and "extra" hold after all sides have seen it is given to the account.
    virtual void sell(Call&, const Json& /*product*/, Json& /*reply*/) {}
    // What it adds to the first or the second list of events.
    virtual void list(Call&, Json& /*entries*/) {}

protected:
    explicit Side(Server& server)
        : m_server(server) {}

    void on(Kind kind, std::function<Json(Call&)> answer);
    template <class Own>
    void on(Kind kind, Json (Own::*answer)(Call&)) {
        on(kind, [this, answer](Call& call) { return (static_cast<Own*>(this)->*answer)(call); });
    }

    Server& m_server;
};

// An event, described by its file events/NAME.json:
//
//     {"list": 1, "id": 35, "calendar": {...}, "cycle_key": "cycling", "entry": {...}, ...what else it needs}
//
// While it runs, its list carries "entry" with the id, the seconds left and the cycle's number ("cycle_key"
// may be left out). An event that needs no more than that has no class of its own.
class Event : public Side {
public:
    Event(Server& server, std::string name);

    const std::string& name() const { return m_name; }
    const Json& offer() const { return m_offer; }
    Cycle cycle() const;

    // What the player has done in the current cycle, or in another: null at first.
    Json& book(Account& account) const { return book(account, cycle().number); }
    Json& book(Account& account, int cycle) const { return account.change(page(cycle)); }
    const Json& read(const Account& account, int cycle) const { return account.read(page(cycle)); }

    void list(Call& call, Json& entries) final;

protected:
    virtual bool listed(Call&) { return cycle().running; }
    virtual void describe(Call&, Json& /*entry*/) {} // adds the player's own state

    // Whether the event runs and the request's parameter `key` names this cycle.
    bool current(const Call& call, std::string_view key = "cycling") const;
    // Gives `award` unless `mark` is in the list `claimed` already, and puts it there.
    static bool claim(Account& account, Json& claimed, const Json& mark, const std::string& award);

private:
    std::string page(int cycle) const { return m_name + "/" + std::to_string(cycle); }

    std::string m_name;
    const Json& m_offer;
};

std::string dateText(int64_t second); // "2025-01-31", UTC

} // namespace standin
