#pragma once

#include "ui/popup/PopupLayerBase.h"

// What the popups of the two events that collect line pieces have in common.
class CollectionPopup : public PopupLayerBase {
protected:
    // Both are marked for the layout: "cutdownPanel", then the label in it.
    void addCountdown(const int& countdownId, ui::Name labelName = "label_CutDownTime");
    void closeWhenOver(const int& countdownId); // looks once a second
    ui::Ui<WbxButton> addGreenButton(const ui::Text& title, ui::Call click);
};

namespace collection_style {
constexpr ui::TextStyle kText{.size = 45, .color = 0xFEFFFFFF, .shadow{0x6925059A, -10}};
constexpr ui::TextStyle kNumber{.font = Font_TTF_FZCY, .size = 54, .outline{0x7A2D24FF, 5}};
constexpr ui::TextStyle kProgress{.font = Font_TTF_FZCY, .size = 45};
} // namespace collection_style
