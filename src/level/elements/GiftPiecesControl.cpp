/*
 * Opens struck gifts: each is deleted from the board, an entry is drawn from the weighted table
 * m_pool->giftRandomElements, and its element is created in the freed cell. The gifts arrive
 * through m_pool->giftPieces, which is emptied in one go, and m_wait then keeps the control busy
 * for the match time. Every opened gift posts its own message with the blocks it created. The same
 * table also supplies the effect of pieces that are created beneath an item.
 */
#include "level/elements/GiftPiecesControl.h"

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <utility>

namespace {

using GiftEntry = MatchDataPool::RandomElement;

// The entry of a weighted list that a draw from 0 on falls on, or null.
template <class Accept>
const GiftEntry* drawnEntry(const std::vector<GiftEntry>& entries, int drawn, Accept accept) {
    // With weights 5, 3 and 2, a draw of 6 passes the first entry, leaving 1, and falls on the
    // second. Entries that are not accepted use up none of the draw.
    for (const GiftEntry& entry : entries) {
        if (!accept(entry)) continue;
        if (drawn < entry.weight) return &entry;
        drawn -= entry.weight;
    }
    return nullptr;
}

// Must be given the same `accept` as the drawnEntry call that follows; otherwise the draw could
// run past the last entry or never reach some of them.
template <class Accept>
int weightOf(const std::vector<GiftEntry>& entries, Accept accept) {
    int sum = 0;
    for (const GiftEntry& entry : entries)
        if (accept(entry)) sum += entry.weight;
    return sum;
}

bool anyEntry(const GiftEntry&) {
    return true;
}

} // namespace

void GiftPiecesControl::update(float dt) {
    m_wait.update(dt);
    handleGiftPiecesRandomCreate();
}

bool GiftPiecesControl::handleComplete() {
    return m_pool->giftPieces.empty() && m_wait.isIdle();
}

// A struck gift is off the board in the next frame, so all of them are opened at once.
void GiftPiecesControl::handleGiftPiecesRandomCreate() {
    if (m_pool->giftPieces.empty()) return;
    const int weight = weightOf(m_pool->giftRandomElements, anyEntry);
    // The pool's list is empty before the first gift is opened, so a gift struck meanwhile lands
    // in the fresh list and waits for the next update.
    for (Pieces* gift : std::exchange(m_pool->giftPieces, {})) {
        if (!gift) continue;
        // Copied first, because the gift is not to be touched after deletePieces.
        const CoordinateInt cell = gift->getCell();
        m_pool->deletePieces(gift);
        const int drawn = MatchDataPool::RandomInt(0, weight - 1); // also without a gift to give
        if (weight <= 0) continue;
        if (const GiftEntry* entry = drawnEntry(m_pool->giftRandomElements, drawn, anyEntry))
            open(cell, entry->element, entry->value);
    }
    m_wait.set(Cof_PiecesMatchNeedTime);
}

void GiftPiecesControl::open(const CoordinateInt& cell, MyElement element, int value) {
    std::vector<BlockBase*> created;
    const auto addPieces = [&](PiecesType kind, PiecesEffectType effect, int level) {
        Pieces* piece = m_pool->createPiecesAtColumnRow(cell.column, cell.row, kind, effect, level);
        created.push_back(piece);
        return piece;
    };
    // With whatever special the gifts of this level bring.
    const auto addCoveredPieces = [&] {
        // The colour has its own statement because the order of two draws within one argument list
        // is unspecified, and a different order would give other results from the same random
        // stream.
        const PiecesType color = m_pool->randomGetPiecesType(true);
        addPieces(color, randomEffectTypeUnderEle(), 1);
    };
    const auto addItem = [&](MyElement kind, int level, int option = 0) {
        // What already holds the layer stays.
        const ItemOrderEnum layer = itemKindOfElement(kind).order;
        // For ItemOrderList no such check is made. For any other layer that is occupied, nothing
        // is created or reported.
        if (layer != ItemOrderList &&
            m_pool->getItems(cell.column, cell.row)->isHaveFixedOrderTypeItem(layer))
            return;
        BlockBase* item =
            m_pool->createElementAtColumnRow(cell.column, cell.row, kind, level, option, 0, 0, 0);
        if (item) created.push_back(item);
    };

    switch (element) {
    case EleHorizontal:
    case EleVertical:
    case EleBomb:
    case EleColor:
    case EleFish:
        addPieces(m_pool->randomGetPiecesType(true), getEffectTypeWithEleType(element), 1)
            ->piecesIntoCombining();
        break;
    // Built like the specials above, but it does not go into combining.
    case EleChameleon:
        addPieces(m_pool->randomGetPiecesType(true), getEffectTypeWithEleType(element), 1);
        break;
    case EleVine:
    case EleFly:
    case EleIceBrick:
    case EleIceBox:
        // The piece comes before its cover, so it also stands first in the message.
        addCoveredPieces();
        addItem(element, value);
        break;
    case EleLollipop:
        addPieces(PiecesLollipop, EffectNone, 1);
        break;
    case EleWalnut:
        addPieces(PiecesWalnut, EffectNone, value);
        break;
    case EleCoin:
        addPieces(PiecesCoin, EffectNone, 1);
        break;
    case EleColourStone:
        addItem(element, value, m_pool->randomGetPiecesType(true));
        break;
    case EleChocolate:
        addItem(element, value);
        m_pool->setCreateChocolateNum(m_pool->getCreateChocolateNum() + 1);
        raiseChocolateTarget();
        break;
    case EleWhiteChoc:
        addItem(element, value);
        m_pool->setCreateWhiteChocNum(m_pool->getCreateWhiteChocNum() + 1);
        raiseChocolateTarget();
        break;
    case EleMarshmallowLump:
        addItem(element, 1);
        m_pool->setCreateMarshmallowNum(m_pool->getCreateMarshmallowNum() + 1);
        // Here the value is not a level: the lump is created at level 1 either way, and 2 adds a
        // piece under a net.
        if (value == 2) {
            addCoveredPieces();
            addItem(EleMarshmallowNet, 1);
        }
        break;
    default:
        addItem(element, value);
    }

    MsgGiftPiecesMatch msg;
    // Points to a local vector that is gone when open() returns; a receiver that needs the blocks
    // for longer must copy them.
    msg.blocks = &created;
    MsgDispatch::getInstance()->postMsg(msg);
}

// Where all chocolate must go, this one must too.
void GiftPiecesControl::raiseChocolateTarget() {
    // Both chocolate kinds raise the same target by one, so the mission grows along with what the
    // gift added.
    if (!m_pool->getNeedRemoveAllChocolate()) return;
    GameDirector::getInstance()->addMissionTargetNum(MissionChocolate, 1);
    MsgMissionUpdate msg;
    MsgDispatch::getInstance()->postMsg(msg);
}

PiecesEffectType GiftPiecesControl::randomEffectTypeUnderEle() {
    const auto isSpecial = [this](const GiftEntry& entry) {
        return entry.element != EleChameleon && getEffectTypeWithEleType(entry.element) != EffectNone;
    };
    // Only the special entries count here. With horizontal 2, coin 5 and fish 1 the sum is 3, and
    // a draw of 2 gives the fish effect. A table without specials gives EffectNone and makes no
    // draw.
    const int weight = weightOf(m_pool->giftRandomElements, isSpecial);
    if (weight <= 0) return EffectNone;
    const GiftEntry* entry =
        drawnEntry(m_pool->giftRandomElements, MatchDataPool::RandomInt(0, weight - 1), isSpecial);
    return entry ? getEffectTypeWithEleType(entry->element) : EffectNone;
}

// EffectNone also means "not special" to randomEffectTypeUnderEle, so an element added here joins
// that draw as well unless it is excluded there.
PiecesEffectType GiftPiecesControl::getEffectTypeWithEleType(MyElement element) const {
    switch (element) {
    case EleHorizontal:
        return EffectHorizontal;
    case EleVertical:
        return EffectVertical;
    case EleBomb:
        return EffectBomb;
    case EleColor:
        return EffectColor;
    case EleChameleon:
        return EffectChameleon;
    case EleFish:
        return EffectFish;
    default:
        return EffectNone;
    }
}
