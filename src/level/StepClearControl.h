#pragma once

#include "level/BaseControl.h"
#include "level/elements/TimedBlocks.h"

#include <vector>

class Pieces;
enum PiecesEffectType : int;

// The end-of-level bonus: every move left over turns a piece into a special one, which then fires.
class StepClearControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    void clearingOneTimesStep();

private:
    std::vector<Pieces*> findCandidates() const;
    PiecesEffectType drawEffect() const;
    void completeStepChange(Pieces* piece);

    TimedBlocks m_flying; // chosen pieces that the view's star hasn't reached yet
};
