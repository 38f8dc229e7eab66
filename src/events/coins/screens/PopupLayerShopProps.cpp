/*
 * Lists the coin offers of DataMomentProps in a scrolling list and sends a purchase for the row
 * whose button is tapped. init builds the frame and an empty list; initItems then sizes the list,
 * lets addRow make the rows and register their buttons, and ends in refreshItems, which turns the
 * buttons on or off by the coin balance. A granted purchase leads back to refreshItems, so the
 * rows are built once while their buttons follow the balance.
 */
#include "core/Constants.h"
#include "core/text/Text.h"
#include "events/EventRequest.h"
#include "events/coins/StrDataMomentProps.h"
#include "events/coins/screens/CoinPopup.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

// Sells boosters for coins. Its offers are those of the moment in which it opened.
class PopupLayerShopProps : public CoinPopup {
public:
    bool init() override;

private:
    using Offer = StrDataMomentProps::PropInfo;
    static constexpr Size kList{920, 1250}, kRow{870, 290};
    static constexpr float kRowStep = 300;

    void initItems();
    Ui<Node> addRow(const Offer& offer);
    void refreshItems();
    void onClickBtnPurchase(const std::string& award);

    Ui<engine::ScrollView> m_listView;
    std::vector<std::pair<WbxButton*, int>> m_buyButtons; // with their prices
};
POPUP_MAKER(PopupLayerShopProps)

bool PopupLayerShopProps::init() {
    const auto panel = makeWideFrame("PopupLayerShopProps", "moment_props_title", kSheet);
    panel.slice("common_res_bg_10.png", {90, 90, 20, 22}, {930, 1330}).at(528, 800);
    m_listView = panel.add(make<engine::ScrollView>(kList)).named("listView").at(70, 175);
    guardList(m_listView, 9);
    initItems();
    addCoinBar("layerSorbelCoinInfo", 100);
    intoAnimate();
    return true;
}

void PopupLayerShopProps::initItems() {
    const std::vector<Offer>& offers = DataMomentProps.propsOffers;
    // Rows are placed from the top edge downwards. 5 offers give a height of 1500, with the first
    // row centred at 1350 and the last at 150. With 3 offers the height stays 1250, the rows sit
    // at 1100, 800 and 500, and touch is off because nothing is left to scroll.
    const float height = std::max(kList.height, offers.size() * kRowStep);
    m_listView->setInnerSize({kList.width, height});
    m_listView->setOffset(m_listView->lowestOffset());
    m_listView->setTouchEnabled(height > kList.height);
    for (size_t index = 0; index < offers.size(); ++index)
        addRow(offers[index]).at(kList.width / 2, height - (index + 0.5f) * kRowStep);
    refreshItems();
}

Ui<Node> PopupLayerShopProps::addRow(const Offer& offer) {
    constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 90, .outline{0x921A21FF, 5}};
    constexpr TextStyle kText{.size = 50};
    std::string key, count;
    // An award has the form key=count: EnergyTime=2 is shown as 2H, another key with the same
    // count as x2.
    dk::split(offer.award, key, count, "=");

    const auto row = plaque(m_listView, kRow);
    goodsPicture(row, SorbelMatchCommon::getFileNameWithAwardString(key))
        .scale(0.75f)
        .at(140, kRow.height / 2);
    row.label(plain(key == "EnergyTime" ? "%sH" : "x%s", count), kCount).anchor(0, 0.5f).at(265, 120);

    const auto nameBox = row.slice("moment_txt_bg.png", {50, 42, 11, 2}, {440, 86});
    nameBox.anchor(1, 0.5f).at(820, 0.72f * kRow.height);
    nameBox.add(createMarquee({400, 86}, 100, true, offer.name, kText)).at(20, 0);

    // The handler keeps its own copy of the award, because offer is a reference into the shared
    // list and would dangle once that list changed.
    const auto buy =
        row.button("common_btn_green_19.png", [this, award = offer.award] { onClickBtnPurchase(award); });
    buy.title(plain(UiUtils::int2String(offer.price)), kText, {195, 72}).inList();
    // The size is read before this button is registered below, so the names count from buyBtn_0.
    buy.named(filled("buyBtn_%d", m_buyButtons.size())).at(660, 0.32f * kRow.height);
    buy.picture(kCoin).scale(0.6f).at(70, 72);
    m_buyButtons.emplace_back(buy, offer.price);
    return row;
}

void PopupLayerShopProps::refreshItems() {
    for (const auto& [button, price] : m_buyButtons) {
        // A balance equal to the price is enough.
        button->m_bEnable = coins() >= price;
        button->changeNormalButtonFrame(button->m_bEnable ? "common_btn_green_19.png"
                                                          : "common_btn_gray_19.png");
    }
}

void PopupLayerShopProps::onClickBtnPurchase(const std::string& award) {
    sendEventRequest(RequestNet_MomentProps,
                     {{"request_type", "exchange_goods"}, {"exchange_target", award}});
    claim(this, {.request = RequestNet_MomentProps,
                 .reply = Msg_MomentPropsExchange,
                 .granted = [this](void*) { refreshItems(); }});
}
