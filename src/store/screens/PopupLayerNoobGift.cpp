/*
 * Offers a single discounted pack with its awards, a countdown and a buy button, and closes when
 * the time is up. DataNoobPurchaseGift supplies the switch, the countdown and the product
 * identifier. initUI copies that identifier once, and the awards, the price and the purchase all
 * go through the copy. Closing the popup in the scene named GameScene leads on to the level
 * selection.
 */
#include "engine/stage.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "level/screens/scene/CSceneGame.h"
#include "store/screens/StorePopup.h"
#include "ui/awards/AwardRows.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

// In a level the offer comes after a loss, when nothing else is left to tap.
void leaveLevel() {
    if (engine::Stage::sceneName() == "GameScene") CSceneGame::jumpToStageLevelSelect();
}

} // namespace

// The pack that new players get cheap, for a few days.
class PopupLayerNoobGift : public StorePopup {
public:
    bool init() override;
    void layerClose() override { closeThen(leaveLevel); }

private:
    void initUI();
    Ui<Node> createDiscountPanel(const IapConfigData* product);
};
POPUP_MAKER(PopupLayerNoobGift)

bool PopupLayerNoobGift::init() {
    initUI();
    intoAnimate();
    showSales(AfterSale::Leaves, leaveLevel);

    // A gift that is switched off counts as having no time left, whatever its countdown says. The
    // record is read anew on each call, so switching it off while the popup is open counts too.
    const auto left = [] {
        return DataNoobPurchaseGift.gift_enable != 0 ? timeLeftOf(DataNoobPurchaseGift.countdown)() : 0;
    };
    closeWhenOver(left);
    // The time can be over before the popup has even opened; it then closes from within init,
    // which still returns true.
    if (left() <= 0) layerClose();
    return true;
}

void PopupLayerNoobGift::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerNoobGift",
                                  .panel = "single/level_information_box.png",
                                  .title = "noobgift.title",
                                  .titleAt{530, 1330},
                                  .closeName = "closeBtn",
                                  .closeAt{975, 1200}});
    const auto time = countdownPanel(panel).at(530, 1120).label(plain(""), kCountdownText);
    countdown(time.scale(kCountdownScale).atShare(0.5f, 0.54f),
              {.left = timeLeftOf(DataNoobPurchaseGift.countdown), .daysFrom = store::kCountdownDaysFrom});
    // The one that he sees, also when the server has chosen another by the tap.
    const store::Product gift = [own = DataNoobPurchaseGift.identifier] { return store::productOf(own); };
    createDiscountPanel(gift()).at(530, 740);
    panel.field("noobgift.des", kBody.sized(50), {860, 130}).at(530, 365);
    const auto buy = panel.button("common_btn_green_11.png", [gift] { store::buy(gift()); });
    store::addPrice(buy.named("buyBtn").at(530, 185), gift);
    addGoldBar();
}

Ui<Node> PopupLayerNoobGift::createDiscountPanel(const IapConfigData* product) {
    constexpr TextStyle kNumber{.size = 104, .color = 0xFFE400FF, .outline{0x974919FF, 5}};
    constexpr Vec2 kAwardsMiddle{200, 300}, kCell{140, 145};
    const auto panel = m_panel.picture("single/act_first_bg.png");
    // Without a product the bare picture is returned, so initUI can place it all the same.
    if (!product) return panel;

    const Awards awards = awardsOf(product->goods);
    const RowLengths rows = rowsOf(awards.size(), 2);
    // Centres the rows on y 300: a single row sits at 300, and with two the first is at 300 + 145
    // / 2 = 372.5. The cast comes before the subtraction, as an unsigned size of 0 would wrap
    // around.
    const Vec2 first = kAwardsMiddle + Vec2{0, kCell.y * (float(rows.size()) - 1) / 2};
    awardRows(panel, AwardPage_NoobGift, awards, {rows, first, kCell});
    store::addDiscount(panel, product->discount, {kNumber, kNumber.sized(38).outlined(0x974919FF, 3)})
        .at(675, 460);
    return panel;
}
