// The animations of a skeleton: values over time, switches of pictures and order, events.

#include <algorithm>
#include <cmath>

#include "engine/skeleton_json.h"

namespace engine::skeleton_file {

namespace {

// Turns one entry of "animations" after the other into a SkeletonData::Animation. Names become
// indices into the lists of m_data, and what belongs to an unknown bone, slot or skin is passed
// over. The readers of timelines first put down the values, a fixed number for each key; finish()
// then adds times and curves and decides whether the timeline is kept. Switches of pictures,
// orders and events are stored directly and lengthen the animation through lasts().
class AnimationReader {
public:
    // Keeps references to both, so the file must outlive the reader. From generation 4 on, angles
    // and curves are read as real values.
    AnimationReader(SkeletonData& data, const json::Value& file)
        : m_data(data)
        , m_events(member(file, "events"))
        , m_literalAngles(generation(member(file, "skeleton")) >= 4) {}

    void read(std::string_view name, const json::Value& from) {
        // The reference holds because no other animation is added until read() returns.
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
        // The same data under the names that different files use; what is there is read.
        for (const char* generation : {"ffd", "deform", "attachments"})
            readShapes(animation, member(from, generation));
        for (const char* generation : {"drawOrder", "draworder"})
            readOrders(animation, member(from, generation));
        readEvents(animation, member(from, "events"));
        // back() is the latest key, and there is one, because finish() keeps only timelines that
        // are sorted and not empty.
        for (const Timeline& timeline : animation.timelines)
            animation.length = std::max(animation.length, timeline.keys.back().time);
    }

private:
    // The head of a file names the version of the tool that wrote it, each tool under a key of its own:
    // the one text that starts like "3.6".
    static int generation(const json::Value& head) {
        // Stays 3 when no entry looks like a version.
        int found = 3;
        eachMember(head, [&](std::string_view, const json::Value& entry) {
            const std::string text = json::toText(entry);
            const size_t digits = text.find_first_not_of("0123456789");
            // "4.1" has its first other sign at 1 and gives 4. A text that starts with a letter
            // has it at 0, and one of digits alone gives npos, which fails the second test before
            // text[digits] is read. Two digits at most keep stoi in range.
            if (entry.IsString() && digits > 0 && digits < 3 && text[digits] == '.') found = std::stoi(text);
        });
        return found;
    }

    // For what is not a timeline and so is not seen by the loop at the end of read().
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
        // Name, kind, values for each key, the component they start at, and what a key means that
        // leaves a value out. So "scaley" brings one value for component 1, and 1 when it is
        // missing, as a scale of 0 would make the bone vanish.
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
                // Files name a single value "value" or "angle"; the first goes before the second.
                timeline.values.push_back(number(key, "value", number(key, "angle", known->otherwise)));
            }
        });
        // Must come before finish(), which works out curves from these values.
        if (known->kind == Kind::Rotate && !m_literalAngles) takeShortWays(timeline.values);
        finish(animation, std::move(timeline), keys);
    }

    // Older files mean the nearest way from angle to angle, newer ones the literal one.
    static void takeShortWays(std::vector<float>& angles) {
        // After 10, an angle of 350 is 340 further or 20 back, and becomes -10. Each step starts
        // from the angle already changed: a following 340 is then taken as -20, not as 340.
        for (size_t i = 1; i < angles.size(); ++i)
            angles[i] = angles[i - 1] + std::remainder(angles[i] - angles[i - 1], 360.0f);
    }

    void readSlotTimeline(SkeletonData::Animation& animation, int slot, std::string_view kind,
                          const json::Value& keys) {
        if (kind == "attachment") {
            std::vector<SkeletonData::Switch<int>> switches;
            eachElement(keys, [&](const json::Value& key) {
                const std::string name = getText(key, "name");
                // A key without a name empties the slot: choosePictures() makes a null picture of
                // a name below 0.
                switches.push_back(
                    {number(key, "time"), name.empty() ? SkeletonData::kNothing : pictureName(m_data, name)});
                lasts(animation, switches.back().time);
            });
            if (!switches.empty()) animation.pictures.emplace_back(slot, std::move(switches));
            return;
        }
        // Opacity alone fills component 3 and "rgb" the first three, so the two can run side by
        // side in a slot. Kinds with two colours give only their "light" one; "rgb2" is both tint
        // and light, three values from that key.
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
                    // An object holds its keys under "deform"; otherwise the value is itself the
                    // list of keys.
                    const json::Value& keys = from.IsObject() ? member(from, "deform") : from;
                    // The timeline is tied to the mesh by its address, which Skeleton::apply()
                    // compares with the picture shown. The pictures in m_data must therefore stay
                    // where they are once this is read.
                    const SkeletonPicture* mesh =
                        skin < 0 || slot < 0 ? nullptr
                                             : m_data.picture(skin, slot, pictureName(m_data, meshName));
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
        // A picture without places has nothing to move.
        if (timeline.channels == 0) return;
        eachElement(keys, [&](const json::Value& key) {
            // A key lists only the stretch that moves; the rest stays 0. With 8 channels, offset 2
            // and three numbers, channels 2 to 4 are set. Numbers beyond the end are left out, and
            // a key without "vertices" is the mesh unmoved.
            std::vector<float> moves(timeline.channels);
            const std::vector<float> given = numbers(member(key, "vertices"));
            const auto from = static_cast<size_t>(std::max(getInt(key, "offset"), 0));
            for (size_t i = 0; i < given.size() && from + i < moves.size(); ++i)
                moves[from + i] = given[i];
            timeline.values.insert(timeline.values.end(), moves.begin(), moves.end());
        });
        finish(animation, std::move(timeline), keys);
    }

    // Expects the values of all keys to be in place already, since readCurve() looks at those of a
    // key and of the one after it.
    void finish(SkeletonData::Animation& animation, Timeline timeline, const json::Value& keys) {
        const size_t count = json::size(keys);
        for (size_t i = 0; i < count; ++i)
            timeline.keys.push_back({.time = number(json::element(keys, i), "time")});
        const auto earlier = [](const Timeline::Key& a, const Timeline::Key& b) { return a.time < b.time; };
        // A timeline without keys, or with times that run backwards, is dropped as a whole; equal
        // times are allowed.
        if (count == 0 || !std::ranges::is_sorted(timeline.keys, earlier)) return;
        // The last key has no curve, as none follows that it could lead to.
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
        // Here the four numbers are spread over the key itself, and the last two are 1 when
        // missing.
        if (curve.IsNumber())
            control = {number(key, "curve"), number(key, "c2"), number(key, "c3", 1), number(key, "c4", 1)};
        const auto channels = static_cast<size_t>(timeline.channels);
        // Shapes are left out because one curve serves all their channels, in any generation.
        const bool real = m_literalAngles && timeline.kind != Timeline::Kind::Shape;
        // Two channels with real values need eight numbers. With fewer, the key keeps the curve it
        // has by default.
        if (control.size() < (real ? channels * 4 : 4)) return;

        // Where this key's numbers begin in the common list, so it has to be taken before they are
        // added.
        timeline.keys[index].curve = static_cast<int>(timeline.curves.size());
        if (real) {
            timeline.curves.insert(timeline.curves.end(), control.begin(), control.begin() + channels * 4);
            return;
        }
        const float time = timeline.keys[index].time, span = timeline.keys[index + 1].time - time;
        // In the newest files a shape's curve runs over real time, from 0 to 1.
        const float start = m_literalAngles ? 0 : time, width = m_literalAngles ? 1 : span;
        // Writes the one shape out for each channel, four numbers apiece as in the real form, so
        // both are laid out alike. Between time 2 with value 10 and time 3 with value 30, the
        // control point (0.25, 0.5) becomes (2.25, 20).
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
            // kNothing marks a place that is still free.
            std::vector<int> order(m_data.slots.size(), SkeletonData::kNothing);
            std::vector<bool> moved(m_data.slots.size());
            eachElement(member(key, "offsets"), [&](const json::Value& offset) {
                const int slot = indexOf(m_data.slots, getText(offset, "slot"));
                // The offset is clamped so that a huge one can't overflow the sum; it still ends
                // up outside and is refused below.
                const int place = slot + std::clamp(getInt(offset, "offset"), -count, count);
                // Lets a slot move once and a place be taken once, so that the order holds each
                // slot exactly once.
                if (slot < 0 || place < 0 || place >= count || order[place] >= 0 || moved[slot]) return;
                order[place] = slot;
                moved[slot] = true;
            });
            // With slots 0 to 3 and slot 0 moved by 2, place 2 is taken and the others fill up to
            // 1, 2, 0, 3. There are as many gaps as unmoved slots, so next finds one for each. A
            // key without offsets gives the order of the setup.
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
            // The file's common entry for this event; its values stand in where the key has none
            // of its own.
            const json::Value& usual = member(m_events, name);
            animation.events.push_back({.time = number(key, "time"),
                                        .name = name,
                                        .text = getText(key, "string", getText(usual, "string")),
                                        .intValue = getInt(key, "int", getInt(usual, "int")),
                                        .floatValue = number(key, "float", number(usual, "float"))});
            lasts(animation, animation.events.back().time);
        });
        // Skeleton::play() notes events in the order of this list, so it must follow time. Those
        // of the same time keep the file's order.
        std::ranges::stable_sort(animation.events, {}, &SkeletonData::Event::time);
    }

    SkeletonData& m_data;
    const json::Value& m_events;
    const bool m_literalAngles; // the fourth generation
};

} // namespace

// To be called when bones, slots, skins and their pictures are in data, for the names are looked
// up there.
void readAnimations(const json::Value& file, SkeletonData& data) {
    AnimationReader reader(data, file);
    eachMember(member(file, "animations"),
               [&](std::string_view name, const json::Value& animation) { reader.read(name, animation); });
}

} // namespace engine::skeleton_file
