#pragma once

#include <string>

// One entry of a level's ranking among friends.
struct FBRankData {
    std::string name;       // at Facebook
    std::string pictureUrl; // at Facebook
    int score = 0;
    std::string displayName;
    std::string headPicture;
    bool privilege = false; // shows the season-pass frame
};
