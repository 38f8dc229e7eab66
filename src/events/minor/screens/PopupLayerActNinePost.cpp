/*
 * Builds the popup for a new cycle of the nine event and closes it when the event runs out.
 * Opening it already records it as shown, whichever button the player then uses. The play button
 * closes the popup before it leads to the garden, while the close button just ends it.
 */
#include "events/EventTime.h"
#include "events/minor/UserDataActivityNine.h"
#include "map/scene/CSceneStage.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

void enterGarden() {
    // The popup may be open while there is no map scene; then nothing is entered.
    if (CSceneStage* map = CSceneStage::getInstance()) map->switchEnterStageActNineLayer();
}

} // namespace

// Announces a new cycle of the nine event, once, and leads to its garden.
class PopupLayerActNinePost : public PopupLayerBase {
public:
    bool init() override;
};
POPUP_MAKER(PopupLayerActNinePost)

bool PopupLayerActNinePost::init() {
    UserDataActivityNine::getInstance()->recordPostLayer();
    const auto panel = makeFrame({.name = "PopupLayerActNinePost",
                                  .panel = "single/level_information_box.png",
                                  .panelName = "panel",
                                  .panelInLayout = true});
    panel.picture("single/activity_nine_post.png").layout("contentSpr");
    makeTitle("title.act.nine.post").layout("titleSpr");
    panel.field("content.act.nine.post", kBody.sized(45), {760, 400}).layout("labelDesc");
    makeCloseButton().named("close_btn").layout("btnClose");
    panel.button("common_btn_green_1.png", [this] { closeThen(enterGarden); })
        .title("collect.button.ok", kButtonText, {242, 96})
        .layout("playBtn");
    applyLayout("PopupLayerActNinePost");
    intoAnimate();
    // The event can end while the popup is open, so the countdown is checked once a second.
    every(1, "deadline", [this](float) {
        if (secondsLeft(DataActivityNine.countdown) < 1) layerClose();
    });
    return true;
}
