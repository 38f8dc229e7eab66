#pragma once

#include "level/elements/AfterMoveControl.h"

// Marshmallow that grows after a move in which none was struck: a new lump under a neighbouring
// piece, or a net over the piece on a lump.
class MarshmallowControl : public AfterMoveControl {
public:
    using AfterMoveControl::AfterMoveControl;

protected:
    void decide() override;
    bool isDecided() const override { return m_needDiffusion; }
    bool act() override;
    void release(BlockBase* block) override;

private:
    bool tryCreateMarshmallow();
    bool checkCreateNewLevel1();
    bool checkCreateNewLevel2();
    bool marshmallowCouldCreateAtColumnRow(int column, int row);

    bool m_needDiffusion = false;
};
