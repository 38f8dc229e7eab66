#pragma once

#include <set>
#include <utility>

#include "core/Singleton.h"

class StrDataBase;
struct MessageHttp;

// An exchange that changes the player's goods can end without a usable answer, and an answer can be older
// than what the game has learned since. Nobody here can tell then what the server has booked. So whoever
// notices raises this doubt, and it ends by itself within seconds:
//
// - the goods are counted anew. Only a login brings all counts, so the device login goes out once more, and
//   nothing but the goods and the key is taken from its reply;
// - the record of the event that the exchange was about is filled anew from its list.
class GoodsDoubt {
public:
    static GoodsDoubt* getInstance() { return Singleton<GoodsDoubt>::getInstance(); }

    void raise(); // about the goods, and about the event whose reply is being read
    void readAnew(StrDataBase& event);
    bool isRaised() const { return m_goods || m_listsDue; }
    // The save has refused something. When that was a reply's, the server has booked it and the game hasn't.
    void noteRefusal() { m_refused = true; }
    bool takeRefusal() { return std::exchange(m_refused, false); }
    // A purchase was confirmed. It may belong to any event, and lists under way may not know of it.
    void noteSale() { m_sale = true; }
    bool takeSale() { return std::exchange(m_sale, false); }
    // Coins were spent and nobody knows on what: paying once more has to wait until that is known.
    void holdSpending() { m_spendingHeld = true; }
    bool holdsSpending() const { return m_spendingHeld; }

    // Every second, before the jobs that change goods. While it answers true they rest, since the count would
    // be worth nothing otherwise.
    bool recount();
    void readRecount(const MessageHttp* reply);
    void followLogin(); // its counts are the player's now

    // For the readers of an event's state. False: the state that they hold may be older than the record, and
    // the list will be read again.
    bool mayRead(StrDataBase& event);
    bool wantsEntry(StrDataBase& event); // a list fills a record once, and anew when it was in doubt

private:
    void askForLists();

    bool m_goods = false;
    bool m_refused = false;
    bool m_spendingHeld = false;
    bool m_listsDue = false;
    bool m_sale = false;
    std::set<StrDataBase*> m_events; // to be filled anew
    double m_nextRecount = 0;        // running time
};
