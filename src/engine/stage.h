#pragma once

#include <string>

#include "engine/node.h"

namespace engine {

// The root of what is shown. It has the size of the design.
class Scene : public Node {
public:
    Scene();
};

// The scene that runs, and the steps of a frame that belong to what is on it. The app calls them.
class Stage {
public:
    static Scene* scene(); // null before the first one
    // The change waits for the end of the frame's updates; of two requests in a frame the last wins.
    // Free: textures that nobody holds leave memory when the old scene is gone, before the new one enters.
    enum class UnusedTextures { Keep, Free };
    static void replace(Scene* next, UnusedTextures unused = UnusedTextures::Keep);
    static bool changing();         // a change has been asked for: the scene that runs is going
    static std::string sceneName(); // from any thread; "" without a scene

    static constexpr float kLongestStep = 0.05f; // what lives on nodes gets no longer dt

    static uint32_t frame(); // number of the frame that runs
    static void beginFrame();
    static void moveNodes(float dt); // actions, skeletons, particles
    static void changeScene();
    static void draw(Renderer& renderer);
    static void drawLater(Node* lifted); // own pictures with a global z, after the scene
    static void close();                 // the last scene leaves

private:
    static void enter(const Ptr<Scene>& next, UnusedTextures unused);
};

} // namespace engine
