#pragma once

#include <cstdint>
#include <functional>
#include <vector>

class BlockBase;

// Blocks that are held for some seconds and then released, in the order in which they came. They are
// kept by object id: a block that left the board meanwhile is dropped without a release.
class TimedBlocks {
public:
    void add(const BlockBase* block, float seconds);
    // Releases every block whose time has run out.
    void update(float dt, const std::function<void(BlockBase*)>& release);
    bool isEmpty() const { return m_entries.empty(); }
    void clear() { m_entries.clear(); }

private:
    struct Entry {
        std::uint64_t id;
        float seconds;
    };
    std::vector<Entry> m_entries;
};
