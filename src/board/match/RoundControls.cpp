/*
 * Carries a match or an effect over to the cells beside it, and applies delayed changes to cell
 * counters. The chain and the effect control both gather their targets first, each cell once, and
 * only then strike them one by one. A strike asks the cover on top first, then the item below it,
 * then the piece, and hands what takes the hit to MatchControl. A null result means that nothing
 * there answered, while a returned block may also be a cover that only stopped the hit.
 */
#include "board/match/RoundControls.h"

#include "board/config/Tuning.h"
#include "board/items/ItemBase.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>

namespace {

// Takes the list by plain reference, so that a search in a mutable list gives an iterator through
// which the found record can be overwritten. The effect control relies on this.
template <class List>
auto findCell(List& list, const CoordinateInt& cell) {
    return std::ranges::find_if(
        list, [&](const auto& record) { return record.column == cell.column && record.row == cell.row; });
}

// Covers that let a hit from beside through to what lies under them.
bool isOpenToRounds(const ItemBase* cover) {
    // With any other cover that refuses the hit, the strike ends at the cover.
    const MyElement element = cover->getElementType();
    return element == EleVine || element == EleMarshmallowNet || element == EleIceBox;
}

// An item is hit through what lies over it.
BlockBase* hitItem(ItemBase* item, ItemBase* cover, const MatchInfoDef& info) {
    // One hit takes off one layer: with a cover present the item below is left alone, and the
    // cover is what the caller gets back.
    ItemBase* target = cover ? cover : item;
    MatchControl::getInstance()->itemIntoMatchStart(target, info);
    return target;
}

void postFlyRoundHit(const ItemBase* fly) {
    // The message gets the address of this local, so a receiver has to read the id during the post
    // and must not keep the pointer.
    ObjectId id = fly->getObjUUID();
    MsgBase msg(MsgTypeFlyRoundHit, &id);
    MsgDispatch::getInstance()->postMsg(msg);
}

} // namespace

void EliminateChainRoundControl::handleChainRoundEliminate(const std::vector<CreateRoundMatch>& created) {
    std::vector<HandleRoundMatch> targets;
    getHandleRoundMatchWithCreate(created, targets);
    // One id is drawn for the whole call, so all hits that follow from these matches carry the
    // same EliminateMatchID.
    const ObjectId id = MatchUUIDCreator::getInstance()->getUUID();
    for (const HandleRoundMatch& target : targets)
        fixedPosHappenChainRoundEliminate(target, id);
}

// Cells that matched themselves are left out, and so are cells already in the list, which is not
// emptied first. The first record to reach a cell therefore sets its colour: if records of two
// colours both have (3,3) as neighbour, the earlier one wins.
void EliminateChainRoundControl::getHandleRoundMatchWithCreate(const std::vector<CreateRoundMatch>& created,
                                                               std::vector<HandleRoundMatch>& out) const {
    std::vector<CoordinateInt> neighbours;
    for (const CreateRoundMatch& record : created) {
        neighbours.clear();
        pool->getSingleRoundPos({record.column, record.row}, neighbours, pool->getExistFenceThisRound());
        for (const CoordinateInt& cell : neighbours)
            if (!checkRoundMatchContainPos(created, cell) && !checkRoundMatchContainPos(out, cell))
                out.push_back({.column = cell.column, .row = cell.row, .piecesType = record.piecesType});
    }
}

bool EliminateChainRoundControl::checkRoundMatchContainPos(const std::vector<CreateRoundMatch>& list,
                                                           const CoordinateInt& cell) {
    return findCell(list, cell) != list.end();
}

bool EliminateChainRoundControl::checkRoundMatchContainPos(const std::vector<HandleRoundMatch>& list,
                                                           const CoordinateInt& cell) {
    return findCell(list, cell) != list.end();
}

// A piece in the middle of a swap is passed over even if its kind qualifies.
bool EliminateChainRoundControl::isPiecesByChainRoundEliminate(const Pieces* piece) {
    const PiecesType kind = piece->getPiecesType();
    return (kind == PiecesLollipop || kind == PiecesBrittle || kind == PiecesCoin) &&
           !piece->getBeInSwapping();
}

BlockBase* EliminateChainRoundControl::fixedPosHappenChainRoundEliminate(const HandleRoundMatch& target,
                                                                         ObjectId id) {
    // The names bind by position, so they depend on the order of the fields in HandleRoundMatch.
    // The gathering step above leaves matchType at the record's default.
    const auto [column, row, matchType, color] = target;
    if (!pool->isCellInPlay(column, row)) return nullptr;
    MatchInfoDef info;
    info.matchType = matchType;
    info.EliminateMatchID = id;

    const MatchItem* stack = pool->getItems(column, row);
    ItemBase* top = stack->getTopOrderItem();
    if (top) {
        // A cover is asked with no colour and info names none, so the colour of the match plays no
        // part here.
        if (top->itemNeedPiecesRoundMatch(PiecesColourless)) return hitItem(top, nullptr, info);
        if (!isOpenToRounds(top)) {
            // A fly that refuses the hit is still reported, and still ends the strike.
            if (top->getElementType() == EleFly) postFlyRoundHit(top);
            return top;
        }
    }
    if (ItemBase* item = stack->getPiecesOrderItem()) {
        // The item under the cover is asked with the colour of the match. If it refuses, the
        // strike ends and the piece is not looked at.
        if (!item->itemNeedPiecesRoundMatch(color)) return nullptr;
        info.sourcePiecesType = color;
        return hitItem(item, top, info);
    }
    Pieces* piece = pool->getPiecesWithPos(column, row);
    if (!piece || !isPiecesByChainRoundEliminate(piece)) return nullptr;
    // The piece decides whether there is a hit, but an open cover over it takes that hit in its
    // place.
    if (top) return hitItem(top, nullptr, info);
    MatchControl::getInstance()->tryMakePiecesMatch(piece, info);
    return piece;
}

// Consumes the records: they are cleared at the end, so the next call handles only what was added
// since.
void EliminateEffectRoundControl::handleEffectRoundEliminate(std::vector<EffectRoundRecord>& records) {
    if (records.empty()) return;
    const MatchControl* control = MatchControl::getInstance();
    const bool checkFence = pool->getExistFenceThisRound();
    std::vector<EffectRoundRecord> targets;
    std::vector<CoordinateInt> neighbours;
    for (const EffectRoundRecord& record : records) {
        const CoordinateInt origin{record.column, record.row};
        neighbours.clear();
        // A line record looks only across its own direction; the other types look all around.
        if (record.matchType == MatchTypeVertical)
            pool->getSingleLeftRightPos(origin, neighbours, checkFence);
        else if (record.matchType == MatchTypeHorizontal)
            pool->getSingleTopDownPos(origin, neighbours, checkFence);
        else
            pool->getSingleRoundPos(origin, neighbours, checkFence);

        for (const CoordinateInt& cell : neighbours) {
            if (!pool->isExistTileMatchZone(cell.column, cell.row) ||
                !pool->isMatchValidAtColumnRow(cell.column, cell.row) ||
                control->getCBMatchTagExist(cell.column, cell.row, CBMatchTagEffect))
                continue;
            const EffectRoundRecord target{cell.column, cell.row, record.matchType, record.piecesType};
            // The first record to reach a cell stays, unless a later one is a colour match. With
            // Vertical, then Color, then Horizontal on one cell, the Color record and its
            // piecesType remain.
            const auto known = findCell(targets, cell);
            if (known == targets.end())
                targets.push_back(target);
            else if (record.matchType == MatchTypeColor)
                *known = target;
        }
    }
    // With the setting off, each target counts as MatchTypeSingle but keeps its colour.
    for (const auto& [column, row, type, color] : targets)
        fixedPosHappenEffectRoundEliminate(column, row,
                                           Cof_EnhanceColourEffectRoundMatch ? type : MatchTypeSingle, color);
    records.clear();
}

BlockBase* EliminateEffectRoundControl::fixedPosHappenEffectRoundEliminate(int column, int row,
                                                                           MatchTypeEnum type,
                                                                           PiecesType color) {
    if (!pool->isCellInPlay(column, row)) return nullptr;
    MatchInfoDef info;
    // The type passed in serves only to ask the blocks; what is struck is told
    // MatchTypeEffectRound.
    info.matchType = MatchTypeEffectRound;
    info.sourcePiecesType = color;

    const MatchItem* stack = pool->getItems(column, row);
    ItemBase* top = stack->getTopOrderItem();
    if (top) {
        if (top->itemNeedEffectRoundMatch(type, color)) return hitItem(top, nullptr, info);
        if (!isOpenToRounds(top)) return top;
    }
    if (ItemBase* item = stack->getPiecesOrderItem())
        return item->itemNeedEffectRoundMatch(type, color) ? hitItem(item, top, info) : nullptr;
    Pieces* piece = pool->getPiecesWithPos(column, row);
    if (!piece || !piece->needEffectRoundMatch(type)) return nullptr;
    MatchControl::getInstance()->tryMakePiecesMatch(piece, info);
    return piece;
}

void MatchShockControl::checkLineMatchShock(int, int, int, int, MatchShockTypeEnum) {}

// Only queues the change. Even a delay of 0 waits for the next update.
void TaskControl::addTaskChangeState(float delayTime, int column, int row, ChessBoardStateEnum stateType,
                                     bool isDecrease) {
    tasks.push_back({delayTime, column, row, stateType, isDecrease});
}

void TaskControl::update(float dt) {
    for (Task& task : tasks) {
        task.delayTime -= dt;
        if (task.delayTime > 0) continue;
        if (task.isDecrease)
            m_pool->decreaseStateAtColumnRow(task.column, task.row, task.stateType, 1);
        else
            m_pool->increaseStateAtColumnRow(task.column, task.row, task.stateType, 1);
    }
    std::erase_if(tasks, [](const Task& task) { return task.delayTime <= 0; });
}
