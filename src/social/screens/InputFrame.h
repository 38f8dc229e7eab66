#pragma once

#include "ui/Kit.h"

namespace ui {

// A hollow that is dark enough for the light letters of an edit box.
inline Ui<Node> inputFrame(const Parent& parent, Size size) {
    const auto frame = parent.piecePanel("common_res_bg_5.png", size, {50, 50, 76, 43});
    UiUtils::deepColor(frame, {92, 48, 40});
    return frame;
}

} // namespace ui
