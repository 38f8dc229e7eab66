/*
 * Lays children out in a row or a column and gives the parent their joint size. A list holds one
 * such column as the content of a scroll view, and arranges the column before it takes over its
 * size.
 */
#include "engine/widgets/stack.h"

#include <algorithm>

namespace engine {

bool Box::init(bool sideways, float gap) {
    m_sideways = sideways;
    m_gap = gap;
    return true;
}

void Box::add(Node* child, int z, std::string_view name) {
    Node::add(child, z, name);
    arrange();
}

void Box::arrange() {
    const std::vector<Ptr<Node>> all = children();
    // Takes back the gap counted before the first child: heights 30 and 50 with a gap of 10 make
    // -10 + 40 + 60 = 90.
    float length = all.empty() ? 0 : -m_gap, breadth = 0;
    for (const Ptr<Node>& child : all) {
        const Size size = child->box().size;
        length += m_gap + (m_sideways ? size.width : size.height);
        breadth = std::max(breadth, m_sideways ? size.height : size.width);
    }
    setContentSize(m_sideways ? Size{length, breadth} : Size{breadth, length});

    float at = m_sideways ? 0 : length; // rows begin at the top
    for (const Ptr<Node>& child : all) {
        const Rect box = child->box();
        if (!m_sideways) at -= box.size.height;
        const Vec2 corner = m_sideways ? Vec2{at, 0} : Vec2{0, at};
        // Shifts by the distance between the two corners, so the child's anchor doesn't matter.
        child->setPosition(child->position() + corner - box.origin);
        at += m_sideways ? box.size.width + m_gap : -m_gap;
    }
}

bool ListView::init(Size view, float gap) {
    if (!ScrollView::init(view)) return false;
    m_box = make<Box>(false, gap);
    // The list's own add() would put the box into itself.
    ScrollView::add(m_box);
    return true;
}

void ListView::add(Node* entry, int z, std::string_view name) {
    m_box->add(entry, z, name);
    arrange();
}

void ListView::arrange() {
    m_box->arrange();
    setInnerSize(m_box->contentSize());
    // A column of 60 in a view of 100 starts at 40, and so hangs from the top.
    m_box->setPosition(0, innerSize().height - m_box->contentSize().height);
}

} // namespace engine
