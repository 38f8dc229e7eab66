#pragma once

#include "ui/Kit.h"

// What the pages of the debug panel share, and the two pages behind its main one.
namespace DebugPages {

inline constexpr float kRowStep = 100;
inline constexpr ui::TextStyle kText{.font = Font_TTF_FZCY, .size = 52};
inline constexpr ui::TextStyle kChoice = kText.colored(0x36F3FFFF);

// A text that can be tapped, placed by its upper left corner. `text` is asked again after each tap.
ui::Ui<Node> addChoice(const ui::Parent& parent, Vec2 place, std::function<std::string()> text, ui::Call tap,
                       const ui::TextStyle& style = kChoice);

// A list at the foot of a page, scrolled to its top. Answers the node at its content's upper left corner.
ui::Ui<Node> addList(const ui::Parent& page, float viewHeight, float contentHeight);

void showItemsLayer(ui::Ui<Node> page);
void showActivityLayer(ui::Ui<Node> page, float topMargin);
void refreshActivitys(); // forgets what the events that are switched off have received

} // namespace DebugPages
