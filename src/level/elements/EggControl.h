#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"
#include "level/elements/TimedBlocks.h"

#include <vector>

class Pieces;

// Eggs: shows their cracks one after another and lets ready ones hatch, which turns plain pieces
// yellow.
class EggControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    // True when at least one egg hatched.
    bool checkEggBrood();

private:
    void updateBroodPieces(float dt);
    void updateEggStatus(float dt);
    void findPiecesForEggBrood(std::vector<Pieces*>& out);
    Pieces* pickForBrood(const std::vector<Pieces*>& candidates);

    HoldTimer m_broodHoldTime; // one frame after the last hatched piece is released
    TimedBlocks m_broodPieces;
};
