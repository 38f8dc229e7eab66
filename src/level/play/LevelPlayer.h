#pragma once

#include "board/messages/BoardMessages.h"

#include <cstdint>
#include <string>

// Plays a level without a screen, frame by frame: for tests, tools and measurements.
class LevelPlayer final : private MsgDispatchDelegate {
public:
    static constexpr float FrameTime = 0.016f;
    // Far more frames than any cascade or bonus takes; a board that runs longer never comes to rest.
    static constexpr int MaxFramesOfRun = 60000;
    // On a timed level, the seconds that a player looks at the board before each swap.
    static constexpr float ThinkingTime = 1.5f;

    // How playTurn plays: the best swap, the best of a few that one notices, or the first match that one
    // sees.
    enum class Skill { Good, Fair, Plain };

    explicit LevelPlayer(Skill skill = Skill::Good);
    ~LevelPlayer();
    LevelPlayer(const LevelPlayer&) = delete;
    LevelPlayer& operator=(const LevelPlayer&) = delete;

    // Loads the level and runs it up to the first turn. A level that can't be played leaves an error.
    bool start(const std::string& document, uint64_t seed);
    // Swaps two neighbours and runs the board up to the next turn or to game over. False when the swap
    // was refused or made no match.
    bool swap(const CoordinateInt& from, const CoordinateInt& to);
    // Fires a special where it stands; false when the tuning or its cell forbids it.
    bool tap(const CoordinateInt& cell);
    // After a loss: plays on with more moves, where the level still can be won.
    bool continueWith(int moves);
    // Swaps as its skill has it, or taps a special where no swap is left; false when the level is over or
    // something is wrong.
    bool playTurn();
    bool playToEnd();
    // The clock of a timed level goes on while the player looks at the board.
    void wait(float seconds);
    // Frames until the player's turn or game over.
    void run();

    bool isOver() const { return m_over; }
    const MsgGameOver& getResult() const { return m_result; } // once it is over
    const std::string& getError() const { return m_error; }
    int64_t getFrames() const { return m_frames; }
    // Depends on every board that stood still and on the result: same rules, same number.
    uint64_t getSignature() const { return m_signature; }

private:
    bool tapAnySpecial();
    void receiveMsg(int id, MsgBase* msg) override;
    void sign(uint64_t value);
    void signBoard();

    Skill m_skill;
    bool m_over = false;
    MsgGameOver m_result;
    std::string m_error;
    int64_t m_frames = 0;
    uint64_t m_signature = 14695981039346656037u;
};
