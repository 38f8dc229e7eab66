/*
 * Runs a prize wheel that is paid for in coins, with one button that both spins and claims. spin
 * sends the request and locks both buttons, spinAnswered hides the prize and starts the wheel,
 * update moves it until spinOver pops the prize up, and reveal turns the button into the claim
 * button. takePrize then releases the award, and refreshSpin brings the popup back to its idle
 * state. m_prize decides which job the button has, and m_awaitsReply ties a reply to the popup
 * that asked for it.
 */
#include "core/Constants.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/coins/screens/CoinPopup.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/AwardStage.h"
#include "social/SorbelFacebookManager.h"
#include "storage/AwardKinds.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/nodes/PrizeWheel.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr TextStyle kCost{.size = 64};
constexpr Vec2 kCostPlace{280, 80}, kClaimPlace{210, 80};

StrDataTurnTableMoment& record = DataTurnTableMoment;

// The three largest amounts of gold, and of coins, get heaps of falling size. 0: this one gets none.
int heapSize(const Award& prize) {
    constexpr int kHeaps[] = {20, 10, 5};
    // Counts the sectors of the same type that hold at least this amount, the prize's own sector
    // included, so the count is its rank. With gold of 500, 200, 100 and 50, the 100 has rank 3
    // and gets heap 5, and the 50 has rank 4 and gets none. Equal amounts count each other: two
    // sectors of 500 both have rank 2.
    size_t atLeastAsLarge = 0;
    bool onWheel = false;
    for (size_t sector = 0; sector < record.spinAwardList.size() && sector < WheelMotion::kSectors;
         ++sector) {
        const Awards other = awardsOf(record.spinAwardList[sector]);
        if (other.empty() || other[0].type != prize.type) continue;
        atLeastAsLarge += other[0].count >= prize.count;
        onWheel |= other[0].count == prize.count;
    }
    // onWheel means that at least one sector was counted, which keeps the index from falling to -1
    // for an amount that no sector holds.
    return onWheel && atLeastAsLarge <= std::size(kHeaps) ? kHeaps[atLeastAsLarge - 1] : 0;
}

// The wheel calls this to fill its sectors. An award that yields nothing still gives an empty
// node, so the caller has something to place.
Node* getAward(const std::string& award) {
    const Awards awards = awardsOf(award);
    if (awards.empty()) return make<Node>();
    const Award& prize = awards[0];
    UiAwardCommon* widget = UiAwardFactory::create(AwardPage_TurnTable, prize.type, prize.count);
    const bool gold = prize.type == AwardType_Gold;
    if (const int heap = heapSize(prize); heap > 0 && (gold || prize.type == AwardType_SorbelCoin))
        widget->changeImage(filled("turntable_icon_%s_%d.png", gold ? "gold" : "sorbelcoin", heap));
    return widget;
}

} // namespace

// The wheel that is spun for coins. The reply has charged and granted a spin already; the popup keeps the
// prize out of the balances until it is claimed, and can't be left before that.
class PopupLayerTurnTableMoment : public CoinPopup {
public:
    bool init() override;
    void update(float) override;
    void layerClose() override;

private:
    void initUI();
    void refreshMarquee();
    void enableSpin(bool on);
    void enableClose(bool on);
    void refreshSpin();

    // m_prize is set from the end of a spin until the prize is taken, so the same button claims in
    // that span and spins at other times.
    void onClickStop() { m_prize ? takePrize() : spin(); }
    void spin();
    void spinAnswered(bool granted);
    void spinOver();
    void reveal();
    void takePrize();

    PrizeWheel m_wheel;
    Ui<WbxButton> m_spinButton;
    Ui<Node> m_costIcon, m_marqueeFrame, m_marquee, m_prize;
    Ui<engine::CheckBox> m_shareBox;
    std::string m_wonAward; // from the reply to the claim
    bool m_awaitsReply = false;
};
POPUP_MAKER(PopupLayerTurnTableMoment)

bool PopupLayerTurnTableMoment::init() {
    // The interface comes first, since refreshSpin and refreshMarquee work on the buttons and the
    // frame that it creates.
    initUI();
    intoAnimate();
    refreshSpin();
    refreshMarquee();
    everyFrame(true);
    // Both listeners are in place before getGrandPrize asks for news, so that an answer can't
    // arrive unheard. Null data stands for a refused spin.
    listen(this, Msg_UpdateTurnTableMoment, [this](void* data) { spinAnswered(data != nullptr); });
    listen(this, Msg_GrandpizeMoment, [this] { refreshMarquee(); });
    UserDataActivityTurnTableMoment::getInstance()->getGrandPrize();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_SpinEnterMoment);
    return true;
}

void PopupLayerTurnTableMoment::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerTurnTable",
                                  .sheet = "turntable_#0",
                                  .panel = "turntable_0.png",
                                  .panelName = "panel"});
    const float width = panel.at(VisibleRect::center() + Vec2{0, 100})->contentSize().width;
    panel.picture("turntable_decorate_3.png").named("spDecorate3").at(width / 2, width).z(-1);
    panel.picture("turntable_decorate_4.png").named("spDecorate4").anchor(0.5f, 0).atShare(0.5f, 0).z(-1);
    m_marqueeFrame = panel.picture("turntable_marquee.png").anchor(1, 0.5f).at(width / 2, 1275).z(3);
    // The mirrored half starts at the right edge of the first one. Together they are twice as wide
    // as m_marqueeFrame, which is why refreshMarquee makes its text area 2 * half.width wide.
    m_marqueeFrame.picture("turntable_marquee.png").flippedX().anchor(0, 0).atShare(1, 0);

    m_wheel.build(panel, getAward);
    m_wheel.updateTableAward(record.spinAwardList);
    m_closeButton = makeCloseButton().named("btnClose").layout("closeButton");
    m_spinButton = panel.button("common_btn_green_7.png", [this] { onClickStop(); });
    m_spinButton.title(plain(record.spinCost), kCost, kCostPlace).layout("stopButton");
    m_costIcon = m_spinButton.picture(kCoin).named("spIcon").scale(0.6f).at(125, 80);
    m_shareBox = shareCheckBox(panel).layout("shareCheckBox").shown(false);
    applyLayout("PopupLayerTurnTableMoment");
    m_wheel.settle();
    addCoinBar("LayerSorbelCoinInfo", 150);
}

void PopupLayerTurnTableMoment::refreshMarquee() {
    // Runs at the start, on news of a grand prize and after each spin. Without a winner's name or
    // a readable award the frame is hidden, and the check for an empty list also protects prize[0]
    // below.
    const Awards prize = awardsOf(record.lastGrandPrizeAward);
    m_marqueeFrame.shown(!record.lastGrandPrizeName.empty() && !prize.empty());
    if (!m_marqueeFrame->visible()) return;
    const std::string text =
        translated(prize[0].type == AwardType_Gold ? "moment_Congratulations_2" : "moment_Congratulations_5",
                   record.lastGrandPrizeName, std::to_string(wholeAmount(prize[0].count)));
    const Size half = m_marqueeFrame->contentSize();
    // The old text has to leave first, or it would go on running underneath the new one.
    if (m_marquee) m_marquee->leaveParent();
    m_marquee = m_marqueeFrame.add(createMarquee({2 * half.width, half.height}, 100, false, plain(text),
                                                 {.font = Font_TTF_FZCY, .color = 0x8C5151FF}));
}

void PopupLayerTurnTableMoment::enableSpin(bool on) {
    m_spinButton->m_bEnable = on;
    m_spinButton->changeNormalButtonFrame(on ? "common_btn_green_7.png" : "common_btn_gray_7.png");
}

void PopupLayerTurnTableMoment::enableClose(bool on) {
    m_closeButton->m_bEnable = on;
    m_closeButton->changeNormalButtonFrame(on ? "common_res_close_btn.png" : "common_res_close_btn_gray.png");
}

void PopupLayerTurnTableMoment::refreshSpin() {
    // This is the idle state: the popup can be left again, and a balance equal to the cost is
    // enough to spin.
    enableSpin(coins() >= record.spinCost);
    enableClose(true);
}

void PopupLayerTurnTableMoment::spin() {
    m_awaitsReply = UserDataActivityTurnTableMoment::getInstance()->spinTurnTable();
    // When no request went out, the buttons stay as they are and the player can try again.
    if (!m_awaitsReply) return;
    enableSpin(false);
    enableClose(false);
}

void PopupLayerTurnTableMoment::spinAnswered(bool granted) {
    if (!std::exchange(m_awaitsReply, false)) return; // the spin of a popup that went with its scene
    if (!granted) return refreshSpin();
    // Taking the award out of the record leaves it empty there, so the same win can't be picked up
    // a second time.
    m_wonAward = std::exchange(record.spinAward, "");
    hideAward(this, m_wonAward);
    m_wheel.updateTableAward(record.spinAwardList);
    m_wheel.spinSuccess(m_wonAward);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComSpinMoment);
}

void PopupLayerTurnTableMoment::update(float dt) {
    if (m_wheel.advance(dt)) spinOver();
}

void PopupLayerTurnTableMoment::spinOver() {
    refreshMarquee();
    m_costIcon.shown(false);
    // The title moves from x 280 to 210, since the coin icon that it made room for is now hidden.
    titleOf(m_spinButton).at(kClaimPlace);
    // m_prize is set as soon as popUp returns, but the button has been off since spin and comes on
    // in reveal, so a tap can't claim the prize before it has been shown.
    m_prize = m_wheel.popUp(m_wonAward, [this] { reveal(); });
}

void PopupLayerTurnTableMoment::reveal() {
    UiUtils::updateLabel(titleOf(m_spinButton), "claim_currency", kCost);
    m_spinButton.named("claimBtn");
    enableSpin(true);
    m_shareBox.shown(sharingIsOffered());
}

// The button stays off until the coins have been looked at.
void PopupLayerTurnTableMoment::takePrize() {
    m_wheel.reSpin();
    // m_prize is emptied before the node is taken away, so the next press of the button is a spin
    // again.
    std::exchange(m_prize, {})->leaveParent();
    m_costIcon.shown(true);
    UiUtils::updateLabel(titleOf(m_spinButton).at(kCostPlace), plain(record.spinCost), kCost);
    // Just the flag is cleared, so the button keeps its green look for the 0.1 seconds until
    // refreshSpin sets flag and picture together.
    m_spinButton.named("stopButton")->m_bEnable = false;
    // The award is released before refreshSpin reads the balance, so that coins just won can count
    // towards the next spin.
    revealAwards(this);
    play(this, {0.1, [this] { refreshSpin(); }});
    if (m_shareBox->checked()) SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_TurnTable);
    m_shareBox.shown(false);
}

void PopupLayerTurnTableMoment::layerClose() {
    // The flag of the close button doubles as the lock of the popup: a close that arrives here by
    // another way than the button is held back too while a spin is running or a prize is waiting.
    if (m_closeButton->m_bEnable) PopupLayerBase::layerClose();
}
