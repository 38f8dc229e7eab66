/*
 * Checks who gets a posted message, which ids a limit lets through, and what happens when
 * receivers change during a post. The bus is a single shared instance, so the fixture destroys it
 * after each test to keep receivers and limits from reaching the next. Delivery happens inside
 * postMsg, which is why messages can live on the stack.
 */
#include "board/messages/MsgDispatch.h"
#include "board/messages/BoardMessages.h"

#include <functional>

#include <gtest/gtest.h>

namespace {

struct Receiver : MsgDispatchDelegate {
    void receiveMsg(int id, MsgBase* msg) override {
        ids.push_back(id);
        if (whenAsked) whenAsked(msg);
    }
    std::vector<int> ids;
    std::function<void(MsgBase*)> whenAsked;
};

class MsgDispatchTest : public testing::Test {
protected:
    ~MsgDispatchTest() override { MsgDispatch::destroyInstance(); }
    void post(int id) {
        MsgBase msg(id);
        bus->postMsg(msg);
    }
    MsgDispatch* bus = MsgDispatch::getInstance();
};

TEST_F(MsgDispatchTest, theLimitHoldsForTheNumberedMessagesOnly) {
    Receiver view;
    bus->registMsgReceive(&view);
    // Registered twice on purpose: each message must still arrive once, and one removal must be
    // enough.
    bus->registMsgReceive(&view);
    bus->setMsgDispatchLimit({MsgTypeGameOver});
    for (const int id : {0, 1, 83, 84, 85, 96, 97})
        post(id);
    // The limit drops 1, 83, 85 and 96, while 0 and 97 pass because they are outside the numbered
    // range.
    EXPECT_EQ(view.ids, (std::vector{0, 84, 97}));
    EXPECT_FALSE(bus->isMsgWanted(MsgTypePiecesDrop));
    bus->clearMsgDispatchLimit();
    post(1);
    EXPECT_EQ(view.ids.back(), 1);
    bus->removeMsgReceive(&view);
    post(2);
    EXPECT_EQ(view.ids.back(), 1);
}

TEST_F(MsgDispatchTest, receiversMayComeAndGoDuringAPost) {
    Receiver first, second, late;
    for (Receiver* receiver : {&first, &second})
        bus->registMsgReceive(receiver);
    first.whenAsked = [&](MsgBase*) {
        bus->removeMsgReceive(&first);
        bus->removeMsgReceive(&second);
        bus->registMsgReceive(&late);
    };
    post(1);
    // The first receiver removes the second before its turn, and the late one does not get the
    // message already under way.
    EXPECT_EQ(first.ids.size() + second.ids.size() + late.ids.size(), 1u);
    post(2);
    EXPECT_EQ(late.ids, std::vector{2});
}

TEST_F(MsgDispatchTest, messagesCarryTheirOwnID) {
    Receiver view;
    bus->registMsgReceive(&view);
    int moves = 0;
    view.whenAsked = [&](MsgBase* msg) { moves = static_cast<MsgStepConsume*>(msg)->usedSteps; };
    MsgStepConsume msg;
    msg.usedSteps = 7;
    bus->postMsg(msg);
    EXPECT_EQ(view.ids, std::vector{87});
    EXPECT_EQ(moves, 7);
}

} // namespace
