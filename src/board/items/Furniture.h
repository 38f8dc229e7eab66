#pragma once

#include "board/items/ItemBase.h"

#include <vector>

// What belongs to the board itself: portals, exits, belts, fences and curtains.

enum ItemTransmitTypeEnum : int {
    ItemTransmitIn = 1,
    ItemTransmitOut = 2,
};

// One end of a portal. While a piece passes, both ends keep what is shown there.
class ItemTransmit final : public ItemBase {
public:
    ItemTransmit(int column, int row, int partnerColumn, int partnerRow, ItemTransmitTypeEnum type);

    void addTransmitingItem(ItemBase* item) { m_transmitingItems.push_back(item); }
    void clearTransmitingItems() { m_transmitingItems.clear(); }
    const std::vector<BlockRef<ItemBase>>& getAllTransmitingItem() const { return m_transmitingItems; }

    BOARD_FIELD(ItemTransmitTypeEnum, TransmitType, ItemTransmitIn)
    BOARD_FIELD(int, PartnerColumn, -1)
    BOARD_FIELD(int, PartnerRow, -1)
    BOARD_FIELD(PiecesRef, TransmitingPieces, {})
    BOARD_FIELD(bool, IsTransmiting, false)
    BOARD_FIELD(bool, IsShowOnChessboard, true)

private:
    std::vector<BlockRef<ItemBase>> m_transmitingItems;
};

class ItemCollectionHole final : public ItemBase {
public:
    ItemCollectionHole(int column, int row);
};

// Pieces stop here, wherever the cell's direction leads.
class ItemRoadFinal final : public ItemBase {
public:
    ItemRoadFinal(int column, int row);
};

// A piece collected here counts twice.
class ItemDoubleBox final : public ItemBase {
public:
    ItemDoubleBox(int column, int row);
};

// The bend of a belt at one of its boards, numbered 1 to 8; a straight board has 0.
enum CornerTypeEnum : int { CornerTypeNone = 0 };

// One board of a belt: carries what stands on its cell to the next one.
class ItemTransBoard final : public ItemBase {
public:
    ItemTransBoard(int column, int row, DirectionTypeEnum direction, int transColumn, int transRow);

    BOARD_FIELD(DirectionTypeEnum, Direction, DirectionTypeNone)
    BOARD_FIELD(int, TransColumn, -1)
    BOARD_FIELD(int, TransRow, -1)
    BOARD_FIELD(bool, HadTransOver, false)
    BOARD_FIELD(CornerTypeEnum, CornerType, CornerTypeNone)
    BOARD_FIELD(bool, TransLongDistance, false) // the target is no neighbour
    BOARD_FIELD(ItemTransBoard*, TargetTransBoard, nullptr)
};

// Stands on one side of its cell. Level documents number the sides 1 right, 2 down, 3 left, 4 up.
class ItemFence final : public ItemBase {
public:
    ItemFence(int column, int row, int level, const CoordinateInt& direction);

    // The side of an element record's option, (0, 0) when it names none.
    static CoordinateInt sideOfOption(int option);

    BOARD_FIELD(CoordinateInt, DirectionType, {})
};

// Covers cells to the right of and below its own until enough pieces of its colour are collected.
class ItemCurtain final : public ItemBase {
public:
    ItemCurtain(int column, int row, int width, int height, PiecesType collectType, int collectCount);

    BOARD_FIELD(int, Width, 0)
    BOARD_FIELD(int, Height, 0)
    BOARD_FIELD(PiecesType, CollectType, PiecesColourless)
    BOARD_FIELD(int, CollectCount, 0)
};
