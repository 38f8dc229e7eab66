#pragma once

#include "catalogue.h"

namespace art {

// How a bone moves: for each thing that changes, values spread evenly over the time.
struct Motion {
    std::map<std::string, std::vector<double>> stops; // by the name of the engine's timeline
    bool steady = false;                              // it doesn't slow down at each stop
};
using Motions = std::map<std::string, Motion>;

Motion readMotion(const Line& line);

struct SkeletonFiles {
    std::string json;
    std::vector<Picture> regions;  // for its atlas
    std::vector<Picture> previews; // the figure at rest, and its other looks
};

SkeletonFiles makeSkeleton(const Block& block, const Vocabulary& vocabulary, const Motions& motions);

} // namespace art
