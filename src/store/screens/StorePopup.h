#pragma once

#include "ui/popup/PopupLayerBase.h"

struct IapConfigData;

// What the popups that sell something have in common.
class StorePopup : public PopupLayerBase {
protected:
    static constexpr float kGoldBarDrop = 150; // below the top of the screen

    // What was bought comes on a page of its own, so that nobody pays twice for want of a sign.
    enum class AfterSale { Stays, Leaves };
    void showSales(AfterSale after);

    void addGoldBar(float drop = kGoldBarDrop, int z = 0); // it slides in and out with the panel
    void closeWhenOver(std::function<int()> secondsLeft);  // looks once a second, first in a second
};

namespace store {

inline constexpr int kCountdownDaysFrom = 172'800; // from so many seconds on, an offer's time reads in days
inline constexpr ui::TextStyle kPrice{.font = Font_SYS_HelveticaBold, .size = 70, .outline{0x69300DFF, 3}};

// The products are null when the catalogue lacks them: then the price is empty, and nothing is bought.
using Product = std::function<const IapConfigData*()>; // as the catalogue has it now
const IapConfigData* productOf(const std::string& identifier);
const IapConfigData* productOf(int type, int id);
ui::Text priceOf(const IapConfigData* product);
// Some currencies stand in a line of their own above the number: then both are smaller.
ui::TextStyle priceStyle(const ui::Text& price, const ui::TextStyle& style);
void buy(const IapConfigData* product);

std::string logoOf(const IapConfigData& product, const char* usual); // a picture that exists

// "priceLabel", a little above the middle of its button.
ui::Ui<ui::Label> addPrice(ui::Ui<WbxButton> button, const Product& product,
                           const ui::TextStyle& style = kPrice);
// Too wide for its button it gets smaller letters, since a layout may set its scale.
void setPrice(ui::Ui<ui::Label> label, const ui::Text& price, const ui::TextStyle& style);
// Sets it again whenever the store or the server names another.
void followPrice(ui::Ui<ui::Label> label, Product product, const ui::TextStyle& style);

// A coin and a number on the button of something that costs gold.
void addGoldPrice(ui::Ui<WbxButton> button, int gold);

// What is saved as a large number, followed by a small "%" over a small "OFF".
struct DiscountLook {
    ui::TextStyle number, words;
    float offFrom = 1; // in widths of the number
};
ui::Ui<ui::Label> addDiscount(const ui::Parent& parent, float factor, const DiscountLook& look);

// The words on a sale's tag: `format` with the percent saved, or what Chinese shops write.
ui::Text saleText(float factor, const char* format);

} // namespace store
