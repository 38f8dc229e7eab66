/*
 * Ages the held entries and releases those that have run out.
 */
#include "level/elements/TimedBlocks.h"

#include "board/model/Pieces.h"

void TimedBlocks::add(const BlockBase* block, float seconds) {
    m_entries.push_back({block->getObjUUID(), seconds});
}

void TimedBlocks::update(float dt, const std::function<void(BlockBase*)>& release) {
    for (size_t i = 0; i < m_entries.size();) {
        Entry& entry = m_entries[i];
        if (entry.seconds > 0) entry.seconds -= dt;
        if (entry.seconds > 0) {
            ++i;
            continue;
        }
        // The id is read before the erase, which invalidates entry. release runs last, so a
        // callback may call add.
        BlockBase* block = BlockBase::withID(entry.id);
        m_entries.erase(m_entries.begin() + static_cast<std::ptrdiff_t>(i));
        if (block) release(block);
    }
}
