/*
 * Builds the gold shop as one scrolling list and keeps it in step with offers, configuration and
 * purchases. makeItems creates the nodes from the current data, refreshItems chooses which to show
 * and lays them out, and rebuild runs both. update asks for a rebuild when an offer in the list
 * has lapsed or the player's purchase data has arrived. A purchase passes through
 * purchaseSucceeded twice, first with its result to open a page, then without one to bring gold
 * and list up to date.
 */
#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/widgets/scroll_view.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "net/NetDataInAppPurchase.h"
#include "net/RequestFacts.h"
#include "platform/DeviceIdentity.h"
#include "platform/PlatformInterface.h"
#include "popups/awards/PopupLayerPurchaseSuccess.h"
#include "storage/DataSave.h"
#include "store/screens/ShopItems.h"
#include "store/screens/StorePopup.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/widgets/BalanceFlash.h"

using namespace ui;

namespace {

constexpr float kGoldWidth = 184, kTextScale = 0.5f;
constexpr TextStyle kBarText = TextStyle{.size = 112, .color = 0xFFFBE6FF}.edged(0x692B2BFF, 8, -5);

bool isPayer() {
    return CDataSave::getInstance()->getPurchaseSum() > 0;
}

// With 6 seconds left the gift still counts, with 5 it does not. update asks this each frame while
// the gift is listed, so it also leaves an open shop.
bool checkShowItemNoobGift() {
    constexpr int kLastSeconds = 5; // too few to buy it in
    return DataNoobPurchaseGift.gift_enable != 0 &&
           timeLeftOf(DataNoobPurchaseGift.countdown)() > kLastSeconds;
}

bool checkShowSorbelPass() {
    return UserDataActivitySorbelPass::getInstance()->checkCanPurchase();
}

// An empty identifier or an unknown product still gets a page, with the awards alone. For the
// gift, the title falls back to noobgift.title only if the product has none, and the gift's logo
// goes before the one for its type.
PopupLayerPurchaseSuccess* makeSuccessPopup(const IapVerifyResult& result) {
    const IapConfigData* product = result.identifier.empty() ? nullptr : store::productOf(result.identifier);
    if (!product) return PopupLayerPurchaseSuccess::create(result.awards);
    const bool gift = result.identifier == DataNoobPurchaseGift.identifier;
    const char* logo = product->type == ShopItems::kBarType ? ShopItems::kBarLogo : ShopItems::kPanelLogo;
    const std::string title = translated(gift && product->title.empty() ? "noobgift.title" : product->title);
    return PopupLayerPurchaseSuccess::create(result.awards, title,
                                             store::logoOf(*product, gift ? ShopItems::kGiftLogo : logo));
}

} // namespace

// The gold shop: the offers that stand, the packs, and the bars of gold in one list. Who has never paid sees
// only its beginning at first.
class PopupLayerShop : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;
    void intoAnimate(Call then = {}) override;
    void outAnimate(Call then) override { then(); }

private:
    void initUI();
    void initTopBar();
    void makeItems();
    void refreshItems();
    void chooseShownItems(float listHeight);
    void rebuild();
    void onClickBtnMore();
    bool updatePlayerIapData(float dt);
    void purchaseSucceeded(const IapVerifyResult* result);
    void refreshGold();

    const Size m_screen = VisibleRect::getVisibleSize();
    const float m_topInset = 0.8f * UiUtils::getNotchTopWithFactor();
    // Goes from true to false once, through the button for more or because the player has paid,
    // and then stays so across rebuilds.
    bool m_collapsed = true;

    bool m_purchaseDataKnown = false;
    bool m_behindPurchase = false; // gold and list are still those from before it
    float m_waitTime = 0;
    int m_waitsReported = 0;

    Ui<engine::ScrollView> m_scrollView;
    Ui<Node> m_touchGuard, m_noAdsStrip, m_moreRow, m_effectAnchor;
    Ui<Label> m_goldLabel;
    // Plain pointers to nodes in the scroll view, not to be used once makeItems has taken those
    // nodes out. m_shown holds a selection from the other two, in display order, and possibly
    // m_moreRow.
    std::vector<Node*> m_panels, m_bars, m_shown;
    // What makeItems last put into the list, not what is on offer now; update compares the two to
    // notice an offer that has ended.
    bool m_hasGiftItem = false, m_hasPassItem = false;
};
POPUP_MAKER(PopupLayerShop)

bool PopupLayerShop::init() {
    makeFrame({.name = "ShopLayer", .sheet = "popup_goldshop_#0"});
    loadSheet("popup_sorbelpass_#0");
    m_purchaseDataKnown = CDataSave::getInstance()->getPlayerIapDataEnable();
    // Has to come before intoAnimate, which slides the items to the places that the layout has
    // given them.
    initUI();
    intoAnimate();

    listen(this, Msg_GetIapConfig, [this] { rebuild(); });
    listen(this, Msg_PurchaseSuccessAndClaimed, [this] { purchaseSucceeded(nullptr); });
    listen(this, Msg_PurchaseSuccess,
           [this](void* data) { purchaseSucceeded(static_cast<const IapVerifyResult*>(data)); });
    return true;
}

void PopupLayerShop::initUI() {
    makePanel(m_screen).z(10).add(make<engine::ColorLayer>(Color4B(69, 42, 47, 255), m_screen));
    initTopBar();
    m_scrollView = m_panel.add(make<engine::ScrollView>()).named("list");
    m_scrollView.anchor(0.5f, 0).at(m_screen.width / 2, 0);
    m_touchGuard = m_panel.add(SwallowTouchLayer::create());
    // Made once and kept out of m_panels and m_bars, so that makeItems does not remove it. It must
    // exist before the first rebuild, which already hides or shows it.
    m_moreRow = ShopItems(m_scrollView, m_screen.width).makeItemMore([this] { onClickBtnMore(); });
    rebuild();
    everyFrame(true);
}

void PopupLayerShop::initTopBar() {
    constexpr float kRowY = 122;
    const float width = m_screen.width, height = m_topInset + 211;
    const auto bar = m_panel.piecePanel("shop_top_bg.png", {width, height}, {4, 20, 1072, 20});
    bar.anchor(0.5f, 1).at(width / 2, m_screen.height).z(10);
    bar.label("goldshop_tile", kTitle.sized(100)).fit(340).at(width / 2, kRowY + 6);
    bar.button("common_res_close_btn.png", [this] { layerClose(); })
        .named("closeBtn")
        .scale(0.78f)
        .at(width - 90, kRowY);

    const auto box = bar.piecePanel("shop_top_jb_bg.png", {280, 101}, {56, 48, 8, 4}, UiUtils::LeftRight);
    box.at(200, kRowY).picture("common_jb.png").scale(0.4f).at(14, 52);
    m_goldLabel = box.label(plain(CDataSave::getInstance()->getPlayerGold()), kBarText).named("goldLabel");
    m_goldLabel.fit(kGoldWidth, kTextScale).at(168, 54);
    m_effectAnchor = box.group().at(m_goldLabel->position()).z(1);

    m_noAdsStrip =
        m_panel.piecePanel("shop_point_bg.png", {width - 20, 120}, {56, 56, 8, 8}, UiUtils::LeftRight);
    m_noAdsStrip.named("noAdsStrip").at(width / 2, m_screen.height - height - 60);
    m_noAdsStrip.label("Ads_removeads", kBarText.sized(88)).fit(width - 80, kTextScale).centred();
}

// ---- the list

void PopupLayerShop::rebuild() {
    makeItems();
    refreshItems();
}

void PopupLayerShop::onClickBtnMore() {
    m_collapsed = false;
    refreshItems();
}

void PopupLayerShop::makeItems() {
    // The selection is emptied first and each list before its nodes leave, so no list still points
    // to a node that has been taken out.
    m_shown.clear();
    for (std::vector<Node*>* list : {&m_panels, &m_bars})
        for (Node* item : std::exchange(*list, {}))
            item->leaveParent();

    const ShopItems items(m_scrollView, m_screen.width);
    // May be null; m_hasGiftItem covers that, so the pointer is followed only when the product is
    // known and there is time left.
    const IapConfigData* gift = store::productOf(DataNoobPurchaseGift.identifier);
    m_hasGiftItem = gift && checkShowItemNoobGift();
    if (m_hasGiftItem) m_panels.push_back(items.makeItemNoobGift(*gift));
    m_hasPassItem = checkShowSorbelPass();
    if (m_hasPassItem)
        m_panels.push_back(
            items.makeItemSorbelPass([this] { openChild(PopupLayerEnum_ActSorbelPassPurchase); }));

    std::vector<IapConfigData> products;
    CDataGame::getInstance()->getShopIapData(products, false);
    for (const IapConfigData& product : products) {
        // Products of other types are left out. Gift and pass already stand in m_panels, so the
        // packs come after them.
        if (product.type == ShopItems::kPanelType) m_panels.push_back(items.makeItemPanle(product));
        if (product.type == ShopItems::kBarType) m_bars.push_back(items.makeItemBar(product));
    }
}

void PopupLayerShop::refreshItems() {
    const bool payer = isPayer();
    m_collapsed = m_collapsed && !payer;
    m_noAdsStrip.shown(!payer);
    // For payers the strip is hidden and the list reaches up to 180 below the inset, 31 behind the
    // bar, which is 211 high. The 330 for others leaves room for the bar and the strip of 120.
    const Size view{m_screen.width, m_screen.height - m_topInset - (payer ? 180 : 330)};
    m_scrollView.sized(view);
    m_touchGuard.sized(view);
    chooseShownItems(view.height);

    float contentHeight = payer ? 35 : 10;
    for (const Node* item : m_shown)
        contentHeight += item->contentSize().height;
    // Decided before the height is raised to that of the view, as afterwards the content would
    // never count as shorter. The raising keeps a short list at the top: in a view of 1500, items
    // of 800 start near 1500 and not near 800.
    m_scrollView->setTouchEnabled(view.height < contentHeight);
    contentHeight = std::max(contentHeight, view.height);
    m_scrollView->setInnerSize({view.width, contentHeight});

    // y grows upwards, so the layout runs down from the top. For a payer with a content height of
    // 2000, a first item 300 high is centred at 1975 - 150 = 1825, and the next one begins at
    // 1675.
    float top = contentHeight - (payer ? 25 : 0);
    for (Node* item : m_shown) {
        const float height = item->contentSize().height;
        // A slide from intoAnimate may still be running and would carry the item back to its
        // former place, so it is stopped.
        Ui{item}.shown(true).at(view.width / 2, top - height / 2)->stopAll();
        top -= height;
    }
}

void PopupLayerShop::chooseShownItems(float listHeight) {
    constexpr float kRoomForTwoBars = 1700;
    m_shown.clear();
    // Hides each item and picks the first few, or all of them once the list is open. refreshItems
    // makes the picked ones visible again.
    const auto take = [this](const std::vector<Node*>& items, size_t whileCollapsed) {
        for (size_t i = 0; i < items.size(); ++i) {
            items[i]->setVisible(false);
            if (!m_collapsed || i < whileCollapsed) m_shown.push_back(items[i]);
        }
    };
    // Gift and pass head m_panels, so with both on offer they fill the two places and the packs
    // appear only after a tap for more.
    take(m_panels, 2);
    take(m_bars, listHeight > kRoomForTwoBars ? 2 : 1);
    m_moreRow.shown(false);
    if (m_collapsed) m_shown.push_back(m_moreRow);
}

// The items in view slide in from the right, one after the other.
void PopupLayerShop::intoAnimate(Call then) {
    constexpr float kStep = 0.1f;
    float start = kStep;
    for (Node* item : m_shown) {
        const Vec2 place = item->position();
        // The sum is the item's top edge as seen from the bottom of the view. With an offset of
        // -500, a place of 300 and a height of 200 it is -100: the item lies below the view, and
        // so do those after it, which stay where they are.
        if (m_scrollView->offset().y + place.y + item->contentSize().height / 2 < 0) break;
        item->setPosition(place + Vec2{m_screen.width, 0});
        play(item, {start, ease(SineOut, moveTo(0.15f, place))});
        start += kStep;
    }
    // The wait spans the whole series: three items start at 0.1, 0.2 and 0.3 seconds, and it ends
    // at 0.4, when then is called too.
    beginWait(this, kNoSpinner);
    play(this, {start, [this] { endWait(this); }, std::move(then)});
}

void PopupLayerShop::update(float dt) {
    // Once the data is known, the polling is skipped for good. A rebuild also resets the two offer
    // flags, so a lapsed offer does not cause another one in the next frame.
    const bool dataCame = !m_purchaseDataKnown && updatePlayerIapData(dt);
    if (dataCame || (m_hasGiftItem && !checkShowItemNoobGift()) || (m_hasPassItem && !checkShowSorbelPass()))
        rebuild();
}

// A long wait for what the player has bought so far is reported after 10, 20 and 30 seconds.
bool PopupLayerShop::updatePlayerIapData(float dt) {
    constexpr int kReportEvery = 10, kReports = 3;
    m_purchaseDataKnown = CDataSave::getInstance()->getPlayerIapDataEnable();
    if (m_purchaseDataKnown) return true;
    m_waitTime += dt;
    const int next = (m_waitsReported + 1) * kReportEvery;
    // While nextWorkEnable says no, the report waits for a later frame but keeps its round name,
    // 10 and not 12. After the third report the polling goes on silently.
    if (m_waitsReported < kReports && m_waitTime > next && PlatformInterface::nextWorkEnable()) {
        ++m_waitsReported;
        DKStatistics::Event(filled(G_Country == "US" ? "ShopWait_%d_US" : "ShopWait_%d_NotUS", next));
    }
    return false;
}

// ---- after a purchase

// With a result, gold and list wait until its page has been claimed, or has gone in another way. The pass has
// a popup of its own.
void PopupLayerShop::purchaseSucceeded(const IapVerifyResult* result) {
    if (!result) {
        m_behindPurchase = false;
        refreshGold();
        rebuild();
    } else if (result->iapType == 0 || result->iapType != DataSorbelPass.iapType) {
        // A type of 0 is never taken for the pass, even if the pass itself has type 0.
        m_behindPurchase = true;
        PopupLayerPurchaseSuccess* page = makeSuccessPopup(*result);
        page->whenGone([shop = Weak(this)] {
            // The page is added beside the shop, not inside it, so the shop may be gone first;
            // hence the weak pointer. If the claimed message has already come, m_behindPurchase is
            // false and the refresh is not run twice.
            if (shop && shop->onStage() && shop->m_behindPurchase) shop->purchaseSucceeded(nullptr);
        });
        page->setNeedNotificationWhenExit(false); // what waits comes after the shop
        parent()->add(page, PopupLayerPurchaseSuccess::kZ);
    }
}

void PopupLayerShop::refreshGold() {
    // The amount comes from the save, not from the awards of the purchase, so the save has to be
    // up to date before this runs.
    m_goldLabel->setString(std::to_string(CDataSave::getInstance()->getPlayerGold()));
    flashBalance(m_effectAnchor, m_goldLabel,
                 {.scale = kTextScale, .widest = kGoldWidth, .sparksScale = 0.8f});
}
