/*
 * Checks that a refused write leaves memory, goods records, settings and messages as they were,
 * and that the same act can then be repeated. The file is made to refuse in two ways. A broken
 * foreign key lets each statement pass and fails only at the commit, while query_only makes each
 * write fail at once.
 */
#include "storage/Transaction.h"
#include "tests/storage/goods_test.h"

namespace {

// A save whose file refuses to commit while a row of `pledge` has no partner.
class UndoneTest : public GoodsTest {
protected:
    UndoneTest() {
        start();
        have("Energy=5+Gold=300");
        // SQLite leaves foreign keys unchecked unless told otherwise. The deferred constraint
        // moves the check from the INSERT to the COMMIT.
        save().execSQL("PRAGMA foreign_keys = ON; CREATE TABLE partner(id INTEGER PRIMARY KEY);"
                       "CREATE TABLE pledge(id REFERENCES partner(id) DEFERRABLE INITIALLY DEFERRED)");
    }
    // Call it inside a transaction; alone, the INSERT would be its own commit and fail right away.
    static void refuseCommit() { save().execSQL("INSERT INTO pledge VALUES(1)"); }
};

TEST_F(UndoneTest, aClaimThatTheFileRefusedCanBeMadeAgainAndPaysOnce) {
    const auto claim = [](bool refused) {
        if (engine::Settings::getBool("claimed")) return false;
        return save().claimOnce("Gold=100+Goods_1=2", true, "test", [refused] {
            // The mark is settled with the payment, so a refused claim leaves no mark and can be
            // made again.
            Transaction::settle("claimed", true);
            if (refused) refuseCommit();
        });
    };
    // Drops the messages of the setup, so that later checks see only those of the claims.
    takeTold();
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_FALSE(claim(true));
        EXPECT_EQ(save().getPlayerGold(), 300);
        EXPECT_EQ(save().getFixedTypePropCount(1), 0);
        EXPECT_EQ(save().getOneGoodsChangeRecordJson(), "");
        EXPECT_EQ(takeTold(), "");
    }
    EXPECT_TRUE(claim(false));
    EXPECT_FALSE(claim(false));
    EXPECT_EQ(goods(), "Energy=5+Gold=400+Goods_1=2");
    EXPECT_EQ(takeTold(), "GoldNum GoodsNum ");
    restart();
    EXPECT_EQ(save().getPlayerGold(), 400);
}

TEST_F(UndoneTest, aBoosterThatTheFileCannotTakeAwayIsNotUsed) {
    have("Goods_5=1");
    save().execSQL("PRAGMA query_only = ON");
    EXPECT_FALSE(save().consumeFixedTypeProp(5, 1));
    EXPECT_EQ(save().getFixedTypePropCount(5), 1);
    save().execSQL("PRAGMA query_only = OFF");
    EXPECT_TRUE(save().consumeFixedTypeProp(5, 1));
    EXPECT_EQ(goods(), "Goods_5=0");
}

// A full disk and the like: every write fails, and the screens ask for the energy all the time.
TEST_F(UndoneTest, aRefillThatTheFileRefusesIsTriedOnceASecond) {
    have("Energy=1");
    engine::Clock::pass(3600);
    save().execSQL("PRAGMA query_only = ON");
    EXPECT_EQ(save().getPlayerEnergy(), 1);
    engine::clearLog();
    // Still the same second as the failed refill, so nothing is tried and nothing is logged.
    EXPECT_EQ(save().getPlayerEnergy(), 1);
    EXPECT_TRUE(engine::recentLog().empty());
    save().execSQL("PRAGMA query_only = OFF");
    engine::Clock::pass(1);
    EXPECT_EQ(save().getPlayerEnergy(), 5);
    EXPECT_EQ(goods(), "Energy=5");
}

// The claim itself goes well; the win that it belongs to is refused.
TEST_F(UndoneTest, anEventsRecordFollowsTheOutermostScope) {
    struct {
        int claimed = 0;
    } event;
    int knocks = 0;
    for (const bool refused : {true, false}) {
        Transaction win(save().getSqliteDataSave());
        // The event is handed over so that it can be put back. Both claims raise it to 2, and the
        // refused commit returns it to 0 and the gold from 302 to 300.
        for (int i = 0; i < 2; ++i)
            EXPECT_TRUE(save().claimOnce("Gold=1", true, "test", event, [&] { ++event.claimed; }));
        Transaction::afterCommit([&] { ++knocks; });
        if (refused) refuseCommit();
        EXPECT_EQ(knocks, 0);
        EXPECT_EQ(win.commit(), !refused);
        EXPECT_EQ(event.claimed, refused ? 0 : 2);
        EXPECT_EQ(save().getPlayerGold(), 300 + event.claimed);
    }
    EXPECT_EQ(knocks, 1);
}

} // namespace
