/*
 * Builds a full-screen notice out of a background picture, a mask, a text band and one button,
 * then reports that it was shown. create() stores the caller's callback in the popup, init() sets
 * out the scene, and addTexts() places the wording by shares of the root's size.
 */
#include "popups/system/PopupLayerAppTrackingTransparency.h"

#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

POPUP_MAKER(PopupLayerAppTrackingTransparency)

PopupLayerAppTrackingTransparency* PopupLayerAppTrackingTransparency::create(Call done) {
    auto* popup = make<PopupLayerAppTrackingTransparency>();
    popup->m_done = std::move(done);
    return popup;
}

bool PopupLayerAppTrackingTransparency::init() {
    makeFrame({.name = "PopupLayerAppTrackingTransparency"});
    const Size size = VisibleRect::getVisibleSize();
    const auto root = makePanel(size);
    const auto background = root.picture("single/gameloading_bg.jpg").centred();
    const Size own = background->contentSize();
    // The larger ratio makes the picture cover the screen, with the excess running over the edges.
    // On a 1080x2400 screen a 1080x1920 picture gives 1 and 1.25, so it grows to 1350x2400.
    background.scale(std::max(size.width / own.width, size.height / own.height));
    root.slice("single/gameloading_mask.png", {1, 6, 2, 900}, size).centred();
    root.slice("common_res_bg_27.png", {60, 60, 4, 4}, {size.width, 0.33f * size.height}).centred();
    addTexts(root);

    const auto button =
        root.button("common_btn_green_4.png", {}).title("att_continue", kButtonText.sized(90));
    button.named("btnContinue").atShare(0.5f, 0.14f)->onClick([this, button] {
        button->m_bEnable = false;
        if (!checkPostLayer()) leaveParent();
    });
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ATT_Show);
    return true;
}

void PopupLayerAppTrackingTransparency::addTexts(Ui<Node> root) {
    const float width = 0.76f * root->contentSize().width;
    constexpr TextStyle kHeading = kTitle.sized(72);
    root
        .add(createRichLabel(
            width, {{translated("att_1"), kHeading}, {translated("att_2"), kHeading.colored(0xFFEA00FF)}},
            Align::Centre))
        .atShare(0.5f, 0.78f);
    // These strings are already translated when the bullet is put before them, hence plain(),
    // while att_5 below goes in as a key.
    for (const auto& [key, height] : {std::pair{"att_3", 0.6f}, std::pair{"att_4", 0.53f}})
        root.field(plain("· " + translated(key)), kBody.sized(60), {width, 160}, 0, Align::Start)
            .atShare(0.5f, height);
    root.field("att_5", {.size = 48, .color = 0xD25400FF}, {width, 400}, 0, Align::Start)
        .atShare(0.5f, 0.42f);
}
