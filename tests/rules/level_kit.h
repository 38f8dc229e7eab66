#pragma once

#include "LevelText.h"

#include "board/config/Tuning.h"
#include "board/items/Items.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/play/BoardText.h"
#include "level/play/LevelPlayer.h"

#include <algorithm>
#include <functional>
#include <vector>

#include <gtest/gtest.h>

// Notes the ids of the board's messages; a test can act on one.
class Listener final : public MsgDispatchDelegate {
public:
    Listener() { MsgDispatch::getInstance()->registMsgReceive(this); }
    ~Listener() { MsgDispatch::getInstance()->removeMsgReceive(this); }

    void receiveMsg(int id, MsgBase* msg) override {
        ids.push_back(id);
        if (onMsg) onMsg(id, msg);
    }
    int count(int id) const { return static_cast<int>(std::count(ids.begin(), ids.end(), id)); }

    std::vector<int> ids;
    std::function<void(int, MsgBase*)> onMsg;
};

// Short games of small levels, played by the driver as on the phone.
class LevelTest : public ::testing::Test {
protected:
    LevelTest() { Cof_SetShippedConfig(); }

    static GameDirector& director() { return *GameDirector::getInstance(); }
    static MatchDataPool& pool() { return *director().getMatchDataPool(); }
    void start(const LevelText& level, uint64_t seed = 1) {
        ASSERT_TRUE(player.start(level.text(), seed)) << player.getError();
        messages.ids.clear();
    }
    static void frames(float seconds) {
        for (float time = 0; time < seconds; time += LevelPlayer::FrameTime)
            director().matchGameLoop(LevelPlayer::FrameTime);
    }

    // Swapping (2, 0) with (2, 1) lines up three reds in the bottom row; (0, 0) with (0, 1) does nothing.
    static LevelText drawn() { return LevelText(5, 5).board({"YOYOY", "OYOYO", "BGBGB", "GBRGB", "RRYBG"}); }
    void matchReds() { ASSERT_TRUE(player.swap({2, 0}, {2, 1})) << player.getError(); }

    // A move that strikes nothing, so that only the elements act.
    void idleMove() {
        director().operatePiecesStrikeMatch(false);
        player.run();
        ASSERT_EQ(player.getError(), "");
    }
    // One hit on the uppermost item of a cell; what it sets off runs with the next move.
    static void hit(int column, int row) {
        const MatchItem* stack = pool().getItems(column, row);
        ItemBase* item = stack->getTopOrderItem();
        if (!item) item = stack->getPiecesOrderItem();
        if (!item) item = stack->getBottomOrderItem();
        ASSERT_TRUE(item) << column << ", " << row;
        director().getMatchControl()->itemIntoMatchStart(item, MatchInfoDef{});
    }
    static ItemBase* item(int column, int row, MyElement element) {
        return pool().getItems(column, row)->getFixedTypeItem(element);
    }
    static int levelAt(int column, int row, MyElement element) {
        const ItemBase* found = item(column, row, element);
        return found ? found->getItemLevel() : 0;
    }

    LevelPlayer player;
    Listener messages;
};
