/*
 * Draws a speech bubble from an arrow and a body that hangs on it. makeBubble has to come first,
 * as it creates both; the subclass then fills the body and passes the measured size to
 * setBodySize. Growing and shrinking scale the arrow, which takes the body along.
 */
#include "ui/notices/PreviewBubble.h"

#include <algorithm>

using namespace ui;

namespace {

constexpr int kSceneZ = 500;
constexpr float kScreenMargin = 10, kSeconds = 0.25f;

} // namespace

void PreviewBubble::showOnScene(PreviewBubble* bubble) {
    if (Node* scene = engine::Stage::scene()) scene->add(bubble, kSceneZ);
}

// The arrow stands in for the panel: all else hangs on it, and grows from its tip.
void PreviewBubble::makeBubble(Vec2 position, Size anchorSize, BubbleDirection direction) {
    makeFrame({.name = "PopupLayerAwardPreview"});
    m_maskLayer.opacity(0);
    m_hideSideButtons = false;
    m_touchListener->began = [this](Touch*, Event*) { return layerClose(), true; };

    const bool above = direction == Bubble_Automatic ? position.y <= VisibleRect::getVisibleSize().height / 2
                                                     : direction == Bubble_Above;
    const float nearEdge = above ? 0 : 1;
    makePanel(above ? "common_qipao_2.png" : "common_qipao_3.png").named("arrow").anchor(0.5f, nearEdge);
    // Half the node's height leads from its middle to its edge: a node at y 500 that is 100 high
    // puts an upper bubble's arrow at 550.
    m_panel.at(position.x, position.y + anchorSize.height / (above ? 2 : -2));
    m_body = m_panel.slice("common_qipao_1.png", {55, 55, 10, 10}, {}).named("body").z(-1);
    m_body.anchor(0.5f, nearEdge).at(0, above ? 29 : 38);
}

void PreviewBubble::setBodySize(Size size) {
    const float left = m_panel->position().x - size.width / 2, right = left + size.width;
    // Only the body shifts, while the arrow stays on its target. With the screen's left edge at 0,
    // a body 400 wide around x 150 would start at -50 and moves right by 60.
    const float shift = std::max(VisibleRect::left().x + kScreenMargin - left, 0.0f) -
                        std::max(right - (VisibleRect::right().x - kScreenMargin), 0.0f);
    m_body.sized(size).at(m_panel->contentSize().width / 2 + shift, m_body->position().y);
}

void PreviewBubble::intoAnimate(Call then) {
    play(m_panel.scale(0.5f), {ease(ElasticOut, scaleTo(kSeconds, 1), 0.3f), std::move(then)});
}

void PreviewBubble::outAnimate(Call then) {
    m_panel->stopAll();
    outWith(ease(BackIn, scaleTo(kSeconds, 0)), std::move(then));
}
