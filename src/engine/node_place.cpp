/*
 * Setters store where a node stands and how it looks, and call moved() only when a value of the
 * placement really changes. The local transform is built on demand in toParent(). While drawing,
 * refreshForDrawing() takes the colour and the world transform from the parent's stored ones, so a
 * parent has to be refreshed before its children. drawTree() keeps that order and draws children
 * with negative m_z behind the node, the others in front.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/counters.h"
#include "engine/node.h"
#include "engine/renderer.h"
#include "engine/stage.h"

// Where a node stands and how it is drawn.

namespace engine {

namespace {

// Sets a field; true when it changed.
template <class T>
bool put(T& field, const T& value) {
    if (field == value) return false;
    field = value;
    return true;
}

float radians(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}

// 255 leaves the other value as it is; 128 of 128 gives 16384 / 255 = 64.
uint8_t share(int value, int of) {
    return static_cast<uint8_t>(value * of / 255);
}

} // namespace

void Node::setPosition(Vec2 position) {
    // Otherwise the next change of the parent's size would put the node back at its old fraction.
    m_placedByFraction = false;
    if (put(m_position, position)) moved();
}

void Node::setPositionInParent(Vec2 fraction) {
    m_fraction = fraction;
    m_placedByFraction = true;
    placeInParent();
}

void Node::placeInParent() {
    // Without a parent the fraction is only kept, and the position stays as it was.
    if (!m_placedByFraction || !m_parent) return;
    const Size size = m_parent->contentSize();
    if (put(m_position, Vec2{size.width * m_fraction.x, size.height * m_fraction.y})) moved();
}

void Node::setAnchor(Vec2 fraction) {
    if (put(m_anchor, fraction)) moved();
}

void Node::setContentSize(Size size) {
    if (!put(m_contentSize, size)) return;
    // The pivot in toParent() depends on the size, so this node's own transform changes too.
    moved();
    for (Node* child : m_children)
        child->placeInParent();
}

void Node::setScale(float scale) {
    Node::setScale(scale, scale);
}

void Node::setScale(float x, float y) {
    const bool changed = put(m_scaleX, x);
    // put() stands first because || would skip it, and lose y, whenever x had changed.
    if (put(m_scaleY, y) || changed) moved();
}

void Node::setScaleX(float x) {
    if (put(m_scaleX, x)) moved();
}

void Node::setScaleY(float y) {
    if (put(m_scaleY, y)) moved();
}

void Node::setRotation(float degrees) {
    if (put(m_rotation, degrees)) moved();
}

void Node::setTurn(float degrees) {
    if (put(m_turn, degrees)) moved();
}

void Node::setOpacity(uint8_t opacity) {
    // No moved() here: refreshForDrawing() works out the colour at every call, even when the
    // transform is fresh.
    m_opacity = opacity;
}

void Node::setColor(Color3B color) {
    m_color = color;
}

// Goes down only through children marked m_part and stops at the others.
void Node::setPassOpacity(bool on) {
    m_passOpacity = on;
    for (Node* child : m_children)
        if (child->m_part) child->setPassOpacity(on);
}

void Node::setPassColor(bool on) {
    m_passColor = on;
    for (Node* child : m_children)
        if (child->m_part) child->setPassColor(on);
}

const Affine& Node::toParent() const {
    if (!m_localStale) return m_local;
    m_localStale = false;
    // The minus makes positive degrees turn clockwise with y upwards: at 90 the x axis points
    // down.
    const float angle = radians(-m_rotation);
    const float cosine = m_rotation == 0 ? 1 : std::cos(angle), sine = m_rotation == 0 ? 0 : std::sin(angle);
    // A turn narrows the node like a card on a vertical axis: half as wide at 60 degrees, mirrored
    // beyond 90.
    const float width = m_turn == 0 ? m_scaleX : m_scaleX * std::cos(radians(m_turn));
    const Vec2 pivot{m_anchor.x * m_contentSize.width, m_anchor.y * m_contentSize.height};
    const Vec2 at = m_placedByCorner ? m_position + pivot : m_position;
    m_local = {cosine * width, sine * width, -sine * m_scaleY, cosine * m_scaleY, 0, 0};
    // The shift is still 0 here, so this is the pivot after scale and rotation alone. The shift
    // then brings it to its place: size 100 by 50, anchor in the middle, scale 2 and position (10,
    // 10) give a shift of (-90, -40).
    const Vec2 turned = m_local.apply(pivot);
    m_local.tx = at.x - turned.x;
    m_local.ty = at.y - turned.y;
    return m_local;
}

// Goes up through all parents and not to m_world, so it also holds between two drawings.
Affine Node::world() const {
    return m_parent ? m_parent->world() * toParent() : toParent();
}

Vec2 Node::toLocal(Vec2 world) const {
    return this->world().inverse().apply(world);
}

Rect Node::box() const {
    return toParent().apply(Rect({0, 0}, m_contentSize));
}

bool Node::visibleInTree() const {
    for (const Node* node = this; node; node = node->m_parent)
        if (!node->m_visible) return false;
    return true;
}

bool Node::refreshForDrawing() {
    // One count for all nodes, so a new parent is noticed as well as a moved one. It starts giving
    // at 1; 0 stands for no parent.
    static uint32_t lastStamp = 0;
    m_shown = Color4B(m_color, m_opacity);
    if (m_parent) {
        const Color4B over = m_parent->m_shown;
        if (m_part || m_parent->m_passOpacity) m_shown.a = share(m_opacity, over.a);
        if (m_part || m_parent->m_passColor)
            m_shown = {share(m_color.r, over.r), share(m_color.g, over.g), share(m_color.b, over.b),
                       m_shown.a};
    }

    const uint32_t parentStamp = m_parent ? m_parent->m_worldStamp : 0;
    if (!m_worldStale && m_parentStamp == parentStamp) return false;
    m_world = m_parent ? m_parent->m_world * toParent() : toParent();
    m_worldStale = false;
    m_parentStamp = parentStamp;
    m_worldStamp = ++lastStamp;
    ++counters.movedNodes;
    return true;
}

const std::vector<Node*>& Node::sortedChildren() {
    if (m_unsorted) {
        // std::sort does not keep the order of equals; only drawnBefore() can settle it.
        std::sort(m_children.begin(), m_children.end(),
                  [](const Node* a, const Node* b) { return a->drawnBefore(*b); });
        m_unsorted = false;
        ++counters.sorts;
    }
    return m_children;
}

void Node::draw(Renderer&, const Affine&) {}

void Node::drawMask(Node& part, Renderer& renderer) {
    // A part that is a child of this node reads m_shown as its parent's colour, so it must not see
    // the real one while it draws the mask.
    const Color4B shown = std::exchange(m_shown, Color4B());
    part.drawTree(renderer);
    m_shown = shown;
}

void Node::drawOwn(Renderer& renderer) {
    // A mask needs its shape at once, before it is ended, so nothing is put off then.
    if (m_globalZ > 0 && !renderer.drawsMask())
        Stage::drawLater(this);
    else
        draw(renderer, m_world);
}

void Node::drawTree(Renderer& renderer) {
    if (!m_visible) return;
    refreshForDrawing();
    const std::vector<Node*>& children = sortedChildren();
    size_t next = 0;
    while (next < children.size() && children[next]->m_z < 0)
        children[next++]->drawTree(renderer);
    drawOwn(renderer);
    while (next < children.size())
        children[next++]->drawTree(renderer);
}

// The same order as drawTree(), but hidden nodes are visited too and nothing is refreshed.
void Node::inDrawingOrder(const std::function<void(Node&)>& visit) {
    const std::vector<Node*>& children = sortedChildren();
    size_t next = 0;
    while (next < children.size() && children[next]->m_z < 0)
        children[next++]->inDrawingOrder(visit);
    visit(*this);
    while (next < children.size())
        children[next++]->inDrawingOrder(visit);
}

} // namespace engine
