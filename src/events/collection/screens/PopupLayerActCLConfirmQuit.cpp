/*
 * Warns before a level is given up, with the number of pieces at stake, and leads either back into
 * the level or on to the next failure screen. checkShowFaildLayer decides whether the popup
 * appears at all; init reads the count again for its label.
 */
#include "events/collection/screens/PopupLayerActCLConfirmQuit.h"

#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/screens/CollectionPopup.h"
#include "gamedata/AppRecords.h"

using namespace ui;

namespace {

// Both events count the same pieces.
int collectedInLevel() {
    // The line count of the level takes precedence. Otherwise the collect event's count is used,
    // or 0 while that event isn't enabled.
    if (DataCommon.lineCountsInLevel) return DataCommon.levelLineCount;
    const UserDataActivityCollectPiece& pieces = *UserDataActivityCollectPiece::getInstance();
    return pieces.checkCollectEnabel(false) ? pieces.getCollectCount() : 0;
}

} // namespace

POPUP_MAKER(PopupLayerActCLConfirmQuit)

bool PopupLayerActCLConfirmQuit::checkShowFaildLayer() {
    // With a count of 0 the && stops before a popup is made, and the caller gets false.
    return collectedInLevel() > 0 && showInLevel(make<PopupLayerActCLConfirmQuit>());
}

bool PopupLayerActCLConfirmQuit::init() {
    const auto panel = makeFrame({.name = "PopupLayerActCLConfirmQuit",
                                  .sheet = "activity_cl_confirmquit_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "christmas_areyousure"});
    panel.field("christmas_text_ifyou", collection_style::kText, {750, 150}, 30).layout("des_1").z(1);
    const auto board = panel.picture("confirmquit_window_quantity.png").layout("numberPanel");
    board.label(plain(collectedInLevel()), collection_style::kNumber).layout("numberLabel");
    makeCloseButton().layout("closeBtn");
    panel.button("common_btn_green_1.png", [this] { keepGoing(); })
        .title("christmas_keepgoing", kButtonText, {242, 90})
        .layout("continueBtn");
    applyLayout("PopupLayerActCLConfirmQuit");
    intoAnimate();
    return true;
}

void PopupLayerActCLConfirmQuit::layerClose() {
    // Giving up comes before the next failure screen; both are left to closeThen.
    closeThen([] {
        selectGiveUp();
        showNextFaildLayer();
    });
}
