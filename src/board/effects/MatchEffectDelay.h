#pragma once

#include "board/effects/EffectTargets.h"
#include "board/items/LayeredBlockers.h"
#include "board/items/MultiCellItems.h"
#include "board/match/MatchInfo.h"
#include "board/model/Field.h"
#include "board/model/Pieces.h"

#include <array>
#include <vector>

// One record for each effect that unfolds over time. A record only holds state: the match controller
// hands it to the handler of its kind in every frame and drops it once it is complete.

enum DelayMatchTypeEnum : int {
    DelaySingle = 1,
    DelayFish = 2,
    DelayFishRound = 3,
    DelayVertical = 4,
    DelayHorizontal = 5,
    DelayBomb = 6,
    DelayLineWithLine = 7,
    DelayBombWithLine = 8,
    DelayBombWithBomb = 9,
    DelayFishWithLine = 10,
    DelayFishWithFish = 11,
    DelayFishWithBomb = 12,
    DelayColor = 13,
    DelayColorWithNormalEffect = 14,
    DelayColorWithColor = 15,
    DelayJellyCakeBomb = 16,
    DelayJellyBombBomb = 17,
    DelayBalloon = 18,
    DelayMagicStone = 19,
    DelayBombProp = 20,
    DelayRandomProp = 21,
};

class MatchEffectDelay {
public:
    virtual ~MatchEffectDelay() = default;
    MatchEffectDelay(const MatchEffectDelay&) = delete;
    MatchEffectDelay& operator=(const MatchEffectDelay&) = delete;

    // How every hit of this effect is reported; null for lines, which have one info a half.
    virtual MatchInfoDef* getMatchInfo() { return &MatchInfo; }

    ObjectId getMatchUUID() const { return MatchInfo.EliminateMatchID; }
    void setMatchUUID(ObjectId id) { MatchInfo.EliminateMatchID = id; }
    ObjectId refreshMatchUUID();

    // Cells that the effect passes without hitting them.
    const std::vector<CoordinateInt>& getNeedSkipPosList() const { return NeedSkipPosList; }
    void addNeedSkipPos(CoordinateInt cell) { NeedSkipPosList.push_back(cell); }

    BOARD_FIELD(int, OriginalColumn, -1)
    BOARD_FIELD(int, OriginalRow, -1)
    BOARD_FIELD(DelayMatchTypeEnum, DelayMatchType, DelaySingle)
    BOARD_FIELD(float, DelayTime, 0) // seconds until the next step
    BOARD_FIELD(bool, MatchComplete, false)

    // True when the next step is due.
    bool countDown(float dt) {
        setDelayTime(getDelayTime() - dt);
        return getDelayTime() <= 0;
    }

    CoordinateInt getOrigin() const { return {getOriginalColumn(), getOriginalRow()}; }

protected:
    MatchEffectDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row, float delay);

    MatchInfoDef MatchInfo;

private:
    std::vector<CoordinateInt> NeedSkipPosList;
};

class SingleMatchDelay final : public MatchEffectDelay {
public:
    SingleMatchDelay(int column, int row, float delay);

    BOARD_FIELD(int64_t, TargetPiecesID, -1)
};

class FishMatchDelay final : public MatchEffectDelay {
public:
    explicit FishMatchDelay(float delay);
    void increaseFishFly(PiecesType color, FishMixType mix, int originColumn, int originRow, int targetColumn,
                         int targetRow, bool fromJam);

    std::vector<FishFlyInfo> fishFlyList;
};

class FishRoundMatchDelay final : public MatchEffectDelay {
public:
    FishRoundMatchDelay(int column, int row, ::FishMixType mix);

    std::vector<CoordinateInt> roundPosList;

    BOARD_FIELD(::FishMixType, FishMixType, FishMixNone)
    BOARD_FIELD(int, MatchStep, 0)
};

// A line spreads to both sides at once, each half with its own hits, locks and end. The first half is
// the left or the upper one; the record's own info is the first half's.
class LineMatchDelay : public MatchEffectDelay {
public:
    struct Half {
        ObjectId id = 0;
        bool complete = false;
        std::vector<CoordinateInt> lockDropList; // in the order locked
    };

    MatchInfoDef* getMatchInfo() override { return nullptr; }
    void setMatchType(MatchTypeEnum type);
    void setEliminateMatchID(ObjectId id);

    BOARD_FIELD(int, MatchProcessTag, 0) // 0 spreads, 1 releases its cells, 2 done
    BOARD_FIELD(int, MatchTimes, 0)
    BOARD_FIELD(bool, OriginalPosUnlock, false)
    BOARD_FIELD(float, GapTimeEachSpread, 0)

    Half first;
    Half second;
    MatchInfoDef& firstInfo() { return MatchInfo; }
    MatchInfoDef& secondInfo() { return m_secondInfo; }

protected:
    LineMatchDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row, float delay, float gap);

private:
    MatchInfoDef m_secondInfo;
};

// The names that a half goes by in its own direction.
#define BOARD_LINE_HALF(Side, half)                                                                          \
    MatchInfoDef* get##Side##MatchInfo() {                                                                   \
        return &half##Info();                                                                                \
    }                                                                                                        \
    std::vector<CoordinateInt>& get##Side##LockDropList() {                                                  \
        return half.lockDropList;                                                                            \
    }                                                                                                        \
    ObjectId get##Side##UUID() const {                                                                       \
        return half.id;                                                                                      \
    }                                                                                                        \
    void set##Side##UUID(ObjectId id) {                                                                      \
        half.id = id;                                                                                        \
    }                                                                                                        \
    bool get##Side##Complete() const {                                                                       \
        return half.complete;                                                                                \
    }                                                                                                        \
    void set##Side##Complete(bool complete) {                                                                \
        half.complete = complete;                                                                            \
    }

class VerticalMatchDelay final : public LineMatchDelay {
public:
    VerticalMatchDelay(int column, int row, float delay);
    BOARD_LINE_HALF(Top, first)
    BOARD_LINE_HALF(Bottom, second)
};

class HorizontalMatchDelay final : public LineMatchDelay {
public:
    HorizontalMatchDelay(int column, int row, float delay);
    BOARD_LINE_HALF(Left, first)
    BOARD_LINE_HALF(Right, second)
};

// A set of cells that is struck at once, or round by round, and released later.
class AreaMatchDelay : public MatchEffectDelay {
public:
    std::vector<CoordinateInt> matchPosList;
    std::vector<std::vector<CoordinateInt>> matchRoundList;

    BOARD_FIELD(int, MatchTimes, 0)
    BOARD_FIELD(int, MatchProcessTag, 0)

protected:
    using MatchEffectDelay::MatchEffectDelay;
};

class BombMatchDelay final : public AreaMatchDelay {
public:
    BombMatchDelay(int column, int row, float delay);
};

class BombWithBombMatchDelay final : public AreaMatchDelay {
public:
    BombWithBombMatchDelay(int column, int row, int otherColumn, int otherRow, float delay);

    int otherColumn;
    int otherRow;
};

class BombPropMatchDelay final : public AreaMatchDelay {
public:
    BombPropMatchDelay(int column, int row, float delay);
};

class RandomPropMatchDelay final : public MatchEffectDelay {
public:
    explicit RandomPropMatchDelay(std::vector<CoordinateInt> cells);

    std::vector<CoordinateInt> matchPosList;
};

class LineWithLineMatchDelay final : public MatchEffectDelay {
public:
    LineWithLineMatchDelay(int column, int row, int otherColumn, int otherRow);

    int processStep = 0;
    ObjectId horizontalLeftUUID;
    ObjectId horizontalRightUUID;
    ObjectId verticalTopUUID;
    ObjectId verticalBottomUUID;

    BOARD_FIELD(int, OtherColumn, -1)
    BOARD_FIELD(int, OtherRow, -1)
};

class BombWithLineMatchDelay final : public MatchEffectDelay {
public:
    BombWithLineMatchDelay(int column, int row, int otherColumn, int otherRow);

    int processStep = 0;
    float centerBombWaitTime;
    std::vector<CoordinateInt> matchPosList;
    // Of the rows from the lower one up and of the columns from the left one on.
    std::array<ObjectId, 3> leftUUIDs;
    std::array<ObjectId, 3> rightUUIDs;
    std::array<ObjectId, 3> topUUIDs;
    std::array<ObjectId, 3> bottomUUIDs;

    BOARD_FIELD(int, OtherColumn, -1)
    BOARD_FIELD(int, OtherRow, -1)
};

// A fish swapped with another special, for the short wait before the fish take off. Another effect may
// strike the two meanwhile, so the record keeps what the flights need of them.
class FishSwapMatchDelay : public MatchEffectDelay {
public:
    PiecesRef firstPieces; // the fish
    PiecesRef secondPieces;
    PiecesType fishColor;
    PiecesEffectType secondEffect;

protected:
    FishSwapMatchDelay(DelayMatchTypeEnum kind, Pieces* first, Pieces* second, int column, int row,
                       float delay);
};

class FishWithLineMatchDelay final : public FishSwapMatchDelay {
public:
    FishWithLineMatchDelay(Pieces* fish, Pieces* line, int column, int row);
};

class FishWithFishMatchDelay final : public FishSwapMatchDelay {
public:
    FishWithFishMatchDelay(Pieces* first, Pieces* second, int column, int row);
};

class FishWithBombMatchDelay final : public FishSwapMatchDelay {
public:
    FishWithBombMatchDelay(Pieces* fish, Pieces* bomb, int column, int row);
};

class ColorMatchDelay final : public MatchEffectDelay {
public:
    ColorMatchDelay(int column, int row, ::PiecesType color, ObjectId colorPiecesID,
                    std::vector<RecordColorMatch> aims, float delay);

    std::vector<RecordColorMatch> aimList;
    int processStep = 0;
    int aimIndex = 0;

    BOARD_FIELD(::PiecesType, PiecesType, PiecesColourless)
    BOARD_FIELD(ObjectId, ColorPiecesID, 0)
};

class ColorWithNormalEffectDelay final : public MatchEffectDelay {
public:
    ColorWithNormalEffectDelay(EffectSwapEnum swapType, ObjectId colorPiecesID,
                               const std::vector<Pieces*>& aims, PiecesType aimType);

    std::vector<PiecesRef> aimPiecesList; // the swapped special first
    PiecesType aimPiecesType;
    int processStep = 0;
    int aimIndex = 0;

    BOARD_FIELD(EffectSwapEnum, EffectSwapType, EffectSwapNone)
    BOARD_FIELD(ObjectId, ColorPiecesID, 0)
};

class ColorWithColorMatchDelay final : public MatchEffectDelay {
public:
    ColorWithColorMatchDelay(int column, int row, int otherColumn, int otherRow, float delay);

    int column;
    int row;
    int otherColumn;
    int otherRow;
    bool firstHalfDone = false;
    bool secondHalfDone = false;
    bool sameRow;

    BOARD_FIELD(int, MatchTimes, 0)
};

// A jelly item bursts in square rings, a quarter of each ring to a corner.
class JellyBurstMatchDelay : public MatchEffectDelay {
public:
    struct Corner {
        CoordinateInt cell;
        CoordinateInt direction; // away from the item
        bool complete = false;   // its quarter has left the match zone
    };
    std::array<Corner, 4> corners; // in the order of SquareCornerTypeEnum

    BOARD_FIELD(int, MatchTimes, 0)

protected:
    JellyBurstMatchDelay(DelayMatchTypeEnum kind, MatchTypeEnum type, int column, int row, float delay);
};

class JellyCakeBombMatchDelay final : public JellyBurstMatchDelay {
public:
    JellyCakeBombMatchDelay(int column, int row, ItemJellyCake* cake, float delay);

    BOARD_FIELD(BlockRef<ItemJellyCake>, JellyCake, {})
};

class JellyBombBombMatchDelay final : public JellyBurstMatchDelay {
public:
    JellyBombBombMatchDelay(int column, int row, ItemJellyBomb* bomb, float delay);

    BOARD_FIELD(BlockRef<ItemJellyBomb>, JellyBomb, {})
};

class BalloonMatchDelay final : public MatchEffectDelay {
public:
    BalloonMatchDelay(int column, int row, float positionX, float positionY, float delay);

    int column;
    int row;
    float positionX; // where the piece was drawn
    float positionY;
    ObjectId balloonPiecesID = 0; // when the piece carries an effect

    BOARD_FIELD(int, MatchProcessTag, 0)
};

class MagicStoneMatchDelay final : public MatchEffectDelay {
public:
    MagicStoneMatchDelay(int column, int row, ItemMagicStone* stone, float durationTime, float delay);

    std::vector<CoordinateInt> matchPosList;

    BOARD_FIELD(BlockRef<ItemMagicStone>, MagicStone, {})
    BOARD_FIELD(bool, BombComplete, false)
    BOARD_FIELD(float, DurationTime, 0)
};
