// The offers that sell a product of the catalogue as it stands there.

#include "core/Constants.h"
#include "events/Announcements.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/screens/OfferPopup.h"
#include "gamedata/ConfigRecords.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/awards/AwardRows.h"

using namespace ui;

// The product that the server has chosen for this kind of player.
class PopupLayerActEight : public OfferPopup {
public:
    bool init() override {
        makeOfferFrame({.name = "PopupLayerActEight", .layout = "PopupLayerActEight"},
                       store::productOf(DataActitvityEight.identifier));
        open(DataActitvityEight.countdown);
        return true;
    }
};
POPUP_MAKER(PopupLayerActEight)

// The product that is on sale for everybody. If the catalogue lacks it, the store's notice says so.
class PopupLayerActEasterSale : public OfferPopup {
public:
    bool init() override {
        makeOfferFrame({.name = "PopupLayerActEasterSale",
                        .panelName = "bgpanel",
                        .sidePicture = "recharge_img_a.png",
                        .descriptionHeight = 150,
                        .closeName = "btnClose",
                        .closeLayout = "closeButton",
                        .layout = "PopupLayerActEasterSale"},
                       store::productOf(DataDiscountCommon.identifier));
        m_buy->m_bEnable = true;
        open(DataDiscountCommon.countdown);
        return true;
    }
};
POPUP_MAKER(PopupLayerActEasterSale)

// The catalogue's own offer, for some hours.
class PopupLayerLimitTimeIap : public OfferPopup {
public:
    bool init() override {
        makeFrame({.name = "PopupLayerLimitTimeIap", .sheet = kSheet, .panel = kPanel});
        makeTitle("title.discount.limittime", kPlainTitle).layout("titlLabel");
        makeCloseButton().named("close_btn").layout("btnClose");
        addCountdown("label_remainTime");
        const IapConfigData* product = store::productOf(3, 1);
        addAwards(product);
        addBuyButton("common_btn_green_11.png", "buyBtn", product).layout("buyBtn");
        addDiscountPictures("recharge_img_a.png", product ? product->discount : 1);
        addDescription("discount.des.1", 300);
        applyLayout("LayerLimitTimeBuy");
        open(CDataSave::getInstance()->getGameSwitchData().limitTimeIapRecoverId);
        return true;
    }
};
POPUP_MAKER(PopupLayerLimitTimeIap)

// A pack that can be bought once; it shows no countdown.
class PopupLayerActFlippedGifts : public OfferPopup {
public:
    bool init() override {
        initUI();
        intoAnimate();
        FlippedGifts::recordPostLayer();
        // It is sold once only, and leaves with its sale.
        every(1, kSale, [this, shown = pack()](float) {
            if (pack() != shown) layerClose();
        });
        whenSold([this] { sold(); });
        showSales(AfterSale::Leaves);
        for (const char* message : {Msg_PurchaseFailure, Msg_PurchaseCanceled})
            listen(this, message, [this] { showError(this, ExceptionState_Data); });
        return true;
    }

private:
    static constexpr char kSale[] = "sale";
    static std::string pack() {
        const StrDataActivityFlippedGifts& offer = DataActivityFlippedGifts;
        return filled("%d %d %s", offer.iap_type, offer.iap_id, offer.goods);
    }

    void initUI() {
        const auto panel = makeFrame({.name = "PopupLayerActFlippedGifts",
                                      .sheet = kSheet,
                                      .panel = kPanel,
                                      .title = "Gifts_title",
                                      .titleAt{528, 1188},
                                      .closeName = "closeBtn",
                                      .closeAt{979, 1169}});
        const Awards goods = awardsOf(DataActivityFlippedGifts.goods);
        for (size_t i = 0; i < goods.size(); ++i) {
            const auto cell = panel.slice("common_res_bg_3.png", {29, 79, 59, 2}, {135, 183});
            cell.at(rowX(i, goods.size(), 143, 530), 880);
            cell.add(UiAwardFactory::create(AwardPage_Cell, goods[i].type, goods[i].count)).centred();
        }
        addDiscountBox(DataActivityFlippedGifts.discount).at(512, 550).z(1);
        m_discount.at(125, 260);
        panel.picture("recharge_img_a.png").at(553, 540);
        const StrDataActivityFlippedGifts& offer = DataActivityFlippedGifts;
        addBuyButton("common_btn_green_1.png", "buyBtn", store::productOf(offer.iap_type, offer.iap_id))
            .at(530, 160);
        addGoldBar();
    }

    // What it brings comes once the server has verified the purchase.
    void sold() {
        stopTimer(kSale);
        DataActivityFlippedGifts.reset();
        m_buy->changeNormalButtonFrame("common_btn_gray_1.png");
        m_buy->m_bEnable = false;
    }
};
POPUP_MAKER(PopupLayerActFlippedGifts)

// Two packs side by side, under one countdown.
class PopupLayerDiscountHallowen : public OfferPopup {
public:
    bool init() override {
        makeFrame({.name = "PopupLayerDiscountHallowen", .panel = "single/level_information_box.png"});
        makeTitle("discount.title.common.1", kPlainTitle).layout("titlLabel");
        makeCloseButton().layout("closeBtn");
        addCountdown("label_CutDownTime");
        for (const int pack : {0, 1})
            createDiscountPanel(product(pack), pack + 1).layout(filled("discountPanel_%d", pack + 1));
        for (const int pack : {0, 1}) {
            const std::string name = filled("buyBtn_%d", pack + 1);
            addBuyButton("common_btn_green_10.png", name, product(pack), store::kPrice.sized(65))
                .tagged(pack)
                .layout(name);
        }
        applyLayout("PopupLayerDiscountHallowen");
        open(DataDiscountHalloween.countdown);
        return true;
    }

private:
    static const IapConfigData* product(size_t pack) {
        const std::vector<std::string>& identifiers = DataDiscountHalloween.identifiers;
        return pack < identifiers.size() ? store::productOf(identifiers[pack]) : nullptr;
    }

    Ui<Node> createDiscountPanel(const IapConfigData* pack, int number) {
        constexpr TextStyle kNumber{
            .font = Font_TTF_FZCY, .size = 104, .color = 0xFF274BFF, .outline{0xFFF6EBFF, 6}};
        const auto panel = m_panel.picture("single/thk_gb_sale.png");
        const Awards awards = awardsOf(pack ? pack->goods : "");
        const RowLengths rows = halved(awards.size(), 4);
        awardRows(panel, AwardPage_Discount, awards,
                  {rows, {199, rows.size() == 1 ? 212.5f : 334}, {121.2f, 169}});
        store::addDiscount(panel, pack ? pack->discount : 1, {kNumber, kNumber.sized(38), 0.9f})
            .shown(pack != nullptr)
            .layout(filled("label_discount_%d", number));
        return panel;
    }
};
POPUP_MAKER(PopupLayerDiscountHallowen)
