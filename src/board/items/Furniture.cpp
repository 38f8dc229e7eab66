/*
 * Builds the board's fixed parts by handing ItemBase a kind and a level, then storing the cell and
 * whatever else the part needs. Parts built at level 0 ignore hits, since takesHit() needs a level
 * above 0. A fence takes its level from the caller.
 */
#include "board/items/Furniture.h"

ItemTransmit::ItemTransmit(int column, int row, int partnerColumn, int partnerRow, ItemTransmitTypeEnum type)
    : ItemBase(ItemTypeTransmit, 0) {
    setCell(column, row);
    // Both ends share one row in the table of kinds, which gives EleTransmitIn, so the out end
    // needs its own element set after the base constructor.
    setElementType(type == ItemTransmitIn ? EleTransmitIn : EleTransmitOut);
    setTransmitType(type);
    setPartnerColumn(partnerColumn);
    setPartnerRow(partnerRow);
}

ItemCollectionHole::ItemCollectionHole(int column, int row)
    : ItemBase(ItemTypeCollectionHole, 0) {
    setCell(column, row);
}

ItemRoadFinal::ItemRoadFinal(int column, int row)
    : ItemBase(ItemTypeRoadFinal, 0) {
    setCell(column, row);
}

ItemDoubleBox::ItemDoubleBox(int column, int row)
    : ItemBase(ItemTypeDoubleBox, 1) {
    setCell(column, row);
}

ItemTransBoard::ItemTransBoard(int column, int row, DirectionTypeEnum direction, int transColumn,
                               int transRow)
    : ItemBase(ItemTypeTransBoard, 0) {
    setCell(column, row);
    setDirection(direction);
    setTransColumn(transColumn);
    setTransRow(transRow);
}

ItemFence::ItemFence(int column, int row, int level, const CoordinateInt& direction)
    : ItemBase(ItemTypeFence, level) {
    setCell(column, row);
    setDirectionType(direction);
}

CoordinateInt ItemFence::sideOfOption(int option) {
    switch (option) {
    case 1:
        return DirectionRight;
    case 2:
        return DirectionDown;
    case 3:
        return DirectionLeft;
    case 4:
        return DirectionUp;
    default:
        return {};
    }
}

// Starts at level 1, so takesHit() is true, though its row in the table of kinds answers Never to
// matches and effects.
ItemCurtain::ItemCurtain(int column, int row, int width, int height, PiecesType collectType, int collectCount)
    : ItemBase(ItemTypeCurtain, 1) {
    setCell(column, row);
    setWidth(width);
    setHeight(height);
    setCollectType(collectType);
    setCollectCount(collectCount);
}
