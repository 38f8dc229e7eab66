/*
 * Gives the store's popups their common behaviour and the helpers that look up, price and label
 * products. Popups register with showSales() or closeWhenOver() and are then driven by messages or
 * a timer. The price helpers take a function that finds the product, so labels can be rewritten
 * when a new catalogue arrives, and a missing product gives an empty price and no purchase.
 */
#include "store/screens/StorePopup.h"

#include "core/Constants.h"
#include "gamedata/DataGame.h"
#include "net/NetDataInAppPurchase.h"
#include "popups/awards/PopupLayerPurchaseSuccess.h"
#include "store/Discount.h"
#include "store/IapManager.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/widgets/LayerGoldInfo.h"

using namespace ui;

void StorePopup::addGoldBar(float drop, int z) {
    // The drop is measured from the top of the visible area. The bar is a child of the popup and
    // not of the panel, so its own animations are tied to the panel's here.
    const auto bar = self().add(LayerGoldInfo::create(VisibleRect::top().y - drop), z).named("layerGoldInfo");
    movesWithPanel([bar] { bar->intoAnimate(); }, [bar] { bar->outAnimate(); });
}

void StorePopup::closeWhenOver(std::function<int()> secondsLeft) {
    every(1, "expiry", [this, secondsLeft = std::move(secondsLeft)](float) {
        // The closing goes through the virtual layerClose(), so whatever a popup does on closing
        // happens here too.
        if (secondsLeft() <= 0) layerClose();
    });
}

void StorePopup::showSales(AfterSale after, Call whenGone) {
    listen(this, Msg_PurchaseSuccess, [this, after, whenGone = std::move(whenGone)](void* sale) {
        // The message may come without a result, and then there is nothing to show. A popup
        // already on its way out leaves the sale alone.
        if (!sale || closing()) return;
        PopupLayerPurchaseSuccess* page =
            PopupLayerPurchaseSuccess::create(static_cast<const IapVerifyResult*>(sale)->awards);
        page->whenGone(whenGone);
        // The page goes onto the parent, so it stays when this popup leaves.
        parent()->add(page, PopupLayerPurchaseSuccess::kZ);
        // What waits comes after the last of the two.
        if (after == AfterSale::Stays) return page->setNeedNotificationWhenExit(false);
        // The notification is switched off before leaving, and leaving comes last, as the popup
        // may not exist afterwards.
        setNeedNotificationWhenExit(false);
        leaveParent();
    });
}

const IapConfigData* store::productOf(const std::string& identifier) {
    return CDataGame::getInstance()->getFixedIdentifierIapData(identifier);
}

const IapConfigData* store::productOf(int type, int id) {
    return CDataGame::getInstance()->getFixedTypeIDIapData(type, id);
}

Text store::priceOf(const IapConfigData* product) {
    return plain(product ? product->priceText : "");
}

TextStyle store::priceStyle(const Text& price, const TextStyle& style) {
    // A price of two lines gets two thirds of the size, such as 60 for 90, so that both lines fit
    // the button.
    return price.value.find('\n') == std::string::npos ? style : style.sized(style.size * 2 / 3);
}

void store::buy(const IapConfigData* product) {
    if (product) IapManager::getInstance()->purchase(std::string(product->identifier));
}

// The server's catalogue may name pictures that this version doesn't have.
std::string store::logoOf(const IapConfigData& product, const char* usual) {
    if (product.logo.empty()) return usual;
    // A name without an extension is taken as a PNG: "coins" becomes "coins.png". The sprite made
    // below serves only as a test that the picture exists.
    const std::string logo = product.logo + (product.logo.find('.') == std::string::npos ? ".png" : "");
    return Common::SpriteFactory::GetInstance()->CreateAuto(logo) ? logo : usual;
}

Ui<Label> store::addPrice(Ui<WbxButton> button, Product product, const TextStyle& style) {
    const auto label = button.label(plain(""), style).named("priceLabel").atShare(0.5f, 0.55f);
    label->setAlign(Align::Centre);
    showPrice(label, std::move(product), style);
    return label;
}

void store::showPrice(Ui<Label> label, Product product, const TextStyle& style, float room) {
    constexpr float kShareOfButton = 0.85f;
    // Without a given room the label gets 85% of its parent's width, 340 of 400, so it must
    // already be attached.
    if (room == 0) room = kShareOfButton * label->parent()->contentSize().width;
    // The scale is noted before the first write. fit() may shrink the label, and a later, shorter
    // price must start from the original scale again.
    const Call write = [=, product = std::move(product), scale = label->scale()] {
        const Text price = priceOf(product());
        UiUtils::updateLabel(label, price, priceStyle(price, style));
        label.fit(room, scale);
    };
    write();
    // The listener is bound to the label, not to the popup.
    listen(label, Msg_GetIapConfig, write);
}

void store::addGoldPrice(Ui<WbxButton> button, int gold) {
    constexpr float kCoinEnd = 135, kMargin = 30;
    const Size size = button->contentSize();
    // The number is centred in what the coin leaves free: on a button 400 wide the room is 400 -
    // 135 - 30 = 235, with its middle at 252.5.
    const float y = size.height * 0.55f, room = size.width - kCoinEnd - kMargin;
    button.picture("common_jb.png").named("goldIcon").scale(0.36f).at(80, y);
    button.label(plain(gold), kButtonText.sized(84)).named("goldLabel").fit(room).at(kCoinEnd + room / 2, y);
}

Ui<Label> store::addDiscount(const Parent& parent, float factor, const DiscountLook& look) {
    const auto number = parent.label(plain(discountPercent(factor)), look.number);
    // The sign and the word hang on the number, so they follow its right edge whether it has one
    // digit or two.
    number.label(plain("%"), look.words).anchor(0, 0.5f).atShare(1, 0.65f);
    number.label(plain("OFF"), look.words).anchor(0, 0.5f).atShare(look.offFrom, 0.35f);
    return number;
}

Text store::saleText(float factor, const char* format) {
    // Chinese names the price that remains in tenths, so 8折 means paying 80%. The format is not
    // used in that case.
    if (UiUtils::CurLanguage == UiUtils::ZH_CN || UiUtils::CurLanguage == UiUtils::TW)
        return plain(discountTenths(factor) + "折");
    // This is a plain text replacement and not printf, so the second sign in "%d% OFF" needs no
    // doubling: 20 gives "20% OFF".
    return plain(UiUtils::replaceString(format, "%d", std::to_string(discountPercent(factor))));
}
