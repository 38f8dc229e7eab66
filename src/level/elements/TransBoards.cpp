#include "board/items/Furniture.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/elements/ItemControl.h"

#include <algorithm>
#include <array>

// The part of the item control that runs conveyor belts. A belt is a closed loop of boards; one that is
// open, or that another one runs into, stands still. So does one with a two-by-two item on it, which would
// be torn apart, until that is gone.

namespace {

// A bend, seen from its board: where the belt comes from and where it goes. The n-th one is corner type n.
struct Bend {
    DirectionTypeEnum from;
    DirectionTypeEnum to;
    bool operator==(const Bend&) const = default;
};
constexpr std::array bends{
    Bend{DirectionTypeDown, DirectionTypeRight}, Bend{DirectionTypeLeft, DirectionTypeDown},
    Bend{DirectionTypeUp, DirectionTypeLeft},    Bend{DirectionTypeRight, DirectionTypeUp},
    Bend{DirectionTypeRight, DirectionTypeDown}, Bend{DirectionTypeDown, DirectionTypeLeft},
    Bend{DirectionTypeLeft, DirectionTypeUp},    Bend{DirectionTypeUp, DirectionTypeRight},
};

CoordinateInt targetOf(const ItemTransBoard* board) {
    return {board->getTransColumn(), board->getTransRow()};
}

bool wouldTearApart(const MatchDataPool* pool, const std::vector<ItemTransBoard*>& belt) {
    return std::ranges::any_of(belt, [pool](const ItemTransBoard* board) {
        const ItemBase* item = pool->getItems(board->getColumn(), board->getRow())->getPiecesOrderItem();
        return item && item->getIsMultiLinkItem();
    });
}

// What a belt carries from one cell to the next. A cat goes along with its nest.
class Load {
public:
    Load(MatchDataPool* pool, ItemTransBoard* board)
        : m_pool(pool) {
        const auto [column, row] = board->getCell();
        m_msg.board = board;
        m_msg.pieces = pool->getPiecesWithPos(column, row);
        pool->setPiecesInGrid(column, row, nullptr);
        MatchItem* stack = pool->getItems(column, row);
        stack->removeAwayWithTransBoard(m_msg.items);
        if (ItemBase* cat = stack->getFixedTypeItem(EleCat)) {
            stack->removeItem(cat);
            m_msg.items.push_back(cat);
        }
    }
    void putOn(ItemTransBoard* target) {
        const auto [column, row] = target->getCell();
        m_pool->addPiecesAtColumnRow(m_msg.pieces, column, row);
        m_pool->addItemsAtColumnRow(m_msg.items, column, row);
        m_msg.partner = target;
        MsgDispatch::getInstance()->postMsg(m_msg);
    }

private:
    MatchDataPool* m_pool;
    MsgItemTransBoard m_msg;
};

} // namespace

void ItemControl::processTransBoard() {
    for (BlockBase* block : m_pool->getElementList(EleTransBoard)) {
        auto* board = static_cast<ItemTransBoard*>(block);
        const auto [column, row] = targetOf(board);
        board->setTargetTransBoard(
            static_cast<ItemTransBoard*>(m_pool->getItems(column, row)->getFixedTypeItem(EleTransBoard)));
        if (MatchDataPool::checkTwoPosAdjacent(board->getCell(), targetOf(board)))
            setCornerType(board);
        else
            board->setTransLongDistance(true);
    }
}

void ItemControl::setCornerType(ItemTransBoard* board) {
    const CoordinateInt cell = board->getCell();
    const ItemTransBoard* previous = getTransBoardWithTarget(cell.column, cell.row);
    if (!previous || !MatchDataPool::checkTwoPosAdjacent(previous->getCell(), cell)) return;
    const Bend bend{MatchDataPool::getDirectionWithTwoPos(cell, previous->getCell()),
                    MatchDataPool::getDirectionWithTwoPos(cell, targetOf(board))};
    const auto found = std::ranges::find(bends, bend);
    if (found != bends.end()) board->setCornerType(CornerTypeEnum(found - bends.begin() + 1));
}

ItemTransBoard* ItemControl::getTransBoardWithTarget(int column, int row) {
    for (BlockBase* block : m_pool->getElementList(EleTransBoard))
        if (auto* board = static_cast<ItemTransBoard*>(block); targetOf(board) == CoordinateInt{column, row})
            return board;
    return nullptr;
}

bool ItemControl::checkTransBoard() {
    const auto& boards = m_pool->getElementList(EleTransBoard);
    bool moved = false;
    for (BlockBase* block : boards) {
        auto* board = static_cast<ItemTransBoard*>(block);
        if (board->getHadTransOver()) continue;
        const std::vector<ItemTransBoard*> belt = findBelt(board);
        if (belt.empty() || wouldTearApart(m_pool, belt)) continue;
        transBoardRunWithFixedBoard(belt);
        moved = true;
    }
    for (BlockBase* board : boards)
        static_cast<ItemTransBoard*>(board)->setHadTransOver(false);
    return moved;
}

// The boards of a loop in the direction in which it runs; none when the way from `start` doesn't lead back.
std::vector<ItemTransBoard*> ItemControl::findBelt(ItemTransBoard* start) {
    std::vector<ItemTransBoard*> belt;
    const size_t boardCount = m_pool->getElementList(EleTransBoard).size();
    for (ItemTransBoard* board = start; board && belt.size() < boardCount;
         board = board->getTargetTransBoard()) {
        belt.push_back(board);
        if (board->getTargetTransBoard() == start) return belt;
    }
    return {};
}

// From the last board back to the first, so that each load finds its new cell empty.
void ItemControl::transBoardRunWithFixedBoard(const std::vector<ItemTransBoard*>& belt) {
    Load first(m_pool, belt.front());
    for (size_t i = belt.size() - 1; i > 0; --i) {
        Load(m_pool, belt[i]).putOn(belt[i]->getTargetTransBoard());
        belt[i]->setHadTransOver(true);
    }
    first.putOn(belt.front()->getTargetTransBoard());
    belt.front()->setHadTransOver(true);
}
