#include "tests/gallery/gallery.h"
#include "ui/nodes/UiTipsBanner.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/notices/PopupLayerException.h"

namespace gallery {
namespace {

auto error(ExceptionState state) {
    return [state](Game& game) { game.add(PopupLayerException::create(state)); };
}

auto consume(ConsumeState state) {
    return [state](Game& game) {
        GoldConsumeLayer::showConsumeLayer(state);
        game.run(1);
    };
}

void confirm(Game& game) {
    game.tap("confirmBtn");
}

void bannersAndBoxes(Game& game) {
    const auto page = ui::Ui<Node>{game.scene()}.group().at(VisibleRect::center());
    for (const auto kind : {UiTipsBanner::Reborn, UiTipsBanner::CollectOnce, UiTipsBanner::CollectThrice})
        page.add(UiTipsBanner::createWithCollect(kind)).at(ui::rowX(kind, 3, 330, 0), 500);
    page.add(UiUtils::makeGiftBox(UiUtils::GiftBoxSkeleton, 3)).at(-200, -300);
    page.add(UiUtils::makeGiftBox(UiUtils::GiftBoxPicture, 7)).at(200, -300);
    game.tap("bannerButton", 2);
}

const Rows kRows{
    {"notice_error_network", {}, error(ExceptionState_Network), confirm},
    {"notice_error_received", {}, error(ExceptionState_Receive)},
    {"notice_error_storage", {}, error(ExceptionState_Storage)},
    {"notice_consume_waiting", {}, consume(ConsumeState_Waiting), consume(ConsumeState_Done)},
    {"notice_consume_no_store", {}, consume(ConsumeState_StoreUnavailable), confirm},
    {"notice_consume_no_connection", {}, consume(ConsumeState_ConnectionFailed)},
    {"toolkit_banners_and_boxes", {}, bannersAndBoxes, noWayOut},
};

} // namespace
} // namespace gallery
