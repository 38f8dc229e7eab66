#pragma once

#include <set>

#include "core/Singleton.h"
#include "core/time/GrowingPause.h"

class StrDataBase;
struct MessageHttp;
struct RequestProperty;

// An exchange that changes the player's goods can end without a usable answer, and an answer can be older
// than what the game has learned since. Nobody here can tell then what the server has booked. So whoever
// notices raises this doubt, and it ends by itself within seconds:
//
// - the goods are counted anew. Only a login brings all counts, so the count asks as one does, and takes
//   nothing but the goods and the key from its reply;
// - the record of the event that the exchange was about is filled anew from its list.
//
// Only a new payment waits for the count. It gives way to logins, whose counts are newer.
class GoodsDoubt {
public:
    static GoodsDoubt* getInstance() { return Singleton<GoodsDoubt>::getInstance(); }

    void raise(); // about the goods, and about the event whose reply is being read
    void readAnew(StrDataBase& event);
    void keep(StrDataBase& event) { m_events.insert(&event); } // its entry had fields that can't be read
    // The counts hold changes that the server may have booked before: once more when it has confirmed them.
    void countAfterUpload() { m_afterUpload = true; }
    bool isRaised() const { return m_goods || m_afterUpload || m_listsDue; }
    bool aboutGoods() const { return m_goods; }
    bool aboutEvents() const { return m_listsDue; }
    // The save has refused something. When that was a reply's, the server has booked it and the game hasn't.
    void noteRefusal() { ++m_refusals; }
    int refusals() const { return m_refusals; }
    // Coins were spent and nobody knows on what: paying once more has to wait until that is known.
    void holdSpending() { m_spendingHeld = true; }
    bool holdsSpending() const { return m_spendingHeld; }

    // Every second, before the jobs that change goods. They rest while it answers true: a count that they
    // overtake is worth nothing. That takes three seconds at most.
    bool recount();
    void readCount(const RequestProperty* request, const MessageHttp* reply);
    void followLogin(); // its counts are the player's now

    // For the readers of an event's state. False: the state that they hold may be older than the record, and
    // the list will be read again.
    bool mayRead(StrDataBase& event);
    bool wantsEntry(StrDataBase& event); // a list fills a record once, and anew when it was in doubt

private:
    void askForLists();
    bool isCountDue() const;
    bool takeCounts(const MessageHttp& reply); // false: they are of no use, or the save has refused them

    bool m_goods = false;
    bool m_afterUpload = false;
    bool m_spendingHeld = false;
    bool m_listsDue = false;
    bool m_overtaken = false; // a login has been answered since the count went out
    int m_refusals = 0;
    std::set<StrDataBase*> m_events; // to be filled anew
    double m_raised = 0, m_sent = 0; // the doubt about the goods, and its latest count; running time
    GrowingPause m_pause;            // after a count that was of no use
};
