#pragma once

#include "ui/Kit.h"

namespace ui {

inline constexpr TextStyle kLoginText{.size = 42, .shadow{0x0A68A3FF, -5}};
inline constexpr Vec2 kLoginTitleAt{350, 80};

Ui<WbxButton> facebookButton(const Parent& parent, Call click);

// The badge "awardOnButton" with the gold of a first login, on the corner of a button of that size.
Ui<Node> addLoginAward(const Parent& button);

} // namespace ui
