// Reads the JSON form of skeletons, from the second generation of the tools that write it to the fourth.

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "engine/skeleton_data.h"
#include "engine/texture.h"

namespace engine {

namespace {

using json::getInt;
using json::getText;
using json::member;

float number(const json::Value& object, std::string_view key, float otherwise = 0) {
    return static_cast<float>(json::getDouble(object, key, otherwise));
}

std::vector<float> numbers(const json::Value& list) {
    std::vector<float> result;
    for (size_t i = 0; i < json::size(list); ++i)
        result.push_back(static_cast<float>(json::toDouble(json::element(list, i))));
    return result;
}

template <class Visit>
void eachMember(const json::Value& object, Visit visit) {
    if (!object.IsObject()) return;
    for (const auto& entry : object.GetObject())
        visit(std::string_view(entry.name.GetString(), entry.name.GetStringLength()), entry.value);
}

template <class Visit>
void eachElement(const json::Value& list, Visit visit) {
    for (size_t i = 0; i < json::size(list); ++i)
        visit(json::element(list, i));
}

// "rrggbbaa"; a missing end counts as full.
std::array<float, 4> colour(const std::string& text) {
    std::array<float, 4> result{1, 1, 1, 1};
    for (size_t i = 0; i < 4 && text.size() >= i * 2 + 2; ++i)
        result[i] = static_cast<float>(std::strtol(text.substr(i * 2, 2).c_str(), nullptr, 16)) / 255;
    return result;
}

SkeletonData::Inherit inheritance(const json::Value& bone) {
    using Inherit = SkeletonData::Inherit;
    const std::string how = getText(bone, "transform", getText(bone, "inherit", "normal"));
    if (how == "onlyTranslation") return Inherit::PlaceOnly;
    if (how == "noRotationOrReflection") return Inherit::NoRotation;
    if (how == "noScale" || how == "noScaleOrReflection") return Inherit::NoScale;
    const bool turns = json::getBool(bone, "inheritRotation", true);
    const bool scales = json::getBool(bone, "inheritScale", true);
    return turns ? (scales ? Inherit::All : Inherit::NoScale)
                 : (scales ? Inherit::NoRotation : Inherit::PlaceOnly);
}

class Reader {
public:
    Reader(SkeletonData& data, const Atlas& atlas)
        : m_data(data)
        , m_atlas(atlas) {}

    void read(const json::Value& file) {
        m_literalAngles = getText(member(file, "skeleton"), "spine", "3") >= "4";
        eachElement(member(file, "bones"), [this](const json::Value& bone) { readBone(bone); });
        eachElement(member(file, "slots"), [this](const json::Value& slot) { readSlot(slot); });
        readSkins(member(file, "skins"));
        m_events = &member(file, "events");
        eachMember(member(file, "animations"), [this](std::string_view name, const json::Value& animation) {
            readAnimation(name, animation);
        });
    }

private:
    struct Linked {
        SkeletonPicture* picture;
        const AtlasRegion* region;
        std::string skin, parent;
        int slot;
    };

    void readBone(const json::Value& bone) {
        m_data.bones.push_back({.name = getText(bone, "name"),
                                .parent = indexOf(m_data.bones, getText(bone, "parent")),
                                .x = number(bone, "x"),
                                .y = number(bone, "y"),
                                .rotation = number(bone, "rotation"),
                                .scaleX = number(bone, "scaleX", 1),
                                .scaleY = number(bone, "scaleY", 1),
                                .shearX = number(bone, "shearX"),
                                .shearY = number(bone, "shearY"),
                                .inherit = inheritance(bone)});
    }

    void readSlot(const json::Value& slot) {
        const std::string picture = getText(slot, "attachment");
        m_data.slots.push_back(
            {.name = getText(slot, "name"),
             .bone = std::max(indexOf(m_data.bones, getText(slot, "bone")), 0),
             .picture = picture.empty() ? SkeletonData::kNothing : nameIndex(picture),
             .colour = colour(getText(slot, "color")),
             .blend = getText(slot, "blend") == "additive" ? Blend::Additive : Blend::Normal});
    }

    int nameIndex(std::string_view name) {
        auto& names = m_data.pictureNames;
        const auto known = std::ranges::find(names, name);
        if (known != names.end()) return static_cast<int>(known - names.begin());
        names.emplace_back(name);
        return static_cast<int>(names.size()) - 1;
    }

    // ---- skins

    // By name in older files, a list of named ones in newer. The default one goes first.
    void readSkins(const json::Value& skins) {
        m_data.skins.push_back({.name = "default"});
        const auto readSkin = [this](std::string_view name, const json::Value& slots) {
            if (name != "default") m_data.skins.push_back({.name = std::string(name)});
            SkeletonData::Skin& skin = name == "default" ? m_data.skins.front() : m_data.skins.back();
            eachMember(slots, [&](std::string_view slotName, const json::Value& pictures) {
                const int slot = indexOf(m_data.slots, slotName);
                if (slot < 0) return;
                eachMember(pictures, [&](std::string_view key, const json::Value& picture) {
                    readPicture(skin, slot, key, picture);
                });
            });
        };
        eachMember(skins, readSkin);
        eachElement(skins, [&](const json::Value& skin) {
            readSkin(getText(skin, "name"), member(skin, "attachments"));
        });
        for (const Linked& linked : m_linked)
            copyMesh(linked);
    }

    void readPicture(SkeletonData::Skin& skin, int slot, std::string_view key, const json::Value& from) {
        const std::string type = getText(from, "type", "region");
        const bool mesh = type == "mesh" || type == "skinnedmesh" || type == "weightedmesh";
        const bool linked = type == "linkedmesh" || type == "weightedlinkedmesh";
        if (type != "region" && !mesh && !linked) return; // outlines and points show nothing
        const std::string name = getText(from, "path", getText(from, "name", key));
        const AtlasRegion* region = m_atlas.find(name);
        if (!region) {
            logOnce(name, "not in the atlas: %s", name.c_str());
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
        skin.entries.push_back({slot, nameIndex(key), std::move(picture)});
    }

    // Only the part that was kept in the atlas is drawn.
    void readRectangle(SkeletonPicture& picture, const json::Value& from, const AtlasRegion& region) {
        const Size source = region.source;
        const float wide = number(from, "width", source.width) / source.width * number(from, "scaleX", 1);
        const float high = number(from, "height", source.height) / source.height * number(from, "scaleY", 1);
        const float angle = number(from, "rotation") * std::numbers::pi_v<float> / 180;
        const Vec2 place{number(from, "x"), number(from, "y")};
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
            const Vec2 pixel{region.left + corner.x * region.size.width,
                             region.bottom + corner.y * region.size.height};
            const Vec2 local{(pixel.x - source.width / 2) * wide, (pixel.y - source.height / 2) * high};
            picture.points.push_back(local.rotated({}, angle) + place);
            picture.onPage.push_back(onPage(region, {pixel.x / source.width, 1 - pixel.y / source.height}));
        }
    }

    Vec2 onPage(const AtlasRegion& region, Vec2 fraction) const {
        return region.onPage(fraction, m_data.pages[region.page].size);
    }

    void readMesh(SkeletonPicture& picture, const json::Value& from, const AtlasRegion& region) {
        m_fractions[&picture] = numbers(member(from, "uvs"));
        placeOnPage(picture, m_fractions[&picture], region);
        for (const float corner : numbers(member(from, "triangles")))
            picture.triangles.push_back(static_cast<int>(corner));
        const std::vector<float> vertices = numbers(member(from, "vertices"));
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
            for (int bone = 0; bone < count && i + 3 < list.size(); ++bone, i += 4)
                picture.weights.push_back(
                    {static_cast<int>(list[i]), {list[i + 1], list[i + 2]}, list[i + 3]});
        }
    }

    // A file that is cut or wrong must not lead to places that don't exist.
    void dropBadMesh(SkeletonPicture& picture) const {
        const auto corners = static_cast<int>(picture.corners());
        const auto bones = static_cast<int>(m_data.bones.size());
        size_t weights = 0;
        for (const int count : picture.weightCounts)
            weights += static_cast<size_t>(std::max(count, 0));
        const bool good =
            picture.triangles.size() % 3 == 0 &&
            std::ranges::all_of(picture.triangles, [&](int c) { return c >= 0 && c < corners; }) &&
            std::ranges::all_of(picture.weights,
                                [&](const auto& w) { return w.bone >= 0 && w.bone < bones; }) &&
            (picture.weights.empty()
                 ? picture.points.size() == picture.corners()
                 : weights == picture.weights.size() && picture.weightCounts.size() == picture.corners());
        if (!good) picture = {};
    }

    void placeOnPage(SkeletonPicture& picture, const std::vector<float>& fractions,
                     const AtlasRegion& region) {
        for (size_t i = 0; i + 1 < fractions.size(); i += 2)
            picture.onPage.push_back(onPage(region, {fractions[i], fractions[i + 1]}));
    }

    // The same mesh with another picture.
    void copyMesh(const Linked& linked) {
        const int skin = std::max(indexOf(m_data.skins, linked.skin), 0);
        const SkeletonPicture* parent = m_data.picture(skin, linked.slot, nameIndex(linked.parent));
        if (!parent || parent == linked.picture) return;
        linked.picture->points = parent->points;
        linked.picture->weights = parent->weights;
        linked.picture->weightCounts = parent->weightCounts;
        linked.picture->triangles = parent->triangles;
        placeOnPage(*linked.picture, m_fractions[parent], *linked.region);
        dropBadMesh(*linked.picture);
    }

    // ---- animations

    void readAnimation(std::string_view name, const json::Value& from) {
        SkeletonData::Animation& animation = m_data.animations.emplace_back();
        animation.name = name;
        eachMember(member(from, "bones"), [&](std::string_view bone, const json::Value& timelines) {
            const int target = indexOf(m_data.bones, bone);
            eachMember(timelines, [&](std::string_view kind, const json::Value& keys) {
                if (target >= 0) readBoneTimeline(animation, target, kind, keys);
            });
        });
        eachMember(member(from, "slots"), [&](std::string_view slot, const json::Value& timelines) {
            const int target = indexOf(m_data.slots, slot);
            eachMember(timelines, [&](std::string_view kind, const json::Value& keys) {
                if (target >= 0) readSlotTimeline(animation, target, kind, keys);
            });
        });
        for (const char* generation : {"ffd", "deform", "attachments"})
            readShapes(animation, member(from, generation));
        for (const char* generation : {"drawOrder", "draworder"})
            readOrders(animation, member(from, generation));
        readEvents(animation, member(from, "events"));
        for (const Timeline& timeline : animation.timelines)
            animation.length = std::max(animation.length, timeline.keys.back().time);
    }

    static void lasts(SkeletonData::Animation& animation, float time) {
        animation.length = std::max(animation.length, time);
    }

    void readBoneTimeline(SkeletonData::Animation& animation, int bone, std::string_view kind,
                          const json::Value& keys) {
        struct Known {
            const char* name;
            Timeline::Kind kind;
            int channels, first;
            float otherwise;
        };
        using Kind = Timeline::Kind;
        static constexpr Known kKnown[] = {
            {"rotate", Kind::Rotate, 1, 0, 0},   {"translate", Kind::Move, 2, 0, 0},
            {"translatex", Kind::Move, 1, 0, 0}, {"translatey", Kind::Move, 1, 1, 0},
            {"scale", Kind::Scale, 2, 0, 1},     {"scalex", Kind::Scale, 1, 0, 1},
            {"scaley", Kind::Scale, 1, 1, 1},    {"shear", Kind::Shear, 2, 0, 0},
            {"shearx", Kind::Shear, 1, 0, 0},    {"sheary", Kind::Shear, 1, 1, 0},
        };
        const auto known = std::ranges::find(kKnown, kind, &Known::name);
        if (known == std::end(kKnown)) return;
        Timeline timeline{
            .kind = known->kind, .target = bone, .channels = known->channels, .first = known->first};
        eachElement(keys, [&](const json::Value& key) {
            if (known->channels == 2) {
                timeline.values.push_back(number(key, "x", known->otherwise));
                timeline.values.push_back(number(key, "y", known->otherwise));
            } else {
                timeline.values.push_back(number(key, "value", number(key, "angle", known->otherwise)));
            }
        });
        if (known->kind == Kind::Rotate && !m_literalAngles) takeShortWays(timeline.values);
        finish(animation, std::move(timeline), keys);
    }

    // Older files mean the nearest way from angle to angle, newer ones the literal one.
    static void takeShortWays(std::vector<float>& angles) {
        for (size_t i = 1; i < angles.size(); ++i)
            angles[i] = angles[i - 1] + std::remainder(angles[i] - angles[i - 1], 360.0f);
    }

    void readSlotTimeline(SkeletonData::Animation& animation, int slot, std::string_view kind,
                          const json::Value& keys) {
        if (kind == "attachment") {
            std::vector<SkeletonData::Switch<int>> switches;
            eachElement(keys, [&](const json::Value& key) {
                const std::string name = getText(key, "name");
                switches.push_back(
                    {number(key, "time"), name.empty() ? SkeletonData::kNothing : nameIndex(name)});
                lasts(animation, switches.back().time);
            });
            if (!switches.empty()) animation.pictures.emplace_back(slot, std::move(switches));
            return;
        }
        const bool opacity = kind == "alpha", tint = kind == "rgb" || kind == "rgb2";
        const bool light = kind == "twoColor" || kind == "rgba2" || kind == "rgb2";
        if (!opacity && !tint && !light && kind != "color" && kind != "rgba") return;
        Timeline timeline{.kind = Timeline::Kind::Colour,
                          .target = slot,
                          .channels = opacity ? 1
                                      : tint  ? 3
                                              : 4,
                          .first = opacity ? 3 : 0};
        eachElement(keys, [&](const json::Value& key) {
            const auto shown = colour(getText(key, light ? "light" : "color"));
            if (opacity)
                timeline.values.push_back(number(key, "value", 1));
            else
                timeline.values.insert(timeline.values.end(), shown.begin(),
                                       shown.begin() + timeline.channels);
        });
        finish(animation, std::move(timeline), keys);
    }

    // Skin, slot, mesh, and there the keys; the newest files put them one step deeper.
    void readShapes(SkeletonData::Animation& animation, const json::Value& skins) {
        eachMember(skins, [&](std::string_view skinName, const json::Value& slots) {
            const int skin = indexOf(m_data.skins, skinName);
            eachMember(slots, [&](std::string_view slotName, const json::Value& meshes) {
                const int slot = indexOf(m_data.slots, slotName);
                eachMember(meshes, [&](std::string_view meshName, const json::Value& from) {
                    const json::Value& keys = from.IsObject() ? member(from, "deform") : from;
                    const SkeletonPicture* mesh =
                        skin < 0 || slot < 0 ? nullptr : m_data.picture(skin, slot, nameIndex(meshName));
                    if (mesh) readShape(animation, slot, *mesh, keys);
                });
            });
        });
    }

    void readShape(SkeletonData::Animation& animation, int slot, const SkeletonPicture& mesh,
                   const json::Value& keys) {
        Timeline timeline{.kind = Timeline::Kind::Shape,
                          .target = slot,
                          .channels = static_cast<int>(mesh.places() * 2),
                          .mesh = &mesh};
        if (timeline.channels == 0) return;
        eachElement(keys, [&](const json::Value& key) {
            std::vector<float> moves(timeline.channels);
            const std::vector<float> given = numbers(member(key, "vertices"));
            const auto from = static_cast<size_t>(std::max(getInt(key, "offset"), 0));
            for (size_t i = 0; i < given.size() && from + i < moves.size(); ++i)
                moves[from + i] = given[i];
            timeline.values.insert(timeline.values.end(), moves.begin(), moves.end());
        });
        finish(animation, std::move(timeline), keys);
    }

    void finish(SkeletonData::Animation& animation, Timeline timeline, const json::Value& keys) {
        const size_t count = json::size(keys);
        for (size_t i = 0; i < count; ++i)
            timeline.keys.push_back({.time = number(json::element(keys, i), "time")});
        const auto earlier = [](const Timeline::Key& a, const Timeline::Key& b) { return a.time < b.time; };
        if (count == 0 || !std::ranges::is_sorted(timeline.keys, earlier)) return;
        for (size_t i = 0; i + 1 < count; ++i)
            readCurve(timeline, i, json::element(keys, i));
        animation.timelines.push_back(std::move(timeline));
    }

    // Four numbers give the shape of the curve from (0, 0) to (1, 1); the newest files give real times and
    // values for each channel instead.
    void readCurve(Timeline& timeline, size_t index, const json::Value& key) {
        const json::Value& curve = member(key, "curve");
        if (curve.IsNull()) return;
        if (curve.IsString()) {
            if (json::toText(curve) == "stepped") timeline.keys[index].curve = Timeline::kStepped;
            return;
        }
        std::vector<float> control = numbers(curve);
        if (curve.IsNumber())
            control = {number(key, "curve"), number(key, "c2"), number(key, "c3", 1), number(key, "c4", 1)};
        const auto channels = static_cast<size_t>(timeline.channels);
        const bool real = m_literalAngles && timeline.kind != Timeline::Kind::Shape;
        if (control.size() < (real ? channels * 4 : 4)) return;

        timeline.keys[index].curve = static_cast<int>(timeline.curves.size());
        if (real) {
            timeline.curves.insert(timeline.curves.end(), control.begin(), control.begin() + channels * 4);
            return;
        }
        const float time = timeline.keys[index].time, span = timeline.keys[index + 1].time - time;
        // In the newest files a shape's curve runs over real time, from 0 to 1.
        const float start = m_literalAngles ? 0 : time, width = m_literalAngles ? 1 : span;
        for (size_t i = 0; i < channels; ++i) {
            const float from = timeline.values[index * channels + i];
            const float rise = timeline.values[(index + 1) * channels + i] - from;
            for (size_t c = 0; c < 4; c += 2) {
                timeline.curves.push_back(start + control[c] * width);
                timeline.curves.push_back(from + control[c + 1] * rise);
            }
        }
    }

    // Slots named here move by an offset; all others keep their order and fill the gaps.
    void readOrders(SkeletonData::Animation& animation, const json::Value& keys) {
        const auto count = static_cast<int>(m_data.slots.size());
        eachElement(keys, [&](const json::Value& key) {
            std::vector<int> order(m_data.slots.size(), SkeletonData::kNothing);
            std::vector<bool> moved(m_data.slots.size());
            eachElement(member(key, "offsets"), [&](const json::Value& offset) {
                const int slot = indexOf(m_data.slots, getText(offset, "slot"));
                const int place = slot + getInt(offset, "offset");
                if (slot < 0 || place < 0 || place >= count || order[place] >= 0) return;
                order[place] = slot;
                moved[slot] = true;
            });
            int next = 0;
            for (int& place : order) {
                if (place >= 0) continue;
                while (moved[next])
                    ++next;
                place = next++;
            }
            animation.orders.push_back({number(key, "time"), std::move(order)});
            lasts(animation, animation.orders.back().time);
        });
    }

    void readEvents(SkeletonData::Animation& animation, const json::Value& keys) {
        eachElement(keys, [&](const json::Value& key) {
            const std::string name = getText(key, "name");
            const json::Value& usual = member(*m_events, name);
            animation.events.push_back({.time = number(key, "time"),
                                        .name = name,
                                        .text = getText(key, "string", getText(usual, "string")),
                                        .intValue = getInt(key, "int", getInt(usual, "int")),
                                        .floatValue = number(key, "float", number(usual, "float"))});
            lasts(animation, animation.events.back().time);
        });
        std::ranges::stable_sort(animation.events, {}, &SkeletonData::Event::time);
    }

    SkeletonData& m_data;
    const Atlas& m_atlas;
    const json::Value* m_events = nullptr;
    bool m_literalAngles = false; // the fourth generation
    std::vector<Linked> m_linked;
    std::map<const SkeletonPicture*, std::vector<float>> m_fractions; // of meshes
};

Size pixels(const Texture2D& texture) {
    return {static_cast<float>(texture.pixelWidth()), static_cast<float>(texture.pixelHeight())};
}

std::shared_ptr<const SkeletonData> readFiles(std::string_view jsonFile, std::string_view atlasFile) {
    auto data = std::make_shared<SkeletonData>();
    Atlas atlas = Atlas::read(atlasFile);
    for (Atlas::Page& page : atlas.pages)
        if (page.size.width <= 0 || page.size.height <= 0) page.size = pixels(*Textures::load(page.file));
    data->pages = atlas.pages;

    json::Document file;
    const std::string text = Files::readText(jsonFile), shown(jsonFile);
    if (text.empty() || !json::parse(text, file, jsonFile)) {
        logOnce(jsonFile, "skeleton missing or broken: %s", shown.c_str());
        return data;
    }
    Reader(*data, atlas).read(file);
    return data;
}

} // namespace

const SkeletonPicture* SkeletonData::picture(int skin, int slot, int name) const {
    for (const int tried : {skin, 0})
        for (const Skin::Entry& entry : skins[tried].entries)
            if (entry.slot == slot && entry.name == name) return entry.picture.get();
    return nullptr;
}

std::shared_ptr<const SkeletonData> SkeletonData::of(std::string_view jsonFile, std::string_view atlasFile) {
    using Pair = std::pair<std::string, std::string>;
    static std::map<Pair, std::shared_ptr<const SkeletonData>> known;
    auto& data = known[Pair(jsonFile, atlasFile)];
    if (!data) data = readFiles(jsonFile, atlasFile);
    return data;
}

} // namespace engine
