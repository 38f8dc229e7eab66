#pragma once

#include "engine/node.h"

namespace engine {

// Shows its children only where the stencil's tree draws, or only where it does not. The stencil lives
// with the clip: it enters, runs actions and may change in every frame. Touches are not limited.
class ClipNode : public Node {
public:
    bool init() override { return true; }
    bool init(Node* stencil);

    void setStencil(Node* stencil);
    Node* stencil() const { return m_stencil; }
    // Below 0, as at first, each picture of the stencil counts as a whole rectangle; from 0 to 1 only
    // its pixels with more alpha than this.
    void setAlphaThreshold(float threshold) { m_threshold = threshold; }
    void setInverted(bool on) { m_inverted = on; }
    bool inverted() const { return m_inverted; }

    void drawTree(Renderer& renderer) override;

private:
    Node* m_stencil = nullptr;
    float m_threshold = -1;
    bool m_inverted = false;
};

// Shows its children only inside its own content rectangle.
class ClipRectangle : public Node {
public:
    bool init() override { return true; }
    bool init(Size size);
    void drawTree(Renderer& renderer) override;
};

} // namespace engine
