#pragma once

#include <array>
#include <set>

#include "core/Singleton.h"
#include "net/ServerRecords.h"

class StrDataBase;
class UserDataActivity2Base;

// The second list of events, with the season pass, the cup and the rules of the ads. It is fetched about once
// a minute, and at once when one of the two events is through with its cycle.
class NetDataActivity2 {
public:
    enum EActivityType { SorbelCup = 26, SorbelPass = 28 }; // "event_id"

    static NetDataActivity2* getInstance() { return Singleton<NetDataActivity2>::getInstance(); }

    void checkActivityValid();                                // every second, before the next one
    bool tryDownloadAllActivity();                            // whether it asked
    bool tryDownloadActivity(EActivityType) { return false; } // the server has no request for a single one
    void readAnew();                                          // the next list corrects what runs
    void endUnnamed(); // ends the events that the last list no longer named. Nothing may show them
    void setDownloadFlag(bool downloaded) { m_downloaded = downloaded; }
    bool downloaded() const { return m_downloaded; }
    void resetAllActivity(); // the account has changed

    void handleDataOnlineActivity(const RequestProperty* request, const MessageHttp* reply);

private:
    struct Event {
        EActivityType id;
        UserDataActivity2Base* rules;
        StrDataBase* record;
    };
    static std::array<Event, 2> events();

    bool m_downloaded = false;
    std::set<int> m_unnamed;
};
