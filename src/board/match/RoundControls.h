#pragma once

#include "board/match/MatchInfo.h"
#include "level/BaseControl.h"

#include <vector>

class BlockBase;
class MatchDataPool;
class Pieces;

// Breaks obstacles because a match happened beside them.
class EliminateChainRoundControl {
public:
    explicit EliminateChainRoundControl(MatchDataPool* pool)
        : pool(pool) {}

    void handleChainRoundEliminate(const std::vector<CreateRoundMatch>& created);
    void getHandleRoundMatchWithCreate(const std::vector<CreateRoundMatch>& created,
                                       std::vector<HandleRoundMatch>& out) const;
    static bool checkRoundMatchContainPos(const std::vector<CreateRoundMatch>& list,
                                          const CoordinateInt& cell);
    static bool checkRoundMatchContainPos(const std::vector<HandleRoundMatch>& list,
                                          const CoordinateInt& cell);
    static bool isPiecesByChainRoundEliminate(const Pieces* piece);
    BlockBase* fixedPosHappenChainRoundEliminate(const HandleRoundMatch& target, ObjectId id);

private:
    MatchDataPool* pool;
};

// Breaks obstacles because an effect struck a piece beside them.
class EliminateEffectRoundControl {
public:
    explicit EliminateEffectRoundControl(MatchDataPool* pool)
        : pool(pool) {}

    void handleEffectRoundEliminate(std::vector<EffectRoundRecord>& records);
    BlockBase* fixedPosHappenEffectRoundEliminate(int column, int row, MatchTypeEnum type, PiecesType color);

private:
    MatchDataPool* pool;
};

// Told of every cell that a line strikes. No rule of this game follows from it.
class MatchShockControl : public BaseControl {
public:
    explicit MatchShockControl(MatchDataPool* pool)
        : BaseControl(pool) {}

    void checkLineMatchShock(int originColumn, int originRow, int column, int row, MatchShockTypeEnum type);
};

// Raises or lowers the counters of cells after a delay.
class TaskControl : public BaseControl {
public:
    explicit TaskControl(MatchDataPool* pool)
        : BaseControl(pool) {}

    void addTaskChangeState(float delayTime, int column, int row, ChessBoardStateEnum stateType,
                            bool isDecrease);
    void update(float dt) override;
    bool handleComplete() override { return tasks.empty(); }

private:
    struct Task {
        float delayTime;
        int column;
        int row;
        ChessBoardStateEnum stateType;
        bool isDecrease;
    };
    std::vector<Task> tasks;
};
