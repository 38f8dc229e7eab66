/*
 * Fills the cells of the board from the level document: preset pieces, elements, transmitters and
 * curtains. Entries that do not fit are skipped one at a time, so a bad one costs itself and not
 * the level. An element is cut out of its cell's number list by readRecords, checked by
 * isPlaceable against the board and what already stands there, and then created in the pool;
 * between two that want the same layer, the earlier one wins. dropBuriedPieces has to run after
 * pieces and elements, since it compares the two.
 */
#include "level/LevelDataLoader.h"

#include "board/items/Furniture.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>
#include <array>

namespace {

// Calls visit(column, row, value) for the cells of a grid; its first row is the bottom one.
template <class Visit>
void eachRow(const LevelDocument& document, const char* key, Visit visit) {
    document.each(key, [&](size_t row, const LevelDocument::Value& cells) {
        if (row >= static_cast<size_t>(TotalNumRows)) return LevelDocument::skipped(key, row);
        visit(static_cast<int>(row), cells);
    });
}

} // namespace

void LevelDataLoader::parseColorData(const LevelDocument& document) {
    // A row holds two numbers for a cell, so the index of the pair is the column. The row 3, 0, 0,
    // 2 sets kind 3 with value 0 in column 0 and kind 0 with value 2 in column 1; the pair 0, 0
    // presets nothing.
    eachRow(document, "color", [&](int row, const Value& cells) {
        LevelDocument::eachGroup<2>(cells, "color", [&](size_t column, const auto& pair) {
            const auto [kind, value] = pair;
            const bool known = kind >= 0 && kind < PiecesTypeCount;
            if (!known || column >= static_cast<size_t>(TotalNumColumns))
                return LevelDocument::skipped("color", column);
            if (kind != 0 || value != 0) presetPieces(static_cast<int>(column), row, kind, value);
        });
    });
}

void LevelDataLoader::presetPieces(int column, int row, int kind, int value) {
    // For these four kinds the second number is a level, for the rest an effect. That is why the
    // effect range is tested only for the rest, and why a level of 0 is raised to 1 below.
    const bool levelled =
        kind == PiecesLollipop || kind == PiecesWalnut || kind == PiecesBrittle || kind == PiecesCoin;
    if (!levelled && (value < EffectNone || value > EffectGift))
        return LevelDocument::skipped("color", column);

    // The cell is noted as preset even when its colour is still open and no piece is created yet.
    m_pool->presetPiecesCells.push_back({column, row});
    if (kind == 0) { // any colour with this effect
        m_pool->presetEffectCells.push_back({column, row, PiecesEffectType(value)});
        return;
    }
    const auto type = PiecesType(kind);
    if (levelled)
        m_pool->createPiecesAtColumnRow(column, row, type, EffectNone, std::max(value, 1));
    else
        m_pool->createPiecesAtColumnRow(column, row, type, PiecesEffectType(value), 0);
    const MissionTypeEnum mission = MatchDataPool::getCollectMissionTypeOfPiecesType(type);
    // dropBuriedPieces takes this count back if the piece turns out to have no room.
    if (mission != MissionNone) ++m_pool->collectOnBoard[mission];
}

int LevelDataLoader::getElementOptionPropertyCount(MyElement element, int version) {
    // The count decides where the next record of a cell begins, so a wrong number here shifts
    // whatever follows in that cell. Vines have their option only from version 4 on.
    switch (element) {
    case EleColourStone:
    case EleBearBottomIce:
    case EleMagicStone:
    case EleRocketShell:
    case EleTileDirection:
    case EleFence:
    case EleCatNest:
        return 1;
    case EleVine:
        return version > 3 ? 1 : 0;
    case EleTransBoard:
        return 2;
    case ElePotion:
        return 4;
    default:
        return 0;
    }
}

// A cell lists its elements one behind the other, each with its level and as many options as it has.
std::vector<LevelDataLoader::ElementRecord> LevelDataLoader::readRecords(const Value& cell, int version) {
    std::vector<ElementRecord> records;
    const size_t length = engine::json::size(cell);
    for (size_t next = 0; next < length;) {
        ElementRecord record{};
        const bool readable = LevelDocument::toNumber(engine::json::element(cell, next), record.element) &&
                              LevelDocument::toNumber(engine::json::element(cell, next + 1), record.level);
        if (!readable) {
            LevelDocument::skipped("element", next);
            break; // where the next record starts is anybody's guess
        }
        const int optionCount = getElementOptionPropertyCount(MyElement(record.element), version);
        for (int i = 0; i < optionCount; ++i)
            LevelDocument::toNumber(engine::json::element(cell, next + 2 + i), record.options[i]);
        records.push_back(record);
        // Steps over element, level and options. In a cell with a belt and a fence, the belt takes
        // numbers 0 to 3, the fence starts at 4 and takes three, and next ends at 7, the length of
        // the list.
        next += 2 + static_cast<size_t>(optionCount);
    }
    return records;
}

void LevelDataLoader::parseElementData(const LevelDocument& document) {
    eachRow(document, "element", [&](int row, const Value& cells) {
        for (size_t column = 0; column < engine::json::size(cells); ++column) {
            if (column >= static_cast<size_t>(TotalNumColumns))
                return LevelDocument::skipped("element", column);
            for (ElementRecord record : readRecords(engine::json::element(cells, column), m_version)) {
                // Documents before version 2 have their level replaced by a fixed one.
                if (record.element == ElePiecesCreate && m_version < 2) record.level = 15;
                // A lump of level 2 stands for two elements. The net is placed first, as a copy
                // with level 1, and the lump follows with its own level.
                if (record.element == EleMarshmallowLump && record.level == 2) {
                    ElementRecord net = record;
                    net.element = EleMarshmallowNet;
                    net.level = 1;
                    placeElement(static_cast<int>(column), row, net);
                }
                placeElement(static_cast<int>(column), row, record);
            }
        }
    });
}

void LevelDataLoader::placeElement(int column, int row, const ElementRecord& record) {
    if (!isPlaceable(column, row, record)) {
        engine::logLine("level document: element %d does not fit at (%d, %d) and is skipped", record.element,
                        column, row);
        return;
    }
    const auto& options = record.options;
    m_pool->createElementAtColumnRow(column, row, MyElement(record.element), record.level, options[0],
                                     options[1], options[2], options[3]);
}

bool LevelDataLoader::isPlaceable(int column, int row, const ElementRecord& record) const {
    const auto element = MyElement(record.element);
    const auto& options = record.options;
    const auto isColor = [](int option) { return option >= 0 && option < PiecesTypeCount; };
    // Collects the cells the element will cover, starting with its own. Elements that cover more
    // replace or extend the list, and at the end each cell in it must be on the board and free.
    std::vector<CoordinateInt> cells{{column, row}};
    if (element == EleTransBoard && !MatchDataPool::isValidColumnRow(options[0], options[1])) return false;
    if (element == EleTileDirection && !m_pool->getTile(column, row)) return false;
    if (element == EleColourStone && !isColor(options[0])) return false;
    if (element == ElePotion && !std::all_of(options, options + 4, isColor)) return false;
    if (element == EleBearBottomIce) {
        // The level decides how many cells the list below holds, so it is bounded before that is
        // built.
        if (record.level < 1 || record.level > std::max(TotalNumColumns, TotalNumRows)) return false;
        MatchDataPool::getBearBottomIceHoldPosList({column, row}, record.level, options[0] != 1, cells);
    }
    if (itemKindOfElement(element).flags & ItemKind::MultiLink)
        cells = {{column, row}, {column + 1, row}, {column + 1, row - 1}, {column, row - 1}};
    return std::all_of(cells.begin(), cells.end(), [&](const CoordinateInt& cell) {
        return MatchDataPool::isValidColumnRow(cell.column, cell.row) &&
               isLayerFree(cell.column, cell.row, element);
    });
}

// Two items in one layer of a cell: the second would push the first one out, and it could never be broken.
// Where many may stand, only fences come more than once.
bool LevelDataLoader::isLayerFree(int column, int row, MyElement element) const {
    const MatchItem* stack = m_pool->getItems(column, row);
    const ItemOrderEnum layer = itemKindOfElement(element).order;
    // This layer may hold several items, so what counts is whether the same element is there
    // already, not whether the layer is taken.
    if (layer == ItemOrderList) return element == EleFence || !stack->isHaveFixedItem(element);
    return !stack->isHaveFixedOrderTypeItem(layer);
}

// A piece that is drawn where an obstacle stands has no room there, nor has one in a hole.
void LevelDataLoader::dropBuriedPieces() {
    for (int column = 0; column < TotalNumColumns; ++column)
        for (int row = 0; row < TotalNumRows; ++row) {
            Pieces* piece = m_pool->getPiecesWithPos(column, row);
            if (!piece ||
                (m_pool->getTile(column, row) && !m_pool->getItems(column, row)->isHavePiecesOrderItem()))
                continue;
            engine::logLine("level document: the piece at (%d, %d) has no room and is skipped", column, row);
            // The count is corrected before the deletion, because the piece itself is asked for
            // its kind.
            if (piece->isCollectionTypePieces())
                --m_pool->collectOnBoard[MatchDataPool::getCollectMissionTypeOfPiecesType(
                    piece->getPiecesType())];
            m_pool->deletePieces(piece);
        }
}

void LevelDataLoader::parseTransmitData(const LevelDocument& document) {
    document.each("transmit", [&](size_t index, const Value& entry) {
        // Four numbers are needed: column and row of the entrance, then of the exit. A fifth is
        // optional and sets whether both ends are shown, with 1 for yes.
        std::array<int, 4> ends{};
        bool readable = engine::json::size(entry) > 3;
        for (size_t i = 0; readable && i < ends.size(); ++i)
            readable = LevelDocument::toNumber(engine::json::element(entry, i), ends[i]);
        const auto [column1, row1, column2, row2] = ends;
        if (!readable || !MatchDataPool::isValidColumnRow(column1, row1) ||
            !MatchDataPool::isValidColumnRow(column2, row2))
            return LevelDocument::skipped("transmit", index);

        // Each end is given its own cell first and its partner's second. The entry 1, 0, 1, 8 puts
        // the entrance at (1, 0) and the exit at (1, 8), each knowing the other.
        auto* entrance = new ItemTransmit(column1, row1, column2, row2, ItemTransmitIn);
        auto* exit = new ItemTransmit(column2, row2, column1, row1, ItemTransmitOut);
        if (engine::json::size(entry) > 4) {
            const bool shown = engine::json::toInt(engine::json::element(entry, 4)) == 1;
            entrance->setIsShowOnChessboard(shown);
            exit->setIsShowOnChessboard(shown);
        }
        for (ItemTransmit* end : {entrance, exit}) {
            // An end has to be entered twice, in the stack of its cell and in the list of its
            // element; the sorting below works on that list.
            m_pool->addItemAtColumnRow(end, end->getColumn(), end->getRow());
            m_pool->recordElement(end);
        }
    });
    // Exits are ordered from the bottom row up and from left to right within a row: (4, 0) comes
    // before (1, 2), and that before (3, 2). This has to wait until the last entry is in.
    m_pool->sortElementList(EleTransmitOut, [](const BlockBase* a, const BlockBase* b) {
        return a->getRow() != b->getRow() ? a->getRow() < b->getRow() : a->getColumn() < b->getColumn();
    });
}

void LevelDataLoader::parseCurtainData(const LevelDocument& document) {
    document.each("curtain", [&](size_t index, const Value& entry) {
        const auto number = [&](const char* key) {
            return LevelDocument::bounded(engine::json::member(entry, key));
        };
        const int column = number("x");
        const int row = number("y");
        const int width = number("w");
        const int height = number("h");
        const int kind = number("t");
        // A curtain hangs from its upper left cell to the right and down. On 9 columns, one at
        // column 7 may be 2 wide, and one at row 2 may be 3 high, covering rows 2, 1 and 0. The
        // cell is checked first because the bounds are worked out from it.
        if (!MatchDataPool::isValidColumnRow(column, row) || width < 1 || width > TotalNumColumns - column ||
            height < 1 || height > row + 1 || kind < 0 || kind >= PiecesTypeCount)
            return LevelDocument::skipped("curtain", index);
        auto* curtain = new ItemCurtain(column, row, width, height, PiecesType(kind), number("c"));
        m_pool->addItemAtColumnRow(curtain, column, row);
        m_pool->recordElement(curtain);
    });
}
