#include "board/refill/DropControl.h"

void DropControlV2::piecesIntoTransmit(Pieces*) {}    // not built yet
void DropControlV2::updateTransmitCopyPiecesMove() {} // not built yet
