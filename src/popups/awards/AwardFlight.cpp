/*
 * Builds a page that takes taps all over and plays its entrance. makePage has to come first, since
 * pageSize reads the panel; the derived class then fills m_title and m_items and calls showAward.
 * That starts the flight and later sets m_claimReady, until which claimIfReady does nothing.
 */
#include "popups/awards/AwardFlight.h"

#include <cmath>

using namespace ui;

namespace {

constexpr float kFirstStart = 0.3f, kItemsApart = 0.02f, kPopSeconds = 0.15f;
constexpr float kUnitsPerSecond = 1000;

// Hides the node; the action brings it back to its size.
ActionInterval* popUp(Node* node) {
    // Read before it is zeroed, so a node set to 0.5 comes back to 0.5 and not to 1.
    const float scale = node->scale();
    node->setScale(0, 0);
    return ease(BackOut, scaleTo(kPopSeconds, scale));
}

} // namespace

void AwardFlight::makePage(Name name, Color4B colour) {
    makeFrame({.name = name});
    const Size size = VisibleRect::getVisibleSize();
    makePanel(size).named("panel").add(make<engine::ColorLayer>(colour, size));
    onTap(m_panel, [this] { claimIfReady(); });
}

void AwardFlight::showAward(std::initializer_list<Node*> captions, float readyAfterFirstCaption) {
    if (m_items.empty()) {
        setVisible(false);
        play(this, {0.01, removeSelf()});
        return;
    }
    float start = kFirstStart;
    play(m_title, {start, popUp(m_title)});
    for (Node* item : m_items) {
        const Vec2 home = item->position();
        // A lone item starts at home, so it flies for 0 seconds and just pops up. The others share
        // one speed: 500 units take 0.5 s.
        const Vec2 from = m_items.size() == 1 ? home : UiUtils::sizeToVec2(pageSize()) / 2;
        const float seconds = std::hypot(home.x - from.x, home.y - from.y) / kUnitsPerSecond;
        UiUtils::deepCascadeOpacityEnabled(Ui{item}.at(from).opacity(0));
        play(item,
             {start, together({ease(BackOut, moveTo(seconds, home)), popUp(item), fadeIn(kPopSeconds)})});
        start += kItemsApart;
    }
    start += 0.2f;
    play(this, {start + readyAfterFirstCaption, [this] { m_claimReady = true; }});
    for (Node* caption : captions) {
        play(caption, {start, popUp(caption)});
        start += kPopSeconds;
    }
}

void AwardFlight::claimIfReady() {
    // claimAward may take the page off its parent; this reference keeps it alive until the call is
    // over.
    const Ptr<Node> alive(this);
    if (m_claimReady) claimAward();
}
