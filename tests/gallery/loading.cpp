#include "app/UILoadingLayer.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

const Rows kRows{
    {"loading_logo", {}, [](Game& game) { game.add(UILoadingLayer::create("", "HomeScene")); }, noWayOut},
    {"loading_tip",
     {},
     [](Game& game) { game.add(UILoadingLayer::create("StageScene", "GameScene")); },
     noWayOut},
};

} // namespace
} // namespace gallery
