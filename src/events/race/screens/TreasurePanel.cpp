/*
 * Lays out one panel of the treasure chain and switches it between open and claimed. The init
 * method nests the groups, fills the award row and puts the button, the lock, the completed label
 * and the tick in place, and setPanelClaimed then decides which of them are seen. While the row is
 * filled, each node is stored with the award text it stands for. The showClaim method reads that
 * list to float the awards off from where they are drawn, so init has to come first.
 */
#include "events/race/screens/TreasurePanel.h"

#include <algorithm>

#include "core/text/Text.h"
#include "events/race/screens/EventScreens.h"
#include "store/screens/StorePopup.h"
#include "ui/awards/AwardRows.h"

using namespace ui;

namespace {

constexpr float kHeight = 476;
constexpr uint32_t kLettersColour = 0xFFFBC0FF;

} // namespace

bool AwardPanel::init(const StrDataEndlessTreasure::StrTreasure& treasure, int position, Call claim) {
    const Size size{VisibleRect::getVisibleSize().width - 50, kHeight};
    const float middle = size.width / 2;
    const auto root = Ui<Node>{this}.named(filled("treasure%d", position)).sized(size).anchor(0.5f, 0.5f);
    // Both groups have the size of the panel, but the outer one hangs from its top edge and the
    // inner one stands on its bottom edge. Scaling the outer therefore shrinks towards the top,
    // and scaling the inner grows up from the bottom.
    m_outer = root.group(size).anchor(0.5f, 1).atShare(0.5f, 1);
    m_inner = m_outer.group(size).anchor(0.5f, 0).atShare(0.5f, 0);
    // The three backgrounds take turns: positions 0, 1, 2 and 3 use pictures 1, 2, 3 and 1.
    const auto card = m_inner
                          .piecePanel(filled("wjbz_list_bg%d.png", position % 3 + 1), size, {68, 240, 2, 2},
                                      UiUtils::LeftRight)
                          .centred();

    // The glow is one half picture used twice, the second mirrored, with both halves meeting at
    // the middle.
    m_glow = card.group().at(middle, 315).z(1);
    m_glow.picture("wjbz_bg_guang.png").anchor(1, 0.5f);
    m_glow.picture("wjbz_bg_guang.png").anchor(0, 0.5f).flippedX();
    m_awardRow = card.group().at(middle, 325).z(2);
    makeAwardInfos(treasure.award_list);
    m_completed =
        card.label("completed", treasureText(144, kLettersColour, 8)).scale(0.5f).at(middle, 325).z(2);
    m_tick = card.picture("wjbz_icon_gou.png").named("tick").at(middle, 120).z(6);

    constexpr TextStyle kPrice{.size = 165, .color = kLettersColour, .outline{0x3E8219FF, 8}};
    constexpr float kRoom = 350; // beside the lock
    m_claimButton =
        card.button("common_btn_green_9.png", std::move(claim)).title("currency_free", kPrice, {316, 86});
    m_claimButton.named("claimBtn").at(middle, 120).scale(0.8f).z(5);
    const auto title = titleOf(m_claimButton).fit(kRoom, 0.5f);
    // A treasure of type 0 keeps the free title; any other has the price shown in its place.
    if (const auto [type, id] = std::pair(treasure.iap_type, treasure.iap_id); type != 0)
        store::showPrice(title.scale(0.5f), [type, id] { return store::productOf(type, id); }, kPrice, kRoom);
    m_lock = m_claimButton.skeleton("spine_ui_treasure_lock").named("lock").scale(1.25f).at(545, 86);
    perform(m_lock, "", "breath");
    return true;
}

void AwardPanel::makeAwardInfos(const std::vector<StrAwardBox>& awards) {
    for (const StrAwardBox& box : awards) {
        // A box is a single node for its whole award text, while loose awards become one node for
        // each type and count.
        if (box.boxType != 0) {
            m_awardInfos.emplace_back(makeBox(box), box.award);
            continue;
        }
        std::vector<std::string> items;
        dk::split(box.award, items, "+");
        for (const std::string& item : items)
            for (const auto [type, count] : awardsOf(item))
                m_awardInfos.emplace_back(
                    m_awardRow.add(UiAwardFactory::create(AwardPage_EndlessTreasure, type, count)), item);
    }
    const size_t count = m_awardInfos.size();
    // The row is placed only now because the spacing needs the final number of nodes. On a card
    // 700 wide, four nodes give 0.8 * 700 / 4 = 140. An empty row never reaches the division.
    for (size_t i = 0; i < count; ++i)
        m_awardInfos[i].first->setPosition(rowX(i, count, 0.8f * contentSize().width / float(count), 0), 0);
}

Ui<Node> AwardPanel::makeBox(const StrAwardBox& box) {
    const bool big = box.boxType == UiUtils::GiftBoxSkeleton;
    const auto holder = m_awardRow.group();
    const auto gift =
        holder.add(UiUtils::makeGiftBox(box.boxType, box.boxId)).scale(0.8f).at(0, big ? -5 : -12);
    const auto info = holder.picture("common_btn_information_b.png").scale(0.36f).at(big ? 115 : 90, 76);
    // The award text is copied into the callback, since a touch comes long after this loop over
    // the treasure's boxes has ended.
    const auto preview = [info, award = box.award] {
        PopupLayerAwardPreview::show({.position = placeOnScreen(info), .anchorSize{0, 40}, .award = award});
    };
    holder.touchArea({big ? 260.0f : 220.0f, 220}, preview).named("box").at(gift->position()).z(5);
    return holder;
}

void AwardPanel::setPanelClaimed(bool claimed) {
    for (const Ui<Node> open : {m_glow, m_awardRow, Ui<Node>(m_claimButton)})
        open.shown(!claimed);
    m_completed.shown(claimed);
    m_tick.shown(claimed);
}

float AwardPanel::showClaim() {
    constexpr float kSeconds = 0.15f;
    play(m_claimButton.still(), {scaleTo(kSeconds, 0), hide()});
    // The tick starts at scale 0 and waits as long as the button takes to shrink, so the one
    // follows the other.
    play(m_tick.shown(true).scale(0), {kSeconds, scaleTo(kSeconds, 1)});
    LayerAwardFloating::Entries floating;
    for (const auto& [node, award] : m_awardInfos)
        floating.emplace_back(placeOnScreen(node), award);
    return LayerAwardFloating::show(floating);
}
