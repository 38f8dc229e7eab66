#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

auto opened(PopupLayerEnum popup) {
    return [=](Game& game) { game.open(popup, 2); };
}

const Rows kRows{
    {"cooking_help", {}, opened(PopupLayerEnum_ActCookingHelp)},
    {"chase_help", {}, opened(PopupLayerEnum_ActChaseHelp)},
};

} // namespace
} // namespace gallery
