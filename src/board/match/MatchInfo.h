#pragma once

#include "board/model/BoardTypes.h"

// How a hit travels: what struck a block, and by which way it was set off.

enum MatchTypeEnum : int {
    MatchTypeSingle = 0,      // boosters and the hits that element controls make themselves
    MatchTypeNormal = 1,      // the piece belongs to a matched chain
    MatchTypeChainRound = 2,  // beside a matched chain
    MatchTypeEffectRound = 3, // beside a cell that an effect struck
    MatchTypeHorizontal = 4,
    MatchTypeVertical = 5,
    MatchTypeFish = 6,
    MatchTypeFishRound = 7,
    MatchTypeBomb = 8,
    MatchTypeColor = 9,
    MatchTypeSwap = 10, // the two specials of a combination themselves
    MatchTypeBombWithBomb = 11,
    MatchTypeColorWithColor = 12,
    MatchTypeBalloon = 13,
    MatchTypeJellyCake = 14,
    MatchTypeJellyBomb = 15,
    MatchTypeMagicStone = 16,
    MatchTypeMagicBox = 17,
    MatchTypeStepToEffect = 18, // a remaining move turns into a special
    MatchTypeBearBottomIce = 19,
};

enum MatchWayEnum : int {
    MatchWayNone = 0,
    MatchWayNormal = 1,
    MatchWaySwap = 2,       // one of two specials that were swapped
    MatchWayEffectSwap = 3, // a special swapped with a plain piece
    MatchWayDoubleClick = 4,
    MatchWayCollected = 5,
    MatchWayAuto = 6,
    MatchWayHammer = 7,
    MatchWayCross = 8,
    MatchWayBombProp = 9,
    MatchWayRandomProp = 10,
};

enum EffectSwapEnum : int {
    EffectSwapNone = 0,
    EffectSwapLineWithLine = 1,
    EffectSwapBombWithLine = 2,
    EffectSwapBombWithBomb = 3,
    EffectSwapFishWithLine = 4,
    EffectSwapFishWithBomb = 5,
    EffectSwapFishWithFish = 6,
    EffectSwapColorWithPieces = 7,
    EffectSwapColorWithHorizontal = 8,
    EffectSwapColorWithVertical = 9,
    EffectSwapColorWithBomb = 10,
    EffectSwapColorWithFish = 11,
    EffectSwapColorWithColor = 12,
};

// The shape of a matched chain.
enum ChainType : int {
    ChainNone = 0,
    ChainSquare = 1, // a 2 by 2 block, alone or with a run of three
    ChainHorizontal = 2,
    ChainVertical = 3,
    ChainCross = 4, // an L, a T or a plus
    ChainFive = 5,  // five or more in a line and a run across it
};

// What happened to a cell in this frame, as bits.
enum CBMatchTagEnum : int {
    CBMatchTagEffect = 1, // an effect struck it
};

enum MatchShockTypeEnum : int {
    MatchShockHorizontal = 1,
    MatchShockVertical = 2,
};

// The record of one hit; every match start gets it.
struct MatchInfoDef {
    MatchTypeEnum matchType = MatchTypeSingle;
    MatchWayEnum matchWay = MatchWayNormal;
    EffectSwapEnum effectSwapType = EffectSwapNone;
    bool carryJam = false; // jam is laid where the hit lands
    PiecesType sourcePiecesType = PiecesColourless;
    ObjectId EliminateMatchID = 0; // one strike; some items take only one hit from each
};

// A piece of a matched chain, whose neighbours are hit.
struct CreateRoundMatch {
    int column = 0;
    int row = 0;
    PiecesType piecesType = PiecesColourless;
};

// A cell beside a chain, about to be hit.
struct HandleRoundMatch {
    int column = 0;
    int row = 0;
    MatchTypeEnum matchType = MatchTypeChainRound;
    PiecesType piecesType = PiecesColourless;
};

// A piece that an effect struck in this frame, whose neighbours are hit.
struct EffectRoundRecord {
    int column = 0;
    int row = 0;
    MatchTypeEnum matchType = MatchTypeSingle;
    PiecesType piecesType = PiecesColourless;
};
