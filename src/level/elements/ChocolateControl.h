#pragma once

#include "level/elements/AfterMoveControl.h"

#include <vector>

class ItemBase;
struct CoordinateInt;
enum MyElement : int;

// Chocolate that creeps after a move in which none of its colour was struck: black chocolate and its
// machines take a neighbouring piece, white chocolate first thickens and then spreads.
class ChocolateControl : public AfterMoveControl {
public:
    using AfterMoveControl::AfterMoveControl;

protected:
    void decide() override;
    bool isDecided() const override { return m_needBlackDiffusion || m_needWhiteDiffusion; }
    bool act() override;
    void release(BlockBase* block) override;

private:
    void checkBlackChocolateNeedDiffusion();
    void checkWhiteChocolateNeedDiffusion();
    bool tryBlackChocolateDiffusion();
    bool tryWhiteChocolateDiffusion();
    bool tryLevelOneWhiteChocGrow();
    bool tryLevelTwoWhiteChocDiffusion();

    // Covers one piece next to the sources with new chocolate; plain pieces go before specials.
    bool spread(MyElement element, const std::vector<CoordinateInt>& sources);
    bool chocolateCouldCoverAtColumnRow(int column, int row);
    void cover(MyElement element, const CoordinateInt& cell, ItemBase* source);

    bool m_needBlackDiffusion = false;
    bool m_needWhiteDiffusion = false;
};
