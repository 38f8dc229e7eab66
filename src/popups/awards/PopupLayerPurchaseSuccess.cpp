/*
 * Lays out what a purchase has brought: gold as a large icon with its amount, other goods in rows,
 * then a prompt, all flown in by AwardFlight. makeGolds has to run before makeAwards, which tells
 * by m_items whether the upper place is taken. A tap posts the message and leaves; onExit runs
 * m_whenGone however the popup went, as long as its scene stays.
 */
#include "popups/awards/PopupLayerPurchaseSuccess.h"

#include <algorithm>
#include <cmath>

#include "core/Constants.h"

using namespace ui;

namespace {

constexpr char kBiggestIcon[] = "common_shop_jinbi_06.png";
constexpr TextStyle kHeadline = TextStyle{.size = 180, .color = 0xFFE839FF}.edged(0x58130AFF, 10, -10);
constexpr TextStyle kWords = TextStyle{.color = 0xF3E8ABFF}.edged(0x58130AFF, 5, -5);

} // namespace

bool PopupLayerPurchaseSuccess::init(const std::string& award, const std::string& title,
                                     const std::string& goldIcon) {
    makePage("PopupLayerPurchaseSuccess", {106, 53, 47, 255});
    const Size page = pageSize();
    m_panel.z(10).add(UiUtils::createRepeatImage("pot_sorbel.png", 0x0000000A, page, 1)).centred();
    m_title =
        m_panel.field(title.empty() ? "common.purchase.success" : plain(title), kHeadline, {1600, 400}, 100);
    m_title.scale(0.5f).at(page.width / 2, page.height - 280).z(1);
    const auto prompt = m_panel.label("facebook_quest_claimreward", kWords.sized(104));
    prompt.scale(0.5f).at(page.width / 2, 250).z(10);

    const AwardGroup group = UiAwardCommon::makeGoodsGroup(award);
    const Awards others = goodsOf(group);
    if (group.gold != 0) makeGolds(goldIcon.empty() ? kBiggestIcon : goldIcon, group.gold, others.empty());
    makeAwards(others);
    showAward({prompt}, 0.4f);
    return true;
}

void PopupLayerPurchaseSuccess::makeGolds(const std::string& goldIcon, int gold, bool alone) {
    const auto icon = m_panel.picture(goldIcon).named("goldIcon");
    // Without other goods the icon sits 100 lower, nearer to the middle of the page.
    m_items.push_back(icon.at(pageSize().width / 2, pageSize().height - (alone ? 700 : 600)));
    icon.label(plain(gold), kWords.sized(120)).scale(0.5f).at(icon->contentSize().width / 2, -10).z(1);

    // A smaller heap has a smaller light.
    const auto height = [](const engine::SpriteFrame* frame) { return frame->area().rect.size.height; };
    // The icon's height as a share of the biggest one's. At half the height the share is 0.5, so
    // the light sits at 82.5 instead of 165 and is scaled by 1.75 instead of 3.5.
    const float share = height(icon->frame()) / std::trunc(height(engine::Frames::get(kBiggestIcon)));
    perform(icon.skeleton("spine_common_tx_light05").at(150, 165 * share).scale(3.5f * share).z(-1), "",
            "breath");
}

// The short row is the top one.
void PopupLayerPurchaseSuccess::makeAwards(const Awards& awards) {
    // Six goods make rows of 4 and 2, turned round to 2 above 4. Five are split by threes into 2
    // above 3, as fours would leave a single one on top.
    RowLengths lengths = rowsOf(awards.size(), awards.size() == 5 ? 3 : 4);
    std::ranges::reverse(lengths);
    // m_items holds at most the gold icon at this point. With it, the rows start 300 lower.
    const Vec2 first{pageSize().width / 2, pageSize().height - (m_items.empty() ? 650 : 950)};
    for (Node* widget : awardRows(m_panel, AwardPage_PurchaseSuccess, awards, {lengths, first, {255, 260}}))
        m_items.push_back(widget);
}

void PopupLayerPurchaseSuccess::claimAward() {
    dk::MessageCenter::getInstance()->postMessage(Msg_PurchaseSuccessAndClaimed);
    leaveParent();
}

void PopupLayerPurchaseSuccess::onExit() {
    AwardFlight::onExit();
    // A parent still on stage means that only the popup is leaving; when the whole scene goes or
    // changes, the callback isn't run. It is taken out of the member before the call, so it can't
    // run twice, even if it leads back here.
    if (m_whenGone && parent() && parent()->onStage() && !engine::Stage::changing())
        std::exchange(m_whenGone, {})();
}
