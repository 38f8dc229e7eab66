/*
 * Turns the states reported through showConsumeLayer into what the player sees: the waiting
 * sprite, a panel with the reason for a failure, or nothing. The static pointer that ties these
 * calls to the layer is set in onEnter and cleared in onExit. A failure drops the panel in, and
 * the confirm button or the back key lifts it out, with the layer following.
 */
#include "ui/notices/GoldConsumeLayer.h"

#include "gamedata/AppRecords.h"
#include "ui/popup/PanelDrop.h"

using namespace ui;

namespace {

constexpr int kZ = 10001; // over the scene's waiting layer
constexpr char kStoreUnavailable[] = "operate_result_storeunavailable";
constexpr TextStyle kReason{.size = 45, .color = 0xFEFFFFFF};

} // namespace

void GoldConsumeLayer::showConsumeLayer(ConsumeState state) {
    Node* scene = engine::Stage::scene();
    // Done makes no layer, as there would be nothing to take away. The pointer is tested again
    // after the add, because onEnter is what sets it.
    if (!s_GoldConsumeLayer && state != ConsumeState_Done && scene && scene->onStage())
        scene->add(make<GoldConsumeLayer>(), kZ);
    if (s_GoldConsumeLayer) s_GoldConsumeLayer->updateState(state);
}

bool GoldConsumeLayer::init() {
    UIWaitingLayer::init();
    setName("GoldConsumeLayer");
    m_resultPanel = Ui{this}.picture("single/ice_pink_cream_bg.png").at(VisibleRect::center()).shown(false);
    m_resultPanel.named("level_information_box").layout("panel");
    const auto content = m_resultPanel.picture("operate_result_failed.png").layout("contentSpr");
    m_reason = content.field(kStoreUnavailable, kReason, {700, 150}).layout("labContent");
    m_resultPanel.button("common_btn_green_2.png", [this] { onClickBtnConfirm(); })
        .title("currency_ok", kButtonText, {185, 116})
        .layout("confirmBtn");
    applyLayout(this, "GoldConsumeLayer");
    return true;
}

void GoldConsumeLayer::onEnter() {
    UIWaitingLayer::onEnter();
    ++DataCommon.modalLayers;
    s_GoldConsumeLayer = this;
}

void GoldConsumeLayer::onExit() {
    s_GoldConsumeLayer = nullptr;
    --DataCommon.modalLayers;
    UIWaitingLayer::onExit();
}

void GoldConsumeLayer::updateState(ConsumeState state) {
    if (state == ConsumeState_Done) return leaveParent();
    // A repeated state changes nothing, unless the panel is already leaving: the same failure
    // reported then has to bring it back.
    if (state == m_state && !m_closing) return;
    m_state = state;
    m_closing = false;
    m_resultPanel->stopAll(); // on its way out it would take the new state with it
    // The stopped motion can no longer open the lock it had closed, so that is done here.
    unlockTouches(this);

    const bool waiting = state == ConsumeState_Waiting;
    m_waitingSprite->setVisible(waiting);
    m_resultPanel.shown(!waiting);
    if (waiting) return;
    showFailure(state == ConsumeState_StoreUnavailable ? kStoreUnavailable
                                                       : "operate_result_connection_failed");
}

void GoldConsumeLayer::showFailure(const char* textKey) {
    UiUtils::updateLabel(m_reason, textKey, kReason);
    dropPanelIn(this, m_resultPanel);
}

void GoldConsumeLayer::handleBackPress() {
    // The back key works only where the button would: not while waiting, and not while the panel
    // moves.
    if (m_state != ConsumeState_Waiting && !touchesLocked(this)) onClickBtnConfirm();
}

void GoldConsumeLayer::onClickBtnConfirm() {
    m_closing = true;
    liftPanelOut(this, m_resultPanel);
}
