#pragma once

#include <cstdint>
#include <functional>
#include <vector>

class BlockBase;
class MatchDataPool;

// Blocks that are held for some seconds and then released, in the order in which they came. They are
// kept by object id: a block that left the board meanwhile is dropped without a release.
class TimedBlocks {
public:
    void add(const BlockBase* block, float seconds);
    // Releases every block whose time has run out.
    void update(MatchDataPool* pool, float dt, const std::function<void(BlockBase*)>& release);
    bool isEmpty() const { return entries.empty(); }
    void clear() { entries.clear(); }

private:
    struct Entry {
        int element; // where an item is recorded
        std::uint64_t id;
        float seconds;
    };
    std::vector<Entry> entries;
};
