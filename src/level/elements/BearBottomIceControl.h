#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

#include <vector>

struct CoordinateInt;

// Bears hidden under ice cakes: hides them at random before the first fill and collects each one as
// soon as no cake covers it.
class BearBottomIceControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void readyBeforeInitChessBoard() override;
    void update(float dt) override;
    bool handleComplete() override { return m_collectWait.isIdle(); }

    // True when at least one bear was collected.
    bool checkBearBottomIceCollect();

private:
    struct RandomAddBearConfig {
        int kind; // covers kind x 2 kind cells
        int count;
        int turnMode; // 0 upright, 1 turned, 2 and more: drawn
    };

    void randomCreateBear();
    void randomCreateBearWithConfig(std::vector<RandomAddBearConfig> configs);
    bool checkCouldAddNewBear(const CoordinateInt& cell, int kind, bool turned,
                              std::vector<CoordinateInt>& used);

    HoldTimer m_collectWait{0.0001f};
};
