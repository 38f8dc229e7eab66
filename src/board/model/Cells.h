#pragma once

#include "board/items/ItemBase.h"
#include "board/model/Field.h"

#include <vector>

class ItemFence;

// The items of one cell: one each under, in place of and over the piece, and a list of those that take
// no layer. It owns them.
class MatchItem {
public:
    MatchItem() = default;
    ~MatchItem();
    MatchItem(const MatchItem&) = delete;
    MatchItem& operator=(const MatchItem&) = delete;

    void addItem(ItemBase* item); // does not delete what held the layer before
    void addItems(const std::vector<ItemBase*>& items);
    bool removeItem(ItemBase* item); // does not delete it
    void removeAwayWithTransBoard(std::vector<ItemBase*>& out);

    std::vector<ItemBase*> getWholeItems() const;
    ItemBase* getBottomOrderItem() const { return bottomItem; }
    ItemBase* getPiecesOrderItem() const { return piecesItem; }
    ItemBase* getTopOrderItem() const { return topItem; }
    bool isHaveBottomOrderItem() const { return bottomItem; }
    bool isHavePiecesOrderItem() const { return piecesItem; }
    bool isHaveTopOrderItem() const { return topItem; }
    bool isHaveFixedOrderTypeItem(int order) const;
    bool isNotAnyOrderItem() const { return !bottomItem && !piecesItem && !topItem; }

    ItemBase* getFixedTypeItem(MyElement element) const;
    bool isHaveFixedItem(MyElement element) const { return getFixedTypeItem(element); }

    bool isHaveOccupyTerrain() const;
    bool isHaveForbidPiecesDrop() const;
    bool isHaveForbidPiecesSwap() const { return topItem; }
    bool isHaveForbidPiecesNormalMatch() const;
    bool isHaveOverCoverPieces() const;
    bool isHaveNeedEffectMatchItem() const;
    bool isHaveBreakJamSpread() const;
    bool isHaveFishFirstMatchTarget() const;
    bool isHavePiecesCreate() const;
    bool isHaveTransmitOut() const;
    bool isHaveCollectionHole() const;

    bool isHaveItemFence(const CoordinateInt& side) const { return getItemFence(side); }
    ItemFence* getItemFence(const CoordinateInt& side) const;
    ItemBase* getClickRespondItemAtColumnRow(int column, int row) const; // what answers a tap

private:
    ItemBase* inList(MyElement element) const;

    ItemBase* bottomItem = nullptr;
    ItemBase* piecesItem = nullptr;
    ItemBase* topItem = nullptr;
    std::vector<ItemBase*> orderZeroItems;
};

// The ground of one cell. A hole has none.
class MatchTile final {
public:
    MatchTile(int column, int row);

    void setBelongLineIndex(int index);
    const std::vector<int>& getBelongLineIndexList() const { return belongLineIndexList; }

    BOARD_FIELD(int, Column, 0)
    BOARD_FIELD(int, Row, 0)
    BOARD_FIELD(bool, IsHole, false)
    BOARD_FIELD(bool, IsStartPosInLine, false)                // nothing feeds this cell
    BOARD_FIELD(bool, IsEndPosInLine, false)                  // pieces stop here
    BOARD_FIELD(CoordinateInt, TileDirection, DirectionDown)  // the step that a piece takes from here
    BOARD_FIELD(bool, ExistTransmitIn, false)                 // a portal's entrance
    BOARD_FIELD(CoordinateInt, PartnerTransmitOutPos, NoCell) // its exit
    BOARD_FIELD(bool, existTransmitOut, false)
    BOARD_FIELD(CoordinateInt, PartnerTransmitInPos, NoCell)

private:
    std::vector<int> belongLineIndexList;
};

// One swap of two pieces, or the tap on a special, while it is carried out.
class MatchSwap final {
public:
    enum Phase : int {
        Finished = -1,
        Swapping = 0,
        SwappingBack = 1,
    };

    MatchSwap() = default;
    MatchSwap(Pieces* first, Pieces* second)
        : firstPieces(first)
        , secondPieces(second) {}
    // A fresh record of the same two pieces: nothing else is taken over.
    explicit MatchSwap(const MatchSwap& other)
        : firstPieces(other.firstPieces)
        , secondPieces(other.secondPieces) {}
    MatchSwap(MatchSwap&&) = default;
    MatchSwap& operator=(MatchSwap&&) = default;

    bool isSamePiecesType() const;
    bool isBothEffectPiecesSwapMatch() const;
    bool isDoubleClickEffect() const;
    bool isContainColorPieces() const;
    bool isColorEffectWithNormalEffect() const;
    bool isColorEffectWithNormalPieces() const;
    bool isColorEffectWithColorEffect() const;

    int phase = Swapping;
    float remainTime = 0;
    PiecesRef firstPieces; // the one that the player moved
    PiecesRef secondPieces;
    bool isForceSwap = false;
    bool isEffectSwap = false;       // fires specials; the match controller then takes the record over
    bool isSinglePieces = false;     // a possible move of one special alone
    bool isSingleEffectSwap = false; // only `effectPieces` fires
    PiecesRef effectPieces;
    PiecesType aimPiecesType = PiecesColourless; // what a colour effect of this swap aims at
    std::vector<PiecesRef> lockedPieces;         // barred from swapping until the swap is resolved
};

// One match found on the board. Its pieces stay the board's; it lives within one frame.
class MatchChain final {
public:
    void addPieces(Pieces* piece) { piecesList.push_back(piece); }
    bool isPiecesExist(const Pieces* piece) const;
    std::vector<Pieces*>& getPiecesList() { return piecesList; }
    const std::vector<Pieces*>& getPiecesList() const { return piecesList; }

    void recordPiecesPos();
    const std::vector<CoordinateInt>& getPiecesPosList() const { return piecesPosList; }
    CoordinateInt getShowScorePos(); // settled by the first call

    Pieces* getTargetBalloonPieces() const;
    bool existMovingPieces() const;
    void clearPiecesStatus();

    BOARD_FIELD(::ChainType, ChainType, ChainNone)
    BOARD_FIELD(PiecesType, ChainPiecesType, PiecesColourless)
    BOARD_FIELD(PiecesEffectType, CreateEffectType, EffectNone) // the special that it makes
    BOARD_FIELD(Pieces*, CombineEffectPieces, nullptr)          // on this piece
    BOARD_FIELD(int, MatchBouns, 1)

private:
    std::vector<Pieces*> piecesList;
    std::vector<CoordinateInt> piecesPosList;
    CoordinateInt showScorePos = NoCell;
};
