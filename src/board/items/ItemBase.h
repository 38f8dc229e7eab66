#pragma once

#include "board/model/Pieces.h"

#include <vector>

enum ItemTypeEnum : int {
    ItemTypeNone = 0,
    ItemTypeIceCake = 1,
    ItemTypeSnowCake = 2,
    ItemTypeVine = 3,
    ItemTypeTransmit = 4,
    ItemTypePiecesCreate = 5,
    ItemTypeCollectionHole = 6,
    ItemTypeRoadFinal = 7,
    ItemTypeChocolate = 8,
    ItemTypeDoubleBox = 9,
    ItemTypeFly = 10,
    ItemTypeEgg = 11,
    ItemTypeChocMachine = 12,
    ItemTypeColourStone = 13,
    ItemTypeBearBottomIce = 14,
    ItemTypeTransBoard = 15,
    ItemTypeWhiteChoc = 16,
    ItemTypeJellyCake = 17,
    ItemTypeJam = 18,
    ItemTypeMagicStone = 19,
    ItemTypeMagicBox = 20,
    ItemTypeIceBrick = 21,
    ItemTypeMarshmallowLump = 22,
    ItemTypeMarshmallowNet = 23,
    ItemTypePoppingSorbel = 24,
    ItemTypeHoney = 25,
    ItemTypeBearInHoney = 26,
    ItemTypeBlackSorbel = 27,
    ItemTypeHardStone = 28,
    ItemTypeRocketShell = 29,
    ItemTypeFence = 30,
    ItemTypeLamp = 31,
    ItemTypeFruitDish = 32,
    ItemTypeMushroom = 33,
    ItemTypeIceBox = 34,
    ItemTypeJellyBomb = 35,
    ItemTypeCatNest = 36,
    ItemTypeCat = 37,
    ItemTypeMailBox = 38,
    ItemTypeSafeBox = 39,
    ItemTypeCurtain = 40,
    ItemTypePotion = 41,
    ItemTypeCollectionCreator = 42,
};
inline constexpr int ItemTypeCount = 43;

// The layer that an item takes in its cell; one item each in the upper three.
enum ItemOrderEnum : int {
    ItemOrderList = 0,
    ItemOrderBottom = 1,
    ItemOrderPieces = 2,
    ItemOrderTop = 3,
};

// How a kind answers one of the rule questions. Kinds whose answer hangs on more override the question.
enum class ItemAnswer : uint8_t {
    Never,
    Always,
    ColorEffect, // only to a colour effect
    WhileIdle,   // while it is not being matched
};

// What sets one kind of item apart, as far as it is a value. ItemKinds.cpp has the table.
struct ItemKind {
    enum Flag : uint8_t {
        ForbidDrop = 1,
        ForbidSwap = 2,
        Occupy = 4,
        ForbidMatch = 8,
        Cover = 16,
        TransBoard = 32,
        MultiLink = 64,
    };

    ItemTypeEnum type;
    MyElement element;
    ItemOrderEnum order;
    uint8_t flags;
    const int* baseScore; // tuning values, null for 0
    const float* processTime;
    const float* recoverTime;
    ItemAnswer effectMatch;      // struck by effects on its cell
    ItemAnswer piecesRoundMatch; // by a match beside it
    ItemAnswer effectRoundMatch; // by an effect beside it
    ItemAnswer breakJamSpread;
    ItemAnswer fishFirstMatchTarget;
    bool attachPieces;
};

const ItemKind& itemKind(ItemTypeEnum type);
// The kind that an element id makes; the row of ItemTypeNone for ids that make no item.
const ItemKind& itemKindOfElement(MyElement element);

// Everything on the board that is no piece. An item keeps its state and answers the rules' questions;
// it never acts on the board.
class ItemBase : public BlockBase {
public:
    // Takes element, layer, flags and score from the kind's row.
    ItemBase(ItemTypeEnum type, int level);

    virtual bool itemNeedEffectMatch() const;
    virtual bool itemNeedPiecesRoundMatch(PiecesType color) const;
    virtual bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const;
    virtual bool getBreakJamSpread() const;
    virtual bool isFishFirstMatchTarget() const;
    virtual bool isAttachPieces() const { return m_kind->attachPieces; }
    virtual float itemMatchProcessTime() const; // how long it breaks
    virtual float itemMatchRecoverTime() const; // how long it shows a hit that it survived

    virtual bool takesHit() const { return getItemLevel() > 0; } // as it is now; some stay when all is taken
    // One hit; false when the item ignores it. `info` may be null.
    virtual bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info);
    virtual void itemIntoMatchRecover();

    BOARD_FIELD(ItemOrderEnum, OrderType, ItemOrderList)
    BOARD_FIELD(bool, IsForbidPiecesDrop, false)
    BOARD_FIELD(bool, IsForbidPiecesSwap, false)
    BOARD_FIELD(ItemTypeEnum, ItemType, ItemTypeNone)
    BOARD_FIELD(bool, IsOccupyTerrain, false)
    BOARD_FIELD(bool, IsForbidPiecesNormalMatch, false)
    BOARD_FIELD(bool, IsOverCoverPieces, false)
    BOARD_FIELD(bool, EnableWithTransBoard, false)
    BOARD_FIELD(int, MatchBaseScore, 0)
    BOARD_FIELD(bool, IsMultiLinkItem, false)

protected:
    void intoMatching(float processTime); // starts to break

private:
    bool answer(ItemAnswer rule, MatchTypeEnum type = MatchTypeSingle) const;

    const ItemKind* m_kind;
};

// One of the four parts of a two-by-two item. The reality part at the top left answers for the block.
class ItemMultiLink : public ItemBase {
public:
    ItemMultiLink(ItemTypeEnum type, int level, ItemMultiLink* reality, SquareCornerTypeEnum corner);

    int getItemLevel() const override;
    void setItemLevel(int level) override;
    bool isMatchStateNone() const override;
    bool isMatchRecoverStateNone() const override;

    bool isReality() const { return getRealityObject() == nullptr; }
    const std::vector<ItemMultiLink*>& getLinkedObject() const; // corners 2, 3, 4
    const std::vector<ItemMultiLink*>& getAllObject() const;    // the reality part first
    void addLinkedObject(ItemMultiLink* part);
    void allIntoMatching();

    BOARD_FIELD(ItemMultiLink*, RealityObject, nullptr)
    BOARD_FIELD(SquareCornerTypeEnum, CornerType, CornerTopLeft)

protected:
    const ItemMultiLink& reality() const; // of this part's block
    ItemMultiLink& reality();

private:
    std::vector<ItemMultiLink*> m_linkedObject;
    std::vector<ItemMultiLink*> m_allObject;
};
