#pragma once

#include <random>

#include "Diary.h"
#include "Sight.h"
#include "tests/rig/screens/game.h"

// A careless player on a bad day, for the life of one process. It throws when the game has done wrong.
class Monkey {
public:
    Monkey(rig::Game& game, Diary& diary, uint32_t seed);

    void live(const rig::Setup& setup, double untilSecond);

private:
    struct Deed {
        int weight;
        void (Monkey::*act)();
    };

    // --- Monkey.cpp: the course of a life, and what must hold in it ---
    void act();
    void wait(double seconds);
    void look();
    void checkProgress();
    void tryEveryWayOn();
    void checkGoods();
    void armKill();
    [[noreturn]] void die();

    // --- Deeds.cpp: fingers ---
    const Sight::Button* pickButton();
    engine::Vec2 anywhere();
    void tapButton();
    void tapTwice();
    void tapWithTwoFingers();
    void tapAnywhere();
    void drag();
    void pressBack();
    void type();
    void playOn();
    void linger();

    // --- Deeds.cpp: the world around ---
    void leaveAndReturn();
    void jumpInTime();
    void spoilServer();
    void mendServer();
    void changeJavasMood();

    int below(int count) { return static_cast<int>(m_random() % static_cast<uint32_t>(count)); }
    bool oneIn(int count) { return below(count) == 0; }
    template <class T>
    T oneOf(std::initializer_list<T> choices) {
        return choices.begin()[below(static_cast<int>(choices.size()))];
    }

    rig::Game& m_game;
    Diary& m_diary;
    std::mt19937 m_random;
    Sight m_sight;
    int m_continues = 0;      // of this level, as last seen
    std::string m_state;      // what has to change for the game to lead on
    double m_stateSince = 0;  // or since the server is sound again
    double m_spoiltUntil = 0; // 0: the server is sound
    bool m_goodsMayDiffer =
        false; // the server has booked what the game never heard of; the next login mends that
};
