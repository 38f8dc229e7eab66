/*
 * Reads the subscriptions whose hold was lifted and those on hold, shows one of the two groups,
 * and records that it did. A lifted hold comes first; layerClose() then opens the popup again if
 * there are holds left to tell. Both variants share addPrompt() and addButton() and differ in
 * picture, text and what the button does.
 */
#include "core/PopupLayerEnum.h"
#include "store/SorbelSubscribeManager.h"
#include "store/screens/StoreLinks.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

// Tells the player, once, that the store has put a subscription on hold, or has lifted the hold.
class PopupLayerVipAccountChange : public PopupLayerBase {
public:
    bool init() override;
    void layerClose() override;

private:
    using Ids = std::vector<ESubscribeId>;

    void initUIHoldHoldonRecover(const Ids& ids);
    void initUIHoldHoldon(const Ids& ids);
    Ui<Label> addPrompt(const char* key, const Ids& ids);
    void addButton(const Text& title, Call click);
};
POPUP_MAKER(PopupLayerVipAccountChange)

bool PopupLayerVipAccountChange::init() {
    makeFrame({.name = "PopupLayerVipAccountChange",
               .sheet = "popup_vipaccountchange_#0",
               .panel = "single/ice_pink_cream_bg.png"})
        .at(VisibleRect::center() + Vec2{0, 120});
    makeCloseButton().at(900, 950);

    CSorbelSubscribeManager& subscriptions = *CSorbelSubscribeManager::getInstance();
    // Each list is read before the matching record call, and only the group that is really shown
    // gets recorded, so the other stays pending. With both lists empty, just the frame and its
    // close button appear.
    if (const Ids recovered = subscriptions.checkAccountHoldonRecover(); !recovered.empty()) {
        initUIHoldHoldonRecover(recovered);
        subscriptions.recordShowAccountHoldonRecover();
    } else if (const Ids onHold = subscriptions.checkAccountHoldon(); !onHold.empty()) {
        initUIHoldHoldon(onHold);
        subscriptions.recordShowAccountHoldon();
    }
    intoAnimate();
    return true;
}

void PopupLayerVipAccountChange::initUIHoldHoldonRecover(const Ids& ids) {
    m_panel.picture("vipaccountchange_girl_2.png").at(530, 700);
    addPrompt("VIP_prompt_2", ids).at(530, 300);
    addButton("realname_notice_confirm", [this] { layerClose(); });
}

void PopupLayerVipAccountChange::initUIHoldHoldon(const Ids& ids) {
    m_panel.picture("vipaccountchange_girl_1.png").at(530, 710);
    addPrompt("VIP_prompt_1", ids).at(530, 360);
    // This button goes to closeThen() directly and not through layerClose(), so no further notice
    // opens on top of the way to the store.
    addButton("collect.button.go",
              [this] { closeThen([] { openStoreLink(StoreLink::ManageSubscriptions); }); });
}

// It names the subscription when there is only one.
Ui<Label> PopupLayerVipAccountChange::addPrompt(const char* key, const Ids& ids) {
    // With several ids the name stays empty and the prompt speaks of no subscription in
    // particular.
    const std::string name =
        ids.size() == 1 ? translated(ids.front() == SubscribeId_1 ? "vip_title_1" : "vvip_title_2") : "";
    // An empty name leaves the spaces from both its sides next to each other: "your  plan" becomes
    // "your plan".
    const std::string prompt = UiUtils::replaceString(translated(key, name), "  ", " "); // without a name
    return m_panel.field(plain(prompt), {.size = 46}, {700, 500}, 36).named("prompt");
}

void PopupLayerVipAccountChange::addButton(const Text& title, Call click) {
    const auto button = m_panel.button("common_btn_green_15.png", std::move(click)).named("confirmBtn");
    button.title(title, kButtonText.sized(64), {198, 74}).at(530, 130);
}

void PopupLayerVipAccountChange::layerClose() {
    // After the news of a lifted hold this brings up the holds, if there are any. The chain ends
    // when checkAccountHoldon() comes back empty, so it relies on the record made in init().
    closeThen([this] {
        if (!CSorbelSubscribeManager::getInstance()->checkAccountHoldon().empty())
            PopupLayerManager::getInstance()->show(PopupLayerEnum_VipAccountChange, parent(), z());
    });
}
