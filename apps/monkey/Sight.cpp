/*
 * Walks the stage's visible nodes, parents before children, and gathers the screens and those
 * buttons whose middle lies on the display. Each call hands its screen's name down by value, so
 * siblings keep their parent's, while the screen met last becomes the front.
 */
#include "Sight.h"

#include "engine/screen.h"
#include "engine/testkit.h"
#include "engine/widgets/button.h"
#include "ui/nodes/LayerOrderCtrl.h"
#include "ui/nodes/WbxButton.h"

using namespace engine;

namespace {

// A button without a name goes by its place, cut to whole numbers: one at 120.7, 64.2 is "120,64".
std::string nameOf(const Node& button) {
    if (!button.name().empty()) return button.name();
    return std::to_string(int(button.position().x)) + "," + std::to_string(int(button.position().y));
}

void look(Node& node, std::string screen, Sight& sight) {
    if (!node.visible()) return;
    if (dynamic_cast<LayerOrderBase*>(&node)) {
        sight.front = screen = TestKit::kindOf(node);
        sight.screens.insert(screen);
        // Each further screen moves this mark, so the buttons from it on were met after the last
        // screen began.
        sight.firstInFront = sight.buttons.size();
    }
    if (dynamic_cast<WbxButton*>(&node) || dynamic_cast<engine::Button*>(&node)) {
        const Vec2 middle = TestKit::middle(node);
        if (Screen::visible().contains(middle))
            sight.buttons.push_back({screen + "/" + nameOf(node), middle});
    }
    for (const Ptr<Node>& child : node.children())
        look(*child, screen, sight);
}

} // namespace

Sight Sight::take() {
    const std::string scene = Stage::sceneName().empty() ? "Loading" : Stage::sceneName();
    Sight sight{.screens{scene}, .front = scene};
    look(*Stage::scene(), scene, sight);
    return sight;
}
