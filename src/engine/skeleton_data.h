#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/geom.h"

namespace engine {

// A picture inside an atlas page. All in pixels, from the upper left corner.
struct AtlasRegion {
    std::string name;
    int page = 0;
    float x = 0, y = 0;         // on the page
    Size size;                  // upright, without the clear edges
    float left = 0, bottom = 0; // the clear edges that were cut off
    Size source;                // the whole picture
    int turned = 0;             // on the page, degrees counter-clockwise

    // Where a point of the whole picture, in fractions from its upper left corner, lies on the page.
    Vec2 onPage(Vec2 fraction, Size page) const;
};

struct Atlas {
    struct Page {
        std::string file;
        Size size;
    };
    std::vector<Page> pages;
    std::vector<AtlasRegion> regions;

    const AtlasRegion* find(std::string_view name) const;
    // The line-based form, both generations of it. Without pages when missing or broken, with a log line.
    static Atlas read(std::string_view file);
};

// Values over time, for a bone, a slot or the shape of a mesh.
struct Timeline {
    enum class Kind { Rotate, Move, Scale, Shear, Colour, Shape };
    struct Key {
        float time = 0;
        int curve = kStraight; // from here to the next key; else where its control points start
    };
    static constexpr int kStraight = -1, kStepped = -2;

    Kind kind = Kind::Rotate;
    int target = 0;   // bone or slot
    int channels = 1; // values a key
    int first = 0;    // the first of the target's values that they stand for
    const struct SkeletonPicture* mesh = nullptr;
    std::vector<Key> keys;
    std::vector<float> values; // channels for each key
    std::vector<float> curves; // for each curved key and channel: time, value, time, value

    // False before the first key: the setup pose holds.
    bool at(float time, float* result) const;
};

// What a slot shows: a rectangle with a picture, or a mesh that may hang on several bones.
struct SkeletonPicture {
    struct Weight {
        int bone = 0;
        Vec2 place; // in the bone's space
        float share = 1;
    };
    int page = 0;
    std::array<float, 4> colour{1, 1, 1, 1};
    std::vector<Vec2> points;      // in the slot's bone's space; a rectangle's go as those of a quad
    std::vector<Weight> weights;   // in place of points
    std::vector<int> weightCounts; // how many each corner has
    std::vector<Vec2> onPage;      // fractions of the page
    std::vector<int> triangles;    // empty for a rectangle

    size_t corners() const { return onPage.size(); }
    size_t places() const { return weights.empty() ? points.size() : weights.size(); }
};

// All that the files of a skeleton say; shared by all that are made from them.
struct SkeletonData {
    enum class Inherit { All, PlaceOnly, NoRotation, NoScale };
    static constexpr int kNothing = -1;

    struct BoneSetup {
        std::string name;
        int parent = kNothing; // comes before its children
        float x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1, shearX = 0, shearY = 0;
        Inherit inherit = Inherit::All;
    };
    struct SlotSetup {
        std::string name;
        int bone = 0, picture = kNothing; // an index of pictureNames
        std::array<float, 4> colour{1, 1, 1, 1};
        Blend blend = Blend::Normal;
    };
    struct Skin {
        struct Entry {
            int slot = 0, name = 0;
            std::unique_ptr<SkeletonPicture> picture;
        };
        std::string name;
        std::vector<Entry> entries;
    };
    struct Event {
        float time = 0;
        std::string name, text;
        int intValue = 0;
        float floatValue = 0;
    };
    template <class T>
    struct Switch { // something that changes at once
        float time = 0;
        T to{};
    };
    struct Animation {
        std::string name;
        float length = 0;
        std::vector<Timeline> timelines;
        std::vector<std::pair<int, std::vector<Switch<int>>>> pictures; // by slot
        std::vector<Switch<std::vector<int>>> orders;
        std::vector<Event> events;
    };

    std::vector<BoneSetup> bones;
    std::vector<SlotSetup> slots;
    std::vector<std::string> pictureNames;
    std::vector<Skin> skins; // the first is the one that all others fall back on
    std::vector<Animation> animations;
    std::vector<Atlas::Page> pages;

    const SkeletonPicture* picture(int skin, int slot, int name) const;

    // Read once for each pair of files. Empty when one is missing or broken, with a log line.
    static std::shared_ptr<const SkeletonData> of(std::string_view jsonFile, std::string_view atlasFile);
};

// The place of a name in a list of things with names; -1 when there is none.
template <class List>
int indexOf(const List& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return static_cast<int>(i);
    return SkeletonData::kNothing;
}

} // namespace engine
