#pragma once

#include "board/model/Pieces.h"
#include "level/BaseControl.h"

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
    bool isAtExit(const Pieces* piece) const;
    void handleCollect();
    void collect(Pieces* piece);
    void orderNewCollectables();

    std::vector<PiecesRef> m_toCollect;  // marked since the last update
    std::vector<PiecesRef> m_collecting; // leave the board at the next update
};
