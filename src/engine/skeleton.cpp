/*
 * Plays the animations of a skeleton file on its bones and slots and draws the result. advance()
 * lets time pass in play(), which collects notices; pose() then builds the whole pose anew from
 * the setup values, and report() calls the listeners last. So a pose depends on the present time
 * alone, not on the poses before it. m_bones and m_slots run parallel to the lists in the shared
 * m_data, and one index serves both.
 */
#include "engine/skeleton.h"

#include <algorithm>

#include "base/missing.h"
#include "engine/skeleton_data.h"
#include "engine/skeleton_pose.h"
#include "engine/texture.h"

namespace engine {

// An event or an end that is still to be told.
struct Skeleton::Notice {
    // Points into the events of m_data, so it holds only as long as that data does.
    const SkeletonData::Event* event = nullptr; // null: the end of an animation
    int animation = 0;
};

// Both stand here because Slot and Notice are incomplete types in the header, and vectors of them
// can be built and destroyed only where they are known.
Skeleton::Skeleton() = default;
Skeleton::~Skeleton() = default;

bool Skeleton::init(std::string_view jsonFile, std::string_view atlasFile, float scale) {
    m_data = SkeletonData::of(jsonFile, atlasFile);
    // In the order of the file's pages, since a picture names its page by index.
    for (const Atlas::Page& page : m_data->pages)
        m_pages.push_back(Textures::load(page.file));
    m_fileScale = scale;
    m_bones.resize(m_data->bones.size());
    m_slots.resize(m_data->slots.size());
    setSetupPose();
    return true;
}

// A clean-up ended the last stay on stage; a skeleton can be used again.
void Skeleton::onEnter() {
    moveAs(Motion::Skeleton);
    Node::onEnter();
}

void Skeleton::cleanup() {
    // This also ends the loop in report() if a listener brought the clean-up about.
    m_notices.clear();
    Node::cleanup();
}

// ---- animations

int Skeleton::find(std::string_view animation) const {
    const int found = m_data ? indexOf(m_data->animations, animation) : SkeletonData::kNothing;
    if (found < 0) reportMissing("animation", animation);
    return found;
}

double Skeleton::length(const Playing& playing) const {
    return m_data->animations[playing.animation].length;
}

bool Skeleton::setAnimation(std::string_view name, bool loop) {
    const int animation = find(name);
    if (animation < 0) return false;
    // Tells the end of the one that is cut off, unless it was told when it played out. Those that
    // wait in the queue have not begun, so they go without a notice.
    if (!m_playing.empty()) end(m_playing.front());
    m_playing.assign(1, {.animation = animation, .loop = loop});
    return true;
}

bool Skeleton::queueAnimation(std::string_view name, bool loop) {
    const int animation = find(name);
    if (animation < 0) return false;
    // One that has played out stays in the list and holds its last pose. Its end is already noted,
    // so it can make way and the new one is present at once.
    if (m_playing.size() == 1 && m_playing.front().over) m_playing.clear();
    m_playing.push_back({.animation = animation, .loop = loop});
    return true;
}

float Skeleton::animationLength(std::string_view name) const {
    const int found = m_data ? indexOf(m_data->animations, name) : SkeletonData::kNothing;
    return found < 0 ? 0 : m_data->animations[found].length;
}

std::string_view Skeleton::animation() const {
    return m_playing.empty() ? std::string_view() : m_data->animations[m_playing.front().animation].name;
}

void Skeleton::advance(float dt) {
    constexpr double kShortestRound = 0.001; // seconds; a shorter loop is a pose
    double left = std::max(dt * m_timeScale, 0.0f);
    while (!m_playing.empty()) {
        Playing& now = m_playing.front();
        const double before = now.time;
        play(now, left);
        left -= now.time - before;
        if (now.time < length(now)) break;
        // A loop that has a successor ends here too, after its present round. Erasing shifts the
        // list, so the reference is taken afresh at the top.
        if (m_playing.size() > 1) {
            end(now);
            m_playing.erase(m_playing.begin());
        } else if (!now.loop) {
            end(now);
            // Not erased: pose() goes on showing its last moment.
            break;
        } else if (left <= 0 || length(now) < kShortestRound) {
            // Until then the end of the round is shown. A loop of length 0 would use up no time,
            // and this while would not finish.
            break; // the next round begins when time goes on
        } else {
            now.time = 0;
            // Makes the events at 0 due again in each round.
            now.fresh = true;
        }
    }
    pose();
    // Comes after pose(), so that listeners find the bones where this step put them.
    report();
}

// Lets time pass up to the end of the round, and notes the events on the way.
void Skeleton::play(Playing& playing, double seconds) {
    constexpr double kTolerance = 0.0001; // less than this is left, and the round is over
    const double whole = length(playing);
    double until = std::min(playing.time + seconds, whole);
    if (whole - until < kTolerance) until = whole;
    // The span is open at its start and closed at its end, so that steps which follow each other
    // tell an event once: from 0.4 to 0.6, one at 0.6 is told now and not by the next step. An
    // event at 0 would fall out of this, hence fresh.
    for (const SkeletonData::Event& event : m_data->animations[playing.animation].events) {
        const bool due = event.time > playing.time || (playing.fresh && event.time <= 0);
        if (due && event.time <= until) m_notices.push_back({&event, playing.animation});
    }
    playing.fresh = false;
    playing.time = until;
}

void Skeleton::end(Playing& playing) {
    if (playing.over) return;
    playing.over = true;
    m_notices.push_back({nullptr, playing.animation});
}

void Skeleton::onEnd(std::function<void(std::string_view animation)> call) {
    // Only ends are dropped; events that wait are still told.
    std::erase_if(m_notices, [](const Notice& notice) { return !notice.event; });
    m_onEnd = std::move(call);
}

// The listeners may start animations, which tells more, or remove the node, which ends the telling.
void Skeleton::report() {
    // A listener may let go of the last other reference, and the loop still needs the members.
    const Ptr<Node> alive(this);
    while (!m_notices.empty()) {
        const Notice notice = m_notices.front();
        // Taken out before the call, since the listener may add to the list or empty it.
        m_notices.erase(m_notices.begin());
        if (notice.event) {
            // A copy, as the listener may set another in its place while it runs.
            const auto call = m_onEvent;
            const SkeletonData::Event& event = *notice.event;
            if (call) call({event.name, event.intValue, event.floatValue, event.text});
        } else {
            const auto call = m_onEnd;
            if (call) call(m_data->animations[notice.animation].name);
        }
    }
}

// ---- pose

void Skeleton::setSetupPose() {
    // While an animation is in the list, the next advance() poses over this.
    if (!m_data) return;
    setUp();
    choosePictures();
    placeBones();
}

bool Skeleton::setSkin(std::string_view name) {
    const int skin = m_data ? indexOf(m_data->skins, name) : SkeletonData::kNothing;
    if (skin < 0) {
        reportMissing("skin", name);
        return false;
    }
    m_skin = skin;
    // The slots keep their picture names, which may stand for other pictures in the new skin.
    choosePictures();
    return true;
}

void Skeleton::setUp() {
    for (size_t i = 0; i < m_bones.size(); ++i) {
        const SkeletonData::BoneSetup& setup = m_data->bones[i];
        m_bones[i] = {.scaleX = setup.scaleX,
                      .scaleY = setup.scaleY,
                      .rotation = setup.rotation,
                      .shearX = setup.shearX,
                      .shearY = setup.shearY,
                      .place = {setup.x, setup.y}};
    }
    for (size_t i = 0; i < m_slots.size(); ++i)
        m_slots[i].setUp(m_data->slots[i]);
    m_order.resize(m_slots.size());
    for (size_t i = 0; i < m_order.size(); ++i)
        m_order[i] = static_cast<int>(i);
}

// The order matters: switches set the names, choosePictures() turns them into pictures, and shape
// timelines then compare these with their mesh. Bones are placed last, from their finished values.
// Where latest() gives null, the setup value stays.
void Skeleton::pose() {
    if (m_playing.empty()) return;
    setUp();
    const Playing& now = m_playing.front();
    const SkeletonData::Animation& animation = m_data->animations[now.animation];
    const auto time = static_cast<float>(now.time);
    for (const auto& [slot, switches] : animation.pictures)
        if (const int* name = latest(switches, time)) m_slots[slot].name = *name;
    if (const std::vector<int>* order = latest(animation.orders, time)) m_order = *order;
    choosePictures();
    for (const Timeline& timeline : animation.timelines)
        apply(timeline, time);
    placeBones();
}

void Skeleton::apply(const Timeline& timeline, float time) {
    if (timeline.kind == Timeline::Kind::Shape) {
        Slot& slot = m_slots[timeline.target];
        // The moves are counted for one mesh and would not match the corners of another picture.
        if (slot.picture != timeline.mesh) return;
        slot.moves.resize(timeline.channels);
        // Without moves, corners() takes the places as the file has them.
        if (!timeline.at(time, slot.moves.data())) slot.moves.clear();
        return;
    }
    float values[4];
    if (!timeline.at(time, values)) return;
    // A timeline for opacity alone has first 3 and one channel, and so leaves the other three
    // values as they are.
    if (timeline.kind == Timeline::Kind::Colour)
        std::copy_n(values, timeline.channels, m_slots[timeline.target].colour.begin() + timeline.first);
    else
        moveBone(m_bones[timeline.target], timeline, values);
}

void Skeleton::choosePictures() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        Slot& slot = m_slots[i];
        slot.picture = slot.name < 0 ? nullptr : m_data->picture(m_skin, static_cast<int>(i), slot.name);
    }
}

// One pass is enough only because a parent stands before its children in the list; otherwise a
// child would take its parent's place from the last pose. The file's scale enters at the root and
// is handed down.
void Skeleton::placeBones() {
    const Affine root{m_fileScale, 0, 0, m_fileScale, 0, 0};
    for (size_t i = 0; i < m_bones.size(); ++i) {
        const SkeletonData::BoneSetup& setup = m_data->bones[i];
        Bone& bone = m_bones[i];
        bone.world =
            placed(bone, setup.parent < 0 ? root : m_bones[setup.parent].world, setup.inherit, m_fileScale);
        bone.x = bone.world.tx;
        bone.y = bone.world.ty;
    }
}

const Bone* Skeleton::bone(std::string_view name) const {
    const int found = m_data ? indexOf(m_data->bones, name) : SkeletonData::kNothing;
    if (found >= 0) return &m_bones[found];
    reportMissing("bone", name);
    return nullptr;
}

// ---- picture

const std::vector<Vec2>& Skeleton::corners(const Slot& slot) const {
    static std::vector<Vec2> places; // keeps its memory for the next one
    const SkeletonPicture& picture = *slot.picture;
    places.clear();
    const auto moved = [&slot](size_t i) {
        return slot.moves.empty() ? Vec2{} : Vec2{slot.moves[i * 2], slot.moves[i * 2 + 1]};
    };
    // The index comes from the address, so the slot must be an element of m_slots and not a copy.
    const Affine& own = m_bones[m_data->slots[&slot - m_slots.data()].bone].world;
    for (size_t i = 0; i < picture.points.size(); ++i)
        places.push_back(own.apply(picture.points[i] + moved(i)));
    size_t next = 0;
    for (const int count : picture.weightCounts) {
        Vec2 place;
        for (int i = 0; i < count; ++i, ++next) {
            const SkeletonPicture::Weight& weight = picture.weights[next];
            place += m_bones[weight.bone].world.apply(weight.place + moved(next)) * weight.share;
        }
        places.push_back(place);
    }
    return places;
}

Rect Skeleton::box() const {
    Rect around;
    bool any = false;
    for (const Slot& slot : m_slots) {
        if (!slot.picture || slot.colour[3] <= 0) continue;
        for (const Vec2 corner : corners(slot)) {
            const Rect point(toParent().apply(corner), {});
            // The first corner replaces the empty rectangle, which would otherwise draw the origin
            // into the box.
            around = any ? around.united(point) : point;
            any = true;
        }
    }
    return any ? around : Rect(position(), {});
}

void Skeleton::draw(Renderer& renderer, const Affine& world) {
    static std::vector<Quad> quads; // keeps its memory for the next one
    quads.clear();
    Paint paint;
    for (const int index : m_order) {
        const Slot& slot = m_slots[index];
        if (!slot.picture || slot.picture->corners() == 0) continue;
        Texture2D* page = m_pages[slot.picture->page].get();
        const Blend blend = m_data->slots[index].blend;
        // Quads are gathered while page and blend stay the same. They are not sorted, since
        // m_order decides what covers what. The first slot hands over an empty list.
        if (page != paint.texture || blend != paint.blend) {
            renderer.quads(paint, quads.data(), quads.size(), world);
            quads.clear();
            paint = {.texture = page, .blend = blend};
        }
        addQuads(*slot.picture, corners(slot), slot.shown(shownColor()), quads);
    }
    // The last group has no successor that would hand it over.
    renderer.quads(paint, quads.data(), quads.size(), world);
}

} // namespace engine
