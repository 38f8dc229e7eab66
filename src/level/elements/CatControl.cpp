/*
 * Brings hidden cats back once their hiding time is over. A cat moves to a random free nest beside
 * it, reappears in its own nest when there is none, or is rewarded and deleted when its own nest
 * is gone too. Each reappearance locks the nest and enters it in m_appearingNests, whose timer
 * gives the lock back; the board counts as busy until then.
 */
#include "level/elements/CatControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

ItemCatNest* nestAt(const MatchDataPool* pool, const CoordinateInt& cell) {
    return static_cast<ItemCatNest*>(pool->getItems(cell.column, cell.row)->getFixedTypeItem(EleCatNest));
}

} // namespace

// Finished nests are unlocked first, so a nest locked in this update starts its countdown in the
// next one.
void CatControl::update(float dt) {
    handleCatAppearComplete(dt);
    handleCatAppearAgain(dt);
}

// A cat that hides out of play stays hidden until the window or the curtain moves, which only happens
// at rest: it must not keep the board busy.
bool CatControl::handleComplete() {
    return m_appearingNests.isEmpty() &&
           std::ranges::none_of(m_pool->getElementList(EleCat), [this](const BlockBase* cat) {
               return static_cast<const ItemCat*>(cat)->getIsHide() &&
                      m_pool->isCellInPlay(cat->getColumn(), cat->getRow());
           });
}

// Gives back the single lock that appear took; the two must stay paired.
void CatControl::handleCatAppearComplete(float dt) {
    m_appearingNests.update(dt, [](BlockBase* nest) { nest->decreaseBeMatchLock(); });
}

void CatControl::handleCatAppearAgain(float dt) {
    // findNewNest may delete the cat, so the walk has to stand the loss of the current entry.
    eachRemovable(m_pool->getElementList(EleCat), [&](BlockBase* block) {
        auto* cat = static_cast<ItemCat*>(block);
        if (!cat->getIsHide()) return;
        // The time runs down even out of play, but the search waits for the cell to be in play.
        // The update that uses up the time doesn't search yet.
        if (cat->getHideRemainTime() > 0)
            cat->decreaseHideRemainTime(dt);
        else if (m_pool->isCellInPlay(cat->getColumn(), cat->getRow()))
            findNewNest(cat);
    });
}

void CatControl::findNewNest(ItemCat* cat) {
    std::vector<ItemCatNest*> nests;
    getEmptyCatNestRoundFixedCat(cat->getColumn(), cat->getRow(), nests);
    if (nests.empty()) {
        ItemCatNest* own = nestAt(m_pool, cat->getCell());
        if (!own || own->getItemLevel() < 1) { // caught
            rewardItem(cat);
            m_pool->deleteItem(cat);
        } else if (own->isMatchRecoverStateNone()) {
            appear(cat, own);
        }
        return;
    }
    // Busy nests and strike targets are passed over only here, not when the list is built. If both
    // of two nests are busy, the cat waits for a later update instead of being caught.
    const int chosen = randomCyclicScan(static_cast<int>(nests.size()), [&](int index) {
        const ItemCatNest* nest = nests[static_cast<size_t>(index)];
        return nest->isMatchRecoverStateNone() &&
               !m_pool->getExistStateAtColumnRow(nest->getColumn(), nest->getRow(), StateStrikeTarget);
    });
    if (chosen < 0) return;
    ItemCatNest* nest = nests[static_cast<size_t>(chosen)];
    // The old cell is looked up through the cat's own position, so the cat is taken out before it
    // is placed anew.
    m_pool->getItems(cat->getColumn(), cat->getRow())->removeItem(cat);
    m_pool->addItemAtColumnRow(cat, nest->getColumn(), nest->getRow());
    appear(cat, nest);
}

void CatControl::getEmptyCatNestRoundFixedCat(int column, int row, std::vector<ItemCatNest*>& nests) {
    for (const CoordinateInt& step : RoundDirectionList) {
        const CoordinateInt cell = CoordinateInt{column, row} + step;
        // A nest whose cell holds another cat counts as taken, even while that cat is hidden.
        if (!m_pool->isCellInPlay(cell.column, cell.row) ||
            m_pool->getItems(cell.column, cell.row)->isHaveFixedItem(EleCat))
            continue;
        ItemCatNest* nest = nestAt(m_pool, cell);
        if (nest && nest->getItemLevel() > 0) nests.push_back(nest);
    }
}

// Until the cat has settled in, its nest can't be hit.
void CatControl::appear(ItemCat* cat, ItemCatNest* nest) {
    cat->cancleHide();
    nest->setExistCat(true);
    nest->increaseBeMatchLock();
    m_appearingNests.add(nest, Cof_Time_CatAppear);
    MsgCatAppear msg;
    msg.cat = cat;
    msg.nest = nest;
    MsgDispatch::getInstance()->postMsg(msg);
}
