/*
 * Fills in a ready-made two-button notice for leaving the game: the red button closes the app, and
 * the green one names no action of its own.
 */
#include "platform/PlatformInterface.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// The back key on the home scene: does the player want to leave?
class PopupLayerExitGame : public PopupLayerBase {
public:
    bool init() override {
        constexpr TextStyle kChoice{.font = Font_TTF_FZCY};
        // The positions come from the layout named PopupLayerEnergyPost, not from one named after
        // this class, so moving things in that layout moves them here too.
        makeNotice({
            .frame{.name = "PopupLayerExitGame", .panel = "single/target_bg.png", .panelInLayout = true},
            .text{.text = "gp_are", .style = kBody.sized(72), .box{800, 150}, .lineHeight = 48},
            .button{.picture = "common_btn_red_3.png",
                    .title = "gp_quit",
                    .style = kChoice.outlined(0xC80E1CFF, 4),
                    .titleAt{207, 73},
                    .click = PlatformInterface::CloseApp},
            .second{.picture = "common_btn_green_13.png",
                    .title = "gp_cancel",
                    .style = kChoice.outlined(0x29B70BFF, 4),
                    .titleAt{207, 73},
                    .name = "cancelBtn"},
            .layout = "PopupLayerEnergyPost",
        });
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerExitGame)
