#include <atomic>
#include <unistd.h>

#include "platform/JavaEntries.h"
#include "storage/Transaction.h"
#include "tests/storage/save_test.h"

namespace {
std::atomic<int> s_waits = 0;
}

// They take the place of the system's in this whole program, also for SQLite. A killed process needs no disk,
// so the tests don't wait for one.
extern "C" int fsync(int) {
    ++s_waits;
    return 0;
}
extern "C" int fdatasync(int) {
    ++s_waits;
    return 0;
}

namespace {

using DurabilityTest = SaveTest;

// A kill loses nothing that was written, a power failure what did not wait for the disk.
TEST_F(DurabilityTest, moneyWaitsForTheDiskAndStatisticsDoNot) {
    start();
    const struct {
        const char* what;
        std::function<void()> run;
        bool waits;
    } cases[] = {
        {"a grant", [] { save().playerGetAward("Goods_1=2", true, "test"); }, true},
        {"a spend", [] { save().consumeFixedTypeProp(1, 1); }, true},
        {"a key that changes with a transaction",
         [] {
             Transaction whole(save().getSqliteDataSave());
             Transaction::settle("key", 1);
             whole.commit();
         },
         true},
        {"a receipt, before the store's callback returns",
         [] { JavaEntries::PurchaseSuccess("gold", "order", "paper"); }, true},
        {"a scope that can't spare a frame",
         [] {
             Transaction whole(save().getSqliteDataSave(), Transaction::Outlives::Kill);
             Transaction::settle("key", 2);
             whole.commit();
         },
         false},
        {"the next one, which makes up for it", [] { Transaction(save().getSqliteDataSave()).commit(); },
         true},
        {"a counter", [] { save().addFixedTypeCountTimes(1, 1); }, false},
        {"a look at the energy", [] { save().getPlayerEnergy(); }, false},
    };
    for (const auto& [what, run, waits] : cases) {
        s_waits = 0;
        run();
        EXPECT_EQ(s_waits > 0, waits) << what;
    }
}

} // namespace
