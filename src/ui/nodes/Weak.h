#pragma once

#include "engine/node.h"

namespace ui {

// What a node carries for all who know it weakly.
class NodeToken : public engine::Attachment {
public:
    static NodeToken* of(engine::Node* node); // null for null
    bool init() { return inborn = true; }
    void nodeLeft() override { m_hasLeft = true; }
    engine::Node* living() const { return node() && (node()->onStage() || !m_hasLeft) ? node() : nullptr; }

private:
    bool m_hasLeft = false;
};

// Knows a node without holding it. Reads as null once the node has left the stage or is gone.
template <class T>
class Weak {
public:
    Weak(T* node = nullptr)
        : m_token(NodeToken::of(node)) {}
    T* get() const { return m_token ? static_cast<T*>(m_token->living()) : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }
    bool was(const T* node) const { return m_token && m_token->node() == node; } // also while it leaves
    bool expired() const { return m_token && !m_token->living(); }               // never for an empty one

private:
    engine::Ptr<NodeToken> m_token;
};

} // namespace ui
