#include "tests/storage/goods_test.h"

using engine::Settings;

namespace {

class AwardsTest : public GoodsTest {
protected:
    static std::string statistics() { // without the fields that all records have
        return text("SELECT ifnull(group_concat(substr(message, instr(message, '&from=') + 6), ' '), '') "
                    "FROM statisticsrecord");
    }
};

TEST_F(AwardsTest, givesWhatTheTextSays) {
    start();
    struct {
        const char *award, *goods, *messages, *statistics;
    } awards[] = {
        {"Gold=100+Goods_1=2", "Energy=3+Gold=400+Goods_1=2", "GoldNum GoodsNum ",
         "me&count=100&remain=400 me&prop_type=Goods_1&count=2&remain=2"},
        {"Gold=99.9+SorbelCoin=1", "Energy=3+Gold=399+SorbelCoin=1", "GoldNum SorbelCoinNum ",
         "me&count=99&remain=399 me&count=1&remain=1"},
        {"Gold=-500+Energy=-1+Goods_1=1", "Energy=3+Gold=300+Goods_1=1", "GoodsNum ", // nothing is taken away
         "me&prop_type=Goods_1&count=1&remain=1"},
        {"Energy=5", "Energy=8+Gold=300", "EnergyNum ", "me&prop_type=Energy&count=5&remain=8"},
        {"EnergyTime=0.5", "Energy=3+Gold=300", "EnergyNum ",
         "me&prop_type=EnergyTime&count=1800&remain=1800"},
        {"Unlimit_Goods_4=1", "Energy=3+Gold=300", "", "me&prop_type=Unlimit_Goods_4&count=3600&remain=0"},
        {"Stars=3+nothing++Gold=x", "Energy=3+Gold=300", "GoldNum ", "me&count=0&remain=300"},
        {"", "Energy=3+Gold=300", "", ""},
    };
    for (const auto& award : awards) {
        SCOPED_TRACE(award.award);
        have("Energy=3+Gold=300");
        save().execSQL("DELETE FROM statisticsrecord");
        Energy_RecoverRemain = 7;
        save().playerGetAward(award.award, true, "me");
        EXPECT_EQ(goods(), award.goods);
        EXPECT_EQ(takeTold(), award.messages);
        EXPECT_EQ(statistics(), award.statistics);
        EXPECT_EQ(Energy_RecoverRemain, save().getFixedIdGoodsCount("Energy") < 5 ? 7 : 0);
    }
    EXPECT_EQ(Energy_UnLimitRemain, 1800);
}

TEST_F(AwardsTest, heldAwardsWaitOverARestart) {
    start();
    EXPECT_EQ(save().awardHold("Gold=1"), "AwardHold_0");
    EXPECT_EQ(save().awardHold("Gold=2"), "AwardHold_1");
    restart();
    for (const char* slot : {"AwardHold_2", "AwardHold_3", "AwardHold_4", "AwardHold_0"})
        EXPECT_EQ(save().awardHold("Gold=10"), slot); // the first that is free, else the oldest
    save().deleteHoldAward("AwardHold_3");
    EXPECT_EQ(save().queryHoldAward("AwardHold_3"), "");

    save().handleGetHoldAward();
    EXPECT_EQ(save().getPlayerGold(), 332);
    EXPECT_EQ(statistics(), "hold_award&count=10&remain=310 hold_award&count=2&remain=312 "
                            "hold_award&count=10&remain=322 hold_award&count=10&remain=332");
    save().handleGetHoldAward();
    EXPECT_EQ(save().getPlayerGold(), 332);
}

} // namespace
