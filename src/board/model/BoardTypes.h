#pragma once

#include "base/geom.h"

#include <array>
#include <cstdint>

// The vocabulary of the board: cells, directions, kinds of pieces, special effects, element ids.
// The numbers are those of the level documents.

// Names a block or a running effect within one level; 0 names none.
using ObjectId = uint64_t;

// A position in board units.
using MatchVec2 = engine::Vec2;

// A cell, or a step from one cell to another. Column 0 is the left one, row 0 the bottom one.
struct CoordinateInt {
    int column = 0;
    int row = 0;

    bool operator==(const CoordinateInt&) const = default;
    constexpr CoordinateInt operator+(CoordinateInt o) const { return {column + o.column, row + o.row}; }
    constexpr CoordinateInt operator-(CoordinateInt o) const { return {column - o.column, row - o.row}; }
    constexpr CoordinateInt operator-() const { return {-column, -row}; }
};

inline constexpr CoordinateInt NoCell{-1, -1};

inline constexpr CoordinateInt DirectionUp{0, 1};
inline constexpr CoordinateInt DirectionDown{0, -1};
inline constexpr CoordinateInt DirectionLeft{-1, 0};
inline constexpr CoordinateInt DirectionRight{1, 0};
inline constexpr CoordinateInt DirectionUpLeft{-1, 1};
inline constexpr CoordinateInt DirectionUpRight{1, 1};
inline constexpr CoordinateInt DirectionDownLeft{-1, -1};
inline constexpr CoordinateInt DirectionDownRight{1, -1};

// Neighbours are always visited in these orders; results that are lists keep them.
inline constexpr std::array RoundDirectionList{DirectionUp, DirectionDown, DirectionLeft, DirectionRight};
inline constexpr std::array SlantDirectionList{DirectionUpLeft, DirectionUpRight, DirectionDownLeft,
                                               DirectionDownRight};
inline constexpr std::array AllDirectionList{DirectionUp,       DirectionDown,     DirectionLeft,
                                             DirectionRight,    DirectionUpLeft,   DirectionUpRight,
                                             DirectionDownLeft, DirectionDownRight};

// A direction as level documents give it. Fences number their sides differently, see ItemFence.
enum DirectionTypeEnum : int {
    DirectionTypeNone = 0,
    DirectionTypeUp = 1,
    DirectionTypeRight = 2,
    DirectionTypeDown = 3,
    DirectionTypeLeft = 4,
};

// The step of a numbered direction; (0, 0) for a number that names none.
CoordinateInt stepOfDirection(DirectionTypeEnum direction);

// What a piece is. 1 to 6 are the base colours.
enum PiecesType : int {
    PiecesNone = -1,      // no kind could be drawn
    PiecesColourless = 0, // a special that lost its colour
    PiecesRed = 1,
    PiecesYellow = 2,
    PiecesOrange = 3,
    PiecesBlue = 4,
    PiecesGreen = 5,
    PiecesPurple = 6,
    PiecesClear = 7,
    PiecesCollectA = 8, // brought to a collection hole
    PiecesCollectB = 9,
    PiecesLollipop = 10, // an obstacle with levels; lines stop at it
    PiecesWalnut = 11,   // an obstacle with levels
    PiecesBalloon = 12,  // matches like a colour, then bursts
    PiecesBrittle = 13,  // an obstacle with levels that a colour effect beside it breaks too
    PiecesCoin = 14,     // like 13, without levels
};
inline constexpr int PiecesTypeCount = 15;

// The kinds that match normally. The n-th colour switch or weight of a level belongs to the n-th kind.
inline constexpr std::array NormalPiecesTypeOrder{PiecesRed,   PiecesYellow, PiecesOrange, PiecesBlue,
                                                  PiecesGreen, PiecesPurple, PiecesBalloon};

// The special effect that a piece carries.
enum PiecesEffectType : int {
    EffectNone = 0,
    EffectFish = 1,
    EffectVertical = 2,
    EffectHorizontal = 3,
    EffectBomb = 4,
    EffectColor = 5,
    EffectChameleon = 6, // shown as a bottle; changes its colour once a turn
    EffectGift = 7,      // breaking it releases a special or an element
};

// What a pieces creator may drop, as bits of its level.
enum DropAvailableEnum : int {
    DropNothing = 0,
    DropColors = 1,
    DropCollectables = 2,
    DropLollipops = 4,
    DropChameleons = 8,
    DropWalnuts = 16,
    DropIceBoxes = 32,
    DropCoins = 64,
};
inline constexpr std::array TotalDropAvailableList{
    DropColors, DropCollectables, DropLollipops, DropChameleons, DropWalnuts, DropIceBoxes, DropCoins};

// The ids by which level documents and the pool's records name what stands on a cell.
enum MyElement : int {
    EleNone = -9999,
    EleCurtain = -5,
    EleCat = -4,
    EleMarshmallowNet = -3,
    EleTransmitIn = -2,  // a portal's entrance
    EleTransmitOut = -1, // its exit
    ElePiecesCreate = 1,
    EleHole = 2,
    EleEmptyStart = 3, // a cell without a piece at the start
    EleRed = 4,
    EleYellow = 5,
    EleOrange = 6,
    EleBlue = 7,
    EleGreen = 8,
    ElePurple = 9,
    EleHorizontal = 10,
    EleVertical = 11,
    EleBomb = 12,
    EleColor = 13,
    EleIceCake = 14,
    EleSnowCake = 15,
    EleVine = 16,
    EleCollectA = 17,
    EleCollectB = 18,
    EleCollectionHole = 19,
    EleLollipop = 20,
    EleChameleon = 21,
    EleChocolate = 22,
    EleDoubleBox = 23,
    EleFly = 24,
    EleEgg = 25,
    EleChocMachine = 26,
    EleColourStone = 27,
    EleBearBottomIce = 28,
    EleRandomBear = 29, // a cell where a bear may appear
    EleTransBoard = 30,
    EleWhiteChoc = 31,
    EleGiftBox = 32,
    EleJellyCake = 33,
    EleJam = 34,
    EleMagicStone = 35,
    EleIceBrick = 36,
    EleMagicBox = 37,
    EleMarshmallowLump = 38,
    ElePoppingSorbel = 39,
    EleHoney = 40,
    EleBearInHoney = 41,
    EleBlackSorbel = 42,
    EleHardStone = 43,
    EleRocketShell = 44,
    EleTileDirection = 45,
    EleRoadFinal = 46,
    EleFish = 47,
    EleWalnut = 48,
    EleFence = 49,
    EleLamp = 50,
    EleFruitDish = 51,
    EleMushroom = 52,
    EleIceBox = 53,
    EleJellyBomb = 54,
    EleBalloon = 55,
    EleCatNest = 56,
    EleMailBox = 57,
    EleBrittle = 58,
    EleSafeBox = 59,
    ElePotion = 60,
    EleCoin = 61,
    EleCollectionCreator = 62,
    EleCollectionCell = 63, // a cell that a collection creator may fill
    EleEnd,                 // no element: new ones go before it
};

// What every cell counts; the state holds while its counter is above 0.
enum ChessBoardStateEnum : int {
    StateDropLocked = 1,   // nothing falls in: an effect works on the cell, or a move into it is under way
    StateStrikeTarget = 2, // a strike is on its way here
};

// The corner of a two-by-two block, clockwise from the owning part at the top left.
enum SquareCornerTypeEnum : int {
    CornerTopLeft = 1,
    CornerTopRight = 2,
    CornerBottomRight = 3,
    CornerBottomLeft = 4,
};

// The source of object ids, restarted at 1 for every level.
class MatchUUIDCreator {
public:
    static MatchUUIDCreator* getInstance();

    ObjectId getUUID() { return m_next++; }
    void clearUUID() { m_next = 1; }

private:
    ObjectId m_next = 1;
};
