/*
 * Ties each message number to the data that travels with it. A poster creates the struct, fills
 * its fields and hands it to MsgDispatch, which passes the number and a MsgBase pointer to the
 * receivers. A receiver picks the struct by the number and casts to it, so the two must stay
 * paired. Messages marked as plain have no struct here and use MsgBase itself, with a data pointer
 * where one is noted. Board objects are named by bare pointers or by ids, and a message owns none
 * of them.
 */
#pragma once

#include "board/effects/EffectTargets.h"
#include "board/match/MatchInfo.h"
#include "board/messages/MsgDispatch.h"
#include "board/model/BoardTypes.h"

#include <map>
#include <vector>

// Only pointers to these types are used below, so declaring them is enough and the header need not
// pull in their definitions.
class BlockBase;
class ItemBase;
class ItemBlackSorbel;
class ItemEgg;
class ItemFly;
class ItemMagicBox;
class ItemMagicStone;
class ItemMultiLink;
class ItemTransBoard;
class MatchChain;
class Pieces;
// These two are structs that appear only behind pointers to lists. A receiver that reads the
// records has to include their definitions itself.
struct RecordMission;
struct RecordScore;

// What the board tells its views. Each message carries its own id, so that a poster only fills the
// fields. A list that a message has is a copy; a pointer to a list is lent for the time of the post.

enum MsgDispatchType : int {
    // The enum is unscoped and based on int, so its values go straight into the int parameter of
    // MsgDispatch::postMsg. Each value must stay unique, since a receiver has nothing else to tell
    // the struct by.
    MsgTypeOperateAccepted = 1, // plain: a swap, a tap or a booster was taken
    MsgTypeSwapPieces = 2,
    MsgTypePiecesNormalMatch = 3,
    MsgTypePiecesDrop = 4,
    MsgTypeTransmitCopyOver = 5, // plain, `data`: ObjectId of the portal's copy that goes
    MsgTypePiecesMatch = 6,
    MsgTypeFishStartFly = 7,
    MsgTypeHorizontalMatch = 8,
    MsgTypeVerticalMatch = 9,
    MsgTypeBombMatch = 10,
    MsgTypeColorMatch = 11,
    MsgTypeColorMatchInProcess = 12,
    MsgTypeColorMatchEnd = 13,
    MsgTypeLineWithLineMatch = 14,
    MsgTypeFishWithLineMatch = 15,
    MsgTypeFishWithFishMatch = 16,
    MsgTypeFishWithBombMatch = 17,
    MsgTypeBombWithLineMatch = 18,
    MsgTypeBombWithBombMatch = 19,
    MsgTypeColorWithNormalEffectMatch = 20,
    MsgTypeColorWithNormalEffectMatchInProcess = 21,
    MsgTypeColorWithColorMatch = 22,
    MsgTypeItemMatch = 23,
    MsgTypeBombPropMatch = 24,
    MsgTypeStepToEffect = 25, // plain, `data`: Pieces that a remaining move turns into a special
    MsgTypeChameleonEffect = 26,
    MsgTypeShuffle = 27,
    MsgTypeRandomChangeToEffectPieces = 28,
    MsgTypeScoreUpdate = 29,
    MsgTypeMissionUpdate = 30,
    MsgTypeStatisticUpdate = 31,
    MsgTypeChocolateSpread = 32,
    MsgTypeChocolateGrow = 33,
    MsgTypeMarshmallowSpread = 34,
    MsgTypeMarshmallowGrow = 35,
    MsgTypePoppingSorbelCollect = 36,
    MsgTypeItemMove = 37,
    MsgTypeItemFlyJump = 38,
    MsgTypeItemFlyBreakDown = 39,
    // Posted by the chain round control only when the fly refuses the hit. The data points to a
    // local of the poster and ends with the post.
    MsgTypeFlyRoundHit = 40, // plain, `data`: ObjectId of a fly beside a match
    MsgTypeItemEggMatch = 41,
    MsgTypeItemEggBrood = 42,
    MsgTypeCollectionCreate = 43,
    MsgTypeItemTransBoard = 44,
    MsgTypeGiftPiecesMatch = 45,
    MsgTypeJellyCakeBombStart = 46,
    MsgTypeJellyBombBombStart = 47,
    MsgTypeMagicStoneBombStart = 48,
    MsgTypeStrikeMatchMagicBox = 49,
    MsgTypeStrikeLuanchRocketShell = 50,
    MsgTypeBlackSorbelMatch = 51,
    MsgTypeLampAutoUpgrade = 52,
    MsgTypeMushroomWholeMatch = 53,
    MsgTypeBalloonBombMatch = 54,
    MsgTypeCreateJam = 55,
    // The gap before 80 does no harm, because a limit compares single values and does not count
    // through them.
    MsgTypeEncourageMatchCombo = 80,
    MsgTypeNewTurn = 81, // plain
    MsgTypeGameStateChange = 82,
    MsgTypeMissionAllComplete = 83, // plain
    MsgTypeGameOver = 84,
    MsgTypeMatchPosHighLight = 85,
    MsgTypePiecesSwapBeObstruct = 86,
    MsgTypeStepConsume = 87,
    MsgTypeLineMatchBroken = 89,
    MsgTypeChessboardFocusChange = 90,
    MsgTypeCatAppear = 91,
    MsgTypeMailBoxClose = 92,
    MsgTypeTransmitStart = 93,
    MsgTypeDropCollectOccur = 94,
    // The dispatcher limits the numbers 1 to 96, so 97 lies just beyond. Any new message numbered
    // above 96 would slip past a limit in the same way.
    MsgTypeLevelWon = 97, // passes every limit
};

// The number is part of the type and is set by the constructor, so a poster can't pair a struct
// with the wrong one by accident. Two messages with the same fields are still different types.
template <MsgDispatchType id>
struct BoardMsg : MsgBase {
    BoardMsg()
        : MsgBase(id) {}
};

struct MsgSwapPieces : BoardMsg<MsgTypeSwapPieces> {
    Pieces* first = nullptr; // the one that the player moved
    Pieces* second = nullptr;
    bool swapBack = false;
    bool forced = false;
    bool sameKind = false;
};

// The list is copied but the chains are not: a receiver may keep the list, yet its pointers last
// only as long as the chains themselves.
struct MsgPiecesNormalMatch : BoardMsg<MsgTypePiecesNormalMatch> {
    std::vector<MatchChain*> chains;
};

struct MsgPiecesDrop : BoardMsg<MsgTypePiecesDrop> {
    std::vector<Pieces*> pieces;
};

// A poster that leaves the type and way alone reports a MatchTypeSingle with no way, so other
// matches must fill both.
struct MsgPiecesMatch : BoardMsg<MsgTypePiecesMatch> {
    Pieces* pieces = nullptr;
    MatchTypeEnum matchType = MatchTypeSingle;
    MatchWayEnum matchWay = MatchWayNone;
};

// Both lists are held by value, so a receiver can take them over for an animation that outlasts
// the post.
struct MsgFishStartFly : BoardMsg<MsgTypeFishStartFly> {
    std::vector<FishFlyInfo> flights;
    std::vector<CoordinateInt> roundCells;
};

// A line has one id for each of its two directions, not one for the whole. An id that the poster
// doesn't set stays 0.
struct MsgHorizontalMatch : BoardMsg<MsgTypeHorizontalMatch> {
    int column = -1;
    int row = -1;
    MatchWayEnum matchWay = MatchWayNone;
    ObjectId LeftUUID = 0;
    ObjectId RightUUID = 0;
};

struct MsgVerticalMatch : BoardMsg<MsgTypeVerticalMatch> {
    int column = -1;
    int row = -1;
    MatchWayEnum matchWay = MatchWayNone;
    ObjectId TopUUID = 0;
    ObjectId BottomUUID = 0;
};

struct MsgBombMatch : BoardMsg<MsgTypeBombMatch> {
    int column = -1;
    int row = -1;
    std::vector<CoordinateInt> cells;
};

// Goes with the two messages below: this one lists the aims, the next reports a single piece, and
// the last gives ids.
struct MsgColorMatch : BoardMsg<MsgTypeColorMatch> {
    Pieces* colorPieces = nullptr;
    PiecesType aimType = PiecesColourless;
    std::vector<RecordColorMatch> aims;
};

struct MsgColorMatchInProcess : BoardMsg<MsgTypeColorMatchInProcess> {
    Pieces* pieces = nullptr;
    bool blocked = false; // an item over the piece stands in the way
    // An id instead of a pointer, so it can still be compared when the colour piece itself is
    // gone.
    ObjectId colorPiecesID = 0;
    // Lets a receiver recognise the final step without counting the aims.
    bool last = false;
};

// Holds ids, not pointers, so a receiver can look up its own views without touching pieces that
// may no longer exist.
struct MsgColorMatchEnd : BoardMsg<MsgTypeColorMatchEnd> {
    std::vector<ObjectId> pieces;
};

// Two crossing lines with two directions each make the four ids below.
struct MsgLineWithLineMatch : BoardMsg<MsgTypeLineWithLineMatch> {
    Pieces* first = nullptr;
    Pieces* second = nullptr;
    int column = -1;
    int row = -1;
    ObjectId horizontalLeftUUID = 0;
    ObjectId horizontalRightUUID = 0;
    ObjectId verticalTopUUID = 0;
    ObjectId verticalBottomUUID = 0;
};

// The three fish combinations: stage 1 when one starts, 2 when its fish take off. At stage 2 a piece that
// another effect has destroyed meanwhile is null.
template <MsgDispatchType id>
struct MsgFishCombination : BoardMsg<id> {
    Pieces* fish = nullptr;
    Pieces* partner = nullptr;
    // The default 0 is neither of the two stages, so a poster has to set it each time.
    int stage = 0;
};
using MsgFishWithLineMatch = MsgFishCombination<MsgTypeFishWithLineMatch>;
using MsgFishWithFishMatch = MsgFishCombination<MsgTypeFishWithFishMatch>;
using MsgFishWithBombMatch = MsgFishCombination<MsgTypeFishWithBombMatch>;

struct MsgBombWithLineMatch : BoardMsg<MsgTypeBombWithLineMatch> {
    Pieces* bomb = nullptr;
    Pieces* line = nullptr;
    Pieces* moved = nullptr;
    // Of the three rows from the lower one up, and the three columns from the left one on.
    std::array<ObjectId, 3> leftUUIDs{};
    // The same index in the left and right arrays means the same row, and in the top and bottom
    // arrays the same column. Index 0 is the lowest row or the leftmost column. Three rows and
    // three columns with two ends each give 12 ids.
    std::array<ObjectId, 3> rightUUIDs{};
    std::array<ObjectId, 3> topUUIDs{};
    std::array<ObjectId, 3> bottomUUIDs{};
};

struct MsgBombWithBombMatch : BoardMsg<MsgTypeBombWithBombMatch> {
    Pieces* first = nullptr;
    Pieces* second = nullptr;
    int column = -1;
    int row = -1;
    std::vector<CoordinateInt> cells;
};

struct MsgColorWithNormalEffectMatch : BoardMsg<MsgTypeColorWithNormalEffectMatch> {
    Pieces* colorPieces = nullptr;
    Pieces* effectPieces = nullptr;
    PiecesType aimType = PiecesColourless;
    std::vector<Pieces*> aims;
};

struct MsgColorWithNormalEffectMatchInProcess : BoardMsg<MsgTypeColorWithNormalEffectMatchInProcess> {
    Pieces* pieces = nullptr;
    // The sense is the reverse of blocked in MsgColorMatchInProcess: there false means that
    // nothing stood in the way, here false means that the piece was not reached.
    bool fired = false; // the piece itself was reached, not only the item over it
    ObjectId colorPiecesID = 0;
    bool last = false;
};

struct MsgColorWithColorMatch : BoardMsg<MsgTypeColorWithColorMatch> {
    Pieces* first = nullptr;
    Pieces* second = nullptr;
};

struct MsgItemMatch : BoardMsg<MsgTypeItemMatch> {
    ItemBase* item = nullptr;
    MatchTypeEnum matchType = MatchTypeSingle;
};

struct MsgBombPropMatch : BoardMsg<MsgTypeBombPropMatch> {
    std::vector<CoordinateInt> cells;
};

struct MsgChameleonEffect : BoardMsg<MsgTypeChameleonEffect> {
    std::vector<Pieces*> pieces;
};

struct MsgShuffle : BoardMsg<MsgTypeShuffle> {
    int cause = 0; // 0 no swap was left, 1 the booster
    std::vector<Pieces*> pieces;
};

struct MsgRandomChangeToEffectPieces : BoardMsg<MsgTypeRandomChangeToEffectPieces> {
    std::vector<Pieces*> pieces;
};

struct MsgScoreUpdate : BoardMsg<MsgTypeScoreUpdate> {
    int score = 0;
    // Lent by the poster. A receiver that needs the records later has to copy them during the
    // post.
    const std::vector<RecordScore>* records = nullptr;
};

struct MsgMissionUpdate : BoardMsg<MsgTypeMissionUpdate> {
    // Null is a regular case here, so a receiver must test it before walking the records.
    const std::vector<RecordMission>* records = nullptr; // null when only a target was raised
};

struct MsgStatisticUpdate : BoardMsg<MsgTypeStatisticUpdate> {
    const std::map<StatisticTypeEnum, int>* statistics = nullptr;
};

// Names three objects: where the spread came from, the piece that is now covered, and the item
// that was made. MsgMarshmallowSpread has no covered piece.
struct MsgChocolateSpread : BoardMsg<MsgTypeChocolateSpread> {
    ItemBase* source = nullptr;
    Pieces* covered = nullptr;
    ItemBase* created = nullptr;
};

struct MsgChocolateGrow : BoardMsg<MsgTypeChocolateGrow> {
    ItemBase* item = nullptr;
};

struct MsgMarshmallowSpread : BoardMsg<MsgTypeMarshmallowSpread> {
    ItemBase* source = nullptr;
    ItemBase* created = nullptr;
};

struct MsgMarshmallowGrow : BoardMsg<MsgTypeMarshmallowGrow> {
    ItemBase* item = nullptr;
};

struct MsgPoppingSorbelCollect : BoardMsg<MsgTypePoppingSorbelCollect> {
    ItemBase* item = nullptr;
};

struct MsgItemMove : BoardMsg<MsgTypeItemMove> {
    std::vector<ItemBase*> items;
};

struct MsgItemFlyJump : BoardMsg<MsgTypeItemFlyJump> {
    std::vector<ItemFly*> flies;
};

struct MsgItemFlyBreakDown : BoardMsg<MsgTypeItemFlyBreakDown> {
    ItemFly* fly = nullptr;
    ItemFly* created = nullptr;
};

struct MsgItemEggMatch : BoardMsg<MsgTypeItemEggMatch> {
    ItemEgg* egg = nullptr;
    int level = 0;
};

struct MsgItemEggBrood : BoardMsg<MsgTypeItemEggBrood> {
    ItemEgg* egg = nullptr;
    std::vector<Pieces*> pieces;
};

struct MsgCollectionCreate : BoardMsg<MsgTypeCollectionCreate> {
    ItemBase* creator = nullptr;
    Pieces* pieces = nullptr; // the collectable
    bool created = false;     // its cell was empty
};

struct MsgItemTransBoard : BoardMsg<MsgTypeItemTransBoard> {
    ItemTransBoard* board = nullptr;
    // A receiver that treats both boards must compare them first, or a board that turns alone is
    // handled twice.
    ItemTransBoard* partner = nullptr; // the board itself when it turns alone
    Pieces* pieces = nullptr;
    std::vector<ItemBase*> items;
};

struct MsgGiftPiecesMatch : BoardMsg<MsgTypeGiftPiecesMatch> {
    const std::vector<BlockBase*>* blocks = nullptr; // what came out, in the order of creation
};

struct MsgJellyCakeBombStart : BoardMsg<MsgTypeJellyCakeBombStart> {
    ItemBase* item = nullptr;
    // The list is lent, unlike the copied cells of MsgMagicStoneBombStart, so a longer animation
    // needs its own copy.
    const std::vector<ItemMultiLink*>* parts = nullptr;
};

struct MsgJellyBombBombStart : BoardMsg<MsgTypeJellyBombBombStart> {
    ItemBase* item = nullptr;
    const std::vector<ItemMultiLink*>* parts = nullptr;
};

struct MsgMagicStoneBombStart : BoardMsg<MsgTypeMagicStoneBombStart> {
    ItemMagicStone* stone = nullptr;
    std::vector<CoordinateInt> cells;
};

struct MsgStrikeMatchMagicBox : BoardMsg<MsgTypeStrikeMatchMagicBox> {
    ItemMagicBox* box = nullptr;
    std::vector<MagicBoxTarget> targets;
};

struct MsgStrikeLuanchRocketShell : BoardMsg<MsgTypeStrikeLuanchRocketShell> {
    ItemBase* shell = nullptr;
};

struct MsgBlackSorbelMatch : BoardMsg<MsgTypeBlackSorbelMatch> {
    // One message stands for the whole group, so a receiver has to walk the list instead of
    // expecting a post per item.
    const std::vector<ItemBlackSorbel*>* items = nullptr; // that break together
};

struct MsgLampAutoUpgrade : BoardMsg<MsgTypeLampAutoUpgrade> {
    const std::vector<ItemBase*>* lamps = nullptr;
};

struct MsgMushroomWholeMatch : BoardMsg<MsgTypeMushroomWholeMatch> {
    const std::vector<ItemBase*>* mushrooms = nullptr;
};

struct MsgBalloonBombMatch : BoardMsg<MsgTypeBalloonBombMatch> {
    // Has no start value of its own here, so the poster should fill it at both stages.
    MatchVec2 position;
    int stage = 0; // 0 when the burst starts, 1 when it strikes
};

struct MsgCreateJam : BoardMsg<MsgTypeCreateJam> {
    std::vector<ItemBase*> items;
};

struct MsgEncourageMatchCombo : BoardMsg<MsgTypeEncourageMatchCombo> {
    int combo = 0;
};

// Both states travel as plain ints, which keeps this header free of the type that defines them.
struct MsgGameStateChange : BoardMsg<MsgTypeGameStateChange> {
    int previous = 0;
    int current = 0;
};

// The last target is met. What follows can only raise these.
struct MsgLevelWon : BoardMsg<MsgTypeLevelWon> {
    // Not yet final: MsgGameOver brings its own stars and score, and a view should take the end
    // result from there.
    int stars = 0;
    int score = 0;
};

struct MsgGameOver : BoardMsg<MsgTypeGameOver> {
    bool win = false;
    int stars = 0;
    int score = 0;
    int usedSteps = 0;
    int remainSteps = 0;      // when the missions were met
    // If the first star took 1000 points and the player had 900, score would be 1000 and this 900.
    // With 1500 points this stays 0, so 0 means that nothing was raised.
    int scoreBeforeRaise = 0; // a won level scores at least one star; 0 when it did anyway
};

struct MsgMatchPosHighLight : BoardMsg<MsgTypeMatchPosHighLight> {
    int column = -1;
    int row = -1;
    MatchTypeEnum matchType = MatchTypeSingle;
};

struct MsgPiecesSwapBeObstruct : BoardMsg<MsgTypePiecesSwapBeObstruct> {
    Pieces* pieces = nullptr;
    // The direction of the refused swap as an offset from the piece, so no second piece has to be
    // named.
    int columnStep = 0;
    int rowStep = 0;
};

struct MsgStepConsume : BoardMsg<MsgTypeStepConsume> {
    // Starts at 1, so a poster that uses up a single move needs to fill only the two totals.
    int consumed = 1;
    int usedSteps = 0;
    int remainSteps = 0;
};

struct MsgLineMatchBroken : BoardMsg<MsgTypeLineMatchBroken> {
    // Names one half of a line, which is why the line messages above give each direction its own
    // id.
    ObjectId halfUUID = 0;
    int column = -1;
    int row = -1;
};

struct MsgChessboardFocusChange : BoardMsg<MsgTypeChessboardFocusChange> {
    int column = -1;
    int row = -1;
};

struct MsgCatAppear : BoardMsg<MsgTypeCatAppear> {
    ItemBase* cat = nullptr;
    ItemBase* nest = nullptr;
};

struct MsgMailBoxClose : BoardMsg<MsgTypeMailBoxClose> {
    std::vector<ItemBase*> items;
};

struct MsgTransmitStart : BoardMsg<MsgTypeTransmitStart> {
    ItemBase* entrance = nullptr;
    ItemBase* exit = nullptr;
};

struct MsgDropCollectOccur : BoardMsg<MsgTypeDropCollectOccur> {
    ItemBase* hole = nullptr;
};
