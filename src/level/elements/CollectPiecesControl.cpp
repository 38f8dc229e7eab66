#include "level/elements/CollectPiecesControl.h"

void CollectPiecesControl::update(float /*dt*/) {}

bool CollectPiecesControl::handleComplete() {
    return true;
}

void CollectPiecesControl::checkCollect() {}
