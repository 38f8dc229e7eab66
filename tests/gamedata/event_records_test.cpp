#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/EventRecords.h"

#include <set>
#include <typeinfo>

#include "tests/rig/state_test.h"

namespace {

class EventRecordsTest : public StateTest {};

// What the next new event will look like: its author writes a record and thinks of no list.
struct StrDataNewEvent : EventRecord<StrDataNewEvent> {
    int countdown = 0;
} DataNewEvent;

TEST_F(EventRecordsTest, oneAccountsEventsNeverShowToTheNext) {
    const std::set<const StrDataBase*> ofTheDevice = {&DataGameOver,      &DataDeepLink,    &DataFacebook,
                                                      &DataVersionUpdate, &DataForceUpdate, &DataFromSDK,
                                                      &DataCommon};
    start({.level = 60, .events = {"all"}});
    ASSERT_TRUE(DataJigsaw.valid && DataSorbelPass.valid && DataSorbelTreat.valid);
    DataNewEvent.countdown = 5;
    DataBaseList().walk([](StrDataBase* record) { record->valid = 1; });

    switchAccount();
    EXPECT_EQ(DataNewEvent.countdown, 0);
    DataBaseList().walk([&](StrDataBase* record) {
        EXPECT_TRUE(ofTheDevice.contains(record) || !record->valid) << typeid(*record).name();
    });
}

TEST_F(EventRecordsTest, aResetGivesFirstValues) {
    DataBaseList().walk([](StrDataBase* record) { record->valid = 1; });
    DataActivityPiggyBank.ads_per_gift = 3;
    DataActivityPiggyBank.gift_list = {"Gold=1"};
    DataActivityRebornPromotion.cdType = StrDataActivityRebornPromotion::Days;
    DataWorldRank.selfRanks[2] = 7;
    DataChase.max_minus_lv = 5;
    DataDeepLink.status = 1;
    DataVersionUpdate.status = 1;
    DataForceUpdate.mode = 2;
    DataFromSDK.adjust_adid = "id";
    DataSorbelTreat.buff = {{{1, 2}}};
    DataSorbelTreat.previous_stage = 2;
    DataSorbelTreat.in_treat_level = true;

    DataBaseList().walk([](StrDataBase* record) {
        record->reset();
        EXPECT_EQ(record->valid, 0);
    });
    EXPECT_EQ(DataActivityPiggyBank.ads_per_gift, 5);
    EXPECT_TRUE(DataActivityPiggyBank.gift_list.empty());
    EXPECT_EQ(DataActivityPiggyBank.tag, 999);
    EXPECT_EQ(DataActivityRebornPromotion.cdType, 1);
    EXPECT_EQ(DataWorldRank.selfRanks[2], -1);
    EXPECT_EQ(DataChase.max_minus_lv, 99999);
    EXPECT_EQ(DataDeepLink.status, -999);
    // These keep what they hold, the treat what belongs to the level being played.
    EXPECT_EQ(DataVersionUpdate.status, 1);
    EXPECT_EQ(DataForceUpdate.mode, 2);
    EXPECT_EQ(DataFromSDK.adjust_adid, "id");
    EXPECT_TRUE(DataSorbelTreat.buff.empty());
    EXPECT_EQ(DataSorbelTreat.previous_stage, 2);
    EXPECT_TRUE(DataSorbelTreat.in_treat_level);
}

} // namespace
