#pragma once

#include <memory>
#include <string_view>

#include "engine/testkit.h"
#include "engine/texture.h"
#include "gamedata/ConfigRecords.h"
#include "tests/rig/phone.h"

enum PopupLayerEnum : int;

namespace rig {

// A phone with the whole app on its screen, at 60 frames a second, undrawn. start() takes it through the real
// launch and leaves it on an empty scene, with the terms accepted:
//
//     start({.level = 30, .events = {"jigsaw"}});
//     toMap();
//     tap("jigsawButton");
//     runUntil([] { return shows("PopupLayerActJigsawMain"); });
class Game : public Phone {
public:
    Game() { m_frameSeconds = 1.0f / 60; }
    ~Game() override;

    // --- Before the start ---
    int frameWidth = 540, frameHeight = 960; // pixels
    int language = 0;                        // as if the player had chosen it; 0: the device's
    engine::Textures::Decoding decoding = engine::Textures::Decoding::WhenDrawn;

    // In place of start(): as a player finds the game, on the home scene, with nothing accepted or asked for.
    void startAsPlayer(Setup setup = {});

    // --- Scenes, by the real way. Each returns when the scene has just entered, and throws when it doesn't
    // ---
    void toHome();
    void toMap();
    void toLevel(int level, StageTypeEnum type = StageType_Normal);
    void toEmptyScene();
    void awaitScene(std::string_view name); // for a change that the game itself has begun

    // --- What is on the screen; paths as TestKit::find takes them ---
    engine::TestKit& kit() { return *m_kit; }
    static engine::Scene* scene() { return engine::Stage::scene(); }
    static engine::Node* find(std::string_view path) { return engine::TestKit::find(path); }
    static bool shows(std::string_view path);
    static bool says(std::string_view text); // a label that shows has just this text
    static std::string dump();
    static std::string screenName(const engine::Node& screen); // its class; of a help board, which one it is

    // --- Doing something; each lets `thenSeconds` pass ---
    void open(PopupLayerEnum popup, double thenSeconds = 1); // on the running scene
    void add(engine::Node* node, double thenSeconds = 1);
    void tap(std::string_view path, double thenSeconds = 1);     // throws when no such node shows
    void tapText(std::string_view text, double thenSeconds = 1); // likewise
    void back(double thenSeconds = 1);
    // Those that are there or come soon, by the back key. Answers who it was, the first one first.
    std::vector<std::string> closePopups();
    void switchAccount() override; // and confirms the login's notice, which takes a second and a half

    bool touchGetsThrough(); // on the empty scene: nothing is left that swallows

protected:
    void launch() override;
    void frame(float seconds) override;

private:
    void tapNode(const engine::Node* node, std::string_view what, double thenSeconds);

    std::unique_ptr<engine::TestKit> m_kit;
    bool m_asPlayer = false;
};

} // namespace rig
