#include "map/MapShows.h"

#include "ui/Sounds.h"

using namespace ui;

void dropGift(const GiftDrop& drop) {
    Ui{drop.box}.at(VisibleRect::top() + Vec2{0, 300}).shown(true);
    const auto open = [drop] {
        perform(drop.box, drop.opening, drop.opened);
        playSound(kGiftSound);
    };
    const auto finish = [drop] {
        drop.shade->leaveParent();
        drop.then();
    };
    play(drop.box, {ease(SineIn, moveTo(drop.fallSeconds, VisibleRect::center())), open, drop.openSeconds,
                    finish, removeSelf()});
}

float playStarUp(Node* picture, int stars, float scale, float wait) {
    constexpr float kSecondsEach = 0.5f;
    const float seconds = float(stars) * kSecondsEach;
    picture->setVisible(false);
    const auto show = Ui{picture->parent()}
                          .skeleton("spine_gamemap_special_lvstar", "spine_gamemap_activitynine_#0.atlas")
                          .at(picture->position())
                          .scale(scale)
                          .z(picture->z())
                          .shown(false);
    const auto begin = [show, stars] { perform(show.shown(true), filled("lv%d", stars)); };
    play(show, {wait, begin, seconds, [picture] { picture->setVisible(true); }, removeSelf()});
    return seconds;
}
