#pragma once

#include "ui/Kit.h"

namespace ui {

// A frame of a sheet that fills from the left; empty until setPercent.
inline Ui<engine::ProgressSprite> addBar(const Parent& parent, Name picture) {
    const auto bar = parent.add(make<engine::ProgressSprite>(engine::Frames::get(picture)));
    bar->setKind(engine::ProgressSprite::Kind::Bar);
    bar->setMidpoint({0, 0.5f});
    bar->setChangeRate({1, 0});
    return bar;
}

} // namespace ui
