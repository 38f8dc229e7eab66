#include "ads/AdsItemEnergyShop.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/coins/StrDataMomentProps.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/race/TreatRecord.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/DataGame.h"
#include "gamedata/EventRecords.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "net/ServerDataManager.h"
#include "storage/PlayerInfo.h"
#include "tests/rig/mistype.h"
#include "tests/rig/state_test.h"

using engine::Settings;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class EventListsTest : public StateTest {
protected:
    // Puts the entries into a list and has the game read it. The answer stays in force for later
    // requests of the first list too, until another call replaces it.
    void serve(const std::string& entries) {
        server().setFault(Kind::FirstList, Fault::answers("[" + entries + "]"));
        fetchEvents();
    }
    // Goes through the code for a change of account, which drops the events and has them fetched
    // anew.
    static void forgetEvents() { save().handleLoginWithChangeAccount(); }
    int asked(Kind kind) { return static_cast<int>(server().heard(kind).size()); }
};

TEST_F(EventListsTest, readsEveryEventThatTheServerOffers) {
    start({.level = 120, .events = {"all"}});
    const standin::Query request = server().heard(Kind::FirstList).at(0);
    // The request tells how many levels lie beyond the player's, here the total minus 120.
    EXPECT_EQ(request.number("normalLevelRemain"),
              CDataGame::getInstance()->getTotalLevelCurrentVersion() - 120);
    EXPECT_EQ(request.text("completeUnlimitLevel"), "0");
    EXPECT_EQ(request.text("shop_version"), "2");

    // One countdown for each of these records. A record that its entry didn't reach would have no
    // hour left to run.
    for (const int countdown :
         {DataCollectedLine.countdown, DataRedeemWithCL.countdown, DataFestivalDiscount.countdown,
          DataDiscountCommon.countdown, DataDiscountHalloween.countdown, DataSorbelTreat.countdown,
          DataActitvityEight.countdown, DataActivityNine.countdown, DataActivityFlippedGifts.countdown,
          DataOfflineStep.countdown, DataPreventLoss.countdown, DataMomentProps.countdownId,
          DataPromotion.countdown, DataDailyChallenge.countdown,
          save().getGameSwitchData().limitTimeIapRecoverId})
        EXPECT_GT(secondsLeft(countdown), 3600);
    // A product that the game's own data doesn't know could not be sold, so the offers are checked
    // against that data.
    for (const std::string& product : {DataDiscountCommon.identifier, DataActitvityEight.identifier,
                                       DataDiscountHalloween.identifiers.at(1)})
        EXPECT_TRUE(CDataGame::getInstance()->getFixedIdentifierIapData(product)) << product;
    EXPECT_FLOAT_EQ(DataActivityFlippedGifts.discount, 0.4f);
    EXPECT_EQ(DataFestivalDiscount.maxPackageLevel, 3);
    EXPECT_EQ(DataSorbelTreat.buff.size(), 3u);
    EXPECT_EQ(DataPromotion.start_date, "2025-01-01");
    EXPECT_TRUE(Promotion::checkTipInfo());
    EXPECT_EQ(save().getDailyMaxUnlockLevel(), 1);
    EXPECT_TRUE(AdsItemEnergyShop::getInstance()->checkActivityEnable());

    restless = false;
    run(125); // nothing that runs makes the game ask again and again
    EXPECT_EQ(asked(Kind::FirstList), 1);
    // Once at the start and again after one and two minutes, which makes three within 125 seconds.
    EXPECT_EQ(asked(Kind::SecondList), 3);
}

TEST_F(EventListsTest, asksAgainOnlyWhileThereIsNoAnswer) {
    start();
    // The flag says whether the game has to ask again. An answer that is cut off, is no list at
    // all or comes with a server error leaves the question open. A 404, an empty list or one with
    // nothing usable in it is final.
    const std::pair<Fault, bool> cases[] = {
        {Fault::down(), true},
        {Fault::answers("[]", 500), true},
        {Fault::answers(""), true},
        {Fault::answers("[{"), true},
        {Fault::answers("errorcode 1"), true},
        {Fault::answers("", 404), false},
        {Fault::answers("[]"), false},
        {Fault::answers("{}"), false},
        {Fault::answers(R"([{"id": 12}, {"id": 99}])"), false},
        {Fault::answers(R"({"status": 0})"), true},
    };
    for (const auto& [fault, again] : cases) {
        // Spoils one answer per list, so a second request gets a good one and the count stops at
        // two.
        for (const Kind list : {Kind::FirstList, Kind::SecondList})
            server().setFault(list, fault.once());
        server().forgetHeard();
        fetchEvents();
        EXPECT_EQ(asked(Kind::FirstList), again ? 2 : 1) << fault.body.value_or("down");
        EXPECT_EQ(asked(Kind::SecondList), again ? 2 : 1) << fault.body.value_or("down");
    }
    EXPECT_FALSE(DataDiscountCommon.valid);
}

TEST_F(EventListsTest, aRecordTakesOneEntryUntilItsTimeIsUp) {
    start();
    const std::string prepaid = R"({"id": 22, "deadline": 600})";
    // Of the two entries with id 5 the first is taken. The one without a deadline is taken as
    // well, while the one whose deadline has passed leaves its record empty.
    serve(
        R"({"id": 5, "deadline": 90, "identifier": "first"}, {"id": 5, "deadline": 900, "identifier": "second"},
             {"id": 8, "identifier": "over"}, {"id": 21, "deadline": -5, "award": "Gold=1"},)" +
        prepaid);
    const int countdown = save().getGameSwitchData().limitTimeIapRecoverId;
    EXPECT_EQ(DataPreventLoss.award, "");
    EXPECT_EQ(DataPreventLoss.countdown, 0);
    // The first entry still has time left, so "third" is passed over for now. Id 21 gets in,
    // because its record was left free before. The prepaid entry is the same as before and yet
    // gets a new countdown.
    serve(
        R"({"id": 5, "deadline": 90, "identifier": "third"}, {"id": 21, "deadline": 90, "award": "Gold=2"},)" +
        prepaid);
    EXPECT_EQ(DataDiscountCommon.identifier, "first");
    EXPECT_EQ(DataActitvityEight.identifier, "over");
    EXPECT_EQ(DataPreventLoss.award, "Gold=2");
    EXPECT_NE(save().getGameSwitchData().limitTimeIapRecoverId, countdown);

    // The list from above is still what the server answers, so "third" is taken as soon as the 90
    // seconds of the first are up.
    skip(90); // nobody has to ask for the next one
    EXPECT_EQ(DataDiscountCommon.identifier, "third");

    forgetEvents();
    // Checked before settle(), when no new list has arrived yet: the time that was paid for must
    // survive the change of account by itself.
    EXPECT_GT(secondsLeft(save().getGameSwitchData().limitTimeIapRecoverId), 0);
    settle();
    EXPECT_EQ(DataPreventLoss.award, "Gold=2");
}

TEST_F(EventListsTest, aGameThatStaysOpenHasEachDaysEvents) {
    restless = false; // counts requests
    start({.level = 60, .events = {"daily_challenge", "dailytasks", "randgift", "collected_lines"}});
    EXPECT_TRUE(save().completeDailyStage(1, 3));
    // True once the records have moved to the given period and all three icons show, so a mix of
    // old and new days doesn't pass.
    const auto hasAll = [](int period) {
        return DataDailyChallenge.awards_ts == period && DailyChallenge::checkShowIcon() &&
               UserDataActivityDailyTasks::getInstance()->checkShowIcon() &&
               UserDataActivityRandGift::getInstance()->checkShowIcon();
    };
    for (int day = 1; day <= 3; ++day) {
        const int period = DataDailyChallenge.awards_ts;
        server().forgetHeard();
        // Stops five seconds before the day ends. The seven seconds granted below then reach two
        // seconds beyond it, which is all the time the game gets to have the new events.
        skip(secondsLeft(DataDailyChallenge.countdown) - 5);
        EXPECT_TRUE(runUntil([&] { return hasAll(period + 1); }, 7));
        EXPECT_EQ(save().getDailyMaxUnlockLevel(), 1);
        run(120);
        // The two minutes after midnight must not turn into a series of requests; one more than
        // the needed one is tolerated.
        EXPECT_LE(asked(Kind::FirstList), 2);
    }
    // A level that was begun before midnight opens none of today's.
    EXPECT_FALSE(save().completeDailyStage(3, 3));
    EXPECT_EQ(save().getDailyMaxUnlockLevel(), 1);
}

TEST_F(EventListsTest, aListThatArrivesDaysLaterIsAskedForAgain) {
    start({.level = 60, .events = {"pieces", "cup"}});
    for (const Kind list : {Kind::FirstList, Kind::SecondList})
        server().setFault(list, Fault::slow(5).once());
    forgetEvents();
    // Lets the requests go out before the clock jumps, so that their answers describe events of
    // twenty days ago.
    run(1);
    skip(20 * 86'400);
    run(10);
    EXPECT_EQ(eventsDifference(), "");
}

TEST_F(EventListsTest, leavesOutWhatHasTheWrongShape) {
    start();
    // Each entry mixes usable parts with parts of the wrong type, shape or size. 99999999999, for
    // example, is beyond 32 bits, so the level limit stays 0.
    serve(R"({"id": 3, "deadline": 90, "iap_type": 3, "iap_id": "1", "festival": "Christmas"},
             {"id": 17, "deadline": 90, "discount": 1, "limit_level": 99999999999, "goods": 5},
             {"id": 19, "deadline": 90, "status": "0", "getStep": 3},
             {"id": 7, "deadline": 90, "buff": [["Goods_1=1", "Gold=5_", 7, "Goods_3=2"], 4]},
             {"id": 23, "deadline": 90, "exchange_info": [{"Goods_1=3": 300, "name": 0}, {"a": 1}, []]},
             {"id": 9, "levelProgress": [[1, 50, 3], [2, 0], 5], "package": [3, {"level": 2, "award": "Gold=9"}],
              "totalLevel": 2147483647})");
    EXPECT_EQ(DataFestivalDiscount.festival, 1);
    EXPECT_EQ(DataFestivalDiscount.countdown, 0);
    EXPECT_EQ(DataActivityFlippedGifts.discount, 0);
    EXPECT_EQ(DataActivityFlippedGifts.limit_level, 0);
    EXPECT_EQ(DataOfflineStep.countdown, 0);
    // Of the first list "Goods_1=1" and "Goods_3=2" are kept, while "Gold=5_" and the number 7 are
    // dropped. The 4 that stands where a list belongs leaves an empty stage, so the stages after
    // it would keep their places.
    EXPECT_THAT(DataSorbelTreat.buff, ElementsAre(ElementsAre(Pair(1, 1), Pair(3, 2)), IsEmpty()));
    EXPECT_THAT(DataMomentProps.propsOffers, ElementsAre(testing::FieldsAre("Goods_1=3", 300, "name")));
    // [1, 50, 3] is taken, [2, 0] is too short and 5 is no list.
    EXPECT_EQ(DataActivityNine.levelProgress.size(), 1u);
    EXPECT_THAT(DataActivityNine.giftBoxes, ElementsAre(Pair(2, "Gold=9")));
    EXPECT_EQ(DataActivityNine.totalLevel, 20) << "the garden has no room for more";
}

TEST_F(EventListsTest, whatCouldNotBeReadWholeIsThereWithTheNextList) {
    restless = false; // counts requests
    uint32_t seed = 1;
    // The seed is captured by reference, so the loop below changes the damage without a new
    // carrier.
    carrier = [&](const std::string& path, const std::string& body) {
        standin::Reply reply = server().handle(path, body);
        const Kind kind = server().heard().back().kind;
        // handle() has already noted the request, so the count is 1 for the first one since the
        // last forgetHeard(). That answer is damaged, and the next one is whole.
        if ((kind == Kind::FirstList || kind == Kind::SecondList) && asked(kind) == 1) {
            standin::Json list = standin::Json::parse(rig::mistype(reply.body, seed));
            // Besides the mistyped fields the list gets three entries of the wrong form: a number,
            // an empty list and an object whose id is text.
            list.push(1);
            list.push(standin::Json::list());
            list.push({{"id", "5"}, {"event_id", "28"}, {"deadline", 9}});
            reply.body = list.write();
        }
        return reply;
    };
    start({.level = 60, .events = {"all"}});
    EXPECT_TRUE(DataActivity.received); // nobody waits for the rest
    while (true) {
        run(65); // the second list comes again each minute anyway
        // The damaged answer and one more. A third request would mean that the game goes on asking
        // after it has read a whole list.
        EXPECT_EQ(asked(Kind::FirstList), 2) << seed;
        EXPECT_EQ(eventsDifference(), "") << seed;
        if (++seed > 30) break;
        // The count has to be cleared before the lists are read anew, or the carrier would take
        // the new answer for a later one and leave it undamaged.
        server().forgetHeard();
        NetDataActivity::readAnew();
        NetDataActivity2::getInstance()->readAnew();
    }
}

TEST_F(EventListsTest, aNewCycleOfTheTreatBeginsAtItsFirstStage) {
    start({.events = {"treat"}});
    DataSorbelTreat.stage = 1;
    ActivityManager::getInstance()->tryUpgradeSorbelTreat();
    // Drops the record, so the stage 2 expected below has to come back from the server.
    forgetEvents();
    settle();
    EXPECT_EQ(DataSorbelTreat.stage, 2);
    forgetEvents();
    // After three days the old cycle is over, and its stage must not be carried into the new one.
    skip(3 * standin::kDay);
    EXPECT_EQ(DataSorbelTreat.stage, 0);
}

} // namespace
