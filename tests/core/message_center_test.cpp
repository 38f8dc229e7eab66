#include "core/messages/MessageCenter.h"

#include <functional>
#include <thread>

#include <gtest/gtest.h>

#include "base/frame.h"

using dk::MessageBase;
using dk::MessageCenter;

namespace {

// Writes down what everybody hears, "a:Msg b:Msg", and lets an observer act on it.
class MessageCenterTest : public testing::Test {
protected:
    struct Listener : dk::MessageObserver {
        Listener(MessageCenterTest& test, std::string id)
            : m_test(test)
            , m_id(std::move(id)) {}
        void handleMessage(std::string name, MessageBase* msg) override {
            m_test.heard += (m_test.heard.empty() ? "" : " ") + m_id + ":" + name;
            if (msg && msg->data) m_test.heard += "=" + *static_cast<std::string*>(msg->data);
            if (act) act();
        }
        std::function<void()> act;

    private:
        MessageCenterTest& m_test;
        std::string m_id;
    };

    void TearDown() override { centre.removeAllObservers(); }
    std::string take() { return std::exchange(heard, ""); }

    MessageCenter& centre = *MessageCenter::getInstance();
    Listener a{*this, "a"}, b{*this, "b"}, c{*this, "c"};
    std::string heard;
};

TEST_F(MessageCenterTest, reachesEachObserverOnceInOrder) {
    centre.postMessage("Nobody");
    centre.addObserver(&b, "");
    centre.addObserver(&a, "");
    centre.addObserver(&b, "again");
    centre.addObserver(&c, "board");
    centre.postMessage("Msg");
    EXPECT_EQ(take(), "b:Msg a:Msg c:Msg");
    centre.postMessage("", "Msg", nullptr);
    EXPECT_EQ(take(), "b:Msg a:Msg");
    centre.postMessage("board", "Msg", nullptr);
    EXPECT_EQ(take(), "c:Msg");
    centre.removeObserver(&a);
    centre.postMessage("Msg");
    EXPECT_EQ(take(), "b:Msg c:Msg");
}

TEST_F(MessageCenterTest, walksTheListAsItChanges) {
    for (auto* listener : {&a, &b, &c})
        centre.addObserver(listener, "");
    a.act = [&] { centre.removeObserver(&a); };
    centre.postMessage("Leaves");
    EXPECT_EQ(take(), "a:Leaves b:Leaves c:Leaves");

    b.act = [&] { centre.addObserver(&a, ""); };
    c.act = [&] { centre.removeAllObservers(); };
    centre.postMessage("", "Msg", nullptr);
    EXPECT_EQ(take(), "b:Msg c:Msg");
    c.act = nullptr;
    centre.addObserver(&b, "");
    a.act = nullptr;
    centre.postMessage("Joins");
    EXPECT_EQ(take(), "b:Joins a:Joins");
}

TEST_F(MessageCenterTest, holdsPostsBackUntilTheOutermostRelease) {
    centre.addObserver(&a, "");
    const auto postOwned = [&] {
        MessageBase gold = MessageBase::owning("Gold", std::string("12"));
        centre.postMessage("Gold", &gold);
    };
    centre.hold();
    postOwned();
    centre.hold();
    centre.postMessage("Goods");
    centre.release();
    EXPECT_EQ(heard, "");
    centre.release();
    EXPECT_EQ(take(), "a:Gold=12 a:Goods");

    centre.hold();
    centre.postMessage("Goods");
    std::string local = "now";
    MessageBase unowned("Reply", &local);
    centre.postMessage("Reply", &unowned); // its payload would be gone later
    EXPECT_EQ(take(), "a:Reply=now");
    centre.release();
    EXPECT_EQ(take(), "a:Goods");
}

TEST_F(MessageCenterTest, handsPostsOfOtherThreadsToTheGameThread) {
    centre.addObserver(&a, "");
    engine::runFrame();
    std::thread([&] {
        centre.postMessage("First");
        centre.hold();
        centre.postMessage("Third");
        std::thread([&] { centre.postMessage("Second"); }).join(); // not part of that transaction
        centre.release();
        std::string local = "gone";
        MessageBase unowned("Fourth", &local);
        centre.postMessage("Fourth", &unowned);
    }).join();
    EXPECT_EQ(heard, "");
    engine::runFrame();
    EXPECT_EQ(take(), "a:First a:Second a:Third a:Fourth");
}

} // namespace
