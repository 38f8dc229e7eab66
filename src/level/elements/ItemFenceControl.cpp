/*
 * Wears fences down and removes the spent ones. A hit takes one level through tryMatchItemFence,
 * which posts a message if the fence accepts it. From then on update runs the fence's timers down,
 * and handleComplete stays false while a fence is still matching or recovering.
 */
#include "level/elements/ItemFenceControl.h"

#include "board/items/Furniture.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

namespace {

// True once the fence's match is over; it then goes with the next update.
bool isSpentFence(ItemFence* fence, float dt) {
    // Recovery runs down apart from the match, so a fence that has levels left and never starts
    // matching still becomes hittable again.
    if (fence->getMatchRecoverState() == MatchRecovering) {
        fence->setMatchRecoverTime(fence->getMatchRecoverTime() - dt);
        if (fence->getMatchRecoverTime() <= 0) fence->setMatchRecoverState(MatchRecoverNone);
    }
    if (fence->getMatchState() != MatchStateMatching) return fence->getMatchState() == MatchStateOver;
    fence->setMatchProcessTime(fence->getMatchProcessTime() - dt);
    if (fence->getMatchProcessTime() <= 0) fence->setMatchState(MatchStateOver);
    return false;
}

} // namespace

void ItemFenceControl::update(float dt) {
    eachRemovable(m_pool->getElementList(EleFence), [&](BlockBase* block) {
        auto* fence = static_cast<ItemFence*>(block);
        if (isSpentFence(fence, dt)) m_pool->deleteItem(fence);
    });
}

bool ItemFenceControl::handleComplete() {
    return std::ranges::all_of(m_pool->getElementList(EleFence), [](const BlockBase* fence) {
        return fence->isMatchStateNone() && fence->isMatchRecoverStateNone();
    });
}

void ItemFenceControl::tryMatchItemFence(const MatchInfoDef& hit, int column, int row,
                                         const CoordinateInt& side) {
    if (!m_pool->getFenceMatchEnable()) return;
    ItemFence* fence = m_pool->getItemFence(column, row, side);
    // Taking the level comes last in this chain, so a fence that is busy or has no level left is
    // turned away unchanged, and no message is posted for it.
    if (!fence || !fence->isMatchStateNone() || !fence->isMatchRecoverStateNone() ||
        fence->getItemLevel() <= 0 || !fence->itemMatchDecreaseLevel(1, nullptr))
        return;
    MsgItemMatch msg;
    msg.item = fence;
    msg.matchType = hit.matchType;
    MsgDispatch::getInstance()->postMsg(msg);
}

void ItemFenceControl::tryMatchItemFence(const MatchInfoDef& hit, int column, int row,
                                         const std::vector<CoordinateInt>& sides) {
    // The cell is tested once here for the whole list; the overload for a single side doesn't ask
    // isMatchValidAtColumnRow itself.
    if (!m_pool->getFenceMatchEnable() || !m_pool->isMatchValidAtColumnRow(column, row)) return;
    for (const CoordinateInt& side : sides)
        tryMatchItemFence(hit, column, row, side);
}
