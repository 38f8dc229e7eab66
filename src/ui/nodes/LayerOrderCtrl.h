#pragma once

#include <vector>

namespace engine {
class Node;
}

enum KeyPressType : int { KeyPressType_Home, KeyPressType_Back };

// A layer that wants the device's keys. It joins LayerOrderCtrl when it enters and quits when it leaves.
class LayerOrderBase {
public:
    virtual void handleBackPress() {}
    virtual void handleHomePress() {}

protected:
    ~LayerOrderBase() = default;
};

// Hands a key to the layer that lies on top, and to no other.
class LayerOrderCtrl {
public:
    static LayerOrderCtrl* getInstance();

    void push(LayerOrderBase* layer) { m_layers.push_back(layer); }
    void remove(LayerOrderBase* layer); // its newest entry
    void pop();
    void clear() { m_layers.clear(); }
    void sendMsg(KeyPressType type);

    // Each scene has one node that sends the device's back key here; a level also sends the home key.
    static void hearKeysOn(engine::Node* node, bool homeToo = false);

private:
    std::vector<LayerOrderBase*> m_layers; // the newest last
};
