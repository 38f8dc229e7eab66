#pragma once

#include "Diary.h"
#include "Line.h"
#include "Player.h"
#include "tests/rig/screens/sight.h"

using rig::Sight;

// A careless player on a bad day, for the life of one process. It throws when the game has done wrong.
class Monkey {
public:
    Monkey(rig::Game& game, const Player& player, Diary& diary, uint32_t seed);

    void live(double untilSecond);

private:
    struct Mood {
        bool keen = false;   // goes from level to level, and looks around less
        bool clumsy = false; // takes any swap, and so runs out of moves
        bool steady = false; // plays three times a day, in no hurry, and never closes the game
    };

    // --- Monkey.cpp: the course of a life, and what must hold in it ---
    void start();
    void act();
    void doAnything();
    void wait(double seconds);
    void look();
    void countNews(const Sight& before);
    void checkProgress();
    void tryEveryWayOn();
    bool isUpdateForced() const;
    void checkGoods() const;
    void checkBooks();
    void awaitDelivery();
    void armKill();
    [[noreturn]] void die();

    // --- Deeds.cpp: fingers ---
    const Sight::Button* pickButton();
    bool goOnWith(std::initializer_list<std::string_view> endings);
    bool headForLevel();
    engine::Vec2 anywhere();
    void tapButton();
    void tapTwice();
    void tapWithTwoFingers();
    void tapAnywhere();
    void drag();
    void scroll();
    void pressBack();
    void type();
    void playOn();
    void linger();

    // --- Deeds.cpp: the world around ---
    void interrupt();
    void leaveFor(double seconds);
    void leaveAndReturn();
    void awaitNextVisit();
    void jumpInTime();
    void stayUpLate();
    void signIn();
    void buy();
    void spoilServer();
    void fillDisk();
    void mendAll();
    void changeJavasMood();
    void endEvent();
    void withdrawVideoGifts();
    void followLink();

    rig::Game& m_game;
    const Player& m_player;
    Diary& m_diary;
    Dice m_dice;
    Line m_line;
    Mood m_mood;
    Sight m_sight;
    std::string m_state;      // what has to change for the game to lead on
    double m_stateSince = 0;  // or since all is sound again
    double m_spoiltUntil = 0; // 0: server and disk are sound
    double m_agreedAt = 0;    // when game and books last told the same, or had a reason not to
    double m_visitEnds = 0;
    int m_framesToCall = 0, m_framesToReport = 0;

    // As last seen.
    int m_continues = 0, m_language = 0;
    std::string m_account;
};
