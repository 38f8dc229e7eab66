#include "base/json.h"
#include "storage/PlayerInfo.h"
#include "tests/storage/save_test.h"

namespace json = engine::json;

namespace {

class PurchasesTest : public SaveTest {
protected:
    // The order numbers of the next receipts to verify.
    static std::string next(int count) {
        std::string orders;
        for (int i = 0; i < count; ++i) {
            const IapRecordData* record = save().getOneIapRecord();
            orders += record ? record->orderid : "-";
        }
        return orders;
    }
};

TEST_F(PurchasesTest, receiptsAreVerifiedInTurnUntilDeleted) {
    start();
    EXPECT_EQ(next(1), "-");
    for (const char* order : {"A", "B", "C", "B"})
        save().addOneIapRecord(order, std::string("gold'") + order, "paper", "&max_level=1");
    EXPECT_EQ(next(4), "ABCA");
    save().addOneIapRecord("D", "vip", "", "");
    EXPECT_EQ(next(1), "A");

    restart();
    EXPECT_EQ(save().getIapRecordSize(), 4);
    EXPECT_TRUE(save().checkIapRecordData("gold'B"));
    save().deleteFixedIapRecord("B");
    save().deleteFixedIapRecord("unknown");
    EXPECT_FALSE(save().checkIapRecordData("gold'B"));
    EXPECT_EQ(text("select count(*) from iaprecord"), "3");
    EXPECT_EQ(next(3), "ACD");
}

TEST_F(PurchasesTest, countsOfProductsComeWithTheLogin) {
    start();
    json::Document reply;
    ASSERT_TRUE(json::parse(R"({"info": {"gold": 2, "vip": 1}, "empty": [], "sub": {"is_award_get": 2}})",
                            reply, "reply"));
    save().parseSetPersonalIapData(reply["info"], &reply["sub"]);
    EXPECT_TRUE(save().getPlayerIapDataEnable());
    EXPECT_EQ(save().getMonthVipState(), MonthVipState_2);
    save().increaseIapTimes("gold", 1);
    save().resetZeroIapTimes("vip");
    save().resetZeroIapTimes("unknown");
    EXPECT_EQ(save().getIapTimes("gold"), 3);
    EXPECT_EQ(save().getIapTimes("vip"), 0);
    save().parseSetPersonalIapData(json::Value(), nullptr);
    EXPECT_EQ(save().getIapTimes("gold"), 3);
    save().parseSetPersonalIapData(reply["empty"], nullptr);
    EXPECT_EQ(save().getIapTimes("gold"), 0);
}

TEST_F(PurchasesTest, spendingAndTheOfferAgainstAds) {
    start();
    save().setPurchaseSum(10);
    save().addPurchaseSum(4.99f);
    save().setHadRecharge();
    EXPECT_EQ(text("select purchase_sum from player where playerid = '0'"), "14.99");
    EXPECT_EQ(text("select hadrecharge from player where playerid = '0'"), "1");
    EXPECT_TRUE(save().checkIapRemoveAD());
    save().recordIapRemoveAD();
    engine::Clock::pass(86399);
    EXPECT_FALSE(save().checkIapRemoveAD());
    engine::Clock::pass(1);
    EXPECT_TRUE(save().checkIapRemoveAD());
}

} // namespace
