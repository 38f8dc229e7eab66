#pragma once

#include "level/BaseControl.h"

#include <cstdint>
#include <vector>

// Collectables that rest on an exit: marked and locked in the frame in which they arrive, taken off
// the board in the next one. Then the refill is told how many more it has to bring.
class CollectPiecesControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    // The refill calls it, through the driver, whenever it has moved pieces.
    void checkCollect();

private:
    void handleCollect();

    std::vector<std::uint64_t> m_toCollect;  // object ids of the pieces marked last
    std::vector<std::uint64_t> m_collecting; // leave the board at the next update
};
