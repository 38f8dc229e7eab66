#pragma once

// Progress on one level of the map. A level with a record is unlocked, with a star it is won.
struct SStageInfo {
    static constexpr int kMostStars = 3;

    int level = 0;
    int score = 0;
    int star = 0;
    int losingstreak = 0;
};
