#pragma once

#include "level/BaseControl.h"

#include <memory>
#include <vector>

class MatchSwap;
class Pieces;

// The player's swaps: grants or refuses them, exchanges the pieces at once and, when the swap has been
// shown, either gives the turn to the board or swaps back.
class PiecesOperateControl : public BaseControl {
public:
    explicit PiecesOperateControl(MatchDataPool* pool);
    ~PiecesOperateControl() override;

    void update(float dt) override;
    bool handleComplete() override { return m_pending.empty(); }

    bool isCurrrentSwapPiecesEnable();
    // A forced swap (the booster) stays even when it makes no match.
    bool trySwapPieces(int column1, int row1, int column2, int row2, bool force);

private:
    bool isSwapPossible(Pieces* first, Pieces* second, int column2, int row2);
    void handleSwapPieces(size_t index);
    void swapBack(MatchSwap* swap);
    bool isSwapTriggerMatch(MatchSwap* swap);
    bool isSwapOfSpecials(MatchSwap* swap);
    bool isExistNormalMatchThreeAtColumnRow(int column, int row);
    void processColorMatchReady(MatchSwap* swap);
    void colorPiecesLockSwap(MatchSwap* swap);
    void setBeInSwapping(MatchSwap* swap, bool value);

    std::vector<std::unique_ptr<MatchSwap>> m_pending; // in the order in which they were granted
};

// Tells that the player's touch was taken, also when the way turns out to be barred.
void postOperateAccepted();
