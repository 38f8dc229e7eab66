// The two popups that offer the gold track, and the one that confirms it.

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/widgets/scroll_view.h"
#include "events/EventTime.h"
#include "events/pass/screens/PassLooks.h"
#include "gamedata/ConfigRecords.h"
#include "net/NetDataInAppPurchase.h"
#include "store/IapManager.h"
#include "store/screens/StorePopup.h"
#include "ui/awards/AwardRows.h"
#include "ui/nodes/UiTipsBanner.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using namespace seasonpass;

namespace {

// Without a banner this gives an empty Call, so the result of reviveBanner can be passed in
// unchecked. The lambda keeps the bare pointer, so the banner has to exist still when the Call
// runs.
Call shaking(UiTipsBanner* banner) {
    return banner ? [banner] { banner->shake(); } : Call{};
}

// The three things that the gold track brings at once.
Ui<Node> makeBenefits(const Parent& parent, float energyY) {
    // The texts are drawn at size 84 and then scaled by 0.5, so they show at 42, and the field's
    // width of 1240 covers 620 on the box.
    constexpr TextStyle kBenefit{
        .size = 84, .color = 0xFFF6C0FF, .outline{0x2D3B6DFF, 3}, .shadow{kBrown, -5}};
    const auto box =
        parent.piecePanel("common_shop_bg_1.png", {860, 418}, {100, 208, 2, 2}, UiUtils::LeftRight);
    // energyY moves the energy icon alone. The other two stay at 215 and 96, level with the second
    // and third text, so a caller passes about 330 to keep the icon beside the first.
    glow(energyCap(box).scale(0.4f).at(115, energyY).z(2)).atShare(0.45f, 0.4f);
    glow(framedHead(box).scale(0.35f).at(115, 215)).scale(1.2f);
    glow(box.picture("daily_reward_giftbox_7.png").scale(0.3f).at(115, 96).z(1)).scale(1.2f).centred();
    for (const auto& [key, y] :
         {std::pair{"Sorbelpass_006", 330.f}, {"Sorbelpass_007", 210}, {"Sorbelpass_008", 96}})
        box.field(key, kBenefit, {1240, 600}, 50, Align::Start).scale(0.5f).at(520, y);
    return box;
}

// An offer of the gold track: frame, time and price. It leaves when the track is bought or the time is over.
class PassOffer : public PopupLayerBase {
protected:
    void makeOffer(Name name, const Text& note, float noteY, float buttonY);
    // Run by the big button that makeOffer builds. One subclass starts the store purchase here,
    // the other leads to the pass's main page.
    virtual void onClickBtnPurchase() = 0;

private:
    void onPurchaseSuccess(const IapVerifyResult* bought);
};

// A subclass calls this first in its init, because it then adds its own content to m_panel. noteY
// places the dark plate and the text on it together, and buttonY places the button, so each offer
// can leave room for content of its own height.
void PassOffer::makeOffer(Name name, const Text& note, float noteY, float buttonY) {
    makeFrame({.name = name, .sheet = kSheet});
    makePanel(Size{1024, 1777}).named("bgpanel");
    m_panel.piecePanel("single/ice_cream_bg.png", {1079, 1870}, {530, 800, 19, 177}).scale(0.95f).centred();
    makeTitle("Sorbelpass_002", kTitle.sized(100)).at(512, 1680);
    makeCloseButton().at(950, 1660);
    darkPlate(m_panel, {897, 132}).at(512, noteY);
    m_panel.field(note, kCream.sized(92).edged(kBrown, 3, -5), {1680, 600}, 50).scale(0.5f).at(512, noteY);

    // The button is shown only if there is a product at this moment. Its title starts empty, as
    // showPrice gets the label to fill, together with a function that looks the product up afresh
    // instead of a pointer kept from now.
    const auto button = m_panel.button(kBigButton, [this] { onClickBtnPurchase(); })
                            .title(plain(""), kBigButtonText, kBigButtonTitle)
                            .named("buyBtn")
                            .shown(state().getProduct())
                            .at(512, buttonY);
    store::showPrice(titleOf(button), [] { return state().getProduct(); }, kBigButtonText);

    const TimePlate time = timePlate(m_panel);
    time.node.at(512, 1540).z(10);
    countDown(time, [this] { layerClose(); });
    // The message brings an untyped pointer, so the cast relies on the sender having posted an
    // IapVerifyResult. A null is sorted out in onPurchaseSuccess.
    listen(this, Msg_PurchaseSuccess,
           [this](void* data) { onPurchaseSuccess(static_cast<IapVerifyResult*>(data)); });
}

// Closes the offer after a purchase, whichever of the two popups is open. The confirmation is
// pushed from the closing callback, which still needs this popup for parent() and z().
void PassOffer::onPurchaseSuccess(const IapVerifyResult* bought) {
    const IapConfigData* product = state().getProduct();
    // The message may be about some other product, so the identifiers are compared. The purchased
    // flag must be set before the message is handled, or the offer stays open.
    if (!bought || !product || bought->identifier != product->identifier || !DataSorbelPass.purchased) return;
    UiUtils::hideWaitingLayer();
    closeThen([this] {
        // init of the confirmation clears this flag, so one purchase doesn't bring the
        // confirmation up twice.
        if (DataSorbelPass.showPurchaseSuccess)
            PopupLayerManager::getInstance()->push(PopupLayerEnum_ActSorbelPassPurchaseSuccess, parent(),
                                                   z());
    });
}

// Sells the gold track.
class PopupLayerActSorbelPassPurchase : public PassOffer {
public:
    bool init() override {
        makeOffer("PopupLayerActSorbelPassPurchase", "Sorbelpass_035", 450, 205);
        contentBox(m_panel, {897, 970}).at(512, 1064);
        const auto content =
            m_panel.piecePanel("single/sorbelpass_content_purchase.png", {867, 940}, {433, 600, 1, 1});
        content.at(512, 1062).picture("single/sorbelpass_gold_1.png").at(433, 660).z(2);
        looping(content, "spine_sorbelpass_baozang").at(433, 680).z(2);
        content.piecePanel("sorbelpass_tips_bg.png", {600, 101}, {38, 50, 2, 1}, UiUtils::LeftRight)
            .at(433, 475)
            .z(3)
            .label("Sorbelpass_030", TextStyle{.size = 96, .color = 0xFFF6C0FF}.edged(0x821E3AFF, 5, -5))
            .fit(520, 0.5f)
            .at(308, 54);
        makeBenefits(content, 330).at(434, 210).z(4);
        // The banner may be missing. The entrance then ends with an empty Call instead of the
        // shake.
        intoAnimate(shaking(reviveBanner(m_panel, {120, 1548})));
        return true;
    }

private:
    // This only starts the purchase and leaves the popup open. The end of it comes back as
    // Msg_PurchaseSuccess, which onPurchaseSuccess answers by closing.
    void onClickBtnPurchase() override {
        constexpr int kTooLate = 5; // seconds
        // With 5 seconds left or fewer the popup closes and no purchase begins, while 6 still go
        // through. The product is checked again here because it is dereferenced below.
        if (secondsLeft(DataSorbelPass.countdownId) <= kTooLate || !state().getProduct() ||
            DataSorbelPass.purchased)
            return layerClose();
        // Recorded before the store is called, so the start counts even if the player then
        // cancels.
        state().recordPurchaseStart();
        IapManager::getInstance()->purchase(state().getProduct()->identifier);
    }
};

// After a milestone: all that the gold track would hand out right now.
class PopupLayerActSorbelPassAllItems : public PassOffer {
public:
    bool init() override;

private:
    void initItems();
    Ui<Node> makeAward(const Parent& cell, const StrAwardBox& box);
    // This button doesn't buy. It opens the main page in place of the popup while the event runs,
    // and otherwise just closes.
    void onClickBtnPurchase() override {
        state().checkInActivityTime() ? openInstead(PopupLayerEnum_ActSorbelPassMain) : layerClose();
    }
    void onClickBtnHelp() {
        PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSorbelPassHelp, parent(), z());
    }

    // Made in init before initItems fills it. The gift buttons use it too, to stop the scrolling
    // on a tap.
    Ui<engine::ScrollView> m_grid;
};

bool PopupLayerActSorbelPassAllItems::init() {
    makeOffer("PopupLayerActSorbelPassAllItems", "Sorbelpass_009", 400, 200);
    const auto content = contentBox(m_panel, {897, 1070}).at(512, 1010);
    const auto inner = content.piecePanel("single/single_content_bg_3.png", {872, 1060}, {190, 175, 2, 3});
    UiUtils::deepColor(inner.scale(0.98f).at(448, 533), {95, 65, 188});

    const auto benefits = makeBenefits(content, 320).at(448, 790).z(1);
    benefits.label("Sorbelpass_030", kYellow.sized(108).edged(kBrown, 5, -5))
        .fit(600, 0.5f)
        .at(430, 414)
        .z(20);
    // The group carries the scale of 0.5, so the help button inside it shows at half its size.
    benefits.group()
        .scale(0.5f)
        .at(790, 350)
        .z(10)
        .button(kHelpButton, [this] { onClickBtnHelp(); })
        .named("helpBtn");
    content.picture("common_line_1.png").anchor(1, 0.5f).at(448, 560).z(2);
    content.picture("common_line_1.png").flippedX().anchor(0, 0.5f).at(448, 560).z(2);
    // Anchored at the middle of its lower edge, the grid reaches from 18 up to 550 and so ends
    // just under the dividing lines at 560.
    m_grid =
        content.add(make<engine::ScrollView>(Size{880, 532}), 3).named("grid").anchor(0.5f, 0).at(448, 18);
    initItems();
    intoAnimate();
    return true;
}

// Lays the boxes out in three columns from the top down. The inner size has to be set first, since
// the cells are placed from its upper edge.
void PopupLayerActSorbelPassAllItems::initItems() {
    constexpr size_t kColumns = 3;
    constexpr Vec2 kCell{270, 240};
    const std::vector<StrAwardBox> boxes = state().getGoldAwardBoxs();
    // Rounds up: 7 boxes give (7 + 2) / 3 = 3 rows, 6 give 2, and none give 0.
    const size_t rows = (boxes.size() + kColumns - 1) / kColumns;
    // The extra 20 leaves a margin of 10 above the first row and 10 below the last. Three rows
    // make 3 * 240 + 20 = 740.
    m_grid->setInnerSize({m_grid->contentSize().width, float(rows) * kCell.y + 20});
    const Size inner = m_grid->innerSize();
    for (size_t i = 0; i < boxes.size(); ++i) {
        const auto cell = m_grid.picture("sorbelpass_award_bg_2.png").scale(0.78f);
        // Heights count from the bottom, so a later row gets a smaller one. With an inner height
        // of 740 the rows stand at 610, 370 and 130.
        cell.at(rowX(i % kColumns, kColumns, kCell.x, inner.width / 2),
                inner.height - (float(i / kColumns) + 0.5f) * kCell.y - 10);
        makeAward(cell, boxes[i]).at(156, 158).z(1);
        looping(cell, "spine_sorbelpass_shaoguang_1", "idle").centred();
    }
}

// Box type 0 is shown as a plain award, and any other type as a gift box that can be tapped for a
// preview. The caller places whatever comes back, so even a box without awards returns a node, an
// empty group.
Ui<Node> PopupLayerActSorbelPassAllItems::makeAward(const Parent& cell, const StrAwardBox& box) {
    if (box.boxType == 0) {
        const Awards awards = awardsOf(box.award);
        if (awards.empty()) return cell.group();
        // Only the first award of the box is shown.
        return cell.add(UiAwardPageSorbelPass::create(awards.front().type, awards.front().count));
    }
    const auto button = cell.touchArea({300, 300}, {}).named("giftBtn").inList();
    button.add(UiUtils::makeGiftBox(box.boxType, box.boxId), -1).scale(0.72f).at(155, 148);
    button->setTouchDownColor({255, 255, 255});
    // The award is captured by value, because box belongs to a vector that is local to initItems
    // and gone by the time of a tap.
    button->onClick([this, button, award = box.award] {
        // The place is worked out at the tap, since scrolling moves the cell on the screen.
        const AwardPreviewData preview{
            .position = button->parent()->toWorld(button->position()), .anchorSize{0, 100}, .award = award};
        play(this, {0.01, [preview] { PopupLayerAwardPreview::show(preview); }});
        // The preview got its place once and doesn't follow, so a grid that rolled on would carry
        // the gift away from it.
        m_grid->stopScrolling();
    });
    return button;
}

// Confirms the purchase. On the map it leads on to the gifts; in a lost level, to the free revive.
class PopupLayerActSorbelPassPurchaseSuccess : public PopupLayerBase {
public:
    bool init() override;
    void layerClose() override;

private:
    static void makeTreasure(Ui<Node> box);

    // Set by init if there is a revive banner. layerClose chooses the way on by it.
    bool m_revives = false;
};

bool PopupLayerActSorbelPassPurchaseSuccess::init() {
    // Cleared as soon as the popup is built, so that onPurchaseSuccess won't push it again.
    DataSorbelPass.showPurchaseSuccess = false;
    makeFrame({.name = "PopupLayerActSorbelPassPurchaseSuccess",
               .sheet = kSheet,
               .panel = "single/shop_point_box.png",
               .panelName = "bgpanel",
               .title = "completed",
               .titleStyle = kTitle.sized(88).shadowed(0x814A35C0, -10),
               .titleAt{450, 1092},
               .closeName = "closeBtn",
               .closeAt{884, 1086}});
    m_panel.button(kBigButton, [this] { layerClose(); })
        .title("currency_ok", kBigButtonText, kBigButtonTitle)
        .named("okBtn")
        .at(474, 180);
    makeTreasure(contentBox(m_panel, {860, 680}).at(474, 630));
    UiTipsBanner* banner = reviveBanner(m_panel, {100, 968});
    m_revives = banner;
    intoAnimate(shaking(banner));
    return true;
}

// The z values set the layers: the two item icons at 1 lie behind the box at 2, the gold and the
// animation come at 3, the energy and the framed head at 4, the tick and the text at 5.
void PopupLayerActSorbelPassPurchaseSuccess::makeTreasure(Ui<Node> box) {
    box.picture("sorbelpass_box.png").at(430, 460).z(2);
    box.picture("single/sorbelpass_gold_2.png").at(430, 285).z(3);
    looping(box, "spine_sorbelpass_baozang").at(430, 450).z(3);
    box.picture("common_coin_item_boomandrow.png").scale(0.5f).at(256, 370).z(1);
    box.picture("common_coin_item_cross.png").scale(0.5f).at(595, 365).z(1);
    energyCap(box).scale(0.56f).at(300, 250).z(4);
    framedHead(box).scale(0.48f).at(490, 260).z(4);
    darkPlate(box, {812, 156}).at(430, 104);
    box.picture(kTick).scale(0.7f).at(130, 105).z(5);
    box.field("Sorbelpass_019", kCream.sized(120).outlined(kBrown, 5), {1180, 600})
        .scale(0.5f)
        .at(505, 108)
        .z(5);
}

// Msg_SorbelPass_Purchased goes out by either way. Here it is posted at once for a revive, or when
// no gifts are due; otherwise the claim popup posts it after its last page.
void PopupLayerActSorbelPassPurchaseSuccess::layerClose() {
    closeThen([this] {
        if (!m_revives && DataSorbelPass.showPurchaseClaim)
            PopupLayerManager::getInstance()->push(PopupLayerEnum_ActSorbelPassPurchaseClaim, parent(), z());
        else
            dk::MessageCenter::getInstance()->postMessage(Msg_SorbelPass_Purchased);
    });
}

} // namespace

POPUP_MAKER(PopupLayerActSorbelPassPurchase)
POPUP_MAKER(PopupLayerActSorbelPassAllItems)
POPUP_MAKER(PopupLayerActSorbelPassPurchaseSuccess)
