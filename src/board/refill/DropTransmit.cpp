#include "board/refill/DropControl.h"

void DropControl::updateTransmit(float, std::vector<Pieces*>&) {} // not built yet
void DropControl::checkTransmitDrop() {}                          // not built yet
void DropControl::checkTransmitEnd() {}                           // not built yet
