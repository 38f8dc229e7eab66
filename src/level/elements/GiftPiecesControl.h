#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"

struct CoordinateInt;
enum MyElement : int;
enum PiecesEffectType : int;

// Opens matched gift pieces: each one turns into an element drawn from the level's gift table.
class GiftPiecesControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void handleGiftPiecesRandomCreate();
    void open(const CoordinateInt& cell, MyElement element, int value);
    void raiseChocolateTarget();
    PiecesEffectType randomEffectTypeUnderEle();
    PiecesEffectType getEffectTypeWithEleType(MyElement element) const;

    HoldTimer m_wait{0.001f};
};
