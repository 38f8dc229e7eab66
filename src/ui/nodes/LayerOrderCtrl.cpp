/*
 * Keeps the layers that want the device's keys and passes a key to the one drawn last among them.
 * hearKeysOn() turns the device's keys into messages, and sendMsg() finds the receiver. The list's
 * pointers are only compared, while the layer that gets the call is reached through the current
 * scene.
 */
#include "ui/nodes/LayerOrderCtrl.h"

#include <algorithm>

#include "core/Singleton.h"
#include "engine/input.h"
#include "engine/stage.h"

LayerOrderCtrl* LayerOrderCtrl::getInstance() {
    return Singleton<LayerOrderCtrl>::getInstance();
}

void LayerOrderCtrl::remove(LayerOrderBase* layer) {
    const auto newest = std::find(m_layers.rbegin(), m_layers.rend(), layer);
    // A reverse iterator's base() lies one element behind it, hence the step to next first.
    if (newest != m_layers.rend()) m_layers.erase(std::next(newest).base());
}

void LayerOrderCtrl::pop() {
    if (!m_layers.empty()) m_layers.pop_back();
}

// To the layer on top. That isn't always the newest: a popup may open below one that covers all scenes.
void LayerOrderCtrl::sendMsg(KeyPressType type) {
    LayerOrderBase* front = nullptr;
    if (engine::Scene* scene = engine::Stage::scene())
        scene->inDrawingOrder([&](engine::Node& node) {
            auto* layer = dynamic_cast<LayerOrderBase*>(&node);
            // Later nodes are drawn over earlier ones, so the last match stays.
            if (layer && std::ranges::find(m_layers, layer) != m_layers.end()) front = layer;
        });
    // The handler is called after the walk, so it may change the scene's nodes.
    if (!front) return;
    if (type == KeyPressType_Home) front->handleHomePress();
    if (type == KeyPressType_Back) front->handleBackPress();
}

void LayerOrderCtrl::hearKeysOn(engine::Node* node, bool homeToo) {
    engine::listenForKeys(node, [homeToo](engine::Key key, engine::Event*) {
        if (key == engine::Key::Back) getInstance()->sendMsg(KeyPressType_Back);
        if (key == engine::Key::Home && homeToo) getInstance()->sendMsg(KeyPressType_Home);
    });
}
