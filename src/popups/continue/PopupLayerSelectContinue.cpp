/*
 * Lets the player go on with a lost level against gold or a purchase, and hands the level over to
 * the failure screens when the offer is closed. A tap on the button usually only sends a request;
 * the answer comes back as a message, which listenForPayments checks and turns into continueWith.
 * The purchase messages are matched against the time the popup was made, so that sales begun
 * before it do not count. There are two exits, continueWith and layerClose, and both drop the
 * shared token that goes out with the gold request.
 */
#include "base/clock.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/end/LoopPagePurchase.h"
#include "level/screens/end/MissedTargets.h"
#include "level/screens/scene/CSceneGame.h"
#include "net/NetDataInAppPurchase.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/continue/ContinueOffer.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"

using namespace ui;

namespace {

constexpr char kPurpose[] = "GameReborn"; // of the gold
constexpr int kGiftBagProducts = 6;       // type in the catalogue
constexpr MissedTargetsLook kTargets{.rowY = 0.64f,
                                     .step = 2,
                                     .countSize = 100,
                                     .countOutline = 6,
                                     .countScale = 0.5f,
                                     .markBelow = 1.25f,
                                     .scoreY = 0.64f,
                                     .scoreSize = 90,
                                     .scoreMarkBelow = 0.09f};

// Offers to go on with a lost level for gold, or for free with a purchase from its carousel. Who closes it
// gives the level up.
class PopupLayerSelectContinue : public ContinueOffer {
public:
    bool init() override;
    void layerClose() override;

private:
    void initUI(const SRebornConfig& offer);
    void initRebornAwardItems(const SRebornConfig& offer, Vec2 place);
    Vec2 restPlace() const override;
    void listenForPayments();
    void continueGoldCallback();
    void purchased(const IapVerifyResult* purchase);
    // What an earlier offer has sold may be confirmed under this one.
    bool soldHere(const std::string& identifier) const {
        return IapManager::getInstance()->begunSince(m_opened, identifier);
    }
    void continueWith(RebornType type);

    // Taken once at construction. soldHere measures purchases against it, so it must not change
    // while the popup lives.
    const double m_opened = engine::Clock::runTime();
    // The bool inside is never read. What counts is ownership: both exits reset the pointer, and
    // the gold request is given it.
    std::shared_ptr<void> m_offered = std::make_shared<bool>(); // while it stands
    // Read once in init, so that the price on the button, the comparison with the player's gold
    // and the request agree.
    int m_price = 0;
    bool m_hasCarousel = false;
};

// The price is read before initUI because the button prints it. The slide comes after initUI
// because it needs the panel, and because restPlace depends on whether a carousel was added.
bool PopupLayerSelectContinue::init() {
    m_price = offered().gold;
    initUI(offered());
    listenForPayments();
    intoAnimate();
    return true;
}

void PopupLayerSelectContinue::initUI(const SRebornConfig& offer) {
    const auto panel = makeFrame({.name = "PopupLayerSelectContinue",
                                  .sheet = kSheet,
                                  .panel = "single/outofmoves.png",
                                  .title = "Continue_ask",
                                  .titleStyle = kTitle.sized(100),
                                  .titleAt{547, 1122},
                                  .closeName = "btnClose",
                                  .closeAt{970, 984}});
    loadSheet("popup_sorbelpass_#0");
    const auto playOn = panel.button("common_btn_green_9.png", [this] { continueGoldCallback(); })
                            .title("thk_playon", kPlayOn.sized(80), {220, 90})
                            .named("btnPlayOn")
                            .at(530, 190);
    // The coin and the price sit on the same button, so the title gets only half of its width.
    titleOf(playOn).fit(playOn->contentSize().width / 2);
    playOn.label(plain(m_price), kPlayOn).fit(96).at(540, 90);
    playOn.picture("common_jb.png").scale(0.35f).at(436, 90);
    showMissedTargets(panel, DataGameOver.score, kTargets);
    initRebornAwardItems(offer, {530, 480});
    const Text addition = offersTime() ? withSeconds("ADD_SECONDS_PLAYING") : "ADD_5_PLAYING";
    panel.label(addition, TextStyle{.size = 110, .color = 0xFEFABEFF}.edged(0x6C3101FF, 1, -8))
        .fit(800, 0.5f)
        .at(530, 340);

    // The carousel hangs below the panel, with 30 between the two. For a page 400 high the centre
    // lies at -230 and the upper edge at -30, measured from the panel's lower edge.
    m_hasCarousel = !LoopPagePurchase::checkShowTypes().empty();
    if (m_hasCarousel)
        panel.add(LoopPagePurchase::create())
            .anchor(0.5f, 0.5f)
            .at(panel->contentSize().width / 2, -LoopPagePurchase::kPageSize.height / 2 - 30);
    addGoldBar();
}

// Shows what a continue brings: the added seconds or moves, followed by the bonus boosters if
// there are any.
void PopupLayerSelectContinue::initRebornAwardItems(const SRebornConfig& offer, Vec2 place) {
    constexpr float kY = 100;
    const auto box = m_panel.picture("selectcontinue_item_box.png").at(place);
    const auto added =
        offersTime() ? secondsSign(box) : box.picture("common_coin_item_addstep_5.png").scale(0.55f);
    // The place for an offer without boosters. With boosters the same picture is moved to slot 0
    // further down.
    added.at(425, kY);
    if (offer.bonusList.empty() || Debug::RebornNoItem.isOn()) return;

    const float width = box->contentSize().width;
    // Two slots more than boosters: one for the seconds or moves, one for the plus sign. Two
    // boosters make four slots, each a fifth of the box's width apart.
    const size_t slots = offer.bonusList.size() + 2;
    const auto slot = [&](size_t index) {
        return Vec2{rowX(index, slots, 0.8f * width / slots, width / 2), kY};
    };
    added.at(slot(0));
    box.picture("selectcontinue_flag_add.png").at(slot(1));
    for (size_t i = 0; i < offer.bonusList.size(); ++i) {
        const int booster = SorbelMatchCommon::getItemTypeWithGoodsStr(offer.bonusList[i].first);
        box.picture(SorbelMatchCommon::getGoodsIconFileName(booster)).scale(0.58f).at(slot(i + 2));
    }
}

// Lifts the panel to make room for the carousel below it. A page 400 high reaches 430 below the
// panel, and a lift of 220 is about half of that, so the pair stays near the middle.
Vec2 PopupLayerSelectContinue::restPlace() const {
    return VisibleRect::center() + Vec2{0, m_hasCarousel ? LoopPagePurchase::kPageSize.height / 2 + 20 : 0};
}

void PopupLayerSelectContinue::listenForPayments() {
    listen(this, Msg_ConsumeGoldSuccess, [this](void* purpose) {
        // The message is also received for gold spent on other things, so its purpose is compared.
        // A null purpose is ignored.
        if (purpose && *static_cast<const std::string*>(purpose) == kPurpose) continueWith(RebornType_Gold);
    });
    listen(this, Msg_PurchaseSuccess,
           [this](void* data) { purchased(static_cast<const IapVerifyResult*>(data)); });
    // This message is used without data, so the product is asked from the pass itself and counts
    // only if its purchase was begun under this offer.
    listen(this, Msg_SorbelPass_Purchased, [this] {
        const IapConfigData* pass = UserDataActivitySorbelPass::getInstance()->getProduct();
        if (pass && soldHere(pass->identifier)) continueWith(RebornType_Pass);
    });
    listen(this, Msg_ContinueVideoPaid, [this] { continueWith(RebornType_Video); }); // after it was given up
    for (const char* failure : {Msg_PurchaseFailure, Msg_PurchaseCanceled})
        listen(this, failure, [this] {
            // The offer stays open after a failure, so the player can try again or choose another
            // way.
            UiUtils::hideWaitingLayer();
            showError(this, ExceptionState_Data);
        });
    // Once the carousel has nothing left to show, the panel goes back to the centre. A closing
    // offer is left alone, since it is on its way out.
    listen(this, Msg_LoopPagePurchase_Change, [this] {
        m_hasCarousel = !LoopPagePurchase::checkShowTypes().empty();
        if (!m_hasCarousel && !closing()) setPanelPos(restPlace());
    });
}

// Too little gold opens the shop and leaves the offer standing; exactly the price is enough.
// Otherwise the level goes on only when Msg_ConsumeGoldSuccess arrives, except with the debug
// switch, which skips both the gold and the request.
void PopupLayerSelectContinue::continueGoldCallback() {
    if (Debug::RebornNoNet.isOn())
        continueWith(RebornType_Gold);
    else if (CDataSave::getInstance()->getPlayerGold() < m_price)
        openChild(PopupLayerEnum_Shop);
    else
        ServerDataManager::getInstance()->requestConsumeGold(m_price, kPurpose, m_offered);
}

// Ignores a null result, products of other types and purchases that were begun before this offer
// opened.
void PopupLayerSelectContinue::purchased(const IapVerifyResult* purchase) {
    if (!purchase || purchase->iapType != kGiftBagProducts || !soldHere(purchase->identifier)) return;
    BrivaneAdjustManager::getInstance()->recordRebornPromotion(purchase->iapId);
    continueWith(RebornType_GiftBag);
    UserDataActivityRebornPromotion::getInstance()->resetRecoverCdTime();
}

// The common end of all successful payments. The level resumes only in the callback of closeThen,
// after the popup has left its parent.
void PopupLayerSelectContinue::continueWith(RebornType type) {
    m_offered.reset();
    // The pass is also sold in the gold shop, under which the level would run on unseen.
    if (auto* shop = static_cast<PopupLayerBase*>(parent()->child("ShopLayer"))) shop->layerClose();
    closeThen([this, type] {
        if (type != RebornType_Gold) UiUtils::hideWaitingLayer();
        leaveParent();
        CSceneGame::getInstance()->continueGameWithType(type);
        // A continue by video completes this task where the video is recorded, so only gold is
        // handled here.
        if (type == RebornType_Gold)
            UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_ContinueAfterAd);
    });
}

// Giving up. The index of the failure layers is reset before one of them is shown, so the order of
// the two calls matters.
void PopupLayerSelectContinue::layerClose() {
    m_offered.reset();
    closeThen([] {
        FilishLayerManager::getInstance()->resetFaildLayerIndex();
        FilishLayerManager::getInstance()->showFaildLayer();
    });
}

} // namespace

POPUP_MAKER(PopupLayerSelectContinue)
