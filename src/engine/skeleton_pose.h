#pragma once

#include <array>
#include <vector>

#include "engine/skeleton.h"
#include "engine/skeleton_data.h"

namespace engine {

// What a slot shows at this moment.
struct Skeleton::Slot {
    int name = SkeletonData::kNothing; // of the picture
    const SkeletonPicture* picture = nullptr;
    std::array<float, 4> colour{1, 1, 1, 1};
    std::vector<float> moves; // of a mesh's places

    void setUp(const SkeletonData::SlotSetup& setup);
    Color4B shown(Color4B node) const; // with the colours of picture and node
};

// The latest of the switches that are due; null before the first.
template <class T>
const T* latest(const std::vector<SkeletonData::Switch<T>>& switches, float time) {
    const T* found = nullptr;
    for (const auto& entry : switches)
        if (entry.time <= time) found = &entry.to;
    return found;
}

void moveBone(Bone& bone, const Timeline& timeline, const float* values);

// A bone's space seen from the skeleton's, given its parent's.
Affine placed(const Bone& bone, const Affine& parent, SkeletonData::Inherit inherit, float fileScale);

void addQuads(const SkeletonPicture& picture, const std::vector<Vec2>& corners, Color4B colour,
              std::vector<Quad>& quads);

} // namespace engine
