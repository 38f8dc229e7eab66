/*
 * Announces awards and sees their claim through. init turns the award text into rows, sets title,
 * subtitle and prompt around them and starts the flight. A tap then reaches claimAward, which
 * hands over to the claim action or, without one, closes at once. After an action the end comes by
 * message: success goes through succeed, failure through an error popup, and both finish in leave.
 */
#include "popups/awards/PopupLayerAwardCommon.h"

#include "core/Constants.h"
#include "popups/awards/AwardStage.h"

using namespace ui;

namespace {

// By the number of rows. There are thirteen kinds to show, so five rows hold all.
struct Heights {
    float title, firstRow, claim;
};
// The index is the number of rows less one: four goods, three to a row, make two rows and use the
// second entry. More than fifteen kinds would need a further entry.
constexpr Heights kHeights[] = {
    {1508, 1100, 320}, {1508, 1273, 320}, {1648, 1413, 280}, {1703, 1493, 203}, {1803, 1593, 123}};
constexpr Vec2 kCell{330, 270};
constexpr TextStyle kHeadline = TextStyle{.size = 176, .color = 0xFFE839FF}.edged(0x692B2BFF, 10, -10);
constexpr TextStyle kSubtitle = TextStyle{.size = 108, .color = 0xFFF3A9FF}.edged(0x692B2BFF, 5, -5);

} // namespace

bool PopupLayerAwardCommon::init(StrDataInfo info) {
    m_info = std::move(info);
    makePage("PopupLayerAwardCommon", {0, 0, 0, 200});

    const AwardGroup group = UiAwardCommon::makeGoodsGroup(m_info.award);
    Awards awards = goodsOf(group);
    // Gold is held apart from the goods in the group. It is added before the check for emptiness,
    // so an award of gold alone is still shown, and gold comes first.
    if (group.gold > 0) awards.insert(awards.begin(), {AwardType_Gold, float(group.gold)});
    // init still succeeds; showAward hides the popup and removes it a moment later. This also
    // keeps a row count of 0 away from kHeights.
    if (awards.empty()) return showAward({}, 0), true;

    const RowLengths lengths = rowsOf(awards.size(), 3);
    const Heights& y = kHeights[lengths.size() - 1];
    const float x = pageSize().width / 2;
    m_items = awardRows(m_panel, AwardPage_AwardCommon, awards, {lengths, {x, y.firstRow}, kCell});
    m_title = m_panel.field(plain(m_info.title), kHeadline, {1900, 400}, 100).scale(0.5f).at(x, y.title).z(1);
    const auto subtitle = m_panel.field(plain(m_info.subTitle), kSubtitle, {1800, 400}, 60);
    // Hangs 220 below the last row, however many there are. The position must be read before
    // showAward, which moves the items to the middle for their flight.
    subtitle.scale(0.5f).at(x, m_items.back()->position().y - 220).z(1);
    const auto prompt = m_panel.group().named("claimNode").at(x, y.claim).z(2);
    claimPrompt(prompt);
    showAward({subtitle, prompt}, 0.3f);

    listen(this, m_info.successMessage, [this] { succeed(); });
    listen(this, Msg_SorbelPass_ClaimFail, [this] {
        showError(this, ExceptionState_Network);
        leave();
    });
    return true;
}

void PopupLayerAwardCommon::claimAward() {
    if (m_info.claimAction) return m_info.claimAction(this);
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
    leaveParent();
}

void PopupLayerAwardCommon::succeed() {
    if (m_info.successAction) m_info.successAction();
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
    // Comes last, as the popup and the action in m_info may go with it.
    leave();
}

void PopupLayerAwardCommon::leave() {
    UiUtils::hideWaitingLayer();
    leaveParent();
}
