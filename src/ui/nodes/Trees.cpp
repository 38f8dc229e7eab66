// One setting for a node and all below it; the notches of the screen.

#include <optional>

#include "engine/label.h"
#include "engine/screen.h"
#include "engine/sprite.h"
#include "platform/PlatformInterface.h"
#include "ui/UiUtils.h"

using namespace engine;

namespace {

// Each node comes before its children. A null node is skipped, so the functions below accept one.
template <class Visit>
void walk(Node* node, const Visit& visit) {
    if (!node) return;
    visit(node);
    for (const Ptr<Node>& child : node->children())
        walk(child.get(), visit);
}

// Turns pixels of the device into units of the visible height: 90 of 2700 pixels, with 1920 units
// visible, are 64. The result stays in `known` until a refresh, even the 0 for a device without a
// height.
float notch(std::optional<float>& known, bool refresh, int (*pixels)()) {
    if (refresh || !known) {
        const int device = PlatformInterface::getDeviceHeight();
        known = device > 0 ? pixels() * Screen::visible().size.height / device : 0;
    }
    return *known;
}

} // namespace

void UiUtils::deepNodeAction(Node* node, CallFunc* action) {
    // Each node runs a clone of its own; the given action serves only as the pattern.
    if (action) walk(node, [action](Node* one) { one->run(action->clone()); });
}

void UiUtils::deepPause(Node* node) {
    walk(node, [](Node* one) { one->pause(); });
}

void UiUtils::deepResume(Node* node) {
    walk(node, [](Node* one) { one->resume(); });
}

void UiUtils::deepCascadeOpacityEnabled(Node* node) {
    walk(node, [](Node* one) { one->setPassOpacity(true); });
}

void UiUtils::deepGlobalZOrder(Node* node, float z) {
    walk(node, [z](Node* one) { one->setGlobalZ(z); });
}

void UiUtils::deepColor(Node* node, Color3B color) {
    walk(node, [color](Node* one) { one->setColor(color); });
}

// Grays this node alone, not its children, and only if it is a sprite or a label. The program is
// added once, the material made for each call.
void UiUtils::grayNode(Node* node) {
    constexpr char kProgram[] = "MyGrayShader";
    if (!Programs::has(kProgram)) Programs::addFiles(kProgram, "gray.vsh", "gray.fsh");
    if (auto* sprite = dynamic_cast<Sprite*>(node)) sprite->setMaterial(make<Material>(kProgram));
    if (auto* label = dynamic_cast<Label*>(node)) label->setMaterial(make<Material>(kProgram));
}

float UiUtils::getNotchTopWithFactor(bool refresh) {
    // Top and bottom each keep their own value, so refreshing one leaves the other as it was.
    static std::optional<float> known;
    return notch(known, refresh, PlatformInterface::getNotchTop);
}

float UiUtils::getNotchBottomWithFactor(bool refresh) {
    static std::optional<float> known;
    return notch(known, refresh, PlatformInterface::getNotchBottom);
}

int UiUtils::getDeviceHeight() {
    return PlatformInterface::getDeviceHeight();
}
