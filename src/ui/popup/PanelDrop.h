#pragma once

#include "ui/Kit.h"
#include "ui/Sounds.h"

// The ways in and out of a layer that shows a result on a panel without being a popup. The layer takes no
// touches while its panel moves.
namespace ui {

inline constexpr float kPanelDropSeconds = 0.4f;

inline void dropPanelIn(Node* layer, Node* panel) {
    panel->setPosition(VisibleRect::top() + Vec2{0, panel->contentSize().height / 2});
    lockTouches(layer);
    playSound(kPopupSound);
    play(panel, {ease(BackOut, moveTo(kPanelDropSeconds, VisibleRect::center())),
                 [layer] { unlockTouches(layer); }});
}

// The layer leaves with it.
inline void liftPanelOut(Node* layer, Node* panel) {
    const Vec2 above = VisibleRect::top() + Vec2{0, 0.6f * panel->contentSize().height};
    lockTouches(layer);
    play(panel, {ease(BackIn, moveTo(kPanelDropSeconds, above)), [layer] { layer->leaveParent(); }});
}

} // namespace ui
