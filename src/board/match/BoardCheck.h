#pragma once

#include <string>

class MatchDataPool;

// Is a resting board sound? Every lock given back, every piece where the grid says and free to match, the
// records holding what stands on the board and nothing else.
class BoardCheck {
public:
    explicit BoardCheck(const MatchDataPool& pool)
        : pool(pool) {}

    // One line for each fault, "" for a sound board.
    std::string findFaults();

    // Builds with BOARD_CHECK stop at a fault; others don't look.
    static void atRest(const MatchDataPool& pool);

private:
    void checkLocks();
    void checkPieces();
    void checkRecords();
    void complain(const char* format, ...) __attribute__((format(printf, 2, 3)));

    const MatchDataPool& pool;
    std::string faults;
};
