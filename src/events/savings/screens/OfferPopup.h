#pragma once

#include "store/screens/StorePopup.h"
#include "ui/widgets/UiClock.h"

// The pieces that the limited offers are put together from. Each lies on the panel; those that take a name
// are marked for the layout under it, so the order of the calls is that of the layout's file.
class OfferPopup : public StorePopup {
protected:
    static constexpr char kPanel[] = "single/confirmbuy_bg.png", kSheet[] = "activity_recharge_#0";
    static constexpr ui::TextStyle kPlainTitle{
        .font = Font_TTF_FZCY, .size = 60, .color = 0xFEE3CFFF, .outline{0x3B0124CC, 4}};

    // The whole frame, where nothing but these differs.
    struct Look {
        ui::Name name, panelName = "bgPanel";
        ui::Name sidePicture = "recharge_img_b.png";
        float descriptionHeight = 300;
        ui::Name closeName = "closeBtn", closeLayout = "closeBtn";
        ui::Name layout;
    };
    void makeOfferFrame(const Look& look, const IapConfigData* product);

    ui::Ui<Node> addDiscountBox(float factor); // with m_discount in it; neither is placed
    void addDiscountPictures(ui::Name sidePicture, float factor);
    void addDescription(const ui::Text& text, float height);
    void addCountdown(ui::Name labelName);
    void addAwards(const IapConfigData* product);
    ui::Ui<WbxButton> addBuyButton(ui::Name picture, ui::Name name, const IapConfigData* product,
                                   const ui::TextStyle& price = store::kPrice);
    // The player buys what he sees: the latest buy button sells this product, whatever the server offers by
    // the time of the tap. It is off for one that the catalogue lacks.
    void sell(const IapConfigData* product, const ui::TextStyle& price = store::kPrice);

    // Calls when the store has taken the money for that. A purchase of something else may end just now.
    void whenSold(ui::Call then);

    // Ends the building: the gold bar, the way in, and the countdown that closes the popup.
    void open(const int& countdownId, float countdownScale = ui::kCountdownScale);

    ui::Ui<ui::Label> m_discount, m_time, m_price;
    ui::Ui<Node> m_awards;
    ui::Ui<WbxButton> m_buy;
    std::string m_identifier; // of what it sells
};
