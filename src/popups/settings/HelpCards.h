#pragma once

#include <string>
#include <vector>

#include "ui/Kit.h"

// One card of the settings' help page. Its button opens an app or, failing that, a web page.
struct HelpCard {
    std::string mainIcon, cornerIcon, button; // frames
    std::string title, content;               // text keys
    std::string package, appUrl, browserUrl;  // each may be empty
};

std::vector<HelpCard> readHelpCards(const std::string& yaml); // a broken card is left out

void addHelpList(const ui::Parent& page, const std::vector<HelpCard>& cards);
