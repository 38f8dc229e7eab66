/*
 * Breaks black pieces that have reached level 0 and carries the break on to the pieces linked with
 * them. breakDown either takes the whole connected group at once or breaks one piece and records
 * its cell in m_waveSteps. In wave mode checkRelatedMatch counts those steps down, breaks the
 * neighbours of each cell that is due and records their cells in turn. handleComplete waits until
 * no step is left.
 */
#include "level/elements/BlackSorbelControl.h"

#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

constexpr int AllAtOnce = 1; // of Cof_BlackSorbelMatchMode; any other value makes a wave

// Leaving the "none" state is what keeps a piece from being picked again by update or by a later
// wave step.
void startMatch(ItemBlackSorbel* item) {
    item->setMatchState(MatchStateMatching);
    item->setMatchProcessTime(item->itemMatchProcessTime());
}

// The message carries the address of the caller's vector, not a copy. checkRelatedMatch clears and
// refills that vector for its next step, so the pointer is good only while the message is being
// handled.
void post(const std::vector<ItemBlackSorbel*>& group) {
    MsgBlackSorbelMatch msg;
    msg.items = &group;
    MsgDispatch::getInstance()->postMsg(msg);
}

} // namespace

void BlackSorbelControl::update(float dt) {
    // The wave runs before new breaks are looked for, so a step added by breakDown below isn't
    // counted down until the next update.
    if (Cof_BlackSorbelMatchMode != AllAtOnce) checkRelatedMatch(dt);
    const auto& items = m_pool->getElementList(EleBlackSorbel);
    for (BlockBase* block : items) {
        auto* item = static_cast<ItemBlackSorbel*>(block);
        if (item->getItemLevel() == 0 && item->isMatchStateNone()) breakDown(item);
    }
    // Records are removed in a second pass because the loop above walks the same list. The state
    // test there also skips pieces that an earlier group has already started.
    eachRemovable(items, [this](BlockBase* item) {
        if (!item->isMatchStateNone()) m_pool->removeElementRecord(item);
    });
}

bool BlackSorbelControl::handleComplete() {
    return m_waveSteps.empty();
}

void BlackSorbelControl::breakDown(ItemBlackSorbel* item) {
    std::vector<ItemBlackSorbel*> group;
    if (Cof_BlackSorbelMatchMode == AllAtOnce) {
        findAssociatedBlackSorbel(item, group);
    } else {
        group.push_back(item);
        addWaveStep(item);
    }
    std::ranges::for_each(group, startMatch);
    post(group);
}

// A step keeps the cell and not the piece, because the piece's record is dropped in the same
// update while the step is still waiting.
void BlackSorbelControl::addWaveStep(const ItemBlackSorbel* item) {
    m_waveSteps.emplace_back(MatchDataPool::getEncodeColumnRow(item->getColumn(), item->getRow()),
                             Cof_MatchTime_ItemBlackSorbelGap);
}

// The neighbours of what has broken break one gap later, whatever their level.
void BlackSorbelControl::checkRelatedMatch(float dt) {
    std::vector<ItemBlackSorbel*> group;
    // The number is fixed before the loop, since addWaveStep appends to the same vector; steps
    // added now are left for the next update. The entry is read as a copy because appending can
    // move the storage.
    const size_t steps = m_waveSteps.size();
    size_t waiting = 0; // those that stay move up; the next steps come behind them
    for (size_t i = 0; i < steps; ++i) {
        auto [code, seconds] = m_waveSteps[i];
        if (seconds > 0) seconds -= dt;
        if (seconds > 0) {
            m_waveSteps[waiting++] = {code, seconds};
            continue;
        }
        int column = 0;
        int row = 0;
        MatchDataPool::getDecodeColumnRow(code, column, row);
        group.clear();
        findRelatedMatchEnableWithRoundFour(column, row, group);
        for (ItemBlackSorbel* item : group) {
            startMatch(item);
            addWaveStep(item);
        }
        if (!group.empty()) post(group);
    }
    // Cuts out the used-up slots between the kept steps and the new ones. With A at 0.05 s, B at
    // 0.2 s and dt 0.1, A is due and adds C behind B, B moves to slot 0 with 0.1 left, and erasing
    // slot 1 leaves B, C.
    m_waveSteps.erase(m_waveSteps.begin() + static_cast<std::ptrdiff_t>(waiting),
                      m_waveSteps.begin() + static_cast<std::ptrdiff_t>(steps));
}

// Returns null both beyond the board and where the neighbouring cell holds no black piece, so
// callers need just one test.
ItemBlackSorbel* BlackSorbelControl::itemBeside(const CoordinateInt& cell, const CoordinateInt& step) const {
    const auto [column, row] = cell + step;
    if (!MatchDataPool::isValidColumnRow(column, row)) return nullptr;
    return static_cast<ItemBlackSorbel*>(m_pool->getItems(column, row)->getFixedTypeItem(EleBlackSorbel));
}

void BlackSorbelControl::findRelatedMatchEnableWithRoundFour(int column, int row,
                                                             std::vector<ItemBlackSorbel*>& group) {
    for (const CoordinateInt& step : RoundDirectionList) {
        ItemBlackSorbel* item = itemBeside({column, row}, step);
        // Pieces that have already started are passed over, so the wave can't run back to where it
        // came from.
        if (item && item->isMatchStateNone() &&
            m_pool->isMatchZoneColumnRow(item->getColumn(), item->getRow(), true))
            group.push_back(item);
    }
}

void BlackSorbelControl::findAssociatedBlackSorbel(ItemBlackSorbel* start,
                                                   std::vector<ItemBlackSorbel*>& group) {
    // The group doubles as the list of visited pieces. The start has to go in before the
    // recursion, or two neighbours would call each other without end.
    group.push_back(start);
    for (const CoordinateInt& step : RoundDirectionList) {
        ItemBlackSorbel* item = itemBeside(start->getCell(), step);
        if (item && std::ranges::find(group, item) == group.end()) findAssociatedBlackSorbel(item, group);
    }
}

std::vector<BlackSorbelControl::Link> BlackSorbelControl::getTwinBlackSorbelList() {
    std::vector<Link> links;
    // Starting from every piece reaches groups that aren't connected; the shared list keeps a pair
    // from being added twice.
    for (BlockBase* item : m_pool->getElementList(EleBlackSorbel))
        findTwinBlackSorbel(static_cast<ItemBlackSorbel*>(item), links);
    return links;
}

void BlackSorbelControl::findTwinBlackSorbel(ItemBlackSorbel* start, std::vector<Link>& links) {
    for (const CoordinateInt& step : RoundDirectionList) {
        ItemBlackSorbel* item = itemBeside(start->getCell(), step);
        if (!item) continue;
        // A pair is met from both ends, so both orders are compared. The recursion goes on only
        // after a new link, which makes it end: a row A, B, C gives A-B and B-C.
        const bool isListed = std::ranges::any_of(
            links, [&](const Link& link) { return link == Link{start, item} || link == Link{item, start}; });
        if (isListed) continue;
        links.emplace_back(start, item);
        findTwinBlackSorbel(item, links);
    }
}
