#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

// Opens matched gift pieces: each one turns into an element drawn from the level's gift table.
class GiftPiecesControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void handleGiftPiecesRandomCreate();
    int randomEffectTypeUnderEle();
    int getEffectTypeWithEleType(int element) const;

    HoldTimer wait{0.001f};
};
