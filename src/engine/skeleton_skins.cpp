// The pictures of a skeleton: rectangles and meshes, by skin and slot.

#include <algorithm>
#include <map>
#include <numbers>

#include "base/missing.h"
#include "engine/skeleton_json.h"

namespace engine::skeleton_file {

namespace {

// Fills the skins in one pass over the file, then completes the linked meshes from their parents.
// Bones, slots and page sizes have to be in the data before.
class SkinReader {
public:
    SkinReader(SkeletonData& data, const Atlas& atlas)
        : m_data(data)
        , m_atlas(atlas) {}

    // By name in older files, a list of named ones in newer. The default one goes first.
    void read(const json::Value& skins) {
        // Added even when the file has no such skin, because SkeletonData::picture falls back on
        // index 0.
        m_data.skins.push_back({.name = "default"});
        const auto readSkin = [this](std::string_view name, const json::Value& slots) {
            if (name != "default") m_data.skins.push_back({.name = std::string(name)});
            // "default" goes to the front wherever it stands in the file: "red", "default" ends as
            // default 0, red 1. The reference holds because no skin is added until this one is
            // done.
            SkeletonData::Skin& skin = name == "default" ? m_data.skins.front() : m_data.skins.back();
            eachMember(slots, [&](std::string_view slotName, const json::Value& pictures) {
                const int slot = indexOf(m_data.slots, slotName);
                if (slot < 0) return;
                eachMember(pictures, [&](std::string_view key, const json::Value& picture) {
                    readPicture(skin, slot, key, picture);
                });
            });
        };
        // Only one of the two calls does anything: eachMember skips what is not an object,
        // eachElement what is not an array.
        eachMember(skins, readSkin);
        eachElement(skins, [&](const json::Value& skin) {
            readSkin(getText(skin, "name"), member(skin, "attachments"));
        });
        // Waits until all skins are read, as a parent may stand later in the file or in another
        // skin.
        for (const Linked& linked : m_linked)
            copyMesh(linked);
    }

private:
    // The picture belongs to its skin entry. It is held there by a unique_ptr, so this pointer
    // stays good while the list of entries grows.
    struct Linked {
        SkeletonPicture* picture;
        const AtlasRegion* region;
        std::string skin, parent;
        int slot;
    };

    void readPicture(SkeletonData::Skin& skin, int slot, std::string_view key, const json::Value& from) {
        const std::string type = getText(from, "type", "region");
        // Weighted kinds need no flag of their own; readMesh tells them by the number of vertices.
        const bool mesh = type == "mesh" || type == "skinnedmesh" || type == "weightedmesh";
        const bool linked = type == "linkedmesh" || type == "weightedlinkedmesh";
        if (type != "region" && !mesh && !linked) return; // outlines and points show nothing
        // The region is searched under this name, but the entry is stored under the key, which is
        // what slots refer to.
        const std::string name = getText(from, "path", getText(from, "name", key));
        const AtlasRegion* region = m_atlas.find(name);
        if (!region) {
            reportMissing("region", name);
            return;
        }
        auto picture = std::make_unique<SkeletonPicture>();
        picture->page = region->page;
        picture->colour = colour(getText(from, "color"));
        if (mesh) readMesh(*picture, from, *region);
        if (type == "region") readRectangle(*picture, from, *region);
        if (linked)
            m_linked.push_back(
                {picture.get(), region, getText(from, "skin", "default"), getText(from, "parent"), slot});
        skin.entries.push_back({slot, pictureName(m_data, key), std::move(picture)});
    }

    // Only the part that was kept in the atlas is drawn.
    void readRectangle(SkeletonPicture& picture, const json::Value& from, const AtlasRegion& region) {
        const Size source = region.source;
        // Units for each pixel of the whole picture, so cut edges don't change the size. A width
        // of 50 for 100 pixels with a scaleX of 2 gives 1.
        const float wide = number(from, "width", source.width) / source.width * number(from, "scaleX", 1);
        const float high = number(from, "height", source.height) / source.height * number(from, "scaleY", 1);
        const float angle = number(from, "rotation") * std::numbers::pi_v<float> / 180;
        const Vec2 place{number(from, "x"), number(from, "y")};
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
            // Measured from the lower left of the whole picture, then centred. With 100 pixels, 10
            // cut off at the left and 60 kept, x runs from 10 to 70, or -40 to 20 around the
            // middle.
            const Vec2 pixel{region.left + corner.x * region.size.width,
                             region.bottom + corner.y * region.size.height};
            const Vec2 local{(pixel.x - source.width / 2) * wide, (pixel.y - source.height / 2) * high};
            picture.points.push_back(local.rotated({}, angle) + place);
            // The pixel counts from below, the fraction from above: 25 of 100 becomes 0.75.
            picture.onPage.push_back(onPage(region, {pixel.x / source.width, 1 - pixel.y / source.height}));
        }
    }

    Vec2 onPage(const AtlasRegion& region, Vec2 fraction) const {
        return region.onPage(fraction, m_data.pages[region.page].size);
    }

    void readMesh(SkeletonPicture& picture, const json::Value& from, const AtlasRegion& region) {
        // Kept as fractions of the whole picture, because a linked mesh has to place them again in
        // its own region.
        m_fractions[&picture] = numbers(member(from, "uvs"));
        placeOnPage(picture, m_fractions[&picture], region);
        for (const float corner : numbers(member(from, "triangles")))
            picture.triangles.push_back(static_cast<int>(corner));
        const std::vector<float> vertices = numbers(member(from, "vertices"));
        // Plain corners take two numbers each. One with weights takes at least five, a count and
        // four for a bone, so four corners have 8 numbers in the plain form and 20 or more in the
        // other.
        if (vertices.size() == picture.corners() * 2) {
            for (size_t i = 0; i + 1 < vertices.size(); i += 2)
                picture.points.push_back({vertices[i], vertices[i + 1]});
        } else {
            readWeights(picture, vertices);
        }
        dropBadMesh(picture);
    }

    // For each corner: how many bones, then for each of them its index, a place and a share.
    void readWeights(SkeletonPicture& picture, const std::vector<float>& list) {
        for (size_t i = 0; i < list.size();) {
            const int count = static_cast<int>(list[i++]);
            picture.weightCounts.push_back(count);
            // A corner on two bones takes 9 numbers: the count 2, then four for each bone. When
            // the list is cut short, the count is stored but its weights are not, and dropBadMesh
            // sees that the sums differ.
            for (int bone = 0; bone < count && i + 3 < list.size(); ++bone, i += 4)
                picture.weights.push_back(
                    {static_cast<int>(list[i]), {list[i + 1], list[i + 2]}, list[i + 3]});
        }
    }

    // A file that is cut or wrong must not lead to places that don't exist.
    void dropBadMesh(SkeletonPicture& picture) const {
        // Each triangle corner must be below the number of places on the page, so with 4 corners
        // an index of 4 is refused. The counts must add up to the weights, with one count for each
        // corner.
        const auto corners = static_cast<int>(picture.corners());
        const auto bones = static_cast<int>(m_data.bones.size());
        size_t weights = 0;
        for (const int count : picture.weightCounts)
            weights += static_cast<size_t>(std::max(count, 0));
        const bool good =
            !picture.triangles.empty() && picture.triangles.size() % 3 == 0 &&
            std::ranges::all_of(picture.triangles, [&](int c) { return c >= 0 && c < corners; }) &&
            std::ranges::all_of(picture.weights,
                                [&](const auto& w) { return w.bone >= 0 && w.bone < bones; }) &&
            (picture.weights.empty()
                 ? picture.points.size() == picture.corners()
                 : weights == picture.weights.size() && picture.weightCounts.size() == picture.corners());
        // Emptied in place instead of removed, so that the entry and the pointers to it stay
        // valid. Page and colour go back to their defaults too.
        if (!good) picture = {};
    }

    void placeOnPage(SkeletonPicture& picture, const std::vector<float>& fractions,
                     const AtlasRegion& region) {
        // An odd number at the end is ignored. Places are appended, so onPage has to be empty
        // before.
        for (size_t i = 0; i + 1 < fractions.size(); i += 2)
            picture.onPage.push_back(onPage(region, {fractions[i], fractions[i + 1]}));
    }

    // The same mesh with another picture.
    void copyMesh(const Linked& linked) {
        // An unknown skin counts as the default one.
        const int skin = std::max(indexOf(m_data.skins, linked.skin), 0);
        const SkeletonPicture* parent = m_data.picture(skin, linked.slot, pictureName(m_data, linked.parent));
        // Without a parent the picture keeps its page and colour but gets no corners.
        if (!parent || parent == linked.picture) return;
        linked.picture->points = parent->points;
        linked.picture->weights = parent->weights;
        linked.picture->weightCounts = parent->weightCounts;
        linked.picture->triangles = parent->triangles;
        // The parent's fractions go through this picture's own region, which may lie on another
        // page, be turned or have other edges cut off. A rectangle as parent has no triangles, so
        // the check below drops the copy.
        placeOnPage(*linked.picture, m_fractions[parent], *linked.region);
        dropBadMesh(*linked.picture);
    }

    SkeletonData& m_data;
    const Atlas& m_atlas;
    std::vector<Linked> m_linked;
    // Keyed by address, which works because the pictures don't move while the reader lives.
    std::map<const SkeletonPicture*, std::vector<float>> m_fractions; // of meshes
};

} // namespace

// The reader lasts for this call only, and its notes on links and fractions go with it. Without
// any skins in the file the default one is still made, empty.
void readSkins(const json::Value& skins, const Atlas& atlas, SkeletonData& data) {
    SkinReader(data, atlas).read(skins);
}

} // namespace engine::skeleton_file
