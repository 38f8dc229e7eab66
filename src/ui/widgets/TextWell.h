#pragma once

#include "ui/Kit.h"

namespace ui {

// A dark hollow on which a pale text can be read.
inline Ui<NineSlice> textWell(const Parent& parent, Size size) {
    return parent.slice("common_res_bg_9.png", {50, 50, 20, 11}, size);
}

// The same, darker and with wider corners, for long texts.
inline Ui<NineSlice> textFrame(const Parent& parent, Size size) {
    return parent.slice("common_res_bg_13.png", {86, 66, 645, 54}, size);
}

} // namespace ui
