#include "core/PopupLayerEnum.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

const rig::Setup kPass{.level = 30, .events = {"pass"}};
constexpr int kToTheTop = 32; // points

// A member who has seen all his progress, and then `popup`.
auto member(int points, bool bought, PopupLayerEnum popup, double seconds = 1.5) {
    return [=](Game& game) {
        auto& pass = *UserDataActivitySorbelPass::getInstance();
        pass.refresuOldDataStep();
        pass.recordGuidance();
        pass.addScore(points);
        pass.refresuOldDataAll();
        pass.setLevelAwardClaimFlag("1101", true, true);
        if (bought) pass.requestNet_Purchase(DataSorbelPass.cycling);
        DataSorbelPass.showPurchaseSuccess = DataSorbelPass.showPurchaseClaim = false;
        game.open(popup, seconds);
    };
}

auto seasonOver(PopupLayerEnum popup, double seconds) {
    return [=](Game& game) {
        member(kToTheTop + 6, false, PopupLayerEnum_ActSorbelPassHelp)(game);
        game.back();
        game.save().addOneIapRecord("order.1", "sorbel_pass", "receipt.order.1", "");
        game.runUntil([] { return DataSorbelPass.purchased; });
        game.skip(game.server().event("pass").cycle().left + 1);
        game.open(popup, seconds);
    };
}

auto backUntilClear(int presses) {
    return [=](Game& game) {
        for (int i = 0; i < presses; ++i)
            game.back(2);
    };
}

const Rows kRows{
    {"pass_post", kPass, member(0, false, PopupLayerEnum_ActSorbelPassPost), backUntilClear(2)},
    {"pass_post_over", kPass, seasonOver(PopupLayerEnum_ActSorbelPassPost, 1)},
    {"pass_guidance", kPass, [](Game& game) { game.open(PopupLayerEnum_ActSorbelPassMain, 6.5); }, noWayOut},
    {"pass_main_first", kPass, member(0, false, PopupLayerEnum_ActSorbelPassMain)},
    {"pass_main_bought", kPass, member(7, true, PopupLayerEnum_ActSorbelPassMain)},
    {"pass_main_top", kPass, member(kToTheTop + 7, true, PopupLayerEnum_ActSorbelPassMain)},
    {"pass_main_top_locked", kPass, member(kToTheTop - 1, false, PopupLayerEnum_ActSorbelPassMain)},
    {"pass_help", kPass, member(0, false, PopupLayerEnum_ActSorbelPassHelp)},
    {"pass_help_bought", kPass, member(0, true, PopupLayerEnum_ActSorbelPassHelp)},
    {"pass_purchase", kPass, member(0, false, PopupLayerEnum_ActSorbelPassPurchase)},
    {"pass_all_items", kPass, member(20, false, PopupLayerEnum_ActSorbelPassAllItems)},
    {"pass_success", kPass, member(0, true, PopupLayerEnum_ActSorbelPassPurchaseSuccess)},
    {"pass_gifts_first", kPass, member(0, true, PopupLayerEnum_ActSorbelPassPurchaseClaim),
     backUntilClear(3)},
    {"pass_gifts_second", kPass, member(0, true, PopupLayerEnum_ActSorbelPassPurchaseClaim, 3.6),
     backUntilClear(2)},
    {"pass_gifts_last", kPass, member(0, true, PopupLayerEnum_ActSorbelPassPurchaseClaim, 6.5)},
    {"pass_safe", kPass, seasonOver(PopupLayerEnum_ActSorbelPassFinishBox, 2.5), backUntilClear(4)},
    {"pass_awards_left", kPass,
     [](Game& game) {
         seasonOver(PopupLayerEnum_ActSorbelPassFinishBox, 2.5)(game);
         game.tap("claimNode", 4);
     },
     backUntilClear(1)},
};

} // namespace
} // namespace gallery
