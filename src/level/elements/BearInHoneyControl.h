#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

class BlockBase;

// Bears in honey: hides them before the first fill, collects each one whose honey breaks, and clears
// the honey that is left when the missions are complete.
class BearInHoneyControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void readyBeforeInitChessBoard() override;
    void update(float dt) override;
    bool handleComplete() override;

    // True when at least one honey was struck.
    bool strikeHoneyAutoMatch();

private:
    void randomCreateHoneyBear();
    void randomCreateHoneyBearWithCount(int count);
    bool couldHideBear(const BlockBase* honey) const;
    bool isFreed(const BlockBase* bear) const;
    void checkBearCollect();

    HoldTimer m_honeyWait{0.0001f};
};
