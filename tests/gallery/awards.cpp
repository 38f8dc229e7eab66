/*
 * Adds the rows that picture the award popups, each filled from an award string of name=count
 * parts joined by "+". Most rows go through tapped(), which builds the popup when the row is shown
 * and closes it with a tap on a fixed point; the others spell out their own steps. Constructing
 * kRows appends them all to the list that the gallery shares.
 */
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "popups/awards/PopupLayerAward.h"
#include "popups/awards/PopupLayerAwardClaim.h"
#include "popups/awards/PopupLayerAwardCommon.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "popups/awards/PopupLayerPurchaseSuccess.h"
#include "popups/awards/PopupLayerReward.h"
#include "popups/awards/PopupLayerTreasureBox.h"
#include "social/SorbelFacebookManager.h"
#include "tests/gallery/gallery.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/notices/PopupLayerCollectPreview.h"

namespace gallery {
namespace {

const std::string kThree = "Gold=500+Goods_5=2+Unlimit_Goods_1=1.5";
// Each string extends the one above, to 3, 7 and 13 awards, so that layouts meet short and long
// lists. Constants of one file are initialised from top to bottom, so this order must stay.
const std::string kSeven = kThree + "+EnergyTime=0.5+Goods_2=1+Goods_3=3+Goods_7=10";
const std::string kAll =
    kSeven + "+Energy=5+Goods_1=1+Goods_4=2+Goods_6=2+Unlimit_Goods_2=24+Unlimit_Goods_3=2";

void tapAnywhere(Game& game) {
    game.kit().tap(Vec2{540, 500});
    game.run(1.5);
}

// The popup is made inside the lambda because the table itself is built during static
// initialisation, before a game runs. Both the name and the maker are copied, as the row outlives
// this call.
Row tapped(std::string name, std::function<Node*()> make) {
    return {"award_" + name, {}, [make](Game& game) { game.add(make(), 3); }, tapAnywhere};
}

// Switches sharing on before the popup joins the scene, and returns it as a plain node, which is
// what tapped() expects of a maker.
Node* withShare(PopupLayerFullScreenAward* display) {
    display->showShareEnable(ShareDialog_LevelGift);
    return display;
}

Node* waitingAwards(const std::string& award) {
    return PopupLayerAwardCommon::create(
        {.title = "The season is over", .subTitle = "These rewards are still yours", .award = award});
}

const Rows kRows{
    tapped("common", [] { return waitingAwards(kThree + "+Goods_6=1"); }),
    tapped("common_all", [] { return waitingAwards(kAll); }),
    tapped("purchase", [] { return PopupLayerPurchaseSuccess::create(kSeven); }),
    tapped("purchase_gold",
           [] {
               return PopupLayerPurchaseSuccess::create("Gold=1200", "Heap of gold",
                                                        "common_shop_jinbi_03.png");
           }),
    tapped("fullscreen", [] { return withShare(PopupLayerFullScreenAward::create(kThree)); }),
    tapped("fullscreen_seven", [] { return PopupLayerFullScreenAward::create(kSeven); }),
    tapped("claim", [] { return PopupLayerAwardClaim::create(kSeven); }),
    tapped("box", [] { return PopupLayerBoxAward::create(7, kThree); }),
    tapped("box_cube", [] { return PopupLayerBoxAward::create(13, kSeven, "A gift for joining the cup!"); }),
    tapped("box_none", [] { return PopupLayerBoxAward::create(0, "Gold=50"); }),
    tapped("treasure",
           [] { return PopupLayerTreasureBox::create(kThree, "Your stars have filled the chest!"); }),
    {"award_reward",
     {},
     [](Game& game) { game.add(PopupLayerReward::create("Congratulations!", kThree)); },
     [](Game& game) { game.tap("claimBtn"); }},
    {"award_gift",
     {},
     [](Game& game) { game.add(PopupLayerAward::create(kThree, 2, "Win level 40 to open this gift!")); }},
    {"award_preview",
     {},
     [](Game& game) {
         // One picture covers two previews: seven awards without a hint, and a single award with a
         // hint that is given a width of 360.
         PopupLayerAwardPreview::show({.position{120, 700}, .anchorSize{0, 80}, .award = kSeven});
         PopupLayerAwardPreview::show({.position{800, 1800},
                                       .award = "Gold=50",
                                       .hint = "Win level 12 to get this gift",
                                       .hintWidth = 360});
         // The picture is taken when this function returns, so the previews get a second to appear
         // first.
         game.run(1);
     },
     [](Game& game) { game.back(), tapAnywhere(game); }},
    {"award_points",
     {.level = 60, .events = {"pass", "cup"}},
     [](Game& game) {
         DataSorbelPass.level = DataSorbelCup.score = 1; // has joined both
         PopupLayerCollectPreview::show({.position{900, 1300}, .points = 3, .events{26, 28}});
         game.run(1);
     }},
};

} // namespace
} // namespace gallery
