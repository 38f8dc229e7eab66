#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"
#include "level/elements/TimedBlocks.h"

#include <vector>

struct CoordinateInt;

// Collection creators: after enough hits one turns a piece in a marked cell into a collectable.
class CollectionCreatorControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void updatePiecesChange(float dt);
    void findPosForCollectionCreate(std::vector<CoordinateInt>& cells);
    void checkCollectionCreate();

    HoldTimer m_wait;
    TimedBlocks m_changingPieces; // collectables still flying in
};
