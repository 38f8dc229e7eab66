/*
 * Fills the shared announcement with the cooking event's texts and picture, and its start button
 * opens the kitchen in its place.
 */
#include "core/PopupLayerEnum.h"
#include "events/race/UserDataActivityCooking.h"
#include "ui/popup/EventPostPopup.h"

using namespace ui;

// Announces the cooking event, once in each cycle, and leads into the kitchen.
class PopupLayerActCookingPost : public EventPostPopup {
public:
    bool init() override {
        showPost({.name = "PopupLayerActCookingPost",
                  .title = "sorbelstore_title",
                  .picture = "single/cooking_content.png",
                  .words = "sorbelstore_notice",
                  .buttonTitle = "button_go",
                  .start = [this] { openInstead(PopupLayerEnum_ActCookingMain); },
                  .timeLeft = timeLeftOf(DataCooking.countdown, DataCooking.keep_ui)});
        // Recorded as soon as the post is built, so closing it without going to the kitchen counts
        // too.
        UserDataActivityCooking::recordShowPostLayer();
        return true;
    }
};

POPUP_MAKER(PopupLayerActCookingPost)
