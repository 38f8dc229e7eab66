// The part of the pool that puts pieces and items on the board and keeps record of them.

#include "board/config/Tuning.h"
#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>

namespace {

// The ids from EleCurtain (-5) up to EleEnd (64, exclusive) span 69 numbers. An element added
// below EleCurtain would fall outside this span and never be recorded.
constexpr int firstElement = EleCurtain;
constexpr int elementCount = EleEnd - firstElement;

} // namespace

// Gives the table 70 entries, one per id plus the shared first one, and empties the lists. The
// blocks themselves are not deleted and the curtain counters keep their values.
void MatchDataPool::clearElementRecords() {
    elementRecords.resize(elementCount + 1);
    for (auto& records : elementRecords)
        records.clear();
}

// Colours and what is no element share the first entry, which stays empty.
size_t MatchDataPool::recordIndex(MyElement element) {
    // EleCurtain (-5) lands in entry 1 and EleCoin (61) in entry 67, while EleNone (-9999) turns
    // negative and lands in entry 0.
    const int index = element - firstElement;
    return index >= 0 && index < elementCount ? static_cast<size_t>(index + 1) : 0;
}

// Hands out the live list, not a copy: recording or deleting a block of this element while walking
// it invalidates the walk.
const std::vector<BlockBase*>& MatchDataPool::getElementList(MyElement element) const {
    return elementRecords[recordIndex(element)];
}

int MatchDataPool::getElementCount(MyElement element) const {
    return static_cast<int>(getElementList(element).size());
}

bool MatchDataPool::checkElementExistInRecord(MyElement element) const {
    return !getElementList(element).empty();
}

int MatchDataPool::getElementCountInMatchZone(MyElement element) const {
    const auto& list = getElementList(element);
    // When the window is as large as the board, every recorded block counts and no cell needs
    // checking. Otherwise a block counts by its own cell alone, however many cells it covers.
    if (Cof_ColumnNum == TotalNumColumns && Cof_RowNum == TotalNumRows) return static_cast<int>(list.size());
    return static_cast<int>(std::ranges::count_if(list, [&](const BlockBase* block) {
        return isMatchZoneColumnRow(block->getColumn(), block->getRow(), true);
    }));
}

// The block must already have its final kind, because the list is chosen by its element type now
// and looked up by it again in removeElementRecord. There is no check for duplicates: a curtain
// recorded twice would also cover its cells twice.
void MatchDataPool::recordElement(BlockBase* block) {
    const MyElement element = block->getElementType();
    const size_t index = recordIndex(element);
    if (index == 0) return;
    elementRecords[index].push_back(block);
    if (element == EleCurtain) coverByCurtain(block, true);
}

void MatchDataPool::removeElementRecord(BlockBase* block) {
    auto& list = elementRecords[recordIndex(block->getElementType())];
    const auto found = std::ranges::find(list, block);
    // A block that was not recorded must stop here, or the curtain counters would drop below what
    // recordElement added.
    if (found == list.end()) return;
    list.erase(found);
    if (block->getElementType() == EleCurtain) coverByCurtain(block, false);
}

// Counts instead of flagging, so where two curtains overlap the cell opens only when both are
// gone. The curtain must have the same cell and size on removal as on recording.
void MatchDataPool::coverByCurtain(const BlockBase* block, bool cover) {
    const auto* curtain = static_cast<const ItemCurtain*>(block);
    // The curtain's own cell is its top left one: at column 2, row 5, with width 3 and height 2,
    // it covers columns 2 to 4 in rows 5 and 4.
    for (int column = curtain->getColumn(); column < curtain->getColumn() + curtain->getWidth(); ++column)
        for (int row = curtain->getRow(); row > curtain->getRow() - curtain->getHeight(); --row)
            if (isValidColumnRow(column, row)) curtains[codeOf(column, row)] += cover ? 1 : -1;
}

Pieces* MatchDataPool::createPiecesAtColumnRow(int column, int row, PiecesType kind, PiecesEffectType effect,
                                               int level) {
    auto* piece = new Pieces();
    piece->setPiecesType(kind);
    piece->changePiecesEffect(effect);
    piece->changePiecesLevel(level);
    addPiecesAtColumnRow(piece, column, row);
    // Recorded last, once kind, effect, level and cell are set.
    recordElement(piece);
    return piece;
}

// Overwrites the entry without deleting the piece that was there; a null piece just empties the
// cell. The cell must be on the board, and the element record is left alone.
void MatchDataPool::addPiecesAtColumnRow(Pieces* piece, int column, int row) {
    pieces[codeOf(column, row)] = piece;
    if (!piece) return;
    piece->setCell(column, row);
    piece->setCurrentPos(pointForColumnRow(column, row));
}

void MatchDataPool::deletePieces(Pieces* piece) {
    if (!piece) return;
    // Another piece may have taken over the cell in the meantime, and its entry must survive.
    if (getPiecesWithPos(piece->getColumn(), piece->getRow()) == piece)
        pieces[codeOf(piece->getColumn(), piece->getRow())] = nullptr;
    removeElementRecord(piece);
    delete piece;
}

void MatchDataPool::addItemAtColumnRow(ItemBase* item, int column, int row) {
    // A cover goes on breaking where its piece has left it, and nothing else would delete it after this.
    ItemBase* cover = getItems(column, row)->getTopOrderItem();
    // This has to come before addItem, which overwrites the top layer. Adding the same cover again
    // must not delete it, hence the comparison with item.
    if (item->getOrderType() == ItemOrderTop && cover && cover != item && !cover->isMatchStateNone())
        deleteItem(cover);
    item->setCell(column, row);
    item->setCurrentPos(pointForColumnRow(column, row));
    getItems(column, row)->addItem(item);
}

void MatchDataPool::addItemsAtColumnRow(const std::vector<ItemBase*>& list, int column, int row) {
    for (ItemBase* item : list)
        addItemAtColumnRow(item, column, row);
}

// A part of a linked block takes the whole block with it, so pointers to the other parts are dead
// afterwards as well.
void MatchDataPool::deleteItem(ItemBase* item) {
    std::vector<ItemBase*> parts{item};
    if (item->getIsMultiLinkItem()) {
        const auto& block = static_cast<ItemMultiLink*>(item)->getAllObject();
        if (!block.empty()) parts.assign(block.begin(), block.end());
    }
    // All parts leave the records and their cells before the first one is deleted, since both
    // steps still read the part's type and cell.
    for (ItemBase* part : parts) {
        removeElementRecord(part);
        if (isValidColumnRow(part->getColumn(), part->getRow()))
            getItems(part->getColumn(), part->getRow())->removeItem(part);
    }
    for (ItemBase* part : parts)
        delete part;
}

Pieces* MatchDataPool::getPiecesWithPos(int column, int row) const {
    return isValidColumnRow(column, row) ? pieces[codeOf(column, row)] : nullptr;
}

// Unlike getPiecesWithPos, this hides pieces outside the match zone or under a curtain. Indexing
// without a further check relies on the zone lying within the board.
Pieces* MatchDataPool::getPiecesWithPosInMatchZone(int column, int row) const {
    if (!isMatchZoneColumnRow(column, row, true) || isUnderCurtain(column, row)) return nullptr;
    return pieces[codeOf(column, row)];
}

Pieces* MatchDataPool::getPiecesWithID(ObjectId id) const {
    BlockBase* block = BlockBase::withID(id);
    return block && block->getBlockType() == BlockTypePieces ? static_cast<Pieces*>(block) : nullptr;
}

// The piece itself must be at rest and unlocked. Then its cell is asked: a strike on its way, an
// item that forbids swapping or a curtain each rule the swap out.
bool MatchDataPool::isPiecesCouldSwap(const Pieces* piece) const {
    if (!piece || !piece->isMatchStateNone() || piece->getBeInCombining() || piece->getBeInSwapping())
        return false;
    if (!piece->isDropStateNone() || piece->isMoveLocked() || piece->isSwapLocked()) return false;
    const auto [column, row] = piece->getCell();
    return !getExistStateAtColumnRow(column, row, StateStrikeTarget) &&
           !getItems(column, row)->isHaveForbidPiecesSwap() && !isUnderCurtain(column, row);
}

// Exchanges cells and drawn positions; both pieces must exist. Cells and positions are read first
// because addPiecesAtColumnRow overwrites them.
void MatchDataPool::performSwap(Pieces* first, Pieces* second) {
    const CoordinateInt firstCell = first->getCell();
    const CoordinateInt secondCell = second->getCell();
    const MatchVec2 firstPos = first->getCurrentPos();
    const MatchVec2 secondPos = second->getCurrentPos();
    addPiecesAtColumnRow(first, secondCell.column, secondCell.row);
    addPiecesAtColumnRow(second, firstCell.column, firstCell.row);
    // addPiecesAtColumnRow has put both pieces at the centres of their new cells. Each now gets
    // the exact spot where the other was drawn, which differs from the centre if that one was
    // moving.
    first->setCurrentPos(secondPos);
    second->setCurrentPos(firstPos);
}

void MatchDataPool::performSwap(MatchSwap* swap) {
    performSwap(swap->firstPieces.get(), swap->secondPieces.get());
}
