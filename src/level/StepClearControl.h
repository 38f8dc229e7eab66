#pragma once

#include "level/BaseControl.h"
#include "level/elements/TimedBlocks.h"

class Pieces;

// The end-of-level bonus: every move left over turns a piece into a special one, which then fires.
class StepClearControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    void clearingOneTimesStep();

private:
    int drawEffect();
    void completeStepChange(Pieces* piece);

    TimedBlocks m_flying; // chosen pieces that the view's star hasn't reached yet
};
