#pragma once

#include "board/model/BoardTypes.h"
#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

#include <vector>

class ItemBearBottomIce;

// Bears hidden under ice cakes: hides them at random before the first fill and collects each one as
// soon as no cake covers it.
class BearBottomIceControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void readyBeforeInitChessBoard() override;
    void update(float dt) override;
    bool handleComplete() override { return m_collectWaitTime.isIdle(); }

    // True when at least one bear was collected.
    bool checkBearBottomIceCollect();

private:
    struct RandomAddBearConfig {
        int kind; // covers kind x 2 kind cells
        int count;
        int turnMode; // 0 upright, 1 turned, 2 and more: drawn
    };
    struct RecordRandomAddBear {
        CoordinateInt cell;
        int kind;
        bool turned;
    };

    void randomCreateBear();
    void randomCreateBearWithConfig(std::vector<RandomAddBearConfig> configs);
    // Plans a bear for every wish. False when one doesn't fit; with `takeWhatFits` it is left out.
    bool planBears(const std::vector<RandomAddBearConfig>& configs, std::vector<CoordinateInt> used,
                   bool takeWhatFits, std::vector<RecordRandomAddBear>& planned);
    bool planBear(const RandomAddBearConfig& config, std::vector<CoordinateInt>& area,
                  std::vector<CoordinateInt>& used, std::vector<RecordRandomAddBear>& planned);
    bool checkCouldAddNewBear(const CoordinateInt& cell, int kind, bool turned,
                              std::vector<CoordinateInt>& used);
    bool isUncovered(const ItemBearBottomIce* bear) const;

    HoldTimer m_collectWaitTime{0.0001f};
};
