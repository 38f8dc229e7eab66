/*
 * Poses the bones and slots of a skeleton and turns their pictures into quads, in steps that the
 * caller strings together. moveBone changes a bone by one timeline, then placed makes its matrix
 * from that of its parent, so parents have to be done before children. A slot goes back to its
 * setup with setUp and mixes its colour in shown. addQuads appends to the caller's list.
 */
#include "engine/skeleton_pose.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float kRadians = std::numbers::pi_v<float> / 180;

Affine turned(float degrees) {
    const float cosine = std::cos(degrees * kRadians), sine = std::sin(degrees * kRadians);
    return {cosine, sine, -sine, cosine, 0, 0};
}

// Each axis has a direction and a length of its own.
Affine linear(const Bone& bone, float rotation) {
    // Without shear the axes stand 90 degrees apart. Shear turns one of them alone: a shearY of
    // -90 lays both on one line.
    const float x = (rotation + bone.shearX) * kRadians, y = (rotation + 90 + bone.shearY) * kRadians;
    return {std::cos(x) * bone.scaleX,
            std::sin(x) * bone.scaleX,
            std::cos(y) * bone.scaleY,
            std::sin(y) * bone.scaleY,
            0,
            0};
}

float directionOf(Vec2 v) {
    return std::atan2(v.y, v.x) / kRadians;
}

} // namespace

void Skeleton::Slot::setUp(const SkeletonData::SlotSetup& setup) {
    name = setup.picture;
    colour = setup.colour;
    moves.clear();
}

// Needs a picture. The shares are multiplied first and alpha goes into the other parts last, so a
// node alpha of 200 with a slot alpha of 0.5 gives 100.
Color4B Skeleton::Slot::shown(Color4B node) const {
    const uint8_t parts[4] = {node.r, node.g, node.b, node.a};
    uint8_t result[4];
    for (int i = 0; i < 4; ++i) {
        const float share = std::clamp(colour[i] * picture->colour[i], 0.0f, 1.0f);
        result[i] = static_cast<uint8_t>(std::lround(static_cast<float>(parts[i]) * share));
    }
    return premultiplied({result[0], result[1], result[2]}, result[3]);
}

// Values change what the bone holds, so applying a timeline twice counts twice. Scale multiplies:
// 2 with a value of 1.5 becomes 3.
void moveBone(Bone& bone, const Timeline& timeline, const float* values) {
    for (int i = 0; i < timeline.channels; ++i) {
        // A timeline for y alone has one channel and first at 1; its value must not land on x.
        const bool first = timeline.first + i == 0;
        switch (timeline.kind) {
        case Timeline::Kind::Rotate:
            bone.rotation += values[i];
            break;
        case Timeline::Kind::Move:
            (first ? bone.place.x : bone.place.y) += values[i];
            break;
        case Timeline::Kind::Scale:
            (first ? bone.scaleX : bone.scaleY) *= values[i];
            break;
        case Timeline::Kind::Shear:
            (first ? bone.shearX : bone.shearY) += values[i];
            break;
        default:
            break;
        }
    }
}

Affine placed(const Bone& bone, const Affine& parent, SkeletonData::Inherit inherit, float fileScale) {
    const Vec2 place = parent.apply(bone.place);
    const Affine above{parent.a, parent.b, parent.c, parent.d, 0, 0};
    const Affine scaled{fileScale, 0, 0, fileScale, 0, 0};
    Affine result = above * linear(bone, bone.rotation);
    if (inherit == SkeletonData::Inherit::PlaceOnly) {
        result = scaled * linear(bone, bone.rotation);
    } else if (inherit == SkeletonData::Inherit::NoRotation) {
        // The parent stretches along its own axes, but does not turn.
        const float angle = directionOf({parent.a, parent.b});
        const float along = Vec2{parent.a, parent.b}.length();
        // Area over base gives the height: axes (0, 2) and (-3, 0) make 6 / 2 = 3. The absolute
        // value drops mirroring, and a base of zero must not divide.
        const float across = along > 0 ? std::abs(parent.a * parent.d - parent.b * parent.c) / along : 0;
        const Affine stretch{along, 0, 0, across, 0, 0};
        result = turned(angle) * stretch * turned(-angle) * linear(bone, bone.rotation);
    } else if (inherit == SkeletonData::Inherit::NoScale) {
        // Sending the bone's x axis through the parent keeps the direction and drops the length.
        // Under a parent scale of -1 on x, 30 degrees becomes 150.
        const float angle = directionOf(
            above.apply(Vec2{std::cos(bone.rotation * kRadians), std::sin(bone.rotation * kRadians)}));
        result = scaled * linear(bone, angle);
    }
    result.tx = place.x;
    result.ty = place.y;
    return result;
}

// The card gets quads only: each triangle is one whose last two corners are the same.
void addQuads(const SkeletonPicture& picture, const std::vector<Vec2>& corners, Color4B colour,
              std::vector<Quad>& quads) {
    const auto vertex = [&](int i) {
        return Vertex{corners[i].x, corners[i].y, picture.onPage[i].x, picture.onPage[i].y, colour};
    };
    // The four corners have to come in the order in which readRectangle writes them.
    if (picture.triangles.empty()) {
        quads.push_back({vertex(0), vertex(1), vertex(2), vertex(3)});
        return;
    }
    for (size_t i = 0; i < picture.triangles.size(); i += 3) {
        const Vertex last = vertex(picture.triangles[i + 2]);
        quads.push_back({vertex(picture.triangles[i]), vertex(picture.triangles[i + 1]), last, last});
    }
}

} // namespace engine
