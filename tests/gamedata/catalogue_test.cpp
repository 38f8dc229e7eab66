#include <gmock/gmock.h>

#include "base/json.h"
#include "platform/PlatformInterface.h"
#include "tests/storage/save_test.h"

namespace json = engine::json;
using testing::ElementsAre;

namespace {

class CatalogueTest : public SaveTest {
protected:
    ~CatalogueTest() override { G_IapChannel = IapChannel::FLAG_Error; }

    static IapConfigData product(int type, int id, const char* name, float price, float limit = 0) {
        IapConfigData data;
        data.type = type;
        data.id = id;
        data.identifier = std::string("store.") + name;
        data.name = name;
        data.price = price;
        data.goods = "Gold=30+Goods_1=2";
        data.purchase_limit_cost = limit;
        return data;
    }
    static std::vector<std::string> names(const std::vector<IapConfigData>& products) {
        std::vector<std::string> result;
        for (const IapConfigData& data : products)
            result.push_back(data.name);
        return result;
    }
};

TEST_F(CatalogueTest, readsTheTableOfEachStore) {
    const struct {
        int channel;
        const char* price; // how the texts begin
    } stores[] = {{IapChannel::AppStore, "US$"}, {IapChannel::GooglePlay, "US$"},
                  {IapChannel::Amazon, "US$"},   {IapChannel::Catappult, "US$"},
                  {IapChannel::ShareIt, "₹"},    {IapChannel::AriesAha, "USD"},
                  {IapChannel::AriesPs, "USD"},  {IapChannel::TaVik, "￥"}};
    for (const auto& store : stores) {
        G_IapChannel = store.channel;
        game().reLoadData();
        const IapConfigData* gold = game().getFixedTypeIDIapData(1, 1);
        ASSERT_TRUE(gold) << store.channel;
        EXPECT_THAT(gold->priceText, testing::StartsWith(store.price));
        EXPECT_GT(gold->price, 0);
        EXPECT_EQ(gold->name, "gold_1");
        EXPECT_EQ(gold->goodsList.at(0).first, "Gold");
        EXPECT_EQ(gold->uuid != 0, store.channel == IapChannel::TaVik);
        EXPECT_EQ(game().getFixedUUIDIapData(gold->uuid), gold->uuid ? gold : nullptr);
    }
    G_IapChannel = IapChannel::FLAG_Error;
    game().reLoadData();
    EXPECT_TRUE(game().getTotalIapData(false).empty());
    EXPECT_TRUE(engine::logHas("警告：Error表格不存在"));
}

TEST_F(CatalogueTest, pricesFollowTheCurrencyOfAries) {
    G_IapChannel = IapChannel::AriesAha;
    game().loadData();
    const IapConfigData& gold = *game().getFixedTypeIDIapData(1, 1);
    const float dollars = gold.price;
    game().updatePrices("other", "INR");
    EXPECT_EQ(gold.price, dollars);
    game().updatePrices("aries", "KOBO");
    EXPECT_GT(gold.price, dollars);
    EXPECT_THAT(gold.priceText, testing::StartsWith("KOBO\n"));
    game().updatePrices("aries", "EUR");
    EXPECT_EQ(gold.price, 0);
    EXPECT_EQ(gold.priceText, "");
    G_IapCurrency.clear();
}

TEST_F(CatalogueTest, theServersListKeepsWhatOnlyTheStoresTableKnows) {
    const auto update = [] { // as the server sends it: one price, no partner number
        IapConfigData known = product(1, 1, "gold_1", 2);
        known.identifier = game().getFixedTypeIDIapData(1, 1)->identifier;
        game().updateAllIapDataList({known, product(1, 2, "new", 3)});
    };
    G_IapChannel = IapChannel::AriesAha;
    game().loadData();
    game().updatePrices("aries", "KES");
    const IapConfigData before = *game().getFixedTypeIDIapData(1, 1);
    update();
    EXPECT_EQ(game().getFixedTypeIDIapData(1, 1)->priceText, before.priceText);
    EXPECT_EQ(game().getFixedTypeIDIapData(1, 1)->price, before.price);
    EXPECT_EQ(game().getFixedTypeIDIapData(1, 2)->priceText, "KES3");
    G_IapCurrency.clear();

    G_IapChannel = IapChannel::TaVik;
    game().reLoadData();
    const int number = game().getFixedTypeIDIapData(1, 1)->uuid;
    update();
    EXPECT_EQ(game().getFixedTypeIDIapData(1, 1)->uuid, number);
}

TEST_F(CatalogueTest, offersWhatFitsThePlayer) {
    G_IapChannel = IapChannel::TaVik;
    game().updateAllIapDataList(
        {product(1, 2, "b", 6.99f), product(1, 1, "a", 1), product(3, 1, "first", 1, 0.99f)});
    EXPECT_EQ(game().getFixedNameIapData("b")->priceText, "￥6");
    EXPECT_EQ(game().getFixedIdentifierIapData("store.b")->extra, "Gold=0+EnergyTime=0");
    std::vector<IapConfigData> products;
    game().getFixedTypeIapData(1, products, true);
    EXPECT_THAT(names(products), ElementsAre("a", "b"));

    json::Document shop;
    ASSERT_TRUE(json::parse(
        R"({"shop_list": {"default": ["first", "gone", "b"], "purchase_more_0.99": ["first", "a"]}})", shop,
        "shop"));
    game().parseShopIapNameList(shop);
    game().getShopIapData(products, true);
    EXPECT_THAT(names(products), ElementsAre("first", "b"));
    save().setPurchaseSum(0.99f);
    game().getShopIapData(products, true);
    EXPECT_THAT(names(products), ElementsAre("a"));
    EXPECT_THAT(names(game().getTotalIapData(true)), ElementsAre("b", "a"));
    EXPECT_EQ(game().getTotalIapIdentifier(false).size(), 3u);
    EXPECT_FALSE(game().checkFixedIapDataEnable(nullptr));

    for (const char* broken : {"[]", R"({"shop_list": []})", R"({"shop_list": {"default": ["a", 1]}})"}) {
        ASSERT_TRUE(json::parse(broken, shop, "shop"));
        game().parseShopIapNameList(shop);
    }
    game().getShopIapData("default", products, false);
    EXPECT_EQ(products.size(), 2u);
}

} // namespace
