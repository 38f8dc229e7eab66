/*
 * Makes and animates the pieces from which award displays are put together: light, ribbon, prompt,
 * boxes, sparks and the sharing tick box. The functions keep no state between calls; what they
 * make hangs on the given parent. Whether sharing may be offered is read from the saved network
 * bindings at each call.
 */
#include "popups/awards/AwardStage.h"

#include "engine/particles.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "ui/Sounds.h"
#include "ui/nodes/ControlResourceLayer.h"

namespace ui {

Ui<Skeleton> stageLight(const Parent& parent) {
    return parent.skeleton("spine_tx_commonlight").shown(false);
}

void lightUp(Skeleton* light) {
    light->setVisible(true);
    perform(light, "in", "breath");
}

Ui<Sprite> stageRibbon(const Parent& parent) {
    constexpr char kHalf[] = "single/congratulations_ribbon.png";
    // Anchor 1 puts the right edge of this half at its position, and share 1 of its width is the
    // same edge, where the mirrored half begins. As children, that half and the title follow each
    // move and scale.
    const auto left = parent.picture(kHalf).named("titleSprite").anchor(1, 0.5f);
    left.picture(kHalf).flippedX().anchor(0, 0.5f).atShare(1, 0.5f);
    left.label("daily_reward2", {.size = 72, .outline{0xC10804FF, 4}})
        .fit(UiUtils::TitleLongLimit)
        .atShare(1, 0.66f)
        .z(1);
    return left;
}

ActionInterval* ribbonPulse() {
    // One pulse lasts a second and ends at scale 1, so a ribbon meant to rest at another size
    // would be pulled away from it.
    return forever(steps({scaleTo(0.5f, 1.02f), scaleTo(0.5f, 1)}));
}

Ui<Label> claimPrompt(const Parent& holder) {
    perform(holder.skeleton("spine_tx_commonskip").centred().z(-1), "", "animation");
    return holder.label("claim_currency", {.size = 56, .color = 0xE9E9E9FF, .outline{0x823410FF, 4}})
        .centred();
}

Ui<Skeleton> stageBox(const Parent& parent, int kind) {
    // The cubes share one stem and differ in the last name: kind 12 gives "icon_cubebox1" with
    // "open_2", while kind 3 gives "icon_box3" with "3".
    const bool cube = kind >= kFirstCube;
    const std::string stem = cube ? "icon_cubebox1" : filled("icon_box%d", kind);
    const auto box = parent.skeleton(stem, stem + "#0.atlas",
                                     cube ? filled("open_%d", kind - kFirstCube) : std::to_string(kind));
    // Climbs to the nearest ControlResourceLayer, so the parent must already hang below one. With
    // none above, nothing is loaded here.
    for (Node* node = box; node; node = node->parent())
        if (auto* screen = dynamic_cast<ControlResourceLayer*>(node)) {
            screen->resourceLoad("", stem + "#0.webp");
            break;
        }
    perform(box, "", "Animations0");
    return box;
}

void boxSparks(const Parent& parent, Vec2 box, float puffAbove, int z) {
    parent.burst("effect_particle_icon_box_1.plist").at(box + Vec2{0, puffAbove}).scale(3).z(z);
    parent.burst("effect_particle_icon_box_2.plist").at(box).scale(2).z(z);
    parent.burst("effect_particle_icon_box_3.plist").at(box).scale(2).z(z);
}

Ui<Skeleton> dropGiftBox(ControlResourceLayer* screen, Call opened) {
    screen->resourceLoad("", "map_box#0.webp");
    const auto box = Ui{screen}.skeleton("map_box", "map_box#0.atlas", "box2");
    perform(box.at(VisibleRect::top() + Vec2{0, 300}), "", "breath");
    // Captures the box by value, since it runs long after this function has returned.
    const auto open = [box] {
        perform(box, "open");
        playSound(kGiftSound);
    };
    // `opened` is called about 1.8 s after the start (0.5 falling, 1.3 open), while the box is
    // still in place.
    play(box,
         {ease(SineIn, moveTo(0.5f, VisibleRect::center())), open, 1.3, std::move(opened), removeSelf()});
    return box;
}

Ui<engine::CheckBox> shareCheckBox(const Parent& parent) {
    constexpr TextStyle kCaption{.size = 45, .color = 0xFEFFFFFF, .shadow{0x6925059A, -10}};
    const auto box =
        parent.add(make<engine::CheckBox>(engine::Button::Pictures::fromFrames("common_share_img_0.png"),
                                          engine::Frames::get("common_share_img_1.png")));
    box->setChecked(CDataSave::getInstance()->getConnetedServer(SocialType_Facebook));
    box.field("popup_award_share", kCaption, {220, 80}, 0, Align::Start).anchor(0, 0.5f).atShare(0.4f, 0.5f);
    return box.named("shareCheckBox");
}

bool mayOfferSharing() {
    CDataSave* save = CDataSave::getInstance();
    // A binding to Facebook doesn't count against the player, nor does having none.
    return !save->getConnetedServer(SocialType_Apple) && !save->getConnetedServer(SocialType_Wechat);
}

bool sharingIsOffered() {
    return SorbelFacebookManager::isOffered() && mayOfferSharing();
}

void growIn(Node* node, float after, float seconds) {
    // Zeroed at once and not when `after` is over, so that the node doesn't show during the wait.
    // Its earlier scale is lost.
    node->setScale(0);
    play(node, {after, scaleTo(seconds, 1)});
}

} // namespace ui
