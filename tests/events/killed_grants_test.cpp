#include "base/settings.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "tests/events/playing_test.h"

using engine::Settings;
using standin::Json;

// An event's award across a kill: whoever takes it again while it is still offered ends up with it once.

namespace {

struct Grant {
    const char *name, *event;
    const char* entry;          // over the server's own
    std::function<void()> earn; // may be empty
    std::function<bool()> offered;
    std::function<void()> take;
    const char* goods;
    int count;
};

ActivityManager& lines() {
    return *ActivityManager::getInstance();
}

UserDataActivitySorbelCup& cupEvent() {
    return *UserDataActivitySorbelCup::getInstance();
}

UserDataActivityCooking& cooking() {
    return *UserDataActivityCooking::getInstance();
}

void openBox() {
    UserDataActivityEndlessTreasure::getInstance()->tryClaim(DataEndlessTreasure.cur_index);
}

const Grant kGrants[] = {
    {.name = "JoiningTheContest",
     .event = "collected_lines",
     .entry = "{}",
     .offered = [] { return DataCollectedLine.attendingAward == 0; },
     .take = [] { lines().claimCollectedLineAttendingAward(); },
     .goods = "Goods_3",
     .count = 1},
    {.name = "RedeemedLines",
     .event = "redeem_lines",
     .entry = "{}",
     .earn = [] { lines().increaseCollectedLine(40); },
     .offered = [] { return DataRedeemWithCL.receive_enable != 0; },
     .take = [] { ServerDataManager::getInstance()->requestNetData(RequestNet_GetRedeemCLAward, nullptr); },
     .goods = "Gold",
     .count = 100},
    {.name = "EnteringTheCup",
     .event = "cup",
     .entry = R"({"entry_awards": "Gold=7"})",
     .earn = [] { cupEvent().tryChallenge(StageType_Normal, 30), cupEvent().challengeSuccess(); },
     .offered = [] { return cupEvent().checkPostGreetAwardLayer(); },
     .take = [] { cupEvent().claimEntryAward(); },
     .goods = "Gold",
     .count = 7},
    {.name = "ACookingLevel",
     .event = "cooking",
     .entry = R"({"cooking_client_data": {"cur_level": 2}, "chess_collected": [500, 500, 500]})",
     .earn = [] { cooking().completeOrder(0, false), cooking().completeOrder(1, true); },
     .offered = [] { return DataCooking.cur_level == 2; },
     .take = [] { cooking().completeOrder(2, false), cooking().tryLevelUp(); },
     .goods = "Gold",
     .count = 30},
    {.name = "AFreeTreasure",
     .event = "treasure",
     .entry = "{}",
     .offered = [] { return DataEndlessTreasure.cur_index == 0; },
     .take = openBox,
     .goods = "Gold",
     .count = 10},
    {.name = "APaidTreasure",
     .event = "treasure",
     .entry = R"({"treasure_list": [{"index": 1, "iap_type": 11, "iap_id": 1}, {"index": 2}]})",
     .offered = [] { return DataEndlessTreasure.cur_index == 0; },
     .take = openBox,
     .goods = "Gold",
     .count = 500},
};

class KilledGrant : public PlayingTest, public testing::WithParamInterface<size_t> {};

TEST_P(KilledGrant, ArrivesOnce) {
    constexpr double kDelivery = 12; // seconds, also of a purchase
    const Grant& grant = kGrants[GetParam()];
    const auto begin = [&] {
        entryOf(grant.event).merge(Json::parse(grant.entry));
        start({.level = 30, .events = {grant.event}});
    };
    const auto take = [&] {
        grant.take();
        run(kDelivery);
    };
    const auto prepare = [&] {
        begin();
        if (grant.earn) grant.earn();
        Settings::setInt("before", save().getFixedIdGoodsCount(grant.goods));
        settle();
        ASSERT_TRUE(grant.offered());
    };
    killAtEachCommit(prepare, take, [&] {
        // This login may count an upload twice that the kill left unconfirmed.
        earlierRun([&] { begin(), run(kDelivery); });
        begin();
        if (grant.offered()) take();
        EXPECT_FALSE(grant.offered());
        EXPECT_EQ(save().getFixedIdGoodsCount(grant.goods), Settings::getInt("before") + grant.count);
        EXPECT_TRUE(runUntil([&] { return goodsDifference().empty(); })) << goodsDifference();
    });
}

INSTANTIATE_TEST_SUITE_P(All, KilledGrant, testing::Range<size_t>(0, std::size(kGrants)),
                         [](const auto& row) { return kGrants[row.param].name; });

} // namespace
