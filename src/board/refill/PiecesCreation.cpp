#include "board/refill/DropControl.h"

void RefillControl::piecesCreateNew(std::vector<ItemPiecesCreate*>&) {} // not built yet
void RefillControl::checkElementCreateControl(MyElement, bool) {}       // not built yet
void RefillControl::setCreateRequestWithElement(MyElement) {}           // not built yet
bool RefillControl::isElementWillBeCreateAtFixedDropItem(const ItemPiecesCreate*, MyElement) const {
    return {};
} // not built yet
