/*
 * Shows two subscription panels, one above the other, under a band with the title, and keeps them
 * in step with the subscription manager. init() builds everything before intoAnimate() runs,
 * because the animation moves the panels' parents. From then on updateUI() places and refreshes
 * the panels, and both a timer and the purchase messages lead to it. After coming in and on
 * closing, the popup asks the manager about account holds and may put a notice on its own parent.
 */
#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "store/screens/StorePopup.h"
#include "store/screens/VipPanel.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr float kBandHeight = 350, kUpperHeight = 782, kLowerHeight = 678;
// The lower panel starts 35 below the end of the upper one: 842 - (25 + 782) = 35.
constexpr float kUpperDrop = 25, kLowerDrop = 842; // of the panels' upper edges, below the band
// This has to outlast both slides: the later one waits 0.2 s and moves for 0.15 s, so it ends at
// 0.35 s.
constexpr float kWaySeconds = 0.4f;

CSorbelSubscribeManager& subscriptions() {
    return *CSorbelSubscribeManager::getInstance();
}

// Stopping the running actions first lets a panel that is still coming in turn back from where it
// is, without two moves pulling at it.
void slide(Node* rail, float after, float x) {
    rail->stopAll();
    play(rail, {after, moveTo(0.15f, {x, 0})});
}

} // namespace

// Sells the two subscriptions, and hands out their daily rewards.
class PopupLayerVip : public StorePopup {
public:
    bool init() override;
    void intoAnimate(Call then = {}) override;
    void outAnimate(Call then) override;
    void layerClose() override;

private:
    void initUI();
    void initTop();
    Ui<VipPanel> initVipView(ESubscribeId id, float height);
    void hearPurchases();
    void updateUI();
    void showAccountNotice();

    const Size m_screen = VisibleRect::getVisibleSize();
    const float m_notch = UiUtils::getNotchTopWithFactor() / 2;
    Ui<VipPanel> m_upper, m_lower; // each lies on a parent of its own, which slides
    Ui<Label> m_everyday, m_twoAdd;
};
POPUP_MAKER(PopupLayerVip)

bool PopupLayerVip::init() {
    makeFrame({.name = "PopupLayerVip", .sheet = "popup_vip_#0"});
    m_openSoundId = kNoSound;
    initUI();
    hearPurchases();
    intoAnimate();
    subscriptions().recordPostLayer();
    return true;
}

void PopupLayerVip::initUI() {
    m_panel = self().slice("vip_bg.png", {250, 25, 10, 10}, m_screen).at(VisibleRect::center());
    initTop();
    m_upper = initVipView(SubscribeId_2, kUpperHeight);
    m_lower = initVipView(SubscribeId_1, kLowerHeight);
    updateUI();
    every(0.5f, "updateUI", [this](float) { updateUI(); });
}

void PopupLayerVip::initTop() {
    const float width = m_screen.width, height = m_notch + kBandHeight;
    const auto band = m_panel.group({width, height}).at(0, m_screen.height - height);
    const auto plate = band.slice("vip_top_2.png", {85, 5, 20, 20}, {width, m_notch + 340}).anchor(0, 1);
    plate.at(0, height)
        .button("common_btn_information.png", [this] { openChild(PopupLayerEnum_Restore); })
        .named("infoBtn")
        .scale(0.5f)
        .at(width - 55, 52);
    // Both labels take the same place, as updateUI() shows one and hides the other.
    for (const auto& [label, key] : {std::pair{&m_everyday, "vip_everyday"}, {&m_twoAdd, "vip_two_add"}})
        *label = plate.label(key, kBody.sized(100)).fit(width - 180, 0.5f).at(width / 2, 54);

    band.picture("vip_top_1.png").anchor(0.5f, 0).scale(std::max(width / 1080, 1.0f)).at(width / 2, 106);
    band.label("vip_title", kTitle.sized(100)).fit(UiUtils::TitleLongLimit).at(width / 2, 180);
    band.button("common_res_close_btn.png", [this] { layerClose(); })
        .named("closeBtn")
        .scale(0.9f)
        .at(width - 85, 270);
    addGoldBar(70, 2);
}

Ui<VipPanel> PopupLayerVip::initVipView(ESubscribeId id, float height) {
    // The group is what slides, and the panel inside it is what updateUI() places, so a refresh in
    // the middle of a slide doesn't disturb the movement. The smaller id gets the higher z.
    return m_panel.group().z(100 - id).add(make<VipPanel>(id, Size{m_screen.width, height}));
}

void PopupLayerVip::hearPurchases() {
    listen(this, Msg_PurchaseSuccessSDK, [this](void* identifier) {
        // The message carries an untyped pointer, which must be to a std::string. Without one the
        // panels are merely refreshed.
        if (identifier)
            subscriptions().setStateWithIdentifier(*static_cast<const std::string*>(identifier),
                                                   SubscribeState_Checking);
        updateUI();
    });
    for (const char* message : {Msg_PurchaseSuccess, Msg_PurchaseFailure, Msg_PurchaseCanceled})
        listen(this, message, [this] { updateUI(); });
    listen(this, Msg_GetFreeIapSuccess, [this] {
        updateUI();
        AutoRemoveTipsLayer::show(translated("common.claim.success"));
    });
}

void PopupLayerVip::updateUI() {
    const float top = m_screen.height - m_notch - kBandHeight, middle = m_screen.width / 2;
    // The upper panel is refreshed first, because its state decides where the lower one goes: once
    // it is subscribed, the lower panel moves up by kShrink.
    m_upper.at(middle, top - kUpperDrop)->refershStatus();
    m_lower.at(middle, top - kLowerDrop + (m_upper->subscribed() ? VipPanel::kShrink : 0))->refershStatus();
    const bool member = m_upper->subscribed() || m_lower->subscribed();
    m_everyday.shown(!member);
    m_twoAdd.shown(member);
}

void PopupLayerVip::intoAnimate(Call then) {
    slide(Ui{m_upper->parent()}.at(-m_screen.width, 0), 0.1f, 0);
    slide(Ui{m_lower->parent()}.at(-m_screen.width, 0), 0.2f, 0);
    intoWith(delay(kWaySeconds), [this, then = std::move(then)] {
        // Either kind of news is enough to open the notice, which chooses for itself which of the
        // two to tell.
        if (!subscriptions().checkAccountHoldonRecover().empty() ||
            !subscriptions().checkAccountHoldon().empty())
            showAccountNotice();
        if (then) then();
    });
}

// To make room for the restore popup it goes up as a whole.
void PopupLayerVip::outAnimate(Call then) {
    if (!closing()) return StorePopup::outAnimate(std::move(then));
    // The lower panel leaves first, the reverse of the way in.
    slide(m_lower->parent(), 0.1f, -m_screen.width);
    slide(m_upper->parent(), 0.2f, -m_screen.width);
    outWith(delay(kWaySeconds), std::move(then));
}

void PopupLayerVip::layerClose() {
    closeThen([this] {
        // The notice goes onto the parent, so the popup must still be attached when closeThen()
        // runs this.
        if (!subscriptions().checkAccountHoldonRecover().empty()) showAccountNotice();
    });
}

void PopupLayerVip::showAccountNotice() {
    PopupLayerManager::getInstance()->show(PopupLayerEnum_VipAccountChange, parent(), z());
}
