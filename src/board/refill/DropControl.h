#pragma once

#include "board/model/BoardTypes.h"
#include "board/model/Pieces.h"
#include "level/BaseControl.h"

#include <map>
#include <vector>

class ItemBase;
class ItemPiecesCreate;
class ItemTransmit;
class MatchDataPool;

// What both refills share: which cells want a piece, what new pieces creators make, and the copies that
// portals show.
class RefillControl : public BaseControl {
public:
    // Cells and pieces: refill/RefillControl.cpp
    bool isNeedFillColumnRow(int column, int row) const;
    bool isCouldPassPieces(int column, int row) const;
    virtual bool piecesCouldDropDown(const Pieces* piece) const;

    // New pieces: refill/PiecesCreation.cpp
    void piecesCreateNew(std::vector<ItemPiecesCreate*>& creators);
    void checkElementCreateControl(MyElement element, bool force); // EleNone: every controlled one
    void setCreateRequestWithElement(MyElement element);
    bool isElementWillBeCreateAtFixedDropItem(const ItemPiecesCreate* creator, MyElement element) const;

protected:
    explicit RefillControl(MatchDataPool* pool)
        : BaseControl(pool) {}

    // refill/RefillControl.cpp
    bool isAllAtRest() const; // no piece of the board moves
    void movePiecesInGrid(Pieces* piece, int column, int row);
    // Copies of what a portal swallows; the pool owns them until they are dropped.
    Pieces* copyForTransmit(const Pieces* piece, const CoordinateInt& cell, const MatchVec2& position);
    ItemBase* copyAttachedItem(const ItemBase* attached, Pieces* copy);
    ItemBase* attachedItemOf(const CoordinateInt& cell, const Pieces* piece) const; // a fly or an ice box
    void dropTransmitCopy(BlockBase* copy); // tells the views, deletes it

    // The kind of a fixed drop's value, where a new piece starts and how it is set going.
    virtual PiecesType kindOfFixedDrop(int value) const = 0;
    virtual void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) = 0;

    std::map<MyElement, bool> createRequestFlags;
    float dropOverDelay = 0; // seconds since the last piece stopped that still count as moving
};

// Refill by falling: always towards row 0, accelerating, with slides into cells that nothing can fall into.
// refill/DropControl.cpp, portals in refill/DropTransmit.cpp
class DropControl final : public RefillControl {
public:
    explicit DropControl(MatchDataPool* pool);

    void initData() override;
    void deleteData() override;
    void update(float dt) override;
    bool handleComplete() override;

private:
    PiecesType kindOfFixedDrop(int value) const override;
    void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) override;

    void updatePiecesDrop(float dt);
    void updateFixedPiecesDrop(Pieces* piece, float dt);
    void fixedVecticalDropPosAndSpeed(Pieces* piece);
    void piecesIntoDropping(Pieces* piece, DropType dropType, bool fromPortal);
    void checkPiecesDrop();
    void checkSlantDrop(int column, int topRow, int bottomRow);
    void checkPiecesCreate();

    void updateTransmit(float dt, std::vector<Pieces*>& moved);
    void checkTransmitDrop();
    void checkTransmitEnd();

    std::vector<uint8_t> cellNotSlidFrom; // by cell code
    std::vector<PiecesRef> droppingPieces;
    std::vector<PiecesRef> startedPieces; // since the last post
};

// Refill from cell to cell along the tiles' directions.
// refill/DropControlV2.cpp, portals in refill/MoveTransmit.cpp
class DropControlV2 final : public RefillControl {
public:
    explicit DropControlV2(MatchDataPool* pool);

    void update(float dt) override;
    bool handleComplete() override;
    bool piecesCouldDropDown(const Pieces* piece) const override;

private:
    struct MovePosLock {
        int column;
        int row;
        float remainTime;
    };

    PiecesType kindOfFixedDrop(int value) const override;
    void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) override;

    void updateMovePosUnlock(float dt);
    void updatePiecesMove(float dt);
    bool checkMovingPiecesArriveTargetPos(Pieces* piece, float step);
    void checkPiecesMove();
    void checkPiecesMoveInLines();
    void checkPiecesCreate();
    void checkPiecesSlantFill();
    bool checkPiecesSlatMove(const std::vector<CoordinateInt>& line, int low, int high);
    bool checkMoveAtSourcePosBlockByFence(int column, int row) const;
    void piecesStartingMove(Pieces* piece, const CoordinateInt& direction);
    void increaseMovePosLock(const CoordinateInt& cell);
    void checkPiecesOverMove(float dt);
    void resumePiecesMovedOverJust();

    void piecesIntoTransmit(Pieces* piece);
    void updateTransmitCopyPiecesMove();

    std::vector<PiecesRef> movedOverJustPieces;
    std::vector<PiecesRef> movingPieces;
    std::vector<MovePosLock> movePosLocks;
};
