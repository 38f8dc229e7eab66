#pragma once

#include "board/match/MatchInfo.h"
#include "board/model/BoardTypes.h"
#include "board/model/Field.h"

#include <cstddef>
#include <vector>

// Several rules can hold one thing at once; it is free when each has given back what it took.
class LockCount {
public:
    void increase(int n = 1) { m_count += n; }
    void decrease(int n = 1) { m_count -= n; }
    void reset() { m_count = 0; }
    bool isLocked() const { return m_count > 0; }
    int getCount() const { return m_count; }

private:
    int m_count = 0;
};

enum BlockTypeEnum : int {
    BlockTypePlain = 0,
    BlockTypePieces = 1,
    BlockTypeItem = 2,
};

enum MatchState : int {
    MatchStateNone = 0,
    MatchStateMatching = 1,
    MatchStateOver = 2, // waits to be deleted
};

enum MatchRecoverState : int {
    MatchRecoverNone = 0,
    MatchRecovering = 1, // shows a hit that it survived
};

enum DropState : int {
    DropStateNone = 0,
    DropStateMoving = 1,
};

enum DropType : int {
    DropTypeNone = 0,
    DropTypeVertical = 1,
    DropTypeSlantLeft = 2,
    DropTypeSlantRight = 3,
};

template <class T>
class BlockRef;
class Pieces;
using PiecesRef = BlockRef<Pieces>;

// Whatever stands on a cell: where it is, how far its match has got, how it moves.
class BlockBase {
public:
    BlockBase();
    virtual ~BlockBase();
    BlockBase(const BlockBase&) = delete;
    BlockBase& operator=(const BlockBase&) = delete;

    // The living block with this id, null when there is none (any more).
    static BlockBase* withID(ObjectId id);

    virtual int getItemLevel() const { return m_itemLevel; }
    virtual void setItemLevel(int level) { m_itemLevel = level; }
    virtual bool isMatchStateNone() const { return getMatchState() == MatchStateNone; }
    virtual bool isMatchRecoverStateNone() const { return getMatchRecoverState() == MatchRecoverNone; }
    virtual bool isDropStateNone() const { return getDropState() == DropStateNone; }
    virtual bool isMoveStraight() const;
    virtual MyElement getElementType() const { return m_elementType; }
    virtual void setElementType(MyElement element) { m_elementType = element; }
    ObjectId getObjUUID() const { return m_objUUID; }

    void increaseBeMatchLock() { beMatchLock.increase(); }
    void decreaseBeMatchLock() { beMatchLock.decrease(); }
    bool isBeMatchLocked() const { return beMatchLock.isLocked(); }

    // The strikes that already took a level; only a block with room for them keeps any.
    bool checkBrokenIDRepeat(ObjectId id) const;
    void recordBrokenID(ObjectId id);

    BOARD_FIELD(BlockTypeEnum, BlockType, BlockTypePlain)
    BOARD_FIELD(int, Column, -1) // -1 off the board
    BOARD_FIELD(int, Row, -1)
    BOARD_FIELD(MatchState, MatchState, MatchStateNone)
    BOARD_FIELD(MatchRecoverState, MatchRecoverState, MatchRecoverNone)
    BOARD_FIELD(DropState, DropState, DropStateNone)
    BOARD_FIELD(DropType, DropType, DropTypeNone)
    BOARD_FIELD(CoordinateInt, MoveDirection, {})
    BOARD_FIELD(CoordinateInt, LastMoveDirection, {})
    BOARD_FIELD(float, MatchProcessTime, 0) // seconds left, like the next two
    BOARD_FIELD(float, MatchRecoverTime, 0)
    BOARD_FIELD(float, OverToDeleteTime, 0)
    BOARD_FIELD(float, MoveSpeed, 0) // board units a second, for moves from cell to cell
    BOARD_FIELD(bool, ArriveTargetPos, false)
    BOARD_FIELD(float, SpeedX, 0) // board units an update, for falls
    BOARD_FIELD(float, SpeedY, 0)
    BOARD_FIELD(MatchVec2, CurrentPos, {})
    BOARD_FIELD(int, Tag, 0) // 1 while queued for an automatic match

    CoordinateInt getCell() const { return {getColumn(), getRow()}; }
    void setCell(int column, int row) {
        setColumn(column);
        setRow(row);
    }

protected:
    void keepBrokenIDs(size_t room);

    LockCount beMatchLock;

private:
    ObjectId m_objUUID;
    MyElement m_elementType = MyElement(0);
    int m_itemLevel = 0;
    size_t m_brokenIDRoom = 0;
    std::vector<ObjectId> m_brokenIDBuffer;
};

// Holds on to a block across frames: null once the block is gone.
template <class T>
class BlockRef {
public:
    BlockRef() = default;
    BlockRef(const T* block)
        : m_id(block ? block->getObjUUID() : 0) {}

    T* get() const { return static_cast<T*>(BlockBase::withID(m_id)); }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }
    ObjectId getID() const { return m_id; }

private:
    ObjectId m_id = 0;
};

// A piece: its kind, its special effect, and the marks and locks by which matching, swapping and
// refill agree who works on it.
class Pieces final : public BlockBase {
public:
    Pieces() { setBlockType(BlockTypePieces); }

    MyElement getElementType() const override;

    PiecesEffectType getPiecesEffectType() const { return m_effectType; }
    void changePiecesEffect(PiecesEffectType effect);
    void changePiecesLevel(int level);
    float piecesMatchNeedTime() const;
    MatchTypeEnum getMatchTypeWhenStriked() const; // the strike that the piece's own effect makes
    void piecesIntoCombining();
    bool needEffectRoundMatch(MatchTypeEnum matchType) const;

    bool isBaseColorTypePieces() const;
    bool isCouldNormalMatchType() const;
    bool isNormalOrColorPieces() const;
    bool isCollectionTypePieces() const;
    bool isObstaclePieces() const;
    bool isBreakJamSpread() const;
    bool isFishFirstMatchTarget() const;
    bool isEffectNone() const;
    bool isNormalEffectPieces() const;   // fish, line or bomb
    bool couldSwapMatchDirectly() const; // a swap fires it without a match
    bool couldBeCombine() const;         // it may become the special of its chain
    bool couldMatchByEffect() const;

    void increaseDropLock(int n) { dropLock.increase(n); }
    void decreaseDropLock(int n) { dropLock.decrease(n); }
    bool isMoveLocked() const { return dropLock.isLocked(); }
    void increaseSwapLock() { swapLock.increase(); }
    void decreaseSwapLock() { swapLock.decrease(); }
    bool isSwapLocked() const { return swapLock.isLocked(); }
    void increaseBeEffectMatchLock() { beEffectMatchLock.increase(); }
    void decreaseBeEffectMatchLock() { beEffectMatchLock.decrease(); }
    bool isBeEffectMatchLocked() const { return beEffectMatchLock.isLocked(); }

    BOARD_FIELD(PiecesType, PiecesType, PiecesColourless)
    BOARD_FIELD(bool, NormalMatchEnable, true)
    BOARD_FIELD(bool, CombineFirst, false)  // swapped just now: takes the special of its chain
    BOARD_FIELD(bool, MovedOverJust, false) // ended a move from cell to cell in the last update
    BOARD_FIELD(bool, BeInSwapping, false)
    BOARD_FIELD(bool, BeInCombining, false) // becoming the special of its chain
    BOARD_FIELD(float, CombineRemainTime, 0)
    BOARD_FIELD(PiecesRef, MirroringPieces, {})  // on the copy that a portal shows: the real piece
    BOARD_FIELD(bool, ChainMatchBeResist, false) // a cover took its hit in the chain
    BOARD_FIELD(bool, MatchCompleteMission, false)
    BOARD_FIELD(ObjectId, MatchCompleteCurtainCollectID, 0) // the curtain that its match counted for
    BOARD_FIELD(bool, BeColorEffectHit, false)
    BOARD_FIELD(bool, WillBeCollect, false)
    // Waits to fire as half of a combination: another strike matches it, but its own effect stays quiet.
    BOARD_FIELD(bool, WaitInCombination, false)

    std::vector<PiecesType> colorHistory; // of a chameleon, oldest first

private:
    friend class BoardCheck;

    PiecesEffectType m_effectType = EffectNone;
    LockCount dropLock;
    LockCount swapLock;
    LockCount beEffectMatchLock;
};
