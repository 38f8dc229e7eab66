/*
 * Plays the queued hits of each egg one by one and lets ready eggs turn plain pieces yellow. Every
 * update ages the hatched pieces and the egg states; it hatches eggs itself only when
 * Cof_EggBroodImmediately is set, otherwise that is left to whoever calls checkEggBrood. Hatched
 * pieces stay reserved in m_broodPieces until their time is up.
 */
#include "level/elements/EggControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

constexpr int WholeEgg = 3;               // levels of an egg without a crack
constexpr float HoldAfterRelease = 0.01f; // less than a frame

} // namespace

void EggControl::update(float dt) {
    m_broodHoldTime.update(dt);
    updateBroodPieces(dt);
    updateEggStatus(dt);
    if (Cof_EggBroodImmediately) checkEggBrood();
}

// A queued hit counts as work even while the egg is idle, because an egg spends one update idle
// between two shown cracks.
bool EggControl::handleComplete() {
    return m_broodPieces.isEmpty() && m_broodHoldTime.isIdle() &&
           std::ranges::all_of(m_pool->getElementList(EleEgg), [](const BlockBase* block) {
               const auto* egg = static_cast<const ItemEgg*>(block);
               return egg->getEggState() == EleEggIdle && egg->hitQueue.empty();
           });
}

void EggControl::updateBroodPieces(float dt) {
    if (m_broodPieces.isEmpty()) return;
    m_broodHoldTime.set(HoldAfterRelease);
    m_broodPieces.update(dt, releasePiece);
}

// Shows the queued cracks of each egg one after another.
void EggControl::updateEggStatus(float dt) {
    for (BlockBase* block : m_pool->getElementList(EleEgg)) {
        auto* egg = static_cast<ItemEgg*>(block);
        // Ending one crack and starting the next are separate branches, so the next hit is taken
        // from the queue an update later at the earliest.
        if (egg->getEggState() == EleEggShowHit) {
            if (!egg->decreaseCDTime(dt)) egg->setEggState(EleEggIdle);
        } else if (!egg->hitQueue.empty()) {
            const auto [level, seconds] = egg->hitQueue.front();
            egg->hitQueue.pop_front();
            MsgItemEggMatch msg;
            msg.egg = egg;
            msg.level = level;
            MsgDispatch::getInstance()->postMsg(msg);
            egg->setEggState(EleEggShowHit);
            egg->setCutDownTime(seconds);
        }
    }
}

void EggControl::findPiecesForEggBrood(std::vector<Pieces*>& out) {
    for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
        for (int row = MZ_StartRow; row <= MZ_EndRow; ++row) {
            Pieces* piece = m_pool->getPiecesWithPosInMatchZone(column, row);
            // Yellow pieces are left out since a hatch would not change them, and since yellow is
            // the mark for "already taken" in pickForBrood.
            if (isPiecesFree(m_pool, piece) && piece->isBaseColorTypePieces() && piece->isEffectNone() &&
                piece->getPiecesType() != PiecesYellow)
                out.push_back(piece);
        }
}

bool EggControl::checkEggBrood() {
    std::vector<Pieces*> candidates;
    bool hatched = false;
    for (BlockBase* block : m_pool->getElementList(EleEgg)) {
        auto* egg = static_cast<ItemEgg*>(block);
        if (!egg->isBroodEnable()) continue;
        if (!hatched) findPiecesForEggBrood(candidates);
        hatched = true;

        MsgItemEggBrood msg;
        msg.egg = egg;
        // All eggs of one call share the candidates, and the list does not shrink. With 4
        // candidates and 3 pieces per egg, the first egg gets 3, the second gets 1 and two null
        // picks. An egg that gets none still hatches and is reset.
        for (int i = 0; i < m_pool->getEggCreateNum() && !candidates.empty(); ++i)
            if (Pieces* piece = pickForBrood(candidates)) msg.pieces.push_back(piece);
        egg->setNeedBrood(false);
        egg->setItemLevel(WholeEgg);
        MsgDispatch::getInstance()->postMsg(msg);
    }
    return hatched;
}

// Draws a piece and turns it yellow, which also keeps the next draw from taking it again.
Pieces* EggControl::pickForBrood(const std::vector<Pieces*>& candidates) {
    const int picked = randomCyclicScan(static_cast<int>(candidates.size()), [&](int index) {
        return candidates[static_cast<size_t>(index)]->getPiecesType() != PiecesYellow;
    });
    // Every candidate has already been turned yellow during this call.
    if (picked < 0) return nullptr;
    Pieces* piece = candidates[static_cast<size_t>(picked)];
    piece->setPiecesType(PiecesYellow);
    reservePiece(piece);
    // At rest the driver waits for the chicks itself.
    m_broodPieces.add(piece, Cof_EggBroodImmediately ? Cof_EggBroodWaitTime : 0);
    return piece;
}
