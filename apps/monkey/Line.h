#pragma once

#include <string>

#include "Diary.h"
#include "Dice.h"
#include "tests/rig/phone.h"

// The way between game and server. It goes wrong when told to, in ways that a game can notice: none of its
// answers is well formed and yet lies about the player's goods.
class Line {
public:
    Line(rig::Phone& phone, const Diary& diary, uint32_t seed);

    std::string spoil(); // for all requests or those of one kind, in one of several ways; says which
    void mend();
    bool isSound() const; // also the last answer from before has come

private:
    standin::Reply carry(const std::string& path, const std::string& body);
    void misdirect(standin::Reply& reply);

    rig::Phone& m_phone;
    const Diary& m_diary;
    Dice m_dice;
    bool m_spoiled = false;
    rig::Kind m_spoiledKind = rig::Kind::Unknown; // all
    bool m_mistypes = false;
    bool m_misdirects = false;  // each answer comes when it likes, or never
    double m_lastAnswerDue = 0; // second
};
