/*
 * Kills the game at each commit while it grants an award, and checks that the player ends up with
 * the award exactly once. A table describes how an award is earned, recognised as open, and taken;
 * one parameterised test plays its rows. For a row the test earns the award, notes the stock,
 * takes the award under kills, starts anew and takes it again if it is still offered. Then the
 * stock must have grown by the count of the row, and client and server must agree.
 */
#include "ads/VideoGifts.h"
#include "base/clock.h"
#include "base/settings.h"
#include "events/minor/DailyChest.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/GuideBooster.h"
#include "gamedata/SorbelMatchDirector.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "social/SorbelFacebookManager.h"
#include "storage/PlayerInfo.h"
#include "tests/events/playing_test.h"

using engine::Settings;
using standin::Json;

// An award across a kill: whoever takes it again while it is still offered ends up with it once.

namespace {

// One row of the table. Without an event the game starts plain, and an empty earn means that the
// award is open from the start. The offered function has to turn false once the award is booked,
// since the repeat after a kill relies on it alone.
struct Grant {
    const char* name;
    const char* event = nullptr;
    const char* entry = "{}"; // over the server's own
    std::function<void()> earn = {};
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

// Claims whatever box is current, so after a kill it goes on from the index that was saved. A
// fixed index could ask for a box already opened.
void openBox() {
    UserDataActivityEndlessTreasure::getInstance()->tryClaim(DataEndlessTreasure.cur_index);
}

UserDataActivityNine& garden() {
    return *UserDataActivityNine::getInstance();
}

void winFiveInTheGarden() {
    for (int level = 1; level <= 5; ++level)
        garden().completeLevel(level, 2, 5000);
}

void winTheDailyChallenge() {
    for (int level = 1; level <= 5; ++level)
        rig::Phone::save().completeDailyStage(level, 1);
}

// Chest 5 is the entry at index 4, and an award of 0 marks it as not yet taken.
bool dailyChestIsShut() {
    std::vector<DailyStageData> stages;
    rig::Phone::save().getDailyStageData(stages);
    return stages.at(4).award == 0;
}

void rateAtThePartnersStore() {
    // The former channel is kept and put back at the end, so that only the rating runs under this
    // store and later steps see the old one.
    const int channel = G_IapChannel.exchange(IapChannel::TaVik);
    SorbelMatchDirector::getInstance()->gotoRate();
    engine::Clock::pass(10);
    SorbelMatchDirector::getInstance()->handleRateApp();
    G_IapChannel = channel;
}

// Some entries bring a state close to the award, so that few steps are left to kill: the cooking
// row starts at level 2 with 500 of each item. A lambda with a comma makes two calls in order,
// such as the last order before tryLevelUp. The goods and count have to fit the entry: the cup row
// offers Gold=7 and therefore counts 7.
const Grant kGrants[] = {
    {.name = "JoiningTheContest",
     .event = "collected_lines",
     .offered = [] { return DataCollectedLine.attendingAward == 0; },
     .take = [] { lines().claimCollectedLineAttendingAward(); },
     .goods = "Goods_3",
     .count = 1},
    {.name = "RedeemedLines",
     .event = "redeem_lines",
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
    {.name = "AGardenGift",
     .event = "nine",
     .earn = winFiveInTheGarden,
     .offered = [] { return !garden().getGiftBoxHadCliam(5); },
     .take = [] { garden().requestClaimGiftBox(5); },
     .goods = "Gold",
     .count = 50},
    {.name = "TheDailyChest",
     .event = "daily_challenge",
     .earn = winTheDailyChallenge,
     .offered = dailyChestIsShut,
     .take = [] { claimDailyChest(5); },
     .goods = "Gold",
     .count = 50},
    {.name = "ATutorialsBooster",
     .offered = [] { return !Settings::getBool("FreePropForGuide_5"); },
     .take = [] { claimGuideBooster(5); },
     .goods = "Goods_5",
     .count = 1},
    {.name = "TheEnergyShopsVideo",
     .offered = [] { return !rig::Phone::save().checkVideoGetEnergy(); },
     .take = VideoGifts::grantShopEnergy,
     .goods = "Energy",
     .count = 1},
    {.name = "AShare",
     .offered = [] { return rig::Phone::save().checkShareGetEnergy(); },
     .take = [] { SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_Energy); },
     .goods = "Energy",
     .count = 5},
    {.name = "ARating",
     .offered = [] { return !Settings::getBool("HadRate"); },
     .take = rateAtThePartnersStore,
     .goods = "Goods_2",
     .count = 2},
};

class KilledGrant : public PlayingTest, public testing::WithParamInterface<size_t> {};

TEST_P(KilledGrant, ArrivesOnce) {
    constexpr double kDelivery = 12; // seconds, also of a purchase
    const Grant& grant = kGrants[GetParam()];
    const auto begin = [&] {
        if (!grant.event) return start({.level = 30});
        // Merged before the start, so that the first list already holds the changed entry. This
        // runs at each start, including those after a kill, and writes the same values again.
        entryOf(grant.event).merge(Json::parse(grant.entry));
        start({.level = 30, .events = {grant.event}});
    };
    // Waits for the delivery as well, so that commits made by a late reply also fall within the
    // killed stretch.
    const auto take = [&] {
        grant.take();
        run(kDelivery);
    };
    const auto prepare = [&] {
        begin();
        if (grant.earn) grant.earn();
        // The stock is noted after earning, so goods won on the way do not count as the award. It
        // is kept in the settings because the check reads it in a later run, after the kill.
        Settings::setInt("before", save().getFixedIdGoodsCount(grant.goods));
        settle();
        ASSERT_TRUE(grant.offered());
    };
    const auto check = [&] {
        // This login may count an upload twice that the kill left unconfirmed.
        earlierRun([&] { begin(), run(kDelivery); });
        begin();
        // Two cases end here. If the kill came before the award was booked, it is still offered
        // and is taken now; if it came after, nothing is done. With 100 gold for the redeemed
        // lines, both have to give the noted stock plus 100: plus 0 would be a lost award, plus
        // 200 a double one.
        if (grant.offered()) take();
        EXPECT_FALSE(grant.offered());
        EXPECT_EQ(save().getFixedIdGoodsCount(grant.goods), Settings::getInt("before") + grant.count);
        // The server may hear of the award later than the save, so the comparison is repeated
        // until the two agree or the wait runs out.
        EXPECT_TRUE(runUntil([&] { return goodsDifference().empty(); })) << goodsDifference();
    };
    killAtEachCommit(prepare, take, check, 1, restless ? 7 : 1); // each list that comes anew is stored
}

// The range leaves out its end, so each row gets a test and a new row needs no change here. The
// row's name becomes part of the test's name, so it has to be unique and made of letters and
// digits.
INSTANTIATE_TEST_SUITE_P(All, KilledGrant, testing::Range<size_t>(0, std::size(kGrants)),
                         [](const auto& row) { return kGrants[row.param].name; });

} // namespace
