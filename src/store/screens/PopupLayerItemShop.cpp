/*
 * Lists the gold bundles of one booster type and spends the player's gold on the one that is
 * tapped. The global Show_BuyItemType picks the booster; it is read while the popup is built and
 * again on each tap, so it has to be set before init and must not change while the popup is open.
 * A tap ends either in a request to the server or, when the gold falls short, in the gold shop,
 * and m_goldShort carries that second outcome over to onExit.
 */
#include "ads/EventControler.h"
#include "core/PopupLayerEnum.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchCommon.h"
#include "net/ServerDataManager.h"
#include "storage/DataSave.h"
#include "store/BuyItem.h"
#include "store/screens/StorePopup.h"

using namespace ui;

namespace {

// Types count from 1: type 1 takes the first key and type 7 the last, while 0 or 8 gives an empty
// text instead of reading outside the table.
Text descriptionOf(int booster) {
    constexpr const char* kKeys[] = {"itemshop_text_magisorbel", "itemshop_text_fivemoves",
                                     "itemshop_text_twospecial", "itemshop_swapsorbel",
                                     "itemshop_text_crush",      "itemshop_refresh",
                                     "itemshop_text_cross"};
    return booster >= 1 && booster <= std::ssize(kKeys) ? kKeys[booster - 1] : plain("");
}

} // namespace

// Sells the booster that Show_BuyItemType names, in bundles, for gold.
class PopupLayerItemShop : public StorePopup {
public:
    bool init() override;
    void onExit() override;
    void layerClose() override;

private:
    void initPropUI();
    Ui<Node> addRow(const GoodsGoldData& bundle);
    void onClickBtnBuy(int count);

    bool m_goldShort = false; // it leaves for the gold shop
};
POPUP_MAKER(PopupLayerItemShop)

bool PopupLayerItemShop::init() {
    makeNotice({
        .frame{.name = "LayerBuyProp",
               .panel = "single/ice_cream_bg.png",
               .panelName = "bgpanel",
               .panelScale = 0.9f,
               .title = "itemshop_claim",
               .closeName = "closeButton"},
        .text{.text = descriptionOf(Show_BuyItemType),
              .style = kBody.sized(66),
              .box{800, 300},
              .name = "describle"},
        .layout = "LayerBuyProp",
    });
    initPropUI();
    addGoldBar();
    intoAnimate();
    return true;
}

void PopupLayerItemShop::initPropUI() {
    std::vector<GoodsGoldData> bundles;
    CDataGame::getInstance()->getFixedTypeGoodsGoldData(Show_BuyItemType, bundles);
    // Rows hang by their top edge, and each next one starts 1.02 row heights lower. With rows 200
    // high the tops are at 1170, 966 and 762.
    float top = 1170;
    for (const GoodsGoldData& bundle : bundles) {
        const auto row = addRow(bundle).anchor(0.5f, 1).at(530, top);
        top -= 1.02f * row->contentSize().height;
    }
}

Ui<Node> PopupLayerItemShop::addRow(const GoodsGoldData& bundle) {
    constexpr TextStyle kCount = TextStyle{.size = 88, .color = 0xFFFBC0FF}.edged(0x692B2BFF, 6, -10);
    const auto row = m_panel.picture("ice_cream_tiao_d.png").named(filled("bundle%d", bundle.number));
    row.picture(SorbelMatchCommon::getGoodsIconFileName(bundle.goodsType)).scale(0.9f).atShare(0.17f, 0.51f);
    row.label(plain("x%d", bundle.number), kCount).fit(160).atShare(0.41f, 0.5f);

    // Only the count is captured, because the vector in initPropUI is gone by the time of a tap.
    // onClickBtnBuy looks the bundle up again by type and count.
    const auto button =
        row.button("common_btn_green_17.png", [this, count = bundle.number] { onClickBtnBuy(count); });
    button.named("buyButton")
        .tagged(bundle.number)
        .stretched({167, 94, 2, 1}, {400, 189})
        .atShare(0.74f, 0.48f);
    store::addGoldPrice(button, bundle.gold);
    // The discount is a fraction: 0.2 gets a badge, 0 and 1 get none.
    if (bundle.discount > 0 && bundle.discount < 1) {
        const auto badge = button.picture("common_tips_bg_1.png").named("sale").at(365, 190).rotated(12);
        badge.label(store::saleText(bundle.discount, "-%d%"), kButtonText.sized(44)).fit(110).centred();
    }
    return row;
}

void PopupLayerItemShop::onClickBtnBuy(int count) {
    const GoodsGoldData* bundle =
        CDataGame::getInstance()->getFixedTypeNumberGoodsGoldData(Show_BuyItemType, count);
    if (count <= 0 || !bundle) return;
    // Gold equal to the price is enough. Nothing is deducted here; for type 3 and number 5 the
    // request carries "Goods_3=5".
    if (CDataSave::getInstance()->getPlayerGold() >= bundle->gold)
        return ServerDataManager::getInstance()->requestConsumeGold(
            bundle->gold, filled("Goods_%d=%d", bundle->goodsType, bundle->number));
    m_goldShort = true;
    openGoldShop(PopupLayerEnum_ItemShop);
}

void PopupLayerItemShop::onExit() {
    StorePopup::onExit();
    if (m_goldShort) EventControler::getInstance()->markEventControl(EventControl_BoosterGoldShort);
}

void PopupLayerItemShop::layerClose() {
    // Both events belong to a close that closeThen has accepted; after a false neither is marked
    // nor triggered.
    if (!closeThen({})) return;
    EventControler::getInstance()->markEventControl(EventControl_BoosterShopLeft);
    EventControler::getInstance()->triggeringEvent(EventControl_BoosterShopLeft);
}
