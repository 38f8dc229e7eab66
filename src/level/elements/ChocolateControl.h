#pragma once

#include "level/elements/AfterMoveControl.h"

#include <vector>

class ItemWhiteChoc;
struct CoordinateInt;

// Chocolate that creeps after a move in which none of its colour was struck: black chocolate and its
// machines take a neighbouring piece, white chocolate first thickens and then spreads.
class ChocolateControl : public AfterMoveControl {
public:
    using AfterMoveControl::AfterMoveControl;

protected:
    void decide() override;
    bool isDecided() const override;
    bool act() override;
    void release(BlockBase* block) override;

private:
    void checkBlackChocolateNeedDiffusion();
    void checkWhiteChocolateNeedDiffusion();
    bool tryBlackChocolateDiffusion();
    bool tryWhiteChocolateDiffusion();
    bool tryLevelOneWhiteChocGrow(const std::vector<ItemWhiteChoc*>& candidates);
    bool tryLevelTwoWhiteChocDiffusion(const std::vector<CoordinateInt>& sources);
    bool chocolateCouldCoverAtColumnRow(int column, int row);

    bool m_needBlackDiffusion = false;
    bool m_needWhiteDiffusion = false;
};
