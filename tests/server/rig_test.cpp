// What other tests trust the simulated phone with.

#include <cstdlib>

#include "base/clock.h"
#include "net/ServerDataManager.h"
#include "tests/rig/state_test.h"

namespace {

TEST(RigTest, tellsOfARunThatWentWrong) {
    rig::Phone phone;
    EXPECT_FALSE(phone.earlierRun([] { std::abort(); }));

    // Two commits where there should be one: after the first, a kill leaves half of it.
    const auto start = [&phone] { phone.start({.loggedIn = false}); };
    const auto play = [] {
        for (const char* award : {"Gold=1", "Gold=2"})
            rig::Phone::save().playerGetAward(award, false, "test");
    };
    const auto check = [&start] {
        start();
        if (rig::Phone::save().getPlayerGold() == 301) std::abort();
    };
    EXPECT_EQ(phone.killAtEachCommit(start, play, check), 2);
}

using RigStateTest = StateTest;

TEST_F(RigStateTest, timeAndBooksGoOnFromRunToRun) {
    earlierRun([this] {
        start();
        server().setFault(Kind::SpendGold, Fault::slow(20));
        ServerDataManager::getInstance()->requestConsumeGold(100, "Goods_5=1");
        run(19);
        EXPECT_EQ(goodsDifference(), "Gold: 300 here, 200 there; Goods_5: 0 here, 1 there; ");
    });
    EXPECT_GT(engine::Clock::now(), kFirstStart + 19);
    start();
    EXPECT_EQ(save().getPlayerGold(), 200);
    EXPECT_EQ(goodsDifference(), "");
}

} // namespace
