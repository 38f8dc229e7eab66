/*
 * Asks for a confirmation before disconnecting; accepting passes the opener's callback to
 * closeThen, while the close button leaves it unused.
 */
#include "social/screens/PopupLayerLogoutConfirm.h"

using namespace ui;

POPUP_MAKER(PopupLayerLogoutConfirm)

bool PopupLayerLogoutConfirm::init() {
    const auto panel = makeFrame({.name = "PopupLayerLogoutConfirm",
                                  .sheet = "popup_logoutconfirm_#0",
                                  .panel = "single/ice_pink_cream_bg.png"});
    const auto picture = panel.picture("operate_result_areyousure.png").layout("contenSprite");
    picture.label("christmas_areyousure", {.size = 45, .color = 0xFDF0E3FF, .outline{0x6D2315FF, 4}})
        .layout("lab1");
    constexpr TextStyle kText{.size = 45, .color = 0xFEFFFFFF, .shadow{0x6925059A, -1, 0, 5}};
    picture.field("operate_result_areyousure", kText, {750, 250}, 30).layout("lab2");
    // The exchange moves the callback out and leaves null behind, so a second press during the
    // closing can't run it twice. closeThen owns it from then on and doesn't need the popup's
    // member.
    panel.button("common_btn_red_2.png", [this] { closeThen(std::exchange(m_acceptCallBack, nullptr)); })
        .title("disconnect_op", kButtonText, {316, 85})
        .layout("acceptButton");
    makeCloseButton().named("cancelButton").layout("cancelButton");
    applyLayout("PopupLayerLogoutConfirm");
    intoAnimate();
    return true;
}
