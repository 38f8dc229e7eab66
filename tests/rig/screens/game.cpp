/*
 * Runs the game with its scenes and pop-ups on the simulated phone. launch() and frame() replace
 * those of Phone, so the time that run() passes also drives the app and its screen. By default the
 * launch ends in a plain scene to which tests add what they need; started as a player, it goes on
 * to the home scene. Taps and waits for a scene throw with a dump of the screen when their target
 * isn't there.
 */
#include "tests/rig/screens/game.h"

#include <stdexcept>
#include <thread>

#include "app/GameApplication.h"
#include "app/Navigation.h"
#include "app/SceneFactory.h"
#include "base/clock.h"
#include "base/frame.h"
#include "base/settings.h"
#include "engine/audio.h"
#include "engine/late_textures.h"
#include "engine/layer.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SceneFlags.h"
#include "ui/nodes/LayerOrderCtrl.h"
#include "ui/popup/PopupLayerManager.h"

using namespace engine;

namespace rig {

namespace {

constexpr char kEmptyScene[] = "EmptyScene";
constexpr int kPopupZ = 4, kMostPresses = 30;
int s_frames = 0;

Scene* emptyScene() {
    auto* scene = make<Scene>();
    scene->setName(kEmptyScene);
    LayerOrderCtrl::hearKeysOn(scene);
    scene->add(make<ColorLayer>(Color4B{90, 150, 200, 255}), -1);
    return scene;
}

// The one on top of those that hear the back key.
Node* frontScreen() {
    Node* front = nullptr;
    // The nodes come from back to front, so the last match is the one on top. Without a match the
    // result is null.
    Stage::scene()->inDrawingOrder([&](Node& node) {
        if (dynamic_cast<LayerOrderBase*>(&node) && node.visibleInTree()) front = &node;
    });
    return front;
}

} // namespace

Game::~Game() {
    m_kit.reset();
}

// m_asPlayer has to be set before start(), which calls launch(), where it is read. The login is
// left to the test.
void Game::startAsPlayer(Setup setup) {
    m_asPlayer = true;
    setup.loggedIn = false;
    start(setup);
}

void Game::launch() {
    Audio::rehearse();
    Textures::setDecoding(decoding);
    if (language != 0) Settings::setInt("SelectLanguageKey", language);
    if (!m_asPlayer) Settings::setBool("PopupLayerLicenseNew_LicenseDisplay", true);

    m_kit = std::make_unique<TestKit>(frameWidth, frameHeight, std::make_unique<GameApplication>(),
                                      Clock::nowMs());
    Common::SceneFactory& factory = *Common::SceneFactory::GetInstance();
    // Whatever scene the start asks for, it gets the empty one. The game's own factory is set
    // below, once that scene is up.
    if (!m_asPlayer) factory.SetCustomFactory([](const std::string&) { return emptyScene(); });

    // The sounds are read in real time, so the simulated one waits for them.
    while (!DataCommon.asyncLoadDone) {
        std::this_thread::yield();
        runPosts();
    }
    awaitScene(m_asPlayer ? "HomeScene" : kEmptyScene);
    factory.SetCustomFactory(mySceneFactory);
    G_HadEnterGame = true;
}

// Simulated time runs ahead of the threads that decode, so now and then a frame waits for them.
void Game::frame(float seconds) {
    constexpr int kLongestDecoding = 10; // frames
    m_kit->app().frame(seconds);
    // This happens in every tenth frame, and only with the usual decoding.
    if (decoding == Textures::Decoding::Usual && ++s_frames % kLongestDecoding == 0) LateTextures::takeAll();
}

// --- Scenes ---

void Game::awaitScene(std::string_view name) {
    if (!runUntil([name] { return Stage::sceneName() == name; }, 20))
        throw std::runtime_error("The scene " + std::string(name) + " doesn't come. On the screen:\n" +
                                 dump());
}

void Game::toHome() {
    changeScene(GoToHomeScene());
    run(0);
    awaitScene("HomeScene");
}

void Game::toMap() {
    changeScene(GoToMapScene());
    run(0);
    awaitScene("StageScene");
}

void Game::toLevel(int level, StageTypeEnum type) {
    playedLevel.levelID = level;
    playedLevel.stageType = type;
    changeScene(GoToGameScene());
    // One frame, in which the change can begin. Without it awaitScene() could be content at once
    // with the old scene, which has the same name when one level follows another.
    run(0);
    awaitScene("GameScene");
}

void Game::toEmptyScene() {
    Stage::replace(emptyScene());
    run(0);
}

// --- The screen ---

bool Game::shows(std::string_view path) {
    const Node* node = find(path);
    return node && node->visibleInTree();
}

bool Game::says(std::string_view text) {
    const Node* label = TestKit::findText(text);
    return label && label->visibleInTree();
}

std::string Game::dump() {
    return TestKit::dump(*scene());
}

std::string Game::screenName(const Node& screen) {
    const std::string kind = TestKit::kindOf(screen);
    // Screens of the kind HelpBoard are told apart by their own names.
    return kind == "HelpBoard" ? screen.name() : kind;
}

void Game::open(PopupLayerEnum popup, double thenSeconds) {
    PopupLayerManager::getInstance()->show(popup, scene(), kPopupZ);
    run(thenSeconds);
}

void Game::add(Node* node, double thenSeconds) {
    scene()->add(node, kPopupZ);
    run(thenSeconds);
}

void Game::tapNode(const Node* node, std::string_view what, double thenSeconds) {
    if (!m_kit->tap(node))
        throw std::runtime_error("Nothing to tap at \"" + std::string(what) + "\". On the screen:\n" +
                                 dump());
    run(thenSeconds);
}

void Game::tap(std::string_view path, double thenSeconds) {
    tapNode(find(path), path, thenSeconds);
}

void Game::tapText(std::string_view text, double thenSeconds) {
    tapNode(TestKit::findText(text), text, thenSeconds);
}

void Game::back(double thenSeconds) {
    m_kit->key(Key::Back);
    run(thenSeconds);
}

std::vector<std::string> Game::closePopups() {
    constexpr double kUntilTheNextOne = 1.5;
    std::vector<std::string> closed;
    run(kUntilTheNextOne);
    for (int presses = 0; DataCommon.modalLayers > 0; ++presses) {
        if (presses == kMostPresses) throw std::runtime_error("The back key closes nothing:\n" + dump());
        // The weak pointer goes empty when the press closes the pop-up, so the name is read before
        // that. A press that closes nothing adds no name, and if a modal layer is left after 30
        // presses, this throws.
        const ui::Weak<Node> popup = frontScreen();
        const std::string name = popup ? screenName(*popup) : "";
        back(kUntilTheNextOne);
        if (!popup && !name.empty()) closed.push_back(name);
    }
    return closed;
}

void Game::switchAccount() {
    Phone::switchAccount();
    run(0.5);
    tap("SocialLoginLayer/confirmBtn");
}

// Puts a node at -2, beneath the background of the empty scene at -1, and taps the middle of the
// screen: true means that no layer above kept the touch. The listener refers to a local variable,
// so the node must leave before the return.
bool Game::touchGetsThrough() {
    bool touched = false;
    const Ptr<Node> floor = make<Node>();
    scene()->add(floor.get(), -2);
    listenForTouches(floor.get(), false, [&](Touch*, Event*) { return touched = true; });
    m_kit->tap(Vec2{Screen::visible().midX(), Screen::visible().midY()});
    floor->leaveParent();
    return touched;
}

} // namespace rig
