#pragma once

#include "base/random.h"
#include "board/match/BoardCheck.h"
#include "board/messages/BoardMessages.h"
#include "board/refill/DropControl.h"
#include "board_kit.h"
#include "level/GameDirector.h"

#include <functional>
#include <type_traits>

// The tuning of the other refill, whose speeds are board units a second.
inline void useCellMoves() {
    Cof_DropModel = 2;
    Cof_VerticalDropSpeedStart = 600;
    Cof_VerticalDropSpeedUp = 4000;
    Cof_VerticalDropMaxSpeed = 2000;
}

// A board with nothing but its refill running, in frames of the game's length.
template <class Control>
class RefillTest : public BoardTest, protected MsgDispatchDelegate {
protected:
    static constexpr float FrameTime = 0.016f;
    static constexpr int MaxFrames = 2000; // far more than any board needs to settle

    RefillTest() {
        if (std::is_same_v<Control, DropControlV2>) useCellMoves();
        GameDirector::getInstance(); // the refill tells it what moved; it brings a board of its own
        MsgDispatch::getInstance()->registMsgReceive(this);
        start(9, 9);
    }
    ~RefillTest() override {
        MsgDispatch::getInstance()->removeMsgReceive(this);
        GameDirector::getInstance()->exitGame();
    }

    void start(int columns, int rows) {
        makeBoard(columns, rows);
        MatchDataPool::setChessBoardSeed(1);
        allowColors({PiecesRed, PiecesYellow, PiecesOrange, PiecesBlue});
        control = std::make_unique<Control>(pool.get());
        control->initData();
    }

    // The upper row first: digits are pieces, "#" is a hole, "." is empty.
    void startFrom(const std::vector<std::string>& rows) {
        start(static_cast<int>(rows.front().size()), static_cast<int>(rows.size()));
        std::vector<std::string> pieces = rows;
        for (size_t i = 0; i < rows.size(); ++i)
            for (size_t column = 0; column < rows[i].size(); ++column)
                if (rows[i][column] == '#') {
                    pool->removeTile(static_cast<int>(column), TotalNumRows - 1 - static_cast<int>(i));
                    pieces[i][column] = '.';
                }
        draw(pieces);
    }

    std::vector<std::string> board() const {
        std::vector<std::string> rows;
        for (int row = S_EndRow; row >= S_StartRow; --row) {
            std::string& line = rows.emplace_back();
            for (int column = S_StartColumn; column <= S_EndColumn; ++column) {
                const Pieces* piece = pool->getPiecesWithPos(column, row);
                line += piece                        ? static_cast<char>('0' + piece->getPiecesType())
                        : pool->getTile(column, row) ? '.'
                                                     : '#';
            }
        }
        return rows;
    }

    void frame() {
        if (pool->totalMoveLines.empty()) pool->setTotalMoveLine();
        control->update(FrameTime);
        if (afterFrame) afterFrame();
    }

    // Frames until the board rests, -1 when it never does.
    int settle() {
        for (int frames = 1; frames <= MaxFrames; ++frames) {
            frame();
            if (control->handleComplete()) return frames;
        }
        return -1;
    }

    void addCreators(int row, int drops = DropColors) {
        for (int column = 0; column < TotalNumColumns; ++column)
            if (pool->getTile(column, row)) addElement(column, row, ElePiecesCreate, drops);
    }

    void clear(int column, int row) { pool->deletePieces(pool->getPiecesWithPos(column, row)); }

    void receiveMsg(int id, MsgBase*) override { ++posted[id]; }

    std::unique_ptr<Control> control;
    std::function<void()> afterFrame;
    std::map<int, int> posted; // how many messages of each id
};
