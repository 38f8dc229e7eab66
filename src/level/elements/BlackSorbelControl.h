#pragma once

#include "level/BaseControl.h"

#include <utility>
#include <vector>

class ItemBlackSorbel;

// Black pieces: when one is broken, those linked to it go too, at once or as a wave.
class BlackSorbelControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

    // Every pair of neighbouring black pieces once; the view draws a link between them.
    std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>> getTwinBlackSorbelList();

private:
    void checkRelatedMatch(float dt);
    void findAssociatedBlackSorbel(ItemBlackSorbel* start, std::vector<ItemBlackSorbel*>& group);
    void findRelatedMatchEnableWithRoundFour(int column, int row, std::vector<ItemBlackSorbel*>& group);
    void findTwinBlackSorbel(ItemBlackSorbel* start,
                             std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>>& links);

    std::vector<std::pair<int, float>> m_waveSteps; // encoded cell, seconds until its neighbours go
};
