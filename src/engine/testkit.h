#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/app.h"
#include "engine/image.h"
#include "engine/input.h"

namespace engine {

// Drives an app by hand, without a screen: frames, time, fingers, keys and the background. Both clocks
// stand still but for the frames. The scripted answers of servers and of Java stand in base/http.h and
// base/java.h. Frames are not drawn, unless app().setDrawing asks for it; pictures can be had at any time.
class TestKit {
public:
    explicit TestKit(int width = 540, int height = 960, std::unique_ptr<App> app = std::make_unique<App>(),
                     int64_t nowMs = 1'600'000'000'000);
    ~TestKit();

    App& app() { return *m_app; }
    Scene* scene() const { return Stage::scene(); } // an empty one, unless the app has its own

    void frame(float dt = 1.0f / 60);
    void run(float seconds);                                              // in frames of 1/60 s
    bool runUntil(const std::function<bool()>& done, float seconds = 10); // false: it never came true

    // Each of them takes one frame.
    void down(Vec2 point, int finger = 0);
    void move(Vec2 point, int finger = 0);
    void up(Vec2 point, int finger = 0);
    void tap(Vec2 point);
    // A real touch on its middle, which goes to whatever lies on top. False, without a touch, for no node or
    // one that a player can't see.
    bool tap(const Node* node);
    void drag(Vec2 from, Vec2 to, int steps = 5); // and lets go
    void key(Key key);
    void type(std::string_view text);

    // What is shown, drawn anew. Null or clear without a drawing surface.
    Ptr<Image> picture() { return m_app->picture(); }
    bool savePicture(const std::string& path);
    Color4B pixel(Vec2 point);

    // At any depth below `root`, or in the scene; null when there is none. Of several, one that shows wins,
    // and of those the one drawn last. "shop/close" is a "close" anywhere below a "shop".
    static Node* find(std::string_view path, Node* root = nullptr);
    static Node* findText(std::string_view text, Node* root = nullptr); // the label that says just this
    static std::vector<std::string> texts(Node& root);                  // that show, in drawing order
    static Vec2 middle(const Node& node);                               // on the screen

    static std::string kindOf(const Node& node); // the name of its class

    // One line for each node in drawing order: kind, name, place, size, text or picture, and what is unusual.
    static std::string dump(Node& node);

private:
    std::unique_ptr<App> m_app;
};

} // namespace engine
