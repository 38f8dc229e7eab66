/*
 * Picks the target cells for a magic box's strike and hands them to the match engine. MagicBoxAim
 * fills one target list in stages, from the level's priorities down to nearly any cell, and a
 * later stage adds only what earlier ones left open. The stages share the pool's StateStrikeTarget
 * mark, which take sets on a cell as soon as it is chosen. MagicBoxControl then starts the strike
 * and posts the message with the same list.
 */
#include "level/elements/MagicBoxControl.h"

#include "board/config/Tuning.h"
#include "board/items/Covers.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/elements/ElementTools.h"

#include <algorithm>

namespace {

// Finds the cells of one strike. Each is reserved at once, so that no other strike takes it too.
class MagicBoxAim {
public:
    // A negative number is raised to 0 before the cast; as a size_t it would turn into a huge
    // count and isShort would stay true.
    explicit MagicBoxAim(MatchDataPool* pool)
        : m_pool(pool)
        , m_wanted(static_cast<size_t>(std::max(0, pool->getMagicboxMatchNum()))) {}

    // To be called once per object, since the result is moved out. The order matters: listCells
    // feeds aimAtPieces and aimAnywhere, and aimAtPieces collects the pieces that
    // aimAtFallingPieces draws from.
    std::vector<MagicBoxTarget> choose() {
        aimByPriority();
        if (isShort()) {
            listCells();
            aimAtPieces();
            aimAtFallingPieces();
            aimAnywhere();
        }
        return std::move(m_targets);
    }

private:
    bool isShort() const { return m_targets.size() < m_wanted; }

    bool isFree(const CoordinateInt& cell) const {
        return m_pool->isCellInPlay(cell.column, cell.row) &&
               !m_pool->getExistStateAtColumnRow(cell.column, cell.row, StateStrikeTarget);
    }

    // Returns true in every case, so that it can close a condition chain in the callers' lambdas.
    // A target without a piece carries -1 as its id.
    bool take(const CoordinateInt& cell, const Pieces* piece) {
        m_pool->increaseStateAtColumnRow(cell.column, cell.row, StateStrikeTarget, 1);
        m_targets.emplace_back(cell, piece ? static_cast<int64_t>(piece->getObjUUID()) : -1);
        return true;
    }

    // One entry of the list after the other, each from a new start, until none fits any more.
    template <class Entry, class TryTake>
    void takeFrom(const std::vector<Entry>& list, TryTake tryTake) {
        // tryTake both tests and reserves. A negative scan result means that no entry was
        // accepted, which ends the loop before the wanted number is reached.
        const auto tryIndex = [&](int index) { return tryTake(list[static_cast<size_t>(index)]); };
        while (isShort() && randomCyclicScan(static_cast<int>(list.size()), tryIndex) >= 0) {
        }
    }

    // Entries of equal priority must lie side by side to be drawn as one group. With priorities 5,
    // 5, 3 the first two elements share a group, and the third is used only if targets are still
    // wanted. The inner loop moves i on, so the outer one has no step.
    void aimByPriority() {
        const auto& priorities = m_pool->magicboxPriority;
        std::vector<BlockBase*> group; // the blocks of one priority
        for (size_t i = 0; i < priorities.size() && isShort();) {
            group.clear();
            const int priority = priorities[i].second;
            for (; i < priorities.size() && priorities[i].second == priority; ++i) {
                const auto& blocks = m_pool->getElementList(MyElement(priorities[i].first));
                group.insert(group.end(), blocks.begin(), blocks.end());
            }
            takeFrom(group, [this](const BlockBase* block) {
                return isFree(block->getCell()) && take(block->getCell(), piecesOf(block));
            });
        }
    }

    static const Pieces* piecesOf(const BlockBase* block) {
        if (block->getBlockType() == BlockTypePieces) return static_cast<const Pieces*>(block);
        return piecesUnder(static_cast<const ItemBase*>(block));
    }

    void listCells() {
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
                if (m_pool->getTile(column, row) && m_pool->isCellInPlay(column, row))
                    m_cells.push_back({column, row});
    }

    // Obstacles that only a strike breaks, and pieces that lie still.
    void aimAtPieces() {
        // Still pieces win over falling ones: a falling piece is only noted here and refused. A
        // cell without a piece counts only if its stack has an item that needs an effect and holds
        // no magic box.
        takeFrom(m_cells, [this](const CoordinateInt& cell) {
            if (!isFree(cell)) return false;
            Pieces* piece = m_pool->getPiecesWithPos(cell.column, cell.row);
            if (!piece) {
                const MatchItem* stack = m_pool->getItems(cell.column, cell.row);
                return stack->isHaveNeedEffectMatchItem() && !stack->isHaveFixedItem(EleMagicBox) &&
                       take(cell, nullptr);
            }
            if (!piece->isMatchStateNone()) return false;
            if (piece->isDropStateNone()) return take(cell, piece);
            m_falling.push_back(piece);
            return false;
        });
    }

    void aimAtFallingPieces() {
        if (m_falling.empty()) return;
        takeFrom(m_falling, [this](const Pieces* piece) {
            return isFree(piece->getCell()) && take(piece->getCell(), piece);
        });
    }

    // Cells that another strike has reserved will do too.
    void aimAnywhere() {
        // The reservation mark is ignored here, so this strike's own targets have to be compared
        // one by one to keep a cell from being chosen twice.
        takeFrom(m_cells, [this](const CoordinateInt& cell) {
            const bool isTaken = std::ranges::any_of(
                m_targets, [&](const MagicBoxTarget& target) { return target.first == cell; });
            return !isTaken && !m_pool->getItems(cell.column, cell.row)->isHaveFixedItem(EleMagicBox) &&
                   take(cell, nullptr);
        });
    }

    MatchDataPool* m_pool;
    size_t m_wanted;
    std::vector<MagicBoxTarget> m_targets;
    std::vector<CoordinateInt> m_cells;
    std::vector<const Pieces*> m_falling; // one piece can be listed more than once
};

} // namespace

MagicBoxControl::MagicBoxControl(MatchDataPool* pool)
    : ChargerControl(pool, EleMagicBox, 2, Cof_MagicBoxRecoverTime) {}

void MagicBoxControl::fire(ItemCharger* item) {
    strikeMatch(static_cast<ItemMagicBox*>(item));
}

void MagicBoxControl::strikeMatch(ItemMagicBox* box) {
    MsgStrikeMatchMagicBox msg;
    msg.box = box;
    msg.targets = MagicBoxAim(m_pool).choose();
    // By now the targets are reserved; the engine gets them before the message goes out.
    GameDirector::getInstance()->getMatchControl()->eleStrikeMatch_MagicBox(msg.targets);
    MsgDispatch::getInstance()->postMsg(msg);
}
