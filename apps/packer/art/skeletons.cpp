/*
 * Builds a skeleton's JSON, the pictures for its atlas and its previews from one block of lines.
 * The maker reads the block in two passes, bones and parts first, then skins and plays, so that an
 * animation can name a bone from further down. Each look that is read adds a picture to a shared
 * list, and bones keep their index in it. Skins and animations gather as text, and the finishing
 * step joins them with the bones and slots. Motions are read separately beforehand and are looked
 * up by name while the animations are written.
 */
#include "skeletons.h"

#include <algorithm>
#include <cmath>

#include "formats.h"

namespace art {

namespace {

constexpr char kFade[] = "alpha"; // the one timeline that belongs to a slot, not to a bone

// A line's words before its colon, and the recipe after it.
std::pair<Line, Words> atColon(const Line& line) {
    // Without a colon the search ends at the end of the words; the comparison then adds 0 instead
    // of 1, so the recipe comes out empty and nothing steps past the end.
    const auto colon = std::ranges::find(line.words, ":");
    return {{line.place, {line.words.begin(), colon}, line.time},
            {colon + (colon != line.words.end()), line.words.end()}};
}

// A motion as one animation uses it: MOTION[*TIMES][@FROM-TO]
struct Move {
    // Points into the caller's map, which has to outlive the move.
    const Motion* motion;
    int times;
    double from, to;
};

Move readMove(const std::string& word, double length, const Motions& motions) {
    const Words timed = split(word, '@'), repeated = split(timed[0], '*');
    Move move{&known(motions, repeated[0], "motion"), repeated.size() > 1 ? int(toNumber(repeated[1])) : 1, 0,
              length};
    if (timed.size() > 1) {
        const Words ends = split(timed[1], '-');
        move.from = toNumber(ends[0]);
        if (ends.size() > 1) move.to = toNumber(ends[1]);
    }
    // An animation of length 0 fails here too, since its default range from 0 to 0 is empty.
    if (move.times < 1 || move.from >= move.to || move.to > length)
        throw Error(word + " doesn't fit the animation");
    return move;
}

// Spreads the stops evenly over each round. From 0 to 2 with two rounds of the stops 0,10,0 the
// step is 2 / 2 / 2 = 0.5, with keys at 0, 0.5, 1 and then 1, 1.5, 2. The end of one round and the
// start of the next share a time, so stops whose ends differ jump there. Needs at least one stop.
std::string timeline(const Move& move, const std::vector<double>& stops) {
    const auto key = [](double time, double value, const std::string& curve = "") {
        return object(member("time", time) + member("value", value) + curve) + ",";
    };
    // A move that begins later gets a key at 0 as well, so that the bone already holds its first
    // stop while it waits.
    std::string keys = move.from > 0 ? key(0, stops.front()) : "";
    const double step = (move.to - move.from) / move.times / double(std::max<size_t>(stops.size() - 1, 1));
    for (int round = 0; round < move.times; ++round) {
        for (size_t i = 0; i < stops.size(); ++i) {
            const double time = move.from + step * double(size_t(round) * (stops.size() - 1) + i);
            std::string handles;
            // Two handles, each a time and a value, level with the stop on their own side, so the
            // value eases out of one stop and into the next. From 0 at time 0 to 10 at time 0.5
            // they are 0.175,0 and 0.325,10. The last stop of a round has nothing to lead to and
            // gets none.
            if (i + 1 < stops.size() && !move.motion->steady)
                for (const double number : {time + 0.35 * step, stops[i], time + 0.65 * step, stops[i + 1]})
                    handles += toText(number) + ",";
            keys += key(time, stops[i], handles.empty() ? "" : member("curve", array(handles)));
        }
    }
    return array(keys);
}

// The figure has a bone "body" with the main picture, and further bones with or without pictures.
class SkeletonMaker {
public:
    SkeletonMaker(const Block& block, const Vocabulary& vocabulary, const Motions& motions)
        : m_vocabulary(vocabulary)
        , m_motions(motions)
        , m_name(block.head.word(1))
        , m_size(block.head.word(3)) {
        // Reading word 3 above has already thrown if the head is too short, so word 2 exists here.
        if (m_name.find('.') != std::string::npos || block.head.words[2].find('.') != std::string::npos)
            throw Error("a skeleton and its atlas are named without their endings");
        m_bones.push_back({.name = "root"});
        m_bones.push_back({.name = "body", .parent = "root"});
        m_bones.back().looks = look("body", "body", block.head, m_size, block.head.from(4));
        // The look just made is the first picture of all, hence index 0.
        m_bones.back().region = 0;
        // A bone can hang only on one that is already in the list, so parents come before their
        // children and no circle can arise.
        for (const Line& line : block.body)
            if (line.words[0] == "bone" || line.words[0] == "part") at(line.place, [&] { addBone(line); });
        for (const Line& line : block.body)
            if (line.words[0] != "bone" && line.words[0] != "part")
                at(line.place, [&] { addSkinOrPlay(line); });
        // Waits until the bones are complete, and goes in front of the previews that the skins and
        // plays have added.
        m_files.previews.insert(m_files.previews.begin(), {m_name, block.head.place, atRest()});
    }

    // Moves the collected files out, so it can be called only once.
    SkeletonFiles finish() {
        std::string bones, slots, usual;
        // The turn changes its sign here for the same reason as the angles in readMotion.
        for (const Bone& bone : m_bones)
            bones += object(member("name", inQuotes(bone.name)) + member("parent", inQuotes(bone.parent)) +
                            member("x", bone.x) + member("y", bone.y) + member("rotation", -bone.turn)) +
                     ",";
        // The order of the slots is the order of drawing. A bone that only some animations show
        // gets no attachment here, so it stays hidden until one of them sets it.
        for (const Bone* bone : shownBones()) {
            const std::string name = inQuotes(bone->name);
            slots += object(member("name", name) + member("bone", name) +
                            (bone->only.empty() ? member("attachment", name) : "")) +
                     ",";
            usual += member(bone->name, object(bone->looks));
        }
        // From its fourth version on, the format takes angles literally and allows a timeline for each axis.
        m_files.json = object(member("skeleton", object(member("version", inQuotes("4.0")))) +
                              member("bones", array(bones)) + member("slots", array(slots)) +
                              member("skins", object(member("default", object(usual)) + m_skins)) +
                              member("animations", object(m_animations)));
        return std::move(m_files);
    }

private:
    struct Bone {
        std::string name{}, parent{};
        // Measured from the parent, not from the root.
        double x = 0, y = 0, turn = 0;
        std::string motion{}; // in every animation that names no other
        Words only{};         // the animations that show it; all when empty
        bool behind = false;
        std::string looks{}; // the members of its slot in the default skin
        // An index into the regions; -1 marks a bone without a picture, which gets no slot.
        int region = -1;     // of its usual picture
    };

    // The reference points into the list of bones and is no longer valid once another bone is
    // added; addBone therefore copies the name out at once.
    const Bone& bone(const std::string& name) const {
        const auto found = std::ranges::find(m_bones, name, &Bone::name);
        if (found == m_bones.end()) throw Error("unknown bone \"" + name + "\"");
        return *found;
    }

    // Bones keep their order within each half. With body, hat and a tail that is behind, the
    // result is tail, body, hat: the body is never behind, so such parts lie under it and the
    // others over it.
    std::vector<const Bone*> shownBones() const { // from the back
        std::vector<const Bone*> shown;
        for (const bool behind : {true, false})
            for (const Bone& each : m_bones)
                if (each.region >= 0 && each.behind == behind) shown.push_back(&each);
        return shown;
    }

    // Does two things: it adds the picture to the regions and returns the attachment that refers
    // to it by the same name. Callers count on the new picture being the last region.
    std::string look(const std::string& key, const std::string& region, const Line& line,
                     const std::string& size, const Words& recipe) {
        const Drawing drawing = m_vocabulary.drawing(size, recipe, line.time);
        m_files.regions.push_back({m_name + "/" + region, line.place, drawing});
        return member(key, object(member("path", inQuotes(m_files.regions.back().name)) +
                                  member("width", drawing.width) + member("height", drawing.height)));
    }

    // bone NAME X,Y [SETTINGS]        part NAME X,Y SIZE [SETTINGS] : RECIPE
    void addBone(const Line& whole) {
        const auto [line, recipe] = atColon(whole);
        const bool part = line.words[0] == "part";
        // A single number serves as both x and y.
        const std::vector<double> place = toNumbers(line.word(2));
        const Settings settings(line.from(part ? 4 : 3), {"on", "turn", "motion", "only", "behind"});
        // The parent is looked up among the bones read so far, and is the body unless the line
        // says otherwise.
        Bone made{line.words[1], bone(settings.get("on", "body")).name, place.front(),
                  place.back(),  toNumber(settings.get("turn", "0")),   settings.get("motion", "")};
        if (std::ranges::count(m_bones, made.name, &Bone::name))
            throw Error("there is a bone " + made.name + " already");
        if (settings.has("only")) made.only = split(settings.get("only", ""), ',');
        made.behind = settings.has("behind");
        if (part) {
            // Has to be taken before the look is made, because that adds the region which this
            // index means.
            made.region = int(m_files.regions.size());
            made.looks = look(made.name, made.name, line, line.word(3), recipe);
        }
        m_bones.push_back(std::move(made));
    }

    // skin NAMES [: RECIPE]        play NAMES MOTION SECONDS [BONE=MOTION...] [EVENT@SECONDS...] [: RECIPE]
    void addSkinOrPlay(const Line& whole) {
        const auto [line, recipe] = atColon(whole);
        const bool skin = line.words[0] == "skin";
        if (!skin && line.words[0] != "play") throw Error("a skeleton has: bone, part, skin, play");
        // Names the picture after the whole list, as in "play idle,walk", since all the names in
        // it share one picture.
        const std::string region = line.words[0] + " " + line.word(1);
        std::string other;
        if (!recipe.empty()) {
            // A skin's picture goes under the key "body" and so takes the place of the usual one.
            // A play's picture gets a key of its own beside it, which the animation then selects.
            other = look(skin ? "body" : region, region, line, m_size, recipe);
            m_files.previews.push_back(m_files.regions.back());
        }
        // Index 1 is the body, as the constructor sets up; the default skin has to hold every look
        // that an animation may select.
        if (!skin) m_bones[1].looks += other;
        for (const std::string& name : split(line.words[1], ',')) {
            if (skin)
                m_skins += member(name, object(member("body", object(other))));
            else
                m_animations += member(name, animation(name, line, recipe.empty() ? "body" : region));
        }
    }

    std::string animation(const std::string& name, const Line& line, const std::string& bodyLook) const {
        const double length = toNumber(line.word(3));
        // The body always moves, by the motion that follows the names; a later "body=..." word
        // replaces it.
        std::map<std::string, Move> moves{{"body", readMove(line.words[2], length, m_motions)}};
        std::string events;
        for (const std::string& word : line.from(4)) {
            if (const Words pair = split(word, '='); pair.size() == 2)
                moves[bone(pair[0]).name] = readMove(pair[1], length, m_motions);
            else
                events += event(word, length) + ",";
        }
        std::string bones, slots;
        // Goes from parents to children, so when a picture looks for a fade further up, the moves
        // of all the bones it hangs on are already entered.
        for (const Bone& each : m_bones) {
            // A motion named on the play line wins over the bone's own.
            if (!each.motion.empty() && !moves.contains(each.name))
                moves[each.name] = readMove(each.motion, length, m_motions);
            if (moves.contains(each.name))
                bones += member(each.name, object(boneTimelines(moves.at(each.name))));
            if (each.region < 0) continue;
            const bool shown = each.only.empty() || std::ranges::count(each.only, name);
            // Only the body changes its picture with the animation; any other bone that is shown
            // uses the one under its own name.
            const std::string picture = member("name", inQuotes(!shown                ? ""
                                                                : each.name == "body" ? bodyLook
                                                                                      : each.name));
            // The second key makes the animation last, whatever moves in it.
            const std::string keys =
                object(member("time", 0) + picture) + "," + object(member("time", length) + picture) + ",";
            slots += member(each.name, object(member("attachment", array(keys)) + fading(each, moves)));
        }
        return object(member("bones", object(bones)) + member("slots", object(slots)) +
                      member("events", array(events)));
    }

    static std::string event(const std::string& word, double length) {
        const Words pair = split(word, '@');
        if (pair.size() != 2) throw Error("\"" + word + "\" is neither BONE=MOTION nor EVENT@SECONDS");
        const double time = toNumber(pair[1]);
        if (time < 0 || time > length)
            throw Error("the event " + pair[0] + " comes after the animation's end");
        return object(member("name", inQuotes(pair[0])) + member("time", time));
    }

    static std::string boneTimelines(const Move& move) {
        std::string timelines;
        // The fade is left out because it has to stand among the slot's timelines, where fading()
        // puts it.
        for (const auto& [kind, stops] : move.motion->stops)
            if (kind != kFade) timelines += member(kind, timeline(move, stops));
        return timelines;
    }

    // A picture fades with its own bone, or else with the nearest one that it hangs on.
    std::string fading(const Bone& from, const std::map<std::string, Move>& moves) const {
        // A bone that moves without a fade doesn't end the search; it goes on up to the root,
        // which has no parent. The first fade found is used alone, not multiplied with those above
        // it.
        const auto move = moves.find(from.name);
        if (move != moves.end() && move->second.motion->stops.contains(kFade))
            return member(kFade, timeline(move->second, move->second.motion->stops.at(kFade)));
        return from.parent.empty() ? "" : fading(bone(from.parent), moves);
    }

    // The figure's box is centred on the root, so a part off to one side widens it on both: at x =
    // 30 with a width of 20 it needs 2 * 30 + 20 = 80.
    Drawing atRest() const {
        Drawing all;
        for (const Bone* shown : shownBones()) {
            const Drawing& part = m_files.regions[size_t(shown->region)].drawing;
            double x = 0, y = 0;
            // Adds up the offsets to the root; the turns of the bones in between play no part.
            for (const Bone* up = shown; !up->parent.empty(); up = &bone(up->parent)) {
                x += up->x;
                y += up->y;
            }
            all.width = std::max(all.width, 2 * std::abs(x) + part.width);
            all.height = std::max(all.height, 2 * std::abs(y) + part.height);
            Layer& layer = all.layer.layers.emplace_back(part.layer);
            layer.numbers = {
                {"box", {x, y, part.width, part.height}}, {"at", {0.5}}, {"turn", {shown->turn}}};
        }
        return all;
    }

    const Vocabulary& m_vocabulary;
    const Motions& m_motions;
    const std::string m_name, m_size;
    // Root first, body second, and every parent before its children.
    std::vector<Bone> m_bones;
    std::string m_skins, m_animations;
    SkeletonFiles m_files;
};

} // namespace

Motion readMotion(const Line& line) {
    // "scale" stands for both axes. The single axes come after it and overwrite its entry, so
    // "scale=1,1.2 wide=1" keeps the width and stretches only the height.
    static const std::vector<std::pair<std::string, std::string>> timelines = {
        {"scale", "scalex"}, {"scale", "scaley"}, {"wide", "scalex"}, {"high", "scaley"},
        {"x", "translatex"}, {"y", "translatey"}, {"turn", "rotate"}, {"fade", kFade}};
    const Settings settings(line.from(2), {"scale", "wide", "high", "x", "y", "turn", "fade", "steady"});
    Motion motion{{}, settings.has("steady")};
    for (const auto& [key, kind] : timelines)
        if (settings.has(key)) motion.stops[kind] = toNumbers(settings.get(key, ""));
    // Without this check the lookup would create a rotation with no stops, and timeline() needs at
    // least one.
    if (settings.has("turn")) // bones turn the other way than nodes
        for (double& angle : motion.stops["rotate"])
            angle = -angle;
    return motion;
}

SkeletonFiles makeSkeleton(const Block& block, const Vocabulary& vocabulary, const Motions& motions) {
    return SkeletonMaker(block, vocabulary, motions).finish();
}

} // namespace art
