#pragma once

#include "level/BaseControl.h"

#include <utility>
#include <vector>

class ItemBlackSorbel;
struct CoordinateInt;

// Black pieces: when one is broken, those linked to it go too, at once or as a wave.
class BlackSorbelControl : public BaseControl {
public:
    using BaseControl::BaseControl;
    using Link = std::pair<ItemBlackSorbel*, ItemBlackSorbel*>;

    void update(float dt) override;
    bool handleComplete() override;

    // Every pair of neighbouring black pieces once; the view draws a link between them.
    std::vector<Link> getTwinBlackSorbelList();

private:
    void breakDown(ItemBlackSorbel* item);
    void addWaveStep(const ItemBlackSorbel* item);
    void checkRelatedMatch(float dt);
    ItemBlackSorbel* itemBeside(const CoordinateInt& cell, const CoordinateInt& step) const;
    void findAssociatedBlackSorbel(ItemBlackSorbel* start, std::vector<ItemBlackSorbel*>& group);
    void findRelatedMatchEnableWithRoundFour(int column, int row, std::vector<ItemBlackSorbel*>& group);
    void findTwinBlackSorbel(ItemBlackSorbel* start, std::vector<Link>& links);

    std::vector<std::pair<int, float>> m_waveSteps; // encoded cell, seconds until its neighbours go
};
