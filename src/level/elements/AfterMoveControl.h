#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"
#include "level/elements/TimedBlocks.h"

// Elements that act once after a move: chocolate, marshmallow, lamps. The decision falls when the
// board comes to rest and is carried out at once; when a second move is spent before that, it falls
// with the move and is carried out in the next frame.
class AfterMoveControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void happenConsumeStep() override;
    void update(float dt) override;
    bool handleComplete() override;
    bool afterHandleComplete() override;

protected:
    // Looks at the turn and notes whether there is something to do.
    virtual void decide() = 0;
    virtual bool isDecided() const = 0;
    // Does what was decided and forgets it; true when something was started.
    virtual bool act() = 0;
    // The block's animation is over.
    virtual void release(BlockBase* /*block*/) {}

    // Keeps the board busy for these seconds and the block safe from hits, then calls release.
    void holdUntilSettled(BlockBase* block, float seconds);

private:
    int m_consumeStepCount = 0; // since the board last came to rest
    HoldTimer m_diffusionWaitTime;
    TimedBlocks m_growingItems;
};
