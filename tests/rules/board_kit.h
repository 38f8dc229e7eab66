/*
 * Builds boards by hand and runs rules on them in isolation. BoardTest makes its own pool, and its
 * helpers put pieces and elements there. EngineTest swaps that pool for the director's, drives the
 * match control frame by frame and collects the posted message ids. Board size and tuning are
 * globals, so makeBoard or startOver has to come before anything is placed.
 */
#pragma once

#include "board/config/Tuning.h"
#include "board/items/Items.h"
#include "board/match/BoardCheck.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include <gtest/gtest.h>

// How many steps the board's random stream takes while `draw` runs.
template <class Draw>
int stepsOf(Draw draw, uint64_t seed = 77) {
    const auto take = [](size_t count) {
        std::vector<int> values(count);
        std::ranges::generate(values, MatchDataPool::Random);
        return values;
    };
    MatchDataPool::setChessBoardSeed(seed);
    const std::vector<int> stream = take(100);
    MatchDataPool::setChessBoardSeed(seed);
    draw();
    const std::vector<int> next = take(3); // one value may come twice
    // If draw takes 4 values, the next three equal values 4 to 6 of the untouched stream and the
    // search gives 4. This works up to 97 steps; beyond that the three no longer fit into the 100
    // values, and a search without a find gives 100.
    return static_cast<int>(std::ranges::search(stream, next).begin() - stream.begin());
}

// A board without a level: the shipped tuning, and pieces and elements put where a test wants them.
class BoardTest : public testing::Test {
protected:
    BoardTest() {
        Cof_SetShippedConfig();
        pool = std::make_shared<MatchDataPool>();
        makeBoard(9, 9);
    }

    // The size has to be set first, because initData is not given one.
    void makeBoard(int columns, int rows) {
        TotalNumColumns = columns;
        TotalNumRows = rows;
        pool->initData();
    }

    void allowColors(std::initializer_list<PiecesType> kinds) {
        pool->enabledColors.fill(false);
        for (const PiecesType kind : kinds)
            pool->enabledColors[kind] = true;
    }

    Pieces* addPieces(int column, int row, PiecesType kind, PiecesEffectType effect = EffectNone,
                      int level = 1) {
        return pool->createPiecesAtColumnRow(column, row, kind, effect, level);
    }

    // Null for a cell without a piece, which loops over the whole board rely on.
    Pieces* at(int column, int row) const { return pool->getPiecesWithPos(column, row); }

    // The cast is unchecked, so Item has to be the class that is really created for the element.
    template <class Item = ItemBase>
    Item* addElement(int column, int row, MyElement element, int level = 1, int option1 = 0, int option2 = 0,
                     int option3 = 0, int option4 = 0) {
        return static_cast<Item*>(
            pool->createElementAtColumnRow(column, row, element, level, option1, option2, option3, option4));
    }

    // Fills the lower left corner from a drawing, upper row first: digits are kinds of pieces, "." stays as
    // it is.
    void draw(const std::vector<std::string>& rows) {
        // With two strings, the first goes to row 1 and the second to row 0.
        for (size_t i = 0; i < rows.size(); ++i)
            for (size_t column = 0; column < rows[i].size(); ++column)
                if (rows[i][column] != '.')
                    addPieces(static_cast<int>(column), static_cast<int>(rows.size() - 1 - i),
                              PiecesType(rows[i][column] - '0'));
    }

    // A board on which nothing matches by itself.
    void fill() {
        // Kinds differ by one along a row and by two along a column, modulo five, so no neighbours
        // are equal: (0, 0) is 1, (1, 0) is 2 and (0, 1) is 3. The loops need a board of at least
        // nine by nine.
        for (int column = 0; column < 9; ++column)
            for (int row = 0; row < 9; ++row)
                addPieces(column, row, PiecesType(1 + (column + 2 * row) % 5));
    }

    ItemCurtain* addCurtain(int column, int row, int width, int height, PiecesType kind, int count) {
        auto* curtain = new ItemCurtain(column, row, width, height, kind, count);
        pool->addItemAtColumnRow(curtain, column, row);
        pool->recordElement(curtain);
        return curtain;
    }

    void addPortal(CoordinateInt entrance, CoordinateInt exit) {
        // Each end stores the cell of the other, so the two calls below pass the same cells in
        // opposite order.
        const auto add = [&](CoordinateInt at, CoordinateInt partner, ItemTransmitTypeEnum type) {
            auto* end = new ItemTransmit(at.column, at.row, partner.column, partner.row, type);
            pool->addItemAtColumnRow(end, at.column, at.row);
            pool->recordElement(end);
        };
        add(entrance, exit, ItemTransmitIn);
        add(exit, entrance, ItemTransmitOut);
    }

    std::shared_ptr<MatchDataPool> pool;
};

// The board of a level driver, for rules that act. Only the match engine runs, so nothing falls.
class EngineTest : public BoardTest, protected MsgDispatchDelegate {
protected:
    EngineTest() {
        control = GameDirector::getInstance()->getMatchControl();
        // The director keeps its pool, so the shared pointer gets a deleter that does nothing. The
        // assignment also lets go of the pool made by the base class.
        pool = {GameDirector::getInstance()->getMatchDataPool(), [](MatchDataPool*) {}};
        startOver();
        MsgDispatch::getInstance()->registMsgReceive(this);
    }
    ~EngineTest() override {
        // The dispatcher was given a plain pointer to this object, so it has to be taken back
        // before the object is gone.
        MsgDispatch::getInstance()->removeMsgReceive(this);
        GameDirector::getInstance()->exitGame();
    }

    void startOver(int columns = 9, int rows = 9) {
        // The size must be in place before the control sets up its data. The ids are cleared last,
        // so messages sent during the setup are not counted.
        makeBoard(columns, rows);
        control->deleteData();
        control->initData();
        posted.clear();
    }

    void run(float seconds) {
        constexpr float frame = 0.02f;
        // Half a frame is taken off because summed floats may end just below the limit: run(0.2f)
        // makes ten updates, not eleven.
        for (float time = 0; time < seconds - frame / 2; time += frame)
            control->update(frame);
    }
    void frame() { control->update(0.02f); }
    void expectRest() {
        EXPECT_TRUE(control->handleComplete());
        // The faults come as text, so a failed comparison prints them.
        EXPECT_EQ(BoardCheck(*pool).findFaults(), "");
    }

    void receiveMsg(int id, MsgBase*) override { posted.push_back(id); }
    auto countPosted(MsgDispatchType id) const { return std::ranges::count(posted, id); }

    MatchControl* control;
    std::vector<int> posted; // ids of the messages so far
};

// Lets a failed expectation show a cell as, for example, (2, 5).
inline std::ostream& operator<<(std::ostream& out, const CoordinateInt& cell) {
    return out << '(' << cell.column << ", " << cell.row << ')';
}
