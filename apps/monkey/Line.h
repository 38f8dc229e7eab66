#pragma once

#include <set>
#include <string>

#include "Diary.h"
#include "Dice.h"
#include "tests/rig/phone.h"

// The way between game and server. It goes wrong when told to, and so it knows which goods may differ from
// the books: those that were booked without the game hearing of it, until the next login hands it all.
class Line {
public:
    Line(rig::Phone& phone, const Diary& diary, uint32_t seed);

    const char* spoil(); // in one of several ways, which it names
    void mend();
    bool isSound() const; // also the last answer from before has come

    std::string goodsDifference() const; // "" when there is none but those that are excused

private:
    standin::Reply carry(const std::string& path, const std::string& body);
    void misdirect(standin::Reply& reply);
    std::string mistype(const std::string& body);
    void mistype(standin::Json& value);
    void excuseChangesSince(const standin::Json& goods);

    rig::Phone& m_phone;
    const Diary& m_diary;
    Dice m_dice;
    bool m_spoiled = false, m_spoilsReplies = false, m_mistypes = false, m_mistyped = false;
    bool m_misdirects = false;  // each answer comes when it likes, or never
    double m_lastAnswerDue = 0; // second
    std::set<std::string> m_excused;
    bool m_allExcused = false; // the last login was spoilt
};
