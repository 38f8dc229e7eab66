/*
 * Shows goods with a ribbon, a claim button and a hidden share box. The button and, after half a
 * second, the mask lead through onClickButton to claim. That runs the callback on the target first
 * and then layerClose, which removes the popup, posts the message and may open the share dialog.
 */
#include "popups/awards/PopupLayerFullScreenAward.h"

#include "core/Constants.h"
#include "popups/awards/AwardStage.h"
#include "social/SorbelFacebookManager.h"

using namespace ui;

bool PopupLayerFullScreenAward::init(const std::string& award, Call callback, Node* target) {
    makeStage("PopupLayerFullScreenAward", kStageSheet, std::move(callback), target);
    lightUp(stageLight(m_panel).at(0, 180));
    const auto ribbon = stageRibbon(m_panel).at(0, 680).z(1);

    const auto button = self().button("common_btn_skip.png", [this] { onClickButton(); }).named("claimBtn");
    m_claimTitle = claimPrompt(button.still().at(VisibleRect::bottom() + Vec2{0, 240}).z(1));

    const Awards awards = awardsOf(award);
    const RowLengths lengths = halved(awards.size(), 5);
    // Measured from the middle of the screen, as the rows hang on the popup itself and not on the
    // panel.
    const Vec2 first = VisibleRect::center() + Vec2{0, lengths.size() == 1 ? 140.0f : 300.0f};
    awardRows(self(), AwardPage_FullScreen, awards, {lengths, first, {kAwardStep, 300}});
    m_shareBox = shareCheckBox(self()).at(VisibleRect::bottom() + Vec2{0, 120}).shown(false);

    // The panel's opacity swings between 210 and 255 for ever. Goods, button and share box aren't
    // its children and so keep their own.
    play(m_panel.opacity(0), {fadeIn(0.3f), forever(steps({fadeTo(0.5f, 210), fadeTo(0.5f, 255)}))});
    button.opacity(0)->run(fadeIn(0.3f));
    play(ribbon.scale(0), {scaleTo(0.2f, 1), ribbonPulse()});
    play(this, {0.5, [this] { onTap(m_maskLayer, [this] { onClickButton(); }); }});
    return true;
}

void PopupLayerFullScreenAward::showShareEnable(ShareDialogEnum kind) {
    // For a player bound to Apple or Wechat the call changes nothing and the box stays hidden.
    if (!mayOfferSharing()) return;
    m_shareKind = kind;
    m_shareBox->setVisible(true);
}

void PopupLayerFullScreenAward::claim() {
    addSwallowTouchLayer();
    play(this, {0.01, [this] { runOnTarget(m_callback); }, [this] { layerClose(); }});
}

void PopupLayerFullScreenAward::layerClose() {
    // leaveParent may drop the last reference, but the share box and its kind are still read
    // below.
    const Ptr<Node> alive(this);
    leaveParent();
    dk::MessageCenter::getInstance()->postMessage(Msg_FullScreenAwardClaim);
    // The box can be ticked without having been offered, since it starts ticked for players bound
    // to Facebook; hence the check that it is visible.
    if (m_shareBox->visible() && m_shareBox->checked())
        SorbelFacebookManager::getInstance()->showShareDialog(m_shareKind);
}
