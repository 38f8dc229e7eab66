#pragma once

#include <string>

#include "engine/node.h"

// Goods are granted at once, while a wheel or a box shows them seconds later. Meanwhile no counter may give
// them away.
namespace ui {

// Until revealAwards, or until the owner leaves; either way the balances are then told anew.
void hideAward(engine::Node* owner, const std::string& award);
void revealAwards(engine::Node* owner);

int hiddenCount(const std::string& key);
int shownCount(const std::string& key); // the player's stock without what is hidden

} // namespace ui
