#pragma once

// What several screens of the season pass show alike. Each piece is made on a parent, for the caller to
// place.

#include "events/pass/UserDataActivitySorbelPass.h"
#include "ui/widgets/UiClock.h"

class UiTipsBanner;

namespace seasonpass {

using ui::Parent, ui::TextStyle, ui::Ui;

inline constexpr char kSheet[] = "popup_sorbelpass_#0";
inline constexpr char kHelpButton[] = "common_btn_information_b.png", kTick[] = "common_res_check_sign_1.png";
inline constexpr char kBigButton[] = "common_btn_green_16.png";
inline constexpr Vec2 kBigButtonTitle{282, 118};

inline constexpr uint32_t kBrown = 0x692B2BFF;
inline constexpr TextStyle kCream{.color = 0xFFFBC0FF}, kPale{.color = 0xFEFABEFF},
    kYellow{.color = 0xFFE839FF};
inline constexpr TextStyle kBigButtonText = TextStyle{.size = 80}.edged(0x3E8219FF, 3, -3);

inline UserDataActivitySorbelPass& state() {
    return *UserDataActivitySorbelPass::getInstance();
}

Ui<ui::Skeleton> looping(const Parent& parent, ui::Name skeleton, ui::Name animation = "breath");
Ui<ui::Skeleton> glow(const Parent& parent); // rays behind the parent
Ui<Node> contentBox(const Parent& parent, Size size);
Ui<Node> darkPlate(const Parent& parent, Size size); // light texts need one on a light ground
Ui<ui::Sprite> energyCap(const Parent& parent);

// The player's head in the golden frame, with his name under it.
Ui<Node> framedHead(const Parent& parent, float headScale = 1, int nameSize = 80, float nameY = -120);

// The plaque that promises a free revive. Null unless a lost level is offering to go on.
UiTipsBanner* reviveBanner(const Parent& panel, Vec2 place);

// Counts the pass's time down on a plate, until it is over or the pass is reset. `atEnd` never runs before
// the plate is on stage, and may run twice.
void countDown(const ui::TimePlate& plate, ui::Call atEnd);
void showCompleted(const ui::TimePlate& plate, float widest);

} // namespace seasonpass
