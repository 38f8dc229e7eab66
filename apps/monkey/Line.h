#pragma once

#include <set>
#include <string>

#include "Dice.h"
#include "base/http.h"
#include "tests/rig/phone.h"

// The way between game and server. It goes wrong when told to, and so it knows which goods may differ from
// the books: those that were booked without the game hearing of it, until the next login hands it all.
class Line {
public:
    Line(rig::Phone& phone, uint32_t seed);

    void connect(); // in place of the phone's own

    const char* spoil(); // in one of several ways, which it names
    void mend();

    std::string goodsDifference() const; // "" when there is none but those that are excused

private:
    engine::HttpClient::Script carry(const engine::HttpRequest& request);
    std::string mistype(const std::string& body);
    void mistype(standin::Json& value);
    void excuseChangesSince(const standin::Json& goods);

    rig::Phone& m_phone;
    Dice m_dice;
    bool m_spoilsReplies = false, m_mistypes = false;
    std::set<std::string> m_excused;
    bool m_allExcused = false; // the last login was spoilt
};
