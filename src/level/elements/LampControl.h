#pragma once

#include "level/elements/AfterMoveControl.h"

// Lamps that light up again: after moves, each one that wasn't hit for a while regains a level.
class LampControl : public AfterMoveControl {
public:
    using AfterMoveControl::AfterMoveControl;

protected:
    void decide() override { m_upgradeDue = true; }
    bool isDecided() const override { return m_upgradeDue; }
    bool act() override;

private:
    bool tryLampAutoUpgrade();

    bool m_upgradeDue = false;
};
