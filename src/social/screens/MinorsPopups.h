#pragma once

#include "ui/popup/PopupLayerBase.h"

// What the popups about the protection of minors share: their frame, and their way of writing.
class MinorsPopup : public PopupLayerBase {
protected:
    static constexpr ui::TextStyle kText{.font = Font_TTF_FZCY, .size = 48, .color = 0x24508FFF};
    static constexpr ui::TextStyle kHighlight = kText.colored(0xE2361BFF);
    static constexpr ui::TextStyle kOnButton = ui::kButtonText.in(Font_TTF_FZCY).sized(60);

    void makeMinorsFrame(ui::Name name);
    // The frame with a text and two buttons that close it. Returns the box that holds the text.
    ui::Ui<Node> makeMinorsNotice(ui::Name name, const ui::Text& text);
};

// A purchase was more than a minor may spend.
class PopupLayerAntiAddictionBeforePurchase : public MinorsPopup {
public:
    static void setPurchasePrice(int price) { s_price = price; }
    bool init() override;

private:
    static inline int s_price = 0; // hundredths of a yuan
};
