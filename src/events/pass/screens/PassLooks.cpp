/*
 * Builds the small pieces that the pass's screens share and runs their clock. The builders hand
 * back a new node, mostly still to be placed by the caller. The countdown has two ways to end, by
 * the clock or by a reset, and both lead through the same closing step.
 */
#include "events/pass/screens/PassLooks.h"

#include "core/Constants.h"
#include "core/time/Days.h"
#include "engine/shortened.h"
#include "level/screens/scene/CSceneGame.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/nodes/UiTipsBanner.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/StreamLightLabel.h"

using namespace ui;

namespace seasonpass {

Ui<Skeleton> looping(const Parent& parent, Name skeleton, Name animation) {
    const auto figure = parent.skeleton(skeleton);
    perform(figure, {}, animation);
    return figure;
}

// As a child of what it lights, the glow takes on the parent's scale; a caller with a scaled
// parent has to divide that out.
Ui<Skeleton> glow(const Parent& parent) {
    return looping(parent, "spine_sorbelpass_tongyong_5").z(-1);
}

Ui<Node> contentBox(const Parent& parent, Size size) {
    return parent.piecePanel("single/single_content_bg_1.png", size, {440, 200, 17, 5});
}

Ui<Node> darkPlate(const Parent& parent, Size size) {
    return parent.slice("single/sorbelpass_note_bg.png", {60, 60, 8, 8}, size);
}

Ui<Sprite> energyCap(const Parent& parent) {
    const auto heart = parent.picture("common_coin_energy_2.png");
    heart.label(plain("8"), kCream.sized(100).edged(kBrown, 4, -6)).at(140, 130);
    return heart;
}

// The name hangs on the outer group and not on the scaled head, so headScale leaves it alone. Its
// limit follows nameSize: 80 allows 5.5 * 80 = 440, twice the unscaled head of 220.
Ui<Node> framedHead(const Parent& parent, float headScale, int nameSize, float nameY) {
    constexpr float kWidestName = 5.5f; // in sizes of its letters: twice the head
    const auto player = parent.group(), head = player.group().scale(headScale);
    head.add(UiUtils::getMyHead("head_icon_1.png", {220, 220}));
    head.picture("head_frame_2.png").z(1);
    const std::string name =
        engine::shortened(UiUtils::transPetName(CDataSave::getInstance()->getPlayerInfo().pet_name), nameSize,
                          kWidestName * nameSize);
    player.add(createStreamLightLabel(name, nameSize, 0xEFC415FF, 0x913207FF, 0xFFEA0030, 0.6f), 2)
        .at(0, nameY);
    return player;
}

// Two conditions must hold: a level is running, and its offer to continue is open as a child of
// it. Callers have to check for null before they use the banner.
UiTipsBanner* reviveBanner(const Parent& panel, Vec2 place) {
    const CSceneGame* level = CSceneGame::getInstance();
    if (!level || !level->child("PopupLayerSelectContinue")) return nullptr;
    return panel.add(UiTipsBanner::createWithCollect(UiTipsBanner::Reborn), 30)
        .named("reviveBanner")
        .at(place);
}

void countDown(const TimePlate& plate, Call atEnd) {
    // The plate is captured by value because this closure outlives the call. The text changes at
    // once, but atEnd is played as an action on the label, which holds it back until the label is
    // on stage. Timer and reset message each keep this closure, so atEnd must bear being run
    // again.
    const Call end = [plate, atEnd = std::move(atEnd)] {
        showCompleted(plate, 150);
        play(plate.label, {atEnd});
    };
    countdown(plate.label, {.left = timeLeftOf(DataSorbelPass.countdownId),
                            .every = 0.5f,
                            .daysFrom = dk::one_day_second,
                            .atZero = end});
    // The next cycle, or another account's, may be here before the next look at the clock.
    listen(plate.label, Msg_SorbelPass_ResetData, end);
}

void showCompleted(const TimePlate& plate, float widest) {
    plate.label->setString(translated("completed"));
    // The fit has to follow the new text, whose width depends on the language.
    plate.label.fit(widest, 0.5f);
    plate.clock->setState(UiClock::Still);
}

} // namespace seasonpass
