#include "level/elements/GiftPiecesControl.h"

void GiftPiecesControl::update(float /*dt*/) {}

bool GiftPiecesControl::handleComplete() {
    return true;
}
