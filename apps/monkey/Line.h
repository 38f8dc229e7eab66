#pragma once

#include <set>
#include <string>

#include "Dice.h"
#include "tests/rig/phone.h"

// The way between game and server. It goes wrong when told to, and so it knows which goods may differ from
// the books: those that were booked without the game hearing of it, until the next login hands it all.
class Line {
public:
    Line(rig::Phone& phone, uint32_t seed);

    const char* spoil(); // in one of several ways, which it names
    void mend();

    std::string goodsDifference() const; // "" when there is none but those that are excused

private:
    standin::Reply carry(const std::string& path, const std::string& body);
    std::string mistype(const std::string& body);
    void mistype(standin::Json& value);
    void excuseChangesSince(const standin::Json& goods);

    rig::Phone& m_phone;
    Dice m_dice;
    bool m_spoilsReplies = false, m_mistypes = false;
    std::set<std::string> m_excused;
    bool m_allExcused = false; // the last login was spoilt
};
