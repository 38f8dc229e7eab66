#include "level/elements/ItemCurtainControl.h"

void ItemCurtainControl::update(float /*dt*/) {}

bool ItemCurtainControl::handleComplete() {
    return m_removalCounter < 1;
}

void ItemCurtainControl::completePiecesCollect(Pieces* /*piece*/) {}

void ItemCurtainControl::completePiecesCollectWithChain(MatchChain* /*chain*/) {}
