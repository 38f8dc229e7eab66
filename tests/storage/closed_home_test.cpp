/*
 * Takes the game's storage away while it runs and checks that it recovers without a new start once
 * the storage is back. One test blocks the data folder altogether, the other limits how large a
 * file may grow.
 */
#include <csignal>
#include <sys/resource.h>

#include "base/files.h"
#include "gamedata/DataGame.h"
#include "net/RequestFacts.h"
#include "tests/rig/state_test.h"

using engine::Files;

namespace {

class ClosedHomeTest : public StateTest {
protected:
    // A file stands where the game keeps its data, so that it can neither read nor write there.
    void setClosed(bool closed) const {
        // The order matters both ways: the name "data" has to be free before the other entry can
        // take it.
        const std::string data = home() + "data", kept = home() + "kept";
        if (closed) {
            Files::rename(data, kept);
            Files::write(data, "");
        } else {
            Files::remove(data);
            Files::rename(kept, data);
        }
    }
};

TEST_F(ClosedHomeTest, theGameLoadsAsSoonAsItOpens) {
    earlierRun([&] { start({.level = 20}); });
    setClosed(true);
    start({.loggedIn = false});
    EXPECT_FALSE(logIn());
    // The saved level 20 is out of reach, so the value of a new player shows.
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 1);

    setClosed(false);
    EXPECT_TRUE(runUntil([] { return save().getCurrentMaxUnlockLevel() == 20; }, 10));
    settle();
    EXPECT_NE(PublicKey, "") << "the login that the save refused goes out again";
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_FALSE(CDataGame::getInstance()->getStageConfig(20, StageType_Normal)->levelData.empty());
}

TEST_F(ClosedHomeTest, levelsThatFoundNoRoomComeAsSoonAsThereIsSome) {
    // Lowers just the soft limit. The hard one stays unlimited, so that the test can raise the
    // soft one again.
    const auto setRoom = [](rlim_t bytes) { // for each file
        const rlimit limit{bytes, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    };
    earlierRun([&] { start({.level = 20}); });
    // A write beyond the limit raises this signal, which ends the process by default. Ignored, it
    // lets the write fail with an error that the game can handle.
    signal(SIGXFSZ, SIG_IGN);
    // 1 << 20 is 1,048,576 bytes. The limit concerns writing, so the save can still be read below.
    setRoom(1 << 20);
    start({.loggedIn = false});
    EXPECT_EQ(save().getCurrentMaxUnlockLevel(), 20);
    const auto loaded = [] {
        return !CDataGame::getInstance()->getStageConfig(20, StageType_Normal)->levelData.empty();
    };
    EXPECT_FALSE(loaded());
    // The game runs on without room for a while, so its first failed attempt must not be its last.
    run(6);
    setRoom(RLIM_INFINITY);
    EXPECT_TRUE(runUntil(loaded, 10));
}

} // namespace
