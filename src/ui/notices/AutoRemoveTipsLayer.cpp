#include "ui/notices/AutoRemoveTipsLayer.h"

#include <algorithm>

#include "ui/Kit.h"

using namespace ui;

namespace {

constexpr int kZ = 999999;
constexpr float kWidth = 830, kLeastHeight = 275, kTextWidth = 664;
constexpr Vec2 kRise{0, 150};
constexpr float kRiseSeconds = 0.3f;

} // namespace

AutoRemoveTipsLayer* AutoRemoveTipsLayer::show(const std::string& text, int fontSize, float seconds) {
    auto* toast = make<AutoRemoveTipsLayer>(text, fontSize, seconds);
    if (Node* scene = engine::Stage::scene()) scene->add(toast, kZ);
    return toast;
}

bool AutoRemoveTipsLayer::init(const std::string& text, int fontSize, float seconds) {
    setName("AutoRemoveTipsLayer");
    auto* label = make<Label>(text, Font_SYS_ArialBoldMT, float(fontSize));
    label->setBox({kTextWidth, 0});
    label->setAlign(Align::Centre);
    label->setTextColor({159, 28, 14, 255});

    const Size size{kWidth, std::max(kLeastHeight, 1.25f * label->contentSize().height)};
    const auto panel = Ui{this}.slice("prompt_bg.png", {75, 80, 85, 50}, size);
    panel.add(label).centred();
    panel.at(VisibleRect::center() - kRise).opacity(0)->setPassOpacity(true);
    play(panel, {together({fadeIn(kRiseSeconds), moveBy(kRiseSeconds, kRise)}), seconds,
                 together({fadeOut(kRiseSeconds), moveBy(kRiseSeconds, kRise)}), [this] { leaveParent(); }});
    return true;
}
