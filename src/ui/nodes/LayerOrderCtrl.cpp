#include "ui/nodes/LayerOrderCtrl.h"

#include <algorithm>

#include "core/Singleton.h"
#include "engine/input.h"

LayerOrderCtrl* LayerOrderCtrl::getInstance() {
    return Singleton<LayerOrderCtrl>::getInstance();
}

void LayerOrderCtrl::remove(LayerOrderBase* layer) {
    const auto newest = std::find(m_layers.rbegin(), m_layers.rend(), layer);
    if (newest != m_layers.rend()) m_layers.erase(std::next(newest).base());
}

void LayerOrderCtrl::pop() {
    if (!m_layers.empty()) m_layers.pop_back();
}

void LayerOrderCtrl::sendMsg(KeyPressType type) {
    LayerOrderBase* front = m_layers.empty() ? nullptr : m_layers.back();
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
