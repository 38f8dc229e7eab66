#pragma once

#include "board/model/BoardTypes.h"
#include "board/model/Pieces.h"
#include "level/BaseControl.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

class ItemBase;
class ItemPiecesCreate;
class ItemTransmit;
class MatchDataPool;

// What both refills share: which cells want a piece, what new pieces creators make, and the copies that
// portals show.
class RefillControl : public BaseControl {
public:
    void happenConsumeStep() override;

    // Cells and pieces: refill/RefillControl.cpp
    bool isNeedFillColumnRow(int column, int row) const;
    bool isCouldPassPieces(int column, int row) const;
    bool piecesCouldDropDown(const Pieces* piece) const;

    // New pieces: refill/PiecesCreation.cpp
    void piecesCreateNew(std::vector<ItemPiecesCreate*>& creators);
    void checkElementCreateControl(MyElement element, bool force); // EleNone: every controlled one
    void setCreateRequestWithElement(MyElement element);
    bool isElementWillBeCreateAtFixedDropItem(const ItemPiecesCreate* creator, MyElement element) const;

protected:
    explicit RefillControl(MatchDataPool* pool)
        : BaseControl(pool) {}

    // refill/RefillControl.cpp
    bool isSettled() const;                                 // no piece moves, nor did one a moment ago
    bool hasStandingCover(const CoordinateInt& cell) const; // one that follows no piece
    // A cell holds one cover: a piece that carries a fly or an ice box stays out of one that has its own.
    bool hasRoomFor(const Pieces* piece, const CoordinateInt& cell) const;
    bool isFenced(int column, int row, const CoordinateInt& side) const;
    bool isSlantFenced(const CoordinateInt& source, const CoordinateInt& target) const;
    // Notes a slide from the piece's cell; false when it goes round in a circle and has to stay.
    bool tryNoteSlide(const Pieces* piece);
    void movePiecesInGrid(Pieces* piece, int column, int row);
    void countDownDropOver(float dt);
    void postPiecesDrop(); // tells the views of `movedPieces`

    // Copies of what a portal swallows; the pool owns them until they are dropped.
    Pieces* copyForTransmit(const Pieces* piece, const CoordinateInt& cell, const MatchVec2& position);
    ItemBase* copyAttachedItem(const ItemBase* attached, Pieces* copy);
    ItemBase* attachedItemOf(const CoordinateInt& cell, const Pieces* piece) const; // a fly or an ice box
    void dropTransmitCopy(Pieces* copy); // with the copies of what sits on it

    // The kind of a fixed drop's value, colourless when it names none.
    virtual PiecesType kindOfFixedDrop(int value) const = 0;
    // Puts a new piece where it enters, and sets it going.
    virtual void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) = 0;

    std::vector<Pieces*> movedPieces; // since the last post, all within one update
    float dropOverDelay = 0;          // seconds since the last piece stopped that still count as moving

private:
    struct NewPieces {
        PiecesType kind = PiecesColourless;
        PiecesEffectType effect = EffectNone;
        int level = 1;
        std::optional<int> iceBoxLevel;
    };

    // refill/PiecesCreation.cpp
    void createPieces(ItemPiecesCreate* creator);
    NewPieces chooseNewPieces(const ItemPiecesCreate* creator);
    bool takeFixedDrop(const ItemPiecesCreate* creator, NewPieces& made);
    bool takeCollectable(const ItemPiecesCreate* creator, NewPieces& made);
    bool takeControlledKind(const ItemPiecesCreate* creator, NewPieces& made) const;
    PiecesType drawColour();
    int drawLevel(MyElement element) const;

    std::map<MyElement, bool> createRequestFlags; // asked of the creators and still missing
    // Since the last move: piece and code of the cell that it left, how often.
    std::map<std::pair<ObjectId, int>, int> slides;
    int coloursDrawn = 0; // since the last move
};

// Refill by falling: always towards row 0, accelerating, with slides into cells that nothing can fall into.
class DropControl final : public RefillControl {
public:
    explicit DropControl(MatchDataPool* pool);

    void initData() override;
    void update(float dt) override;
    bool handleComplete() override;

private:
    // Motion: refill/DropControl.cpp
    void updatePiecesDrop(float dt);
    void updateFixedPiecesDrop(Pieces* piece, float dt);
    bool fallToNextCell(Pieces* piece);
    void fixedVecticalDropPosAndSpeed(Pieces* piece);
    void piecesIntoDropping(Pieces* piece, DropType dropType, bool fromPortal);
    PiecesType kindOfFixedDrop(int value) const override;
    void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) override;

    // What starts to fall: refill/DropStarts.cpp
    void checkPiecesDrop();
    void checkVerticalDrop();
    void checkPiecesCreate();
    void checkSlantDropInColumn(int column);
    void checkSlantDrop(int column, int topRow, int bottomRow);
    bool isFedByTransmit(int column, int row) const;
    bool isJustLeft(int column, int row) const;
    bool slideInto(const CoordinateInt& target);

    // Portals: refill/DropTransmit.cpp
    ItemTransmit* entranceOf(const ItemTransmit* exit) const;
    void updateTransmit(float dt);
    void checkTransmitDrop();
    void startTransmit(Pieces* piece, ItemTransmit* entrance, ItemTransmit* exit);
    void checkTransmitEnd();

    std::vector<uint8_t> cellNotSlidFrom; // by cell code; 0 where a piece slid away in this update
    std::vector<PiecesRef> droppingPieces;
};

// Refill from cell to cell along the tiles' directions. A piece that arrives may go straight on; a cell that
// a resting piece has left stays locked for a moment, which keeps the pieces apart.
class DropControlV2 final : public RefillControl {
public:
    explicit DropControlV2(MatchDataPool* pool);

    void update(float dt) override;
    bool handleComplete() override;

private:
    struct MovePosLock {
        CoordinateInt cell;
        float remainTime;
    };

    // Motion: refill/DropControlV2.cpp
    void updateMovePosUnlock(float dt);
    void updatePiecesMove(float dt);
    bool checkMovingPiecesArriveTargetPos(const Pieces* piece, float step) const;
    void piecesStartingMove(Pieces* piece, const CoordinateInt& direction);
    void increaseMovePosLock(const CoordinateInt& cell);
    void checkPiecesOverMove(float dt);
    void endMove(Pieces* piece);
    void resumePiecesMovedOverJust();
    PiecesType kindOfFixedDrop(int value) const override;
    void startNewPieces(Pieces* piece, const ItemPiecesCreate* creator) override;

    // Which pieces move on: refill/MoveStarts.cpp
    void checkPiecesMove();
    void checkMoveIntoCell(const CoordinateInt& cell);
    CoordinateInt pickSource(const CoordinateInt& cell); // NoCell when nothing can come
    bool checkMoveAtSourcePosBlockByFence(int column, int row) const;
    Pieces* piecesReadyToMove(const CoordinateInt& cell) const;
    void movePieces(Pieces* piece, const CoordinateInt& target, const CoordinateInt& direction);
    void checkPiecesCreate();
    void checkPiecesSlantFill();
    void checkSlantFillInLine(const std::vector<CoordinateInt>& line);
    void checkPiecesSlatMove(const std::vector<CoordinateInt>& line, int low, int high);
    bool slideInto(const CoordinateInt& target);

    // Portals: refill/MoveTransmit.cpp
    void piecesIntoTransmit(Pieces* piece, const CoordinateInt& entrance);
    void updateTransmitCopyPiecesMove();

    std::vector<PiecesRef> movedOverJustPieces;
    std::vector<PiecesRef> movingPieces;
    std::vector<MovePosLock> movePosLocks;
    std::vector<CoordinateInt> sources; // of the cell that is looked at
};
