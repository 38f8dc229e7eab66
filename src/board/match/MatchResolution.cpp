/*
 * Resolves the chains of a frame and carries out hits on single cells. A chain may turn one piece
 * into a special; it hits its own cells and then its neighbours. A hit goes to the cover, or to
 * the piece and the item below, and starts a timed match state, which the update functions count
 * down until the block is deleted. Specials that are hit wait in effectPiecesMatchRecord until
 * handleEffectPiecesMatchRecord fires them. The match bonus and firstMatchWave carry over from one
 * call to the next.
 */
#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/match/RoundControls.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/MissionControl.h"
#include "level/ScoreControl.h"

#include <algorithm>
#include <array>

// What becomes of the chains of a frame, and the start of every match: all hits on a cell are funnelled into
// tryMakePiecesMatch or itemIntoMatchStart.

namespace {

constexpr int WholeItem = 999; // more levels than any item has

// Relies on the shape that detection left in the chain; the size counts just for plain runs. A row
// of 3 gives nothing, a row of 4 a vertical special and a row of 5 a colour one.
PiecesEffectType specialOfChain(const MatchChain& chain) {
    const size_t size = chain.getPiecesList().size();
    switch (chain.getChainType()) {
    case ChainSquare:
        return EffectFish;
    case ChainHorizontal:
        return size >= 5 ? EffectColor : size == 4 ? EffectVertical : EffectNone;
    case ChainVertical:
        return size >= 5 ? EffectColor : size == 4 ? EffectHorizontal : EffectNone;
    case ChainCross:
        return EffectBomb;
    case ChainFive:
        return EffectColor;
    default:
        return EffectNone;
    }
}

// The piece that becomes the chain's special: a swapped one, else one that has just moved, else any.
Pieces* chooseCarrier(const MatchChain& chain) {
    const std::vector<Pieces*>& pieces = chain.getPiecesList();
    // The mark is the outer loop, so a swapped piece wins over a moved one wherever they stand in
    // the list.
    for (const auto isMarked : {&Pieces::getCombineFirst, &Pieces::getMovedOverJust})
        for (Pieces* piece : pieces)
            if ((piece->*isMarked)() && piece->couldBeCombine()) return piece;
    // Starts at a random piece and goes round once, past those that cannot be combined. With 4
    // pieces and start 2 the order is 2, 3, 0, 1. If none can carry the special, the answer is
    // null.
    const auto start = static_cast<size_t>(MatchDataPool::RandomInt(0, static_cast<int>(pieces.size()) - 1));
    for (size_t i = 0; i < pieces.size(); ++i)
        if (Pieces* piece = pieces[(start + i) % pieces.size()]; piece->couldBeCombine()) return piece;
    return nullptr;
}

// Strikes that also reach the cells beside the piece.
bool causesEffectRound(const Pieces* piece, const MatchInfoDef& info) {
    if (piece->getPiecesType() >= PiecesLollipop || piece->getPiecesEffectType() == EffectFish ||
        piece->getPiecesEffectType() == EffectBomb)
        return false;
    // Hits of the two round types are not listed, or a hit on a neighbour would spread on from
    // cell to cell.
    switch (info.matchType) {
    case MatchTypeHorizontal:
    case MatchTypeVertical:
    case MatchTypeFish:
    case MatchTypeFishRound:
    case MatchTypeBomb:
    case MatchTypeColor:
    case MatchTypeBombWithBomb:
    case MatchTypeBalloon:
    case MatchTypeMagicStone:
    case MatchTypeMagicBox:
        return true;
    default:
        return info.matchWay == MatchWayHammer;
    }
}

// The part of a two-by-two item that stands for the whole block. Jelly cakes are hit part by part.
ItemBase* answeringPart(ItemBase* item) {
    if (!item->getIsMultiLinkItem() || item->getItemType() == ItemTypeJellyCake) return item;
    ItemMultiLink* reality = static_cast<ItemMultiLink*>(item)->getRealityObject();
    return reality ? reality : item;
}

// The owning part of a block that lies across the edge of the window with that part outside, where no
// update reaches it. Only the block's first part inside answers, so that it is counted down once.
ItemBase* realityBeyondWindow(const MatchDataPool& pool, const ItemBase* item) {
    if (!item->getIsMultiLinkItem()) return nullptr;
    const auto& parts = static_cast<const ItemMultiLink*>(item)->getAllObject();
    // The first part in the list counts as the owner. With parts 0 and 1 outside and 2 and 3
    // inside, the call for part 2 gives part 0 and the call for part 3 gives null.
    const auto first = std::ranges::find_if(parts, [&](const ItemMultiLink* part) {
        return pool.isMatchZoneColumnRow(part->getColumn(), part->getRow(), true);
    });
    return first != parts.begin() && first != parts.end() && *first == item ? parts.front() : nullptr;
}

// True in the frame in which the match ends; what is over is dealt with in the next one.
bool countDownMatch(BlockBase* block, float dt) {
    if (block->getMatchRecoverState() == MatchRecovering) {
        block->setMatchRecoverTime(block->getMatchRecoverTime() - dt);
        if (block->getMatchRecoverTime() <= 0) block->setMatchRecoverState(MatchRecoverNone);
    }
    if (block->getMatchState() != MatchStateMatching) return false;
    block->setMatchProcessTime(block->getMatchProcessTime() - dt);
    // With 0.25 left and frames of 0.125, the first frame answers false; the second reaches 0,
    // sets the state to over and answers true.
    if (block->getMatchProcessTime() > 0) return false;
    block->setMatchState(MatchStateOver);
    return true;
}

} // namespace

void MatchControl::handleNormalMatches() {
    const MatchChainList chains = checkEnableMatchChain();
    processMatchChains(chains);
    processBalloonBombInMatchChains(chains);
    if (MsgDispatch* dispatch = MsgDispatch::getInstance(); dispatch->isMsgWanted(MsgTypePiecesNormalMatch)) {
        MsgPiecesNormalMatch msg; // in every frame, also without a match
        // The message gets bare pointers. The list owns the chains and goes when this function
        // returns, so a receiver must not keep them.
        for (const auto& chain : chains)
            msg.chains.push_back(chain.get());
        dispatch->postMsg(msg);
    }
    for (const auto& chain : chains)
        chain->clearPiecesStatus();
}

void MatchControl::processMatchChains(const MatchChainList& chains) {
    // Tested before the loop, because resolveChain raises the bonus: inside it, the second chain
    // of a first wave would already count as a later wave.
    if (getMatchBonus() != 0) firstMatchWave = false;
    for (const auto& chain : chains)
        resolveChain(chain.get());
}

void MatchControl::resolveChain(MatchChain* chain) {
    GameDirector* director = GameDirector::getInstance();
    // The jam step reads these positions, so they have to be recorded before it.
    chain->recordPiecesPos();
    handleNormalMatchCreateJam(chain->getPiecesPosList());

    const PiecesEffectType effect = specialOfChain(*chain);
    Pieces* carrier = effect == EffectNone ? nullptr : chooseCarrier(*chain);
    if (carrier) {
        carrier->piecesIntoCombining();
        carrier->setBeInCombining(true); // also without the process: it must outlive the hit on its chain
        chain->setCreateEffectType(effect);
        chain->setCombineEffectPieces(carrier);
    }
    // Raised before it is stored: from 0, the first chain gets 1 and the next one 2.
    setMatchBonus(getMatchBonus() + 1);
    chain->setMatchBouns(getMatchBonus());

    std::vector<ItemBase*> items;
    std::vector<CreateRoundMatch> rounds;
    hitChain(*chain, items, rounds);
    director->getMissionControl()->completeNormalPiecesCollectMissionWithChain(chain);
    director->completeMatchCollectPiecesWithChain(chain);
    // The carrier turns special after its chain was hit and collected, so those steps still meet
    // the plain piece. With Cof_NeedCombineProcess set it stays in combining until
    // updatePiecesCombineState ends that; otherwise it is free at once.
    if (carrier) {
        carrier->setBeInCombining(Cof_NeedCombineProcess);
        carrier->changePiecesEffect(effect);
        increaseCombineStatistic(effect, 1);
        if (getIntoFinalMatching()) piecesIntoAutoMatch(carrier);
    }
    director->getScoreControl()->normalMatchGetScore(getMatchBonus(), chain, items);
    chainRoundControl->handleChainRoundEliminate(rounds);
}

// Where a cover took the hit, the piece stays and its neighbours feel nothing.
void MatchControl::hitChain(const MatchChain& chain, std::vector<ItemBase*>& items,
                            std::vector<CreateRoundMatch>& rounds) {
    MatchInfoDef info;
    info.matchType = MatchTypeNormal;
    for (Pieces* piece : chain.getPiecesList()) {
        ItemBase* item = tryMakePiecesMatch(piece, info);
        if (item) items.push_back(item);
        // The item below a piece can come back from the hit too, so the order has to be checked:
        // one on top means that the piece was spared.
        if (item && item->getOrderType() == ItemOrderTop)
            piece->setChainMatchBeResist(true);
        else
            rounds.push_back({piece->getColumn(), piece->getRow(), piece->getPiecesType()});
    }
}

ItemBase* MatchControl::tryMakePiecesMatch(Pieces* piece, const MatchInfoDef& info) {
    // A piece that is matching or recovering lets nothing through to the items of its cell either.
    if (!piece || !piece->isMatchRecoverStateNone() || !piece->isMatchStateNone()) return nullptr;
    // The lock keeps effects off, but chains and automatic matches still get through.
    if (piece->isBeEffectMatchLocked() && info.matchType != MatchTypeNormal && info.matchWay != MatchWayAuto)
        return nullptr;

    ItemBase* hit = nullptr;
    const MatchItem* stack = m_pool->getItems(piece->getColumn(), piece->getRow());
    ItemBase* top = stack->getTopOrderItem();
    // A cover whose own match has begun no longer shields. One that is just recovering still does:
    // itemIntoMatchStart refuses the hit, and the piece is spared all the same.
    const bool isCovered = top && top->isMatchStateNone();
    if (isCovered) {
        itemIntoMatchStart(top, info);
        // Set even if the item refused the hit, so the answer does not prove that it lost a level.
        hit = top;
    }
    // An automatic match goes through the cover and strikes the cover, the piece and the item
    // below in one call.
    if (!isCovered || info.matchWay == MatchWayAuto) {
        const PiecesType kind = piece->getPiecesType();
        // A piece in combining does not start its match, but the item below it is still hit.
        if (!piece->getBeInCombining()) {
            piecesIntoMatchStart(piece, info);
            if (kind == PiecesLollipop && info.matchType == MatchTypeChainRound && firstMatchWave &&
                Cof_ObstacleControl == 1)
                m_pool->setHavePiecesObstacleMatched(true);
        }
        ItemBase* bottom = stack->getBottomOrderItem();
        // Obstacles and coins keep the hit from the item below. Otherwise that item is struck as
        // well and replaces a cover as the answer.
        const bool shieldsBottom = piece->isObstaclePieces() || kind == PiecesCoin;
        if (!shieldsBottom && bottom && bottom->isMatchStateNone()) {
            itemIntoMatchStart(bottom, info);
            hit = bottom;
        }
        // Balloons in a chain are left out, since handleNormalMatches has a step of its own for
        // them.
        if (kind == PiecesBalloon && info.matchType != MatchTypeNormal) createBalloonBombMatch(piece, 0);
    }
    // Also reached when a cover took the hit, so the neighbours of a covered piece can feel an
    // effect.
    if (causesEffectRound(piece, info))
        effectRoundRecordList.push_back(
            {piece->getColumn(), piece->getRow(), info.matchType, piece->getPiecesType()});
    return hit;
}

// Has three outcomes: a gift is over at once and goes into giftPieces, an obstacle with levels to
// spare loses one and recovers, and the rest start a timed match. An obstacle of level 3 goes to
// 2, then to 1, and the third hit matches it.
void MatchControl::piecesIntoMatchStart(Pieces* piece, const MatchInfoDef& info) {
    if (!piece->isMatchStateNone() || !piece->isMatchRecoverStateNone()) return;
    if (piece->getPiecesEffectType() == EffectGift) {
        piece->setMatchState(MatchStateOver);
        m_pool->giftPieces.push_back(piece);
    } else if (piece->isObstaclePieces() && piece->getItemLevel() > 1) {
        piece->changePiecesLevel(piece->getItemLevel() - 1);
        piece->setMatchRecoverState(MatchRecovering);
        piece->setMatchRecoverTime(Cof_MatchRecoverTime_Walnut);
    } else {
        const bool isColorWithColor =
            info.matchWay == MatchWaySwap && info.effectSwapType == EffectSwapColorWithColor;
        piece->setMatchState(MatchStateMatching);
        piece->setMatchProcessTime(isColorWithColor ? Cof_ColorWithColorMatchTime : Cof_PiecesMatchNeedTime);
    }
    // Put off, so that a special does not fire inside the hit that set it off. Swapped specials
    // and those waiting in a combination are not recorded.
    if (piece->couldSwapMatchDirectly() && info.matchWay != MatchWaySwap && !piece->getWaitInCombination())
        effectPiecesMatchRecord.push_back(piece);

    GameDirector* director = GameDirector::getInstance();
    director->getScoreControl()->singlePiecesMatchGetScore(info, piece);
    if (info.matchType != MatchTypeNormal) { // a chain reports its pieces together
        // An obstacle that just lost a level has no match state yet and is not collected.
        if (!piece->isMatchStateNone()) {
            director->getMissionControl()->completeNormalPiecesCollectMission(piece, nullptr, info.matchWay);
            director->completeMatchCollectPieces(piece);
        }
        if (info.matchWay != MatchWaySwap && piece->getPiecesEffectType() != EffectColor) {
            MsgPiecesMatch msg;
            msg.pieces = piece;
            msg.matchType = info.matchType;
            msg.matchWay = info.matchWay;
            MsgDispatch::getInstance()->postMsg(msg);
        }
    }
    removeFromAutoMatch(piece);
}

void MatchControl::itemIntoMatchStart(ItemBase* item, const MatchInfoDef& info) {
    if (!item->isMatchStateNone() || !item->isMatchRecoverStateNone() || item->getItemLevel() <= 0 ||
        item->isBeMatchLocked())
        return;
    // An automatic match clears a cover in one go but takes a single level from an item below the
    // piece.
    const bool takesAll = info.matchType == MatchTypeStepToEffect ||
                          (info.matchWay == MatchWayAuto && item->getOrderType() == ItemOrderTop);
    const int oldLevel = item->getItemLevel();
    // The item can turn the hit down itself; then there is no score, mission or message.
    if (!item->itemMatchDecreaseLevel(takesAll ? WholeItem : 1, &info)) return;

    // From here on the owning part stands for the block, so score, mission and message use its
    // cell and level.
    item = answeringPart(item);
    if (item->getItemType() == ItemTypeCatNest) scareCat(static_cast<ItemCatNest*>(item));
    GameDirector* director = GameDirector::getInstance();
    const auto [column, row] = item->getCell();
    // The score counts the levels lost, at least one: from 3 to 1 it is 2. A chain's hit on an ice
    // cake gets none here.
    if (info.matchType != MatchTypeNormal || item->getItemType() != ItemTypeIceCake)
        director->getScoreControl()->itemMatchGetScore(info, item, column, row,
                                                       std::max(1, oldLevel - item->getItemLevel()));
    director->getMissionControl()->completeItemMatchMission(item, column, row);
    MsgItemMatch msg;
    msg.item = item;
    msg.matchType = info.matchType;
    MsgDispatch::getInstance()->postMsg(msg);
    if (item->getItemLevel() == 0 && item->getMatchState() == MatchStateMatching)
        m_pool->removeElementRecord(item);
    noteItemMatched(item);
}

// What other rules of the turn want to know.
void MatchControl::noteItemMatched(ItemBase* item) {
    switch (item->getItemType()) {
    case ItemTypeChocolate:
        return m_pool->setHadChocolateMatched(true);
    case ItemTypeWhiteChoc:
        return m_pool->setHadWhiteChocMatched(true);
    case ItemTypeMarshmallowLump:
    case ItemTypeMarshmallowNet:
        return m_pool->setHadMarshmallowMatched(true);
    case ItemTypeMagicStone:
        return checkMagicStoneShowMagic(static_cast<ItemMagicStone*>(item));
    default:
        return;
    }
}

void MatchControl::scareCat(ItemCatNest* nest) {
    if (!nest->getExistCat()) return;
    // Cleared so that a later hit on the nest does not scare the cat again.
    nest->setExistCat(false);
    const MatchItem* stack = m_pool->getItems(nest->getColumn(), nest->getRow());
    if (auto* cat = static_cast<ItemCat*>(stack->getFixedTypeItem(EleCat))) cat->intoHide();
}

// Answers with the fly even if it refused the hit, and with null if the cell has none.
ItemBase* MatchControl::tryMatchFlyAtColumnRow(int column, int row, const MatchInfoDef& info) {
    ItemBase* fly = m_pool->getItems(column, row)->getFixedTypeItem(EleFly);
    if (fly) itemIntoMatchStart(fly, info);
    return fly;
}

void MatchControl::setPiecesCombieFirst(Pieces* piece) {
    if (!piece) return;
    piece->setCombineFirst(true);
    // The id is kept instead of the pointer, because the piece may be gone when resetCombieFirst
    // looks for it.
    combineFirstPiecesIDs.push_back(piece->getObjUUID());
}

void MatchControl::resetCombieFirst() {
    for (const ObjectId id : combineFirstPiecesIDs)
        if (Pieces* piece = m_pool->getPiecesWithID(id); piece && piece->isMatchStateNone())
            piece->setCombineFirst(false);
    combineFirstPiecesIDs.clear();
}

void MatchControl::increaseCombineStatistic(PiecesEffectType effect, int count) {
    // Indexed by the number of the effect, so the order must follow PiecesEffectType. Both line
    // specials share one statistic, and an effect past the end counts as none.
    constexpr std::array statistics{StatisticNone,     StatisticFishMade, StatisticLineMade,
                                    StatisticLineMade, StatisticBombMade, StatisticColorMade};
    const auto index = static_cast<size_t>(effect);
    GameDirector::getInstance()->getMissionControl()->increaseFixedTypeStatistic(
        index < statistics.size() ? statistics[index] : StatisticNone, count);
}

bool MatchControl::isTreatPiecesNoneWithMatch(const Pieces* piece) {
    return !piece->couldSwapMatchDirectly();
}

// Pieces count on the whole board: a strike follows one that a portal or belt takes out of the window.
void MatchControl::updateElementMatchState(float dt) {
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            if (Pieces* piece = m_pool->getPiecesWithPos(column, row)) updatePiecesMatchState(piece, dt);
            if (!m_pool->isMatchZoneColumnRow(column, row, true)) continue;
            const MatchItem* stack = m_pool->getItems(column, row);
            // Each slot is read after the one before it was updated, since that update may delete
            // an item.
            if (ItemBase* item = stack->getBottomOrderItem()) updateItemMatchState(item, dt);
            if (ItemBase* item = stack->getPiecesOrderItem()) updateItemMatchState(item, dt);
            if (ItemBase* item = stack->getTopOrderItem()) updateItemMatchState(item, dt);
        }
}

void MatchControl::updatePiecesMatchState(Pieces* piece, float dt) {
    // In combining, the timers stand still. The frame in which the match ends stops here too, so
    // the wait before deletion starts one frame later.
    if (piece->getBeInCombining() || countDownMatch(piece, dt)) return;
    if (piece->getMatchState() != MatchStateOver) return;
    piece->setOverToDeleteTime(piece->getOverToDeleteTime() - dt);
    // The piece must not be used after this.
    if (piece->getOverToDeleteTime() <= 0) m_pool->deletePieces(piece);
}

void MatchControl::updateItemMatchState(ItemBase* item, float dt) {
    // The owner outside the window is counted down through the one part that answers for it.
    if (ItemBase* reality = realityBeyondWindow(*m_pool, item)) countDownMatch(reality, dt);
    if (!countDownMatch(item, dt) && item->getMatchState() == MatchStateOver) m_pool->deleteItem(item);
}

void MatchControl::updatePiecesCombineState(float dt) {
    for (int column = S_StartColumn; column <= S_EndColumn; ++column)
        for (int row = S_StartRow; row <= S_EndRow; ++row) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!piece || !piece->getBeInCombining()) continue;
            piece->setCombineRemainTime(piece->getCombineRemainTime() - dt);
            // From now on updatePiecesMatchState counts for the piece again, and a hit can start
            // its match.
            if (piece->getCombineRemainTime() <= 0) piece->setBeInCombining(false);
        }
}

void MatchControl::handleEffectPiecesMatchRecord() {
    // The size is read anew each time, because a strike can hit further specials, which
    // piecesIntoMatchStart appends to this list. They fire in the same call, and growth would
    // break a loop over iterators.
    for (size_t i = 0; i < effectPiecesMatchRecord.size(); ++i)
        if (Pieces* piece = effectPiecesMatchRecord[i]) fireEffect(piece);
    effectPiecesMatchRecord.clear();
}

void MatchControl::fireEffect(Pieces* piece) {
    const auto [column, row] = piece->getCell();
    switch (piece->getPiecesEffectType()) {
    case EffectFish:
        return effectFishPiecesMatch(piece->getPiecesType(), column, row, piece->getObjUUID());
    case EffectVertical:
        effectVerticalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
        return;
    case EffectHorizontal:
        effectHorizontalPiecesMatch(column, row, EffectSwapNone, MatchWayNone);
        return;
    case EffectBomb:
        effectBombPiecesMatch(column, row);
        return;
    case EffectColor: {
        // Without an aim no kind is flagged, but the effect still runs. The flag is set before the
        // strike.
        const PiecesType aim = getColorAimPiecesType(false, false);
        if (aim != PiecesColourless) m_pool->colorAimedFlags[static_cast<size_t>(aim)] = true;
        effectColorPiecesMatch(piece, aim);
        return;
    }
    default:
        return;
    }
}
