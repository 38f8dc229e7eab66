/*
 * Keeps the running scene and the one that waits to follow it, and moves and draws what is on
 * stage. A request from replace is only stored; changeScene picks it up, and enter takes the old
 * scene down before the new one comes in. Nodes with a global z are collected while the scene
 * draws and are drawn after it. Only the copied name has a lock, so everything else must stay on
 * one thread.
 */
#include "engine/stage.h"

#include <algorithm>
#include <mutex>

#include "base/log.h"
#include "base/walk_list.h"
#include "engine/action.h"
#include "engine/late_textures.h"
#include "engine/screen.h"
#include "engine/texture.h"

namespace engine {

namespace {

Ptr<Scene> s_scene, s_next;
Stage::UnusedTextures s_unused; // at the change to s_next
uint32_t s_frame = 1;
WalkList<Node*> s_movers[3]; // by Motion
std::vector<Node*> s_lifted; // in this frame

std::mutex s_nameLock;
std::string s_name;

// A scene may be named at any time; other threads read this copy.
void copyName() {
    const std::lock_guard lock(s_nameLock);
    const std::string_view name = s_scene ? std::string_view(s_scene->name()) : "";
    if (s_name != name) s_name = name;
}

} // namespace

Scene::Scene() {
    setContentSize(Screen::size());
}

Scene* Stage::scene() {
    return s_scene.get();
}

std::string Stage::sceneName() {
    const std::lock_guard lock(s_nameLock);
    return s_name;
}

void Stage::replace(Scene* next, UnusedTextures unused) {
    // A refused request leaves an earlier one waiting.
    if (!next || next == s_scene.get())
        return logLine("A change to %s was asked for", next ? "the scene that runs" : "no scene");
    s_next = next;
    s_unused = unused;
}

bool Stage::changing() {
    return bool(s_next);
}

void Stage::changeScene() {
    // Emptied before the scenes change, so a request made while they do is kept for the next call.
    const Ptr<Scene> next = std::exchange(s_next, nullptr);
    if (next) {
        LateTextures::takeAll(); // a scene shows with all its pictures
        enter(next, s_unused);
    }
    copyName();
}

void Stage::enter(const Ptr<Scene>& next, UnusedTextures unused) {
    // Keeps the old scene alive while it leaves.
    Ptr<Scene> old = s_scene;
    if (old) {
        old->leaveStage();
        old->cleanup();
    }
    s_scene = next;
    copyName();
    if (unused == UnusedTextures::Free) {
        // Must come before removeUnused, or the old scene could still hold its textures.
        old = nullptr;
        Textures::removeUnused();
    }
    if (next) next->enterStage();
}

void Stage::close() {
    s_next = nullptr;
    enter(nullptr, UnusedTextures::Keep);
}

uint32_t Stage::frame() {
    return s_frame;
}

void Stage::beginFrame() {
    ++s_frame;
}

void Stage::moveNodes(float dt) {
    // After a stall of 2 s, nodes move on by 0.05 s only.
    dt = std::min(dt, kLongestStep);
    ActionRunner::step(dt);
    for (const Motion motion : {Motion::Skeleton, Motion::Particles})
        s_movers[static_cast<size_t>(motion)].walk([&](Node* node) {
            // The node's own advance may drop its last owner.
            const Ptr<Node> alive(node);
            // A node that began its motion in this frame gets its first step in the next.
            if (node->awake() && node->m_motionSince != s_frame && node->m_awakeSince != s_frame)
                node->advance(dt);
        });
}

void Stage::draw(Renderer& renderer) {
    s_lifted.clear();
    if (s_scene) s_scene->drawTree(renderer);
    std::sort(s_lifted.begin(), s_lifted.end(), [](const Node* a, const Node* b) {
        // std::sort doesn't keep equal elements in order, so the place in the list decides between
        // equal z.
        return a->m_globalZ != b->m_globalZ ? a->m_globalZ < b->m_globalZ : a->m_drawnAs < b->m_drawnAs;
    });
    for (Node* node : s_lifted)
        node->draw(renderer, node->m_world);
}

void Stage::drawLater(Node* lifted) {
    lifted->m_drawnAs = s_lifted.size();
    s_lifted.push_back(lifted);
}

void Node::advance(float) {}

// A node is in one list at most: it leaves the old one before it joins the next.
void Node::moveAs(Motion motion) {
    if (m_motion == motion) return;
    if (m_motion != Motion::None) s_movers[static_cast<size_t>(m_motion)].remove(this);
    m_motion = motion;
    m_motionSince = Stage::frame();
    if (motion != Motion::None) s_movers[static_cast<size_t>(motion)].add(this);
}

} // namespace engine
