// Freed bears fly to their target on the HUD, and count there only when they arrive.

#include "board/items/TimedItems.h"
#include "boardview/ItemShow.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace boardview;
using namespace ui;

namespace {

constexpr int kBearWakesSound = 42, kBearFliesSound = 43;

void lift(Node* bear, Node* layer, int z) {
    moveToLayer(bear, layer);
    bear->setZ(z);
}

// ---- In honey

ActionInterval* bounce(float scale) {
    constexpr float kBeat = 1.0f / 6;
    const auto to = [scale](float x, float y) { return scaleTo(kBeat, x * scale, y * scale); };
    return steps({to(0.2f, 0.2f), scaleTo(0.1f, 1.8f * scale), to(1.4f, 1.4f), to(1.49f, 1.46f),
                  to(1.4f, 1.4f), to(1.46f, 1.44f), to(1.4f, 1.4f), to(1.43f, 1.42f), to(1.4f, 1.4f)});
}

void handleBearInHoneyMatch(ItemBase* item) {
    Node* bear = nodeOf(item);
    if (!bear) return;
    lift(bear, scene().topLayer(), 9);
    const Vec2 target = uiGameLayer->getMissionIconPosition(MissionBearInHoney);
    const float scale = bear->scale();
    const auto arrive = [bear] {
        bear->setOpacity(255);
        uiGameLayer->increaseMissionComplete(MissionBearInHoney, 1);
    };
    play(bear, {bounce(scale), together({ease(SineIn, moveTo(0.48f, target)), fadeTo(0.48f, 125)}), arrive,
                together({scaleTo(0.16f, 1.6f * scale), fadeOut(0.16f)}),
                [bear] { scene().nodeRemoveWithDelay(bear, 0); }});
}

// ---- Under ice

// One that lay on its side stands up first. Both take the same time.
ActionInterval* wobble(bool lying) {
    ActionInterval* rise = lying ? steps({rotateTo(0.48f, 0), rotateTo(0.112f, 10)})
                                 : steps({rotateTo(0.048f, 5), rotateTo(0.096f, -5), rotateTo(0.064f, 10),
                                          rotateTo(0.128f, -10), 0.064, rotateTo(0.192f, 10)});
    return steps({0.128, rise, rotateTo(0.224f, -10), rotateTo(0.16f, 0), rotateTo(0.16f, 5),
                  rotateTo(0.16f, -5), rotateTo(0.16f, 0)});
}

ActionInterval* swell(Node* bear) {
    const float scale = bear->scale();
    return steps({0.336, [bear] { lift(bear, scene().effectLayer(), 43); }, scaleTo(0.192f, 1.3f * scale),
                  scaleTo(0.192f, 1.1f * scale), scaleTo(0.112f, 1.3f * scale), scaleTo(0.112f, 1.1f * scale),
                  scaleTo(0.16f, 1.3f * scale), scaleTo(0.16f, 1.2f * scale)});
}

void takeOff(Node* bear) {
    lift(bear, scene().topLayer(), 8);
    Ui{bear}.picture("new_qizi_qqlion_light.png").additive().centred().scale(2)->run(fadeOut(1));
    playSound(kBearFliesSound);
}

void bearMatch(ItemBase* item) {
    constexpr FrameRun kStars{"effect_qqlion_star_%d.png", 0, 26, kFrame};
    Node* bear = nodeOf(item);
    if (!bear) return;
    playSound(kBearWakesSound);
    showFrames(kStars, bear->position(), 44)
        .scale(0.6f * float(item->getItemLevel()))
        .rotated(bear->rotation());

    const bool lying = static_cast<ItemBearBottomIce*>(item)->getRotate();
    ActionInterval* flight = together(
        {rotateTo(0.4f, 15), moveTo(0.64f, uiGameLayer->getMissionIconPosition(MissionBearBottomIce)),
         steps({scaleTo(0.4f, 2 * bear->scale()), 0.112, ease(SineIn, scaleTo(0.48f, 0))})});
    const auto arrive = [bear] {
        uiGameLayer->increaseMissionComplete(MissionBearBottomIce, 1);
        scene().nodeRemoveWithDelay(bear, 0);
    };
    play(bear, {together({wobble(lying), swell(bear)}), 0.32, [bear] { takeOff(bear); }, flight, arrive});
}

using GIItemBearInHoney = HitView<ItemTypeBearInHoney, handleBearInHoneyMatch>;
using GIItemBearBottomIce = HitView<ItemTypeBearBottomIce, bearMatch>;

} // namespace

VIEW_MAKER(GIItemBearInHoney)
VIEW_MAKER(GIItemBearBottomIce)
