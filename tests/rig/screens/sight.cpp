/*
 * Walks the visible nodes of the running scene from parent to child and notes the screens, the
 * other layers and the buttons that could be pressed. The name of the nearest screen above is
 * handed down, so that each button carries it.
 */
#include "tests/rig/screens/sight.h"

#include "engine/layer.h"
#include "engine/screen.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "tests/rig/screens/game.h"
#include "ui/nodes/LayerOrderCtrl.h"
#include "ui/nodes/WbxButton.h"

using namespace engine;

namespace rig {

namespace {

// A button without a name goes by its position in whole units, such as "120,45".
std::string nameOf(const Node& button) {
    if (!button.name().empty()) return button.name();
    return std::to_string(int(button.position().x)) + "," + std::to_string(int(button.position().y));
}

bool takesTouches(Node& node) {
    // For a WbxButton its own flag decides, even where the node is an engine button as well.
    if (const auto* button = dynamic_cast<WbxButton*>(&node)) return button->m_bEnable;
    const auto* button = dynamic_cast<engine::Button*>(&node);
    return button && button->enabled();
}

bool isInView(const Node& node, Vec2 point) {
    // A button scrolled out of any list above it can't be touched, though it is visible as a node.
    for (const Node* above = node.parent(); above; above = above->parent())
        if (dynamic_cast<const ScrollView*>(above) &&
            !Rect{{}, above->contentSize()}.contains(above->toLocal(point)))
            return false;
    return Screen::visible().contains(point);
}

void look(Node& node, const std::string& owner, Sight& sight) {
    if (!node.visible()) return;
    const bool isScreen = dynamic_cast<LayerOrderBase*>(&node);
    const std::string own = isScreen ? Game::screenName(node) : "";
    const std::string& screen = isScreen ? own : owner;
    if (isScreen) {
        sight.front = screen;
        sight.screens.insert(screen);
        // Later screens overwrite this, so the last one visited stays in front. With four buttons
        // found before it, its own start at index 4.
        sight.firstInFront = sight.buttons.size();
    } else if (dynamic_cast<Layer*>(&node)) {
        sight.layers.insert(TestKit::kindOf(node));
    }
    if (takesTouches(node)) {
        const Vec2 middle = TestKit::middle(node);
        if (isInView(node, middle)) sight.buttons.push_back({screen + "/" + nameOf(node), middle});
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

} // namespace rig
