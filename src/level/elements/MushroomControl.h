#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

// Mushrooms: all of them in the match zone go together once each is down to its last level.
class MushroomControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override { return m_wait.isIdle(); }
    bool afterHandleComplete() override { return checkMushroomWholeMatch(); }

private:
    bool checkMushroomWholeMatch();

    HoldTimer m_wait;
};
