#pragma once

#include "level/BaseControl.h"
#include "level/elements/HoldTimer.h"
#include "level/elements/TimedBlocks.h"

#include <vector>

class ItemCollectionCreator;
class Pieces;
struct CoordinateInt;

// Collection creators: after enough hits one turns a piece in a marked cell into a collectable.
class CollectionCreatorControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override;

private:
    void updatePiecesChange(float dt);
    bool isFree(const CoordinateInt& cell) const;
    void findPosForCollectionCreate(std::vector<CoordinateInt>& cells);
    void checkCollectionCreate();
    void create(ItemCollectionCreator* creator, const CoordinateInt& cell);
    Pieces* makeCollectable(const CoordinateInt& cell, bool& created);

    HoldTimer m_wait;
    TimedBlocks m_changingPieces; // collectables still flying in
};
