#pragma once

// The effects that many screens play. One that belongs to a single screen is named there.
namespace ui {

inline constexpr int kButtonSound = 0;
inline constexpr int kPopupSound = 2; // a panel comes in
inline constexpr int kGiftSound = 41; // a box opens

} // namespace ui
