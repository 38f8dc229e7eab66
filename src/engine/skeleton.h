#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/renderer.h"

namespace engine {

class Texture2D;
struct SkeletonData;
struct Timeline;

// A bone as it stands in the present pose.
struct Bone {
    float x = 0, y = 0;           // in the skeleton's own space, before the node's scale
    float scaleX = 1, scaleY = 1; // its own
    float rotation = 0;           // its own, in degrees, counter-clockwise as in the file
    float shearX = 0, shearY = 0;
    Vec2 place;   // its own, from its parent
    Affine world; // from the bone's space to the skeleton's
};

struct SkeletonEvent {
    std::string_view name;
    int intValue = 0;
    float floatValue = 0;
    std::string_view text;
};

// A figure of bones and pictures that plays the animations of its file, one after the other. It goes on
// while it is hidden; only pause() stops it. Files are read once for all.
class Skeleton : public Node {
public:
    Skeleton();
    ~Skeleton() override;
    bool init() override { return true; } // an empty one
    bool init(std::string_view jsonFile, std::string_view atlasFile, float scale = 1);

    void setSetupPose(); // bones and pictures
    bool setSkin(std::string_view name);

    // An unknown name changes nothing, and says so in the log and in the answer.
    bool setAnimation(std::string_view name, bool loop);   // now; what was queued is dropped
    bool queueAnimation(std::string_view name, bool loop); // when the present one, or its round, is over
    void advance(float dt) override;                       // 0 puts the pose right at once
    void setTimeScale(float factor) { m_timeScale = factor; }
    std::string_view animation() const;                 // the one that plays or played last; "" without
    float animationLength(std::string_view name) const; // seconds; 0 when unknown

    const Bone* bone(std::string_view name) const; // null when unknown; valid as long as the skeleton
    Rect box() const override;                     // around what can be seen, in the parent's space

    // Called after the advance in which they fell due, in order of time; they may do anything. An
    // animation ends once: when it has played out or when another takes its place. A listener hears no end
    // that came before it was set.
    void onEvent(std::function<void(const SkeletonEvent&)> call) { m_onEvent = std::move(call); }
    void onEnd(std::function<void(std::string_view animation)> call);

    void onEnter() override;
    void cleanup() override;
    void draw(Renderer& renderer, const Affine& world) override;

private:
    struct Slot;
    struct Playing { // an animation in time
        int animation = 0;
        bool loop = false;
        double time = 0;   // in this round
        bool fresh = true; // its events at 0 are still due
        bool over = false; // has played out
    };
    struct Notice;

    int find(std::string_view animation) const;
    double length(const Playing& playing) const;
    void play(Playing& playing, double seconds);
    void end(Playing& playing);
    void pose();
    void setUp();
    void choosePictures();
    void placeBones();
    void apply(const Timeline& timeline, float time);
    const std::vector<Vec2>& corners(const Slot& slot) const; // valid until the next call
    void report();

    std::shared_ptr<const SkeletonData> m_data;
    std::vector<Ptr<Texture2D>> m_pages;
    float m_fileScale = 1, m_timeScale = 1;
    std::vector<Bone> m_bones;
    std::vector<Slot> m_slots;
    std::vector<int> m_order;       // of the slots, from the bottom
    std::vector<Playing> m_playing; // the present one, then those that wait
    std::vector<Notice> m_notices;
    int m_skin = 0;
    std::function<void(const SkeletonEvent&)> m_onEvent;
    std::function<void(std::string_view)> m_onEnd;
};

} // namespace engine
