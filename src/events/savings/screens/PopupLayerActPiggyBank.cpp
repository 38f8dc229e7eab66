#include "core/Constants.h"
#include "engine/sprite.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "net/NetDataInAppPurchase.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/awards/PopupLayerPurchaseSuccess.h"
#include "store/screens/StorePopup.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

using Bank = UserDataActivityPiggyBank;

// An amount of gold under the bar. `anchor` says which of its points stands at x.
void addMarker(Ui<Node> bar, int gold, float x, float anchor) {
    constexpr float kCoinScale = 0.3f, kGap = 3;
    const auto marker = bar.group().anchor(anchor, 0).at(x, -35);
    const float coin =
        marker.picture("common_jb.png").named("sp").scale(kCoinScale).anchor(0, 0.5f)->contentSize().width;
    const auto amount =
        marker.label(plain(gold), kBody).named("lab").anchor(0, 0.5f).at(coin * kCoinScale + kGap, 0);
    marker.sized({amount->position().x + amount->contentSize().width, 0});
}

void addSavingsBar(const Parent& content) {
    const Bank& bank = *Bank::getInstance();
    const int cap = bank.getMaxGold();
    const auto ground = content.slice("piggy_bar1.png", {30, 20, 20, 19}, {}).layout("m_ProgressBg");
    const auto fill = addBar(ground, "piggy_bar2.png");
    const Size size = fill->contentSize();
    ground.sized(size);
    fill.at(size.width / 2, size.height / 2 - 5)
        ->setPercent(cap > 0 ? int64_t(bank.getCurGold()) * 100 / cap : 0);
    ground.label(plain("%d/%d", bank.getCurGold(), cap), TextStyle{.size = 42}.edged(0x561100FF, 2, -3))
        .named("savings")
        .centred();
    addMarker(ground, 0, 0, 0);
    addMarker(ground, bank.getMinGold(), cap > 0 ? size.width * bank.getMinGold() / cap : 0, 0.5f);
    addMarker(ground, cap, size.width, 1);
}

} // namespace

// Shows what the pig holds, as it stands at the opening, and sells it once that is enough.
class PopupLayerActPiggyBank : public PopupLayerBase {
public:
    bool init() override;

private:
    void initUI(Bank::Status status);
    void purchased(const IapVerifyResult& purchase);

    const int m_pig = DataActivityPiggyBank.pig_level; // by the time a purchase is told, the next has come
};
POPUP_MAKER(PopupLayerActPiggyBank)

bool PopupLayerActPiggyBank::init() {
    Bank& bank = *Bank::getInstance();
    const Bank::Status status = bank.getStatus(false);
    initUI(status);
    bank.doFirstShow();
    bank.recordShowLayer();
    status == Bank::Off ? layerClose() : intoAnimate();
    listen(this, Msg_PurchaseSuccess, [this](void* purchase) {
        if (purchase) purchased(*static_cast<const IapVerifyResult*>(purchase));
    });
    return true;
}

void PopupLayerActPiggyBank::initUI(Bank::Status status) {
    const auto panel = makeFrame({.name = "PopupLayerActPiggyBank",
                                  .sheet = "popup_piggybank_#0",
                                  .panel = "single/level_information_box.png",
                                  .panelName = "bgpanel"});
    makeTitle("pig.title.bank", kTitle.in(Font_TTF_FZCY).sized(70)).layout("titlLabel");
    makeCloseButton().layout("closeBtn");
    const auto content = panel.picture("piggy_content_sprite.png").layout("contentSprite");
    addSavingsBar(content);

    const bool compact = Texts::CurLanguage == Texts::EN || Texts::CurLanguage == Texts::ZH_CN ||
                         Texts::CurLanguage == Texts::TW;
    const auto bubble =
        content.picture("piggy_talk_bubble.png").layout("m_TalkBubble").shown(status != Bank::Full);
    bubble.field("pig.tips.need", kBody.sized(compact ? 40 : 36), {240, 150}).layout("m_TalkLab");
    panel
        .field(status == Bank::Full ? "pig.tips.over" : "pig.tips.start", kBody, {760, 300}, 0, Align::Centre,
               Align::Start)
        .anchor(0.5f, 1)
        .layout("m_HintLab");

    const Text price = plain(Bank::getInstance()->getPrice());
    const bool forSale = status >= Bank::ForSale && !price.value.empty();
    const auto buy = panel.button(forSale ? "common_btn_green_1.png" : "common_btn_gray_1.png",
                                  [] { Bank::getInstance()->checkPurchase(); });
    buy.title(price, store::priceStyle(price, kButtonText.in(Font_TTF_FZCY)))
        .layout("m_PurchaseBtn")
        ->m_bEnable = forSale;
    store::followPrice(
        titleOf(buy), [] { return store::productOf(DataActivityPiggyBank.identifier); },
        kButtonText.in(Font_TTF_FZCY));
    applyLayout("PopupLayerActPiggyBank");
}

void PopupLayerActPiggyBank::purchased(const IapVerifyResult& purchase) {
    BrivaneAdjustManager::getInstance()->buyPiggyBank(m_pig);
    parent()->add(PopupLayerPurchaseSuccess::create(purchase.awards), PopupLayerPurchaseSuccess::kZ);
    setNeedNotificationWhenExit(false); // what waits comes after the page
    leaveParent();
}
