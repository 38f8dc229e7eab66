/*
 * A coloured layer whose listener decides at each touch whether to swallow it, from the layer's
 * size at that moment, so a later change of size counts at once.
 */
#include "ui/nodes/SwallowTouchLayer.h"

#include "engine/input.h"

using namespace engine;

SwallowTouchLayer* SwallowTouchLayer::create() {
    return create(Color4B(255, 255, 255, 0));
}

SwallowTouchLayer* SwallowTouchLayer::create(Size size) {
    SwallowTouchLayer* layer = create();
    layer->setContentSize(size);
    return layer;
}

SwallowTouchLayer* SwallowTouchLayer::create(Color4B color) {
    return make<SwallowTouchLayer>(color);
}

bool SwallowTouchLayer::init(Color4B color) {
    if (!ColorLayer::init(color)) return false;
    auto* listener = make<TouchListener>();
    listener->began = [this, listener](Touch* touch, Event*) {
        // A rectangle without extent has no inside, not even its corner.
        const Size size = contentSize();
        const bool empty = size.width <= 0 || size.height <= 0;
        // The layer's own space starts at (0, 0): at 300 by 200, a touch at (10, 10) passes on and
        // one at (310, 10) ends here.
        listener->swallows = empty || !Rect({}, size).contains(toLocal(touch->point()));
        return true;
    };
    attach(listener);
    return true;
}
