// The three small popups that finish an exchange of coins for a real good.

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/screens/CoinPopup.h"
#include "net/RequestKinds.h"
#include "platform/PlatformInterface.h"

using namespace ui;

namespace {

StrDataActivityMoment& shop = DataActivityMoment;

// They have no title; coins fill the ribbon.
class ExchangePopup : public CoinPopup {
protected:
    Ui<Node> makeSmallFrame(Name name) {
        makeFrame({.name = name,
                   .panel = "single/confirmbuy_bg.png",
                   .panelName = "bgpanel",
                   .closeName = "closeBtn",
                   .closeAt{985, 1168}});
        m_panel.picture("moment_ribbon_coins.png").at(530, 1185);
        return m_panel;
    }
};

const char* failureText(int result) {
    constexpr int kTooFewCoins = 20003, kBusy = 310000, kNotNow = 320001;
    switch (result) {
    case kTooFewCoins:
        return "moment_error_short";
    case kBusy:
    case kNotNow:
        return "moment_error_try";
    case StrDataActivityMoment::kExchangeClosed:
        return "moment_error_closed";
    case StrDataActivityMoment::kSoldOut:
        return "moment_failed_text";
    }
    return "exception.tips.network";
}

void openNewestVoucher() {
    if (!shop.exchangeRecords.empty()) PlatformInterface::gotoUrl(shop.exchangeRecords.front().rewardUrl);
}

} // namespace

// Asks whether the player is sure, and sends the exchange. It doesn't open without a chosen good.
class PopupLayerActMomentBuy : public ExchangePopup {
public:
    bool init() override {
        const MomentGoodsInfo* good = shop.chosenGood();
        if (!good) return false;
        const auto panel = makeSmallFrame("PopupLayerActMomentBuy");
        addYesAndNo([this] { exchange(); });
        plaque(panel, {880, 150}).at(530, 950);
        panel.field("moment_sure_text", {.size = 48, .shadow{0xAD1E049A, -10}}, {800, 300}).at(530, 950);
        goodsPicture(panel, good->icon).at(540, 690);
        addPrice(good->price);
        intoAnimate();
        return true;
    }

private:
    void addPrice(int price) {
        constexpr float kWidth = 800, kGap = 30;
        const auto box = m_panel.slice("common_res_bg_14.png", {120, 92, 2, 1}, {kWidth, 185}).at(540, 370);
        const auto coin = box.picture(kCoin).scale(0.87f).anchor(0, 0.5f);
        const auto number =
            box.label(plain(UiUtils::int2String(price)), {.size = 80, .shadow{0x712703C0, -10}});
        const float indent = coin->contentSize().width + kGap;
        const float left = (kWidth - indent - number->contentSize().width) / 2;
        coin.at(left, 92);
        number.anchor(0, 0.5f).at(left + indent, 92);
    }

    void exchange() {
        const MomentGoodsInfo* good = shop.chosenGood();
        if (!good) return layerClose();
        UserDataActivityMoment::getInstance()->exchangeGoods(good->id, shop.email);
        claim(this, {.request = RequestNet_Moment_ExchangeGoods,
                     .reply = Msg_Moment_ExchangeGoods,
                     .good = anyReply,
                     .granted = [this](void*) {
                         openInstead(shop.exchangeResult == 0 ? PopupLayerEnum_ActMomentBuySuccess
                                                              : PopupLayerEnum_ActMomentBuyFail);
                     }});
    }
};
POPUP_MAKER(PopupLayerActMomentBuy)

// The exchange is made; its button leads to where the good is redeemed.
class PopupLayerActMomentBuySuccess : public ExchangePopup {
public:
    bool init() override {
        constexpr TextStyle kText{.size = 60, .color = 0xFEFEFEFE, .shadow{0x832E059A, -10}};
        const auto panel = makeSmallFrame("PopupLayerActMomentBuySuccess");
        panel.button("common_btn_green_4.png", openNewestVoucher)
            .title("moment_go", kButtonText, {323, 115})
            .named("goBtn")
            .at(530, 180);
        plaque(panel, {800, 140}).at(530, 900);
        panel.label("moment_Successfully_cs", kText).fit(760).at(530, 900);
        const auto box = plaque(panel, {800, 500}).at(530, 560);
        box.picture("moment_right.png").at(400, 300);
        box.field("moment_Successfully_rs", kText, {750, 150}).at(400, 140);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerActMomentBuySuccess)

// Says why the exchange has failed.
class PopupLayerActMomentBuyFail : public ExchangePopup {
public:
    bool init() override {
        constexpr TextStyle kText{.size = 45, .color = 0xFEFFFFFF, .shadow{0x6925059A, -10}};
        const auto panel = makeSmallFrame("PopupLayerActMomentBuyFail");
        panel.button("common_btn_green_7.png", [this] { layerClose(); })
            .title("currency_ok", kButtonText, {210, 80})
            .named("okBtn")
            .at(530, 200);
        const auto box = plaque(panel, {800, 600}).at(530, 660);
        box.picture("moment_error.png").at(400, 400);
        box.field(failureText(shop.exchangeResult), kText, {750, 150}).at(400, 150);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerActMomentBuyFail)
