#pragma once

#include <string>
#include <vector>

#include "base/geom.h"

// The 46 looks that a chapter can have. An id outside 1 to 46 has no spots, no name and no icon.

inline constexpr engine::Size kMapPage{1440, 1920};

// What lies over what on the chapter map. Pages and scenery count down from theirs.
namespace MapZ {
enum : int {
    FootPage = 500,
    LowScenery = 600,
    LevelButton = 1000,
    LevelNumber,
    GiftBox,
    Head,
    HighScenery = 1200,
    EndlessArea = 1200,
    HeadOverScenery = 1489,
    Arrow,
    Cloud = 1500,
    TopCloud,
    Rival,
    Bubble,
};
}

int getMapIDWithChapter(int chapter);
std::vector<engine::Vec2> getLevelBtnPosWithID(int mapID); // of one page, in the order of the levels
std::string getMapNameWithMapID(int mapID);                // a text's key
std::string getMapIcon(int mapID);
int getHeadOrderWithMapID(int mapID);
int getSpineOrderWithMapID(int mapID);
