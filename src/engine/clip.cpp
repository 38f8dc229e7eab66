/*
 * Limits what child nodes draw, either by a stencil drawn as a mask before them or by a rectangle
 * pushed around the normal drawing of the tree.
 */
#include "engine/clip.h"

#include "engine/renderer.h"

namespace engine {

bool ClipNode::init(Node* stencil) {
    setStencil(stencil);
    return true;
}

void ClipNode::setStencil(Node* stencil) {
    if (stencil == m_stencil) return;
    if (m_stencil) removePart(m_stencil);
    m_stencil = stencil;
    if (stencil) addPart(stencil);
}

void ClipNode::drawTree(Renderer& renderer) {
    if (!visible()) return;
    refreshForDrawing();
    renderer.beginMask(m_threshold);
    if (m_stencil) drawMask(*m_stencil, renderer);
    renderer.endMask(m_inverted);
    // The stencil is skipped here, as it has already been drawn as the mask. Without a stencil the
    // mask stays empty.
    for (Node* child : sortedChildren())
        if (child != m_stencil) child->drawTree(renderer);
    renderer.popClip();
}

bool ClipRectangle::init(Size size) {
    setContentSize(size);
    return true;
}

void ClipRectangle::drawTree(Renderer& renderer) {
    if (!visible()) return;
    renderer.pushClip({{}, contentSize()}, world());
    Node::drawTree(renderer);
    renderer.popClip();
}

} // namespace engine
