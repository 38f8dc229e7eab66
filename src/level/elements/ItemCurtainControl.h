#pragma once

#include "level/BaseControl.h"

class MatchChain;
class Pieces;

// Curtains over parts of the board: counts the matched pieces that each one asks for and opens it
// when it has them all.
class ItemCurtainControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    void completePiecesCollect(Pieces* piece);
    void completePiecesCollectWithChain(MatchChain* chain);

private:
    int m_removalCounter = 0; // keeps the board busy in the frame in which a curtain was taken off
};
