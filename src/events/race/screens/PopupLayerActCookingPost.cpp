#include "events/race/UserDataActivityCooking.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// Announces the cooking event, once in each cycle, and leads into the kitchen.
class PopupLayerActCookingPost : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerActCookingPost",
                                      .panel = "single/ice_cream_bg.png",
                                      .panelName = "bgpanel",
                                      .title = "sorbelstore_title",
                                      .titleAt{535, 1655},
                                      .closeName = "closeBtn",
                                      .closeAt{975, 1625}});
        const auto time = panel.slice("common_res_bg_2.png", {52, 52, 40, 2}, {500, 106})
                              .at(516, 1450)
                              .label(plain(""), {.font = Font_TTF_FZCY, .size = 72, .outline{0x7A2D24FF, 5}})
                              .at(250, 50);
        panel.picture("single/cooking_content.png").at(530, 940);
        panel.slice("common_res_bg_9.png", {50, 50, 20, 11}, {720, 160})
            .at(panel->contentSize().width / 2, 400)
            .field("sorbelstore_notice", {.shadow{0x963100FF, -10}}, {660, 300})
            .centred();
        panel.button("common_btn_green_1.png", [this] { openInstead(PopupLayerEnum_ActCookingMain); })
            .title("button_go", kButtonText, {242, 90})
            .named("startBtn")
            .at(515, 200);

        intoAnimate();
        countdown(time, {.left = timeLeftOf(DataCooking.countdown, DataCooking.keep_ui),
                         .atZero = [this] { layerClose(); }});
        UserDataActivityCooking::recordShowPostLayer();
        return true;
    }
};

POPUP_MAKER(PopupLayerActCookingPost)
