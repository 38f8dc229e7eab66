#pragma once

#include "ui/Kit.h"

namespace ui {

// A hollow that is dark enough for the light letters of an edit box.
inline Ui<Node> inputFrame(const Parent& parent, Size size) {
    const auto frame = parent.piecePanel("common_res_bg_5.png", size, {50, 50, 76, 43});
    UiUtils::deepColor(frame, {130, 76, 56});
    return frame;
}

// The same for a light text, which is hard to read on a panel's cream.
inline Ui<Node> textFrame(const Parent& parent, Size size) {
    return parent.slice("common_res_bg_13.png", {86, 66, 645, 54}, size);
}

} // namespace ui
