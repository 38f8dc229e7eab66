#pragma once

#include <vector>

class ItemBase;
class MatchChain;
class MatchDataPool;
class Pieces;
struct MatchInfoDef;
enum EffectSwapEnum : int;

// What earns points in a level.
class ScoreControl {
public:
    virtual ~ScoreControl() = default;

    // A resolved chain; matchCount is its number in the turn, items are those its pieces hit.
    virtual void normalMatchGetScore(int /*matchCount*/, MatchChain* /*chain*/,
                                     const std::vector<ItemBase*>& /*items*/) {}
    // An item hit that took `times` levels off it.
    virtual void itemMatchGetScore(const MatchInfoDef& /*hit*/, ItemBase* /*item*/, int /*column*/,
                                   int /*row*/, int /*times*/) {}
    // A piece removed by an effect or a booster.
    virtual void singlePiecesMatchGetScore(const MatchInfoDef& /*hit*/, Pieces* /*piece*/) {}
    // Two specials swapped together. The second piece may be null.
    virtual void swapEffectGetScore(EffectSwapEnum /*kind*/, Pieces* /*first*/, Pieces* /*second*/) {}
    // A move left over that became a special piece.
    virtual void clearStepGetScore(int /*column*/, int /*row*/) {}
};

// The score rules of every level. Points go to the board model, with a record of where to show them.
class CommonScoreControl : public ScoreControl {
public:
    explicit CommonScoreControl(MatchDataPool* pool)
        : m_pool(pool) {}

    void normalMatchGetScore(int matchCount, MatchChain* chain, const std::vector<ItemBase*>& items) override;
    void itemMatchGetScore(const MatchInfoDef& hit, ItemBase* item, int column, int row, int times) override;
    void singlePiecesMatchGetScore(const MatchInfoDef& hit, Pieces* piece) override;
    void swapEffectGetScore(EffectSwapEnum kind, Pieces* first, Pieces* second) override;
    void clearStepGetScore(int column, int row) override;

private:
    float getBonusOfMatchTyep(const MatchInfoDef& hit) const;
    void addScore(int column, int row, int points, int displayKind);

    MatchDataPool* m_pool;
};
