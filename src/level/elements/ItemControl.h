#pragma once

#include "level/BaseControl.h"

#include <vector>

class ItemBase;
class ItemFly;
class ItemTransBoard;
struct CoordinateInt;

// Items that move: flies and ice boxes that follow the piece they sit on, flies that jump and
// split, and conveyor belts that carry their cells' content one place along.
class ItemControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;

    // Once per load, after the first fill: attaches flies and ice boxes, links the belts.
    void setItemsBeforeStart();
    // Asked by the driver at rest; true: something moves, so wait and let the board run again.
    bool checkTransBoard();
    bool checkFlyJump();
    bool checkFlyBreakDown();

    void updateItemAttachWithPieces(ItemBase* item);

private:
    void handleItemsChangeAfterDrop();

    bool checkFlyEnableAtColumnRow(int column, int row);
    bool randomGetFlyEnbaleToPos(const ItemFly* fly, CoordinateInt& out);

    // Conveyor belts: TransBoards.cpp
    void processTransBoard();
    void setCornerType(ItemTransBoard* board);
    ItemTransBoard* getTransBoardWithTarget(int column, int row);
    std::vector<ItemTransBoard*> findBelt(ItemTransBoard* start);
    void transBoardRunWithFixedBoard(const std::vector<ItemTransBoard*>& belt);
};
