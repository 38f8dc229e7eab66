/*
 * Shows the greeting of the cup contest: a framed panel with an animation, a description, a start
 * button and the time that is left. Control starts in init, which builds the panel, sets the clock
 * on it and then waits for one of several ends. The start button leads on to the newest level of
 * the map, while the clock at zero or the message about a failed join just closes the popup.
 */
#include "core/Constants.h"
#include "core/time/Days.h"
#include "engine/clip.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "map/scene/MapPopups.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/TextWell.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

// Invites to the cup contest, once a day, and is the help page of its main screen too.
class PopupLayerActSorbelCupPost : public PopupLayerBase {
public:
    bool init() override {
        initUI();
        intoAnimate();
        // The plate stands on m_panel, so it comes after initUI, where the frame is made. It is
        // renewed every half second.
        timePlate(m_panel, {.left = timeLeftOf(DataSorbelCup.countdown_id, DataSorbelCup.time_for_resulting),
                            .every = 0.5f,
                            .daysFrom = dk::one_day_second,
                            .atZero = [this] { layerClose(); }})
            .node.at(525, 1500)
            .z(1);
        listen(this, Msg_SorbelCup_JoinFaild, [this] { layerClose(); });
        // Recorded at every opening, also when the popup serves as the help page.
        UserDataActivitySorbelCup::getInstance()->recordShowGreetLayer();
        return true;
    }

private:
    void initUI() {
        constexpr TextStyle kDescription =
            TextStyle{.size = 110, .color = 0xFFFBC0FF}.edged(0x692B2BFF, 3, -5);
        constexpr TextStyle kStart{.size = 80, .outline{0x3E8219FF, 3}, .shadow{0x3E8219FF, -3, 0, 0}};
        const auto panel = makeFrame({.name = "PopupLayerActSorbelCupPost",
                                      .panel = "single/ice_cream_bg.png",
                                      .panelScale = 0.95f,
                                      .title = "sorbelcup_title",
                                      .titleAt{525, 1655},
                                      .closeName = "closeBtn",
                                      .closeAt{975, 1625}});
        const auto content =
            panel.piecePanel("single/single_content_bg_1.png", {897, 950}, {440, 200, 17, 5}).at(525, 1024);
        // The inner panel is the mask for the animation. It is 30 narrower and 24 lower than the
        // content panel and sits about at its middle, which leaves a rim of some 15 at the sides
        // and 12 above and below.
        const auto window = content.add(make<engine::ClipNode>(UiUtils::createPiecePanel(
            "single/single_content_bg_3.png", UiUtils::Normal, {867, 926}, {190, 175, 2, 3})));
        window.at(450, 474)->setAlphaThreshold(0.5f);
        perform(window.skeleton("spine_ui_sorbelcup_welcome").scale(1.01f).at(0, -140), "", "breath");

        textWell(panel, {897, 180}).at(525, 436);
        // Laid out at double size and halved: 1680 becomes 840 wide, which fits the 897 of the
        // well.
        panel.field("sorbelcup_desc", kDescription, {1680, 600}, 60).scale(0.5f).at(525, 432);
        panel.button("common_btn_green_16.png", [this] { closeThen(openNewestLevelOnMap); })
            .title("button_paly", kStart, {282, 118})
            .named("startBtn")
            .at(525, 215);
    }
};
POPUP_MAKER(PopupLayerActSorbelCupPost)
