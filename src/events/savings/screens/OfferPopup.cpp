#include "events/savings/screens/OfferPopup.h"

#include "core/Constants.h"
#include "gamedata/ConfigRecords.h"
#include "store/IapManager.h"
#include "ui/awards/AwardRows.h"

using namespace ui;

void OfferPopup::makeOfferFrame(const Look& look, const IapConfigData* product) {
    makeFrame({.name = look.name,
               .sheet = kSheet,
               .panel = kPanel,
               .panelName = look.panelName,
               .title = "recharge_specialoffer"});
    addDiscountPictures(look.sidePicture, product ? product->discount : 1);
    addDescription("recharge.des.1", look.descriptionHeight);
    makeCloseButton().named(look.closeName).layout(look.closeLayout);
    addCountdown("label_CutDownTime");
    addAwards(product);
    addBuyButton("common_btn_green_11.png", "buyBtn", product).layout("buyBtn");
    applyLayout(look.layout);
}

Ui<Node> OfferPopup::addDiscountBox(float factor) {
    constexpr TextStyle kNumber{.font = Font_TTF_FZCY, .size = 110, .shadow{0x0000007F, -3, 0, 0}};
    const auto box = m_panel.picture("recharge_img_box_bg.png");
    box.label("stageselect_big_sale", {.size = 60}).fit(300).at(450, 325);
    m_discount = store::addDiscount(box, factor, {kNumber, kNumber.sized(42)}).named("discountLabel");
    return box;
}

void OfferPopup::addDiscountPictures(Name sidePicture, float factor) {
    m_panel.picture(sidePicture).layout("des_2");
    addDiscountBox(factor).layout("des_1");
    m_discount.layout("discountLabel");
}

void OfferPopup::addDescription(const Text& text, float height) {
    m_panel.field(text, {.font = Font_TTF_FZCY, .size = 40}, {750, height}, 30).layout("labelDesc");
}

void OfferPopup::addCountdown(Name labelName) {
    const auto plate = countdownPanel(m_panel).layout("cutdownPanel");
    m_time = plate.label(plain(""), kCountdownText).layout(labelName);
}

void OfferPopup::addAwards(const IapConfigData* product) {
    m_awards = m_panel.add(UIAwardHorizontal::create(product ? product->goods : "")).layout("awardContent");
}

Ui<WbxButton> OfferPopup::addBuyButton(Name picture, Name name, const IapConfigData* product,
                                       const TextStyle& price) {
    m_buy = m_panel.button(picture, {}).named(name);
    sell(product, price);
    return m_buy;
}

void OfferPopup::sell(const IapConfigData* product, const TextStyle& price) {
    m_identifier = product ? product->identifier : "";
    m_buy->m_bEnable = product != nullptr;
    m_buy->onClick([own = m_identifier] { IapManager::getInstance()->purchase(own); });
    m_price = store::addPrice(m_buy, [own = m_identifier] { return store::productOf(own); }, price);
}

void OfferPopup::whenSold(Call then) {
    listen(this, Msg_PurchaseSuccessSDK, [this, then = std::move(then)](void* sold) {
        if (sold && m_identifier == *static_cast<const std::string*>(sold)) then();
    });
}

void OfferPopup::open(const int& countdownId, float countdownScale) {
    countdown(m_time.scale(countdownScale), {.left = timeLeftOf(countdownId)});
    closeWhenOver(timeLeftOf(countdownId));
    addGoldBar();
    showSales(AfterSale::Stays);
    intoAnimate();
}
