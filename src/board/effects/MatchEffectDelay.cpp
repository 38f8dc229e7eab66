/*
 * Builds the records of running effects: each constructor fixes kind, match type, origin and first
 * delay, and takes the ids that the effect will need. The base constructor fills the match info
 * before any subclass adds to it, so subclasses may copy or refine it. Effects without a single
 * origin pass -1 for column and row. What could change or vanish during the wait is copied at
 * construction, so that the handlers can work from the record alone.
 */
#include "board/effects/MatchEffectDelay.h"

#include "board/config/Tuning.h"

#include <utility>

namespace {

// Match ids and the ids of line halves come from this one source, so they do not clash with each
// other.
ObjectId freshID() {
    return MatchUUIDCreator::getInstance()->getUUID();
}

// Ids are taken one after the other, whatever order a compiler fills an array in.
std::array<ObjectId, 3> freshIDs() {
    std::array<ObjectId, 3> ids;
    for (ObjectId& id : ids)
        id = freshID();
    return ids;
}

} // namespace

MatchEffectDelay::MatchEffectDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row,
                                   float delay) {
    setDelayMatchType(kind);
    setOriginalColumn(column);
    setOriginalRow(row);
    setDelayTime(delay);
    MatchInfo.matchType = type;
    // A record has an id from its creation on. Effects that hit several times, such as a fish
    // strike, call this again for each hit.
    refreshMatchUUID();
}

ObjectId MatchEffectDelay::refreshMatchUUID() {
    setMatchUUID(freshID());
    return getMatchUUID();
}

SingleMatchDelay::SingleMatchDelay(int column, int row, float delay)
    : MatchEffectDelay(DelaySingle, MatchTypeSingle, column, row, delay) {}

// No origin here, because every flight brings its own origin and target.
FishMatchDelay::FishMatchDelay(float delay)
    : MatchEffectDelay(DelayFish, MatchTypeFish, -1, -1, delay) {}

void FishMatchDelay::increaseFishFly(PiecesType color, FishMixType mix, int originColumn, int originRow,
                                     int targetColumn, int targetRow, bool fromJam) {
    // Entries stay in the order in which they were added, which is also the order in which the
    // flights land.
    fishFlyList.push_back({.piecesType = color,
                           .mixType = mix,
                           .fromJam = fromJam,
                           .originColumn = originColumn,
                           .originRow = originRow,
                           .targetColumn = targetColumn,
                           .targetRow = targetRow});
}

// The delay is no parameter: it is the wait before the strike, and the handler sets another one
// for the unlocking. The leading :: picks the global enum over a class member of the same name.
FishRoundMatchDelay::FishRoundMatchDelay(int column, int row, ::FishMixType mix)
    : MatchEffectDelay(DelayFishRound, MatchTypeFishRound, column, row, Cof_FishRoundWaitTime) {
    setFishMixType(mix);
}

// The second info is copied after the base constructor has run, so both halves begin with the same
// match type. From then on they are separate, and a change meant for the whole line must be
// written to both.
LineMatchDelay::LineMatchDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row, float delay,
                               float gap)
    : MatchEffectDelay(kind, type, column, row, delay)
    , m_secondInfo(MatchInfo) {
    // The halves get ids of their own besides that of the match, so that messages can name one
    // side, as when a lollipop stops only that half.
    first.id = freshID();
    second.id = freshID();
    setGapTimeEachSpread(gap);
}

// Sets both infos, as a half with the old type would be treated differently from the other, for
// example when jam is carried along.
void LineMatchDelay::setMatchType(MatchTypeEnum type) {
    firstInfo().matchType = type;
    secondInfo().matchType = type;
}

// Both halves must bear the same id here, for the same reason as in setMatchType.
void LineMatchDelay::setEliminateMatchID(ObjectId id) {
    firstInfo().EliminateMatchID = id;
    secondInfo().EliminateMatchID = id;
}

VerticalMatchDelay::VerticalMatchDelay(int column, int row, float delay)
    : LineMatchDelay(DelayVertical, MatchTypeVertical, column, row, delay, Cof_VerticalMatchGapTime) {}

HorizontalMatchDelay::HorizontalMatchDelay(int column, int row, float delay)
    : LineMatchDelay(DelayHorizontal, MatchTypeHorizontal, column, row, delay, Cof_HorizontalMatchGapTime) {}

BombMatchDelay::BombMatchDelay(int column, int row, float delay)
    : AreaMatchDelay(DelayBomb, MatchTypeBomb, column, row, delay) {}

// Keeps the cells of both bombs: the first as the origin in the base, the other in its own fields.
// In the initialisers the outer name is the member and the inner one the parameter.
BombWithBombMatchDelay::BombWithBombMatchDelay(int column, int row, int otherColumn, int otherRow,
                                               float delay)
    : AreaMatchDelay(DelayBombWithBomb, MatchTypeBombWithBomb, column, row, delay)
    , otherColumn(otherColumn)
    , otherRow(otherRow) {}

// Shares MatchTypeBomb with the ordinary bomb, so only matchWay tells the two apart.
BombPropMatchDelay::BombPropMatchDelay(int column, int row, float delay)
    : AreaMatchDelay(DelayBombProp, MatchTypeBomb, column, row, delay) {
    MatchInfo.matchWay = MatchWayBombProp;
}

// The cells are taken by value and moved in, so the record owns its list and the caller may drop
// its own. There is no origin, as the cells can lie anywhere.
RandomPropMatchDelay::RandomPropMatchDelay(std::vector<CoordinateInt> cells)
    : MatchEffectDelay(DelayRandomProp, MatchTypeSingle, -1, -1, Cof_UsePropRandomMatchWaitTime)
    , matchPosList(std::move(cells)) {
    MatchInfo.matchWay = MatchWayRandomProp;
}

// One id for each arm of the cross, in addition to the match id from the base. Members are
// initialised in the order of their declaration, not in that of this list.
LineWithLineMatchDelay::LineWithLineMatchDelay(int column, int row, int otherColumn, int otherRow)
    : MatchEffectDelay(DelayLineWithLine, MatchTypeSingle, column, row, Cof_LineWithLineWaitTime_1)
    , horizontalLeftUUID(freshID())
    , horizontalRightUUID(freshID())
    , verticalTopUUID(freshID())
    , verticalBottomUUID(freshID()) {
    setOtherColumn(otherColumn);
    setOtherRow(otherRow);
}

// Three ids for each of the four sides, twelve in all, plus the match id. The bomb in the centre
// has a wait of its own next to the delay of the record.
BombWithLineMatchDelay::BombWithLineMatchDelay(int column, int row, int otherColumn, int otherRow)
    : MatchEffectDelay(DelayBombWithLine, MatchTypeSingle, column, row, Cof_BombWithLineWaitTime_1)
    , centerBombWaitTime(Cof_BombWithLineCenterBombWaitTime)
    , leftUUIDs(freshIDs())
    , rightUUIDs(freshIDs())
    , topUUIDs(freshIDs())
    , bottomUUIDs(freshIDs()) {
    setOtherColumn(otherColumn);
    setOtherRow(otherRow);
}

// Both pointers must be valid here, since colour and effect are read from them at once. They are
// stored as values because either piece may be gone when the combination fires. The first has to
// be the fish, or for two fish the one whose colour all flights take.
FishSwapMatchDelay::FishSwapMatchDelay(DelayMatchTypeEnum kind, Pieces* first, Pieces* second, int column,
                                       int row, float delay)
    : MatchEffectDelay(kind, MatchTypeSingle, column, row, delay)
    , firstPieces(first)
    , secondPieces(second)
    , fishColor(first->getPiecesType())
    , secondEffect(second->getPiecesEffectType()) {}

FishWithLineMatchDelay::FishWithLineMatchDelay(Pieces* fish, Pieces* line, int column, int row)
    : FishSwapMatchDelay(DelayFishWithLine, fish, line, column, row, Cof_FishWithLineWaitTime_1) {}

FishWithFishMatchDelay::FishWithFishMatchDelay(Pieces* first, Pieces* second, int column, int row)
    : FishSwapMatchDelay(DelayFishWithFish, first, second, column, row, Cof_FishWithFishWaitTime_1) {}

FishWithBombMatchDelay::FishWithBombMatchDelay(Pieces* fish, Pieces* bomb, int column, int row)
    : FishSwapMatchDelay(DelayFishWithBomb, fish, bomb, column, row, Cof_FishWithBombWaitTime_1) {}

// The aims are recorded with their state at this moment and moved into the record, so later
// changes on the board do not alter the list.
ColorMatchDelay::ColorMatchDelay(int column, int row, ::PiecesType color, ObjectId colorPiecesID,
                                 std::vector<RecordColorMatch> aims, float delay)
    : MatchEffectDelay(DelayColor, MatchTypeColor, column, row, delay)
    , aimList(std::move(aims)) {
    setPiecesType(color);
    setColorPiecesID(colorPiecesID);
}

// The aimed pieces are copied from the vector into a list of the record, so the vector need not
// outlive the call. The origin is -1 because the effect works on the listed pieces.
ColorWithNormalEffectDelay::ColorWithNormalEffectDelay(EffectSwapEnum swapType, ObjectId colorPiecesID,
                                                       const std::vector<Pieces*>& aims, PiecesType aimType)
    : MatchEffectDelay(DelayColorWithNormalEffect, MatchTypeSingle, -1, -1,
                       Cof_EffectColorWithEffectWaitTime_1)
    , aimPiecesList(aims.begin(), aims.end())
    , aimPiecesType(aimType) {
    setEffectSwapType(swapType);
    setColorPiecesID(colorPiecesID);
}

// sameRow is derived once from the two cells: true if the swapped pieces lie side by side, false
// if one is above the other.
ColorWithColorMatchDelay::ColorWithColorMatchDelay(int column, int row, int otherColumn, int otherRow,
                                                   float delay)
    : MatchEffectDelay(DelayColorWithColor, MatchTypeColorWithColor, column, row, delay)
    , column(column)
    , row(row)
    , otherColumn(otherColumn)
    , otherRow(otherRow)
    , sameRow(row == otherRow) {}

// The given cell is the upper left one of a block of two by two, and rows count upwards. For
// column 3 and row 5 the corners are (3, 5), (4, 5), (4, 4) and (3, 4), each with the diagonal
// that leads away from the block. This keeps the four quarters of a ring from overlapping.
JellyBurstMatchDelay::JellyBurstMatchDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row,
                                           float delay)
    : MatchEffectDelay(kind, type, column, row, delay)
    , corners{{{{column, row}, DirectionUpLeft},
               {{column + 1, row}, DirectionUpRight},
               {{column + 1, row - 1}, DirectionDownRight},
               {{column, row - 1}, DirectionDownLeft}}} {}

// The cake is kept only to be handed to its control when the last ring is done, so it has to stay
// valid until then.
JellyCakeBombMatchDelay::JellyCakeBombMatchDelay(int column, int row, ItemJellyCake* cake, float delay)
    : JellyBurstMatchDelay(DelayJellyCakeBomb, MatchTypeJellyCake, column, row, delay) {
    setJellyCake(cake);
}

// The same holds for the bomb, which growJellyBurst does not touch and the handler passes on at
// the end.
JellyBombBombMatchDelay::JellyBombBombMatchDelay(int column, int row, ItemJellyBomb* bomb, float delay)
    : JellyBurstMatchDelay(DelayJellyBombBomb, MatchTypeJellyBomb, column, row, delay) {
    setJellyBomb(bomb);
}

// Holds the cell and a position in floats side by side; neither is computed from the other here.
BalloonMatchDelay::BalloonMatchDelay(int column, int row, float positionX, float positionY, float delay)
    : MatchEffectDelay(DelayBalloon, MatchTypeBalloon, column, row, delay)
    , column(column)
    , row(row)
    , positionX(positionX)
    , positionY(positionY) {}

// delay is the countdown of the record, while durationTime is stored separately and does not
// change it.
MagicStoneMatchDelay::MagicStoneMatchDelay(int column, int row, ItemMagicStone* stone, float durationTime,
                                           float delay)
    : MatchEffectDelay(DelayMagicStone, MatchTypeMagicStone, column, row, delay) {
    setMagicStone(stone);
    setDurationTime(durationTime);
}
