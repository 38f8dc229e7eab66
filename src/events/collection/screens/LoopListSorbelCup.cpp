/*
 * Fills the rows of a ranking list and keeps the player's own row in sight. setData takes the
 * rows, marks the player's, hands pointers to them to the base list and then builds a second node
 * for that row. Ordinary rows are drawn by refreshUI; the pinned copy goes through refreshSelf,
 * which draws the same and then turns on what the ordinary row leaves out. Each update of the list
 * places the copy again. Since the list and its nodes point into m_rows, that vector is replaced
 * only after clearAll.
 */
#include "events/collection/screens/LoopListSorbelCup.h"

#include "engine/clip.h"
#include "engine/shortened.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/nodes/Lettering.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/StreamLightLabel.h"

using namespace ui;

namespace {

constexpr char kFirstHead[] = "head_icon_1.png";
// kBesideName is the part of the width that a name can't have: a row 1080 wide leaves it 420.
constexpr float kRowHeight = 185, kBesideName = 660;
constexpr int kNameSize = 56;
constexpr int kRowZ = 1, kPinnedZ = 30;

} // namespace

// ---- a row

void LoopListSorbelCupItem::initUI() {
    constexpr Vec2 kRankPlace{88, 100};
    constexpr TextStyle kRank = TextStyle{.size = 136, .color = 0xFFFBC0FF}.edged(0x913207FF, 4, -6);
    const float width = VisibleRect::getVisibleSize().width;
    // The size comes first, because makeBackground and initPlayer work out their widths from
    // contentSize().
    const auto self = Ui<Node>{this}.sized({width, kRowHeight}).anchor(0.5f, 0.5f);
    m_normalBackground = makeBackground(1);
    m_ownBackground = makeBackground(2);
    for (size_t i = 0; i < m_medals.size(); ++i)
        m_medals[i] = self.picture(filled("cup_flag_%d.png", i + 1)).scale(0.8f).at(kRankPlace);
    m_rankLabel = self.label(plain(0), kRank).scale(0.5f).at(kRankPlace);
    initPlayer();

    self.picture("cup_reward_2.png").at(width - 320, 105);
    m_scoreLabel = self.label(plain(0), {.size = 88, .color = 0x8B412FFF}).scale(0.5f).at(width - 234, 92);
    const auto gift = self.touchArea({150, 150}, [this] { showPreView(); }).inList();
    gift->setTouchDownColor({255, 255, 255});
    m_giftButton = gift.named("giftBtn").at(width - 100, 98);
}

Ui<Node> LoopListSorbelCupItem::makeBackground(int look) {
    const float width = contentSize().width;
    const auto card = Ui<Node>{this}.piecePanel(filled("common_list_bg_%d_1.png", look), {width - 34, 183},
                                                {80, 80, 20, 20}, UiUtils::LeftRight);
    card.piecePanel(filled("common_list_bg_%d_2.png", look), {150, 70}, {44, 34, 8, 4}).at(width - 265, 94);
    return card.centred();
}

void LoopListSorbelCupItem::initPlayer() {
    constexpr Vec2 kHeadPlace{200, 102};
    constexpr uint32_t kBrown = 0x743A32FF;
    constexpr TextStyle kName{.font = "", .size = 2 * kNameSize};
    const Ui<Node> self{this};
    const auto clip =
        self.add(make<engine::ClipNode>(Sprite::fromFrame("head_fb.png"))).scale(0.5f).at(kHeadPlace);
    clip->setAlphaThreshold(0.5f);
    m_headClip = clip;
    m_normalFrame = self.picture("head_frame_1.png").scale(0.48f).at(kHeadPlace);
    m_vipFrame = self.picture("head_frame_2.png").named("vipFrame").scale(0.48f).at(kHeadPlace);

    const Size box{contentSize().width - kBesideName, kRowHeight};
    // The text is laid out at twice its size in a doubled box and then halved, so 112 shows as 56
    // and the box ends up as large as the shining name's.
    const auto nameIn = [&](const TextStyle& style) {
        return self.field(plain("name"), style, box * 2, 52, Align::Start).scale(0.5f);
    };
    m_normalName = nameIn(kName.colored(kBrown));
    m_ownName = nameIn(kName.colored(0xFFFBC0FF).edged(kBrown, 8, -8));
    m_shiningName = self.add(createStreamLightTextField("name", kNameSize, box, Align::Start, Align::Centre,
                                                        0xEFC415FF, 0x913207FF, 0xFFEA0030, 0.6f));
    for (const auto& name : {m_normalName, m_ownName, m_shiningName})
        name.anchor(0, 0.5f).at(278, 98);
}

void LoopListSorbelCupItem::refreshUI() {
    const RankCellInfo& entry = row().entry;
    const auto& player = CDataSave::getInstance()->getPlayerInfo();
    const bool mine = row().mine;
    setPosition(position().x, row().centre);
    // The player's ordinary row shows neither card: the pinned copy that lies over it brings its
    // own.
    m_normalBackground.shown(!mine);
    m_ownBackground.shown(false);
    setRank(row().index + 1, false);
    showHead(mine ? player.head_url : entry.head, mine);

    // The pass look needs a running event as well. For the player it follows the purchase flag,
    // for others the flag in their entry.
    const bool vip = (mine ? DataSorbelPass.purchased : entry.passFrame) &&
                     UserDataActivitySorbelPass::getInstance()->checkInActivityTime();
    const float letters = kNameSize * (vip ? 1 : languageScale()); // a shining name has its size everywhere
    const std::string name = engine::shortened(UiUtils::transPetName(mine ? player.pet_name : entry.name),
                                               letters, contentSize().width - kBesideName, 2);
    // All three labels get the name, so that cleanVipHead can switch from one to another without a
    // refresh.
    for (Label* label : {m_normalName, m_ownName, m_shiningName})
        label->setString(name);
    showVip(vip);
    m_scoreLabel->setString(std::to_string(entry.score));
}

void LoopListSorbelCupItem::refreshSelf() {
    // This must come first: it hides the own card and sets the rank as unpinned, which the next
    // two calls then override.
    refreshUI();
    m_ownBackground.shown(true);
    setRank(row().index + 1, true);
}

// Of the player's two rows the pinned one has the gift.
void LoopListSorbelCupItem::setRank(int rank, bool pinned) {
    const int medals = int(m_medals.size());
    // Rank 2 shows m_medals[1] and hides the number; rank 4 matches no medal and shows "4".
    for (int i = 0; i < medals; ++i)
        m_medals[i].shown(rank == i + 1);
    m_rankLabel.shown(rank > medals)->setString(std::to_string(rank));

    const auto& award = row().award;
    // The gift shows in another player's row (false == false) and in the pinned copy (true ==
    // true), but not in the player's ordinary row (false against true).
    m_giftButton.shown(award && pinned == row().mine);
    // A hidden button returns before award is read, which may be empty. A box that refreshGiftBox
    // can adapt stays; otherwise a new one replaces it below.
    if (!m_giftButton->visible() || UiUtils::refreshGiftBox(m_giftBox, award->boxType, award->boxId)) return;
    if (m_giftBox) m_giftBox->leaveParent();
    m_giftBox = m_giftButton.add(UiUtils::makeGiftBox(award->boxType, award->boxId))
                    .scale(award->boxType == UiUtils::GiftBoxSkeleton ? 0.44f : 0.56f)
                    .at(72, 78);
}

// A new sprite each time: it finds what was downloaded before, and never shows the row's last player.
void LoopListSorbelCupItem::showHead(const std::string& head, bool mine) {
    const std::string picture = UiUtils::transHeadUrl(head, mine);
    const bool fromWeb = UiUtils::checkUseFbHead(head, mine);
    m_headClip->removeChildren();
    m_headClip.add(
        SpriteEx::createWithUrl(fromWeb ? picture : "", {240, 240}, fromWeb ? kFirstHead : picture));
}

void LoopListSorbelCupItem::showVip(bool vip) {
    m_vipFrame.shown(vip);
    m_normalFrame.shown(!vip);
    // A node may have no data yet when cleanVipHead reaches it, and row() would then dereference
    // null.
    if (!m_data) return;
    m_shiningName.shown(vip);
    m_normalName.shown(!vip && !row().mine);
    m_ownName.shown(!vip && row().mine);
}

void LoopListSorbelCupItem::showPreView() {
    if (!m_data || !row().award) return;
    // addItem calls relevanceScrollView and tryMakeMyItem doesn't, hence the check.
    if (m_scrollView) m_scrollView->stopScrolling();
    const AwardPreviewData preview{
        .position = toWorld(m_giftButton->position()), .anchorSize{0, 80}, .award = row().award->award};
    play(this, {0.01, [preview] { PopupLayerAwardPreview::show(preview); }});
}

// ---- the list

void LoopListSorbelCupView::setData(std::vector<LoopListSorbelCupData> rows, int myRank) {
    // The old pointers and the pinned copy go before m_rows is replaced, as both refer to its
    // elements.
    clearAll();
    m_rows = std::move(rows);
    // index counts from 0 and ranks from 1, so index 4 is the player's at rank 5, and a myRank of
    // 0 marks no row.
    for (LoopListSorbelCupData& row : m_rows)
        row.mine = row.index + 1 == myRank;
    relevanceData();
    tryMakeMyItem(myRank);
}

void LoopListSorbelCupView::clearAll() {
    // The copy may be hanging on the list's parent, outside the content, so it is taken off here
    // separately.
    if (m_myItem) std::exchange(m_myItem, nullptr)->leaveParent();
    LoopListBaseView::clearAll();
}

void LoopListSorbelCupView::relevanceData() {
    m_datas.clear();
    for (LoopListSorbelCupData& row : m_rows)
        m_datas.push_back(&row);
    initData();
}

LoopListBaseItem* LoopListSorbelCupView::addItem() {
    const auto item = Ui<Node>{this}.add(make<LoopListSorbelCupItem>(), kRowZ).at(contentSize().width / 2, 0);
    item->relevanceScrollView(this);
    m_items.push_back(item);
    return item;
}

// The row forgets its pinned copy, so that it gets an ordinary node as well.
void LoopListSorbelCupView::tryMakeMyItem(int myRank) {
    LoopListBaseData* mine = myRank > 0 ? getData(myRank - 1) : nullptr;
    if (!mine) return;
    m_myItem = make<LoopListSorbelCupItem>();
    m_myItem->setName("myRow");
    m_myItem->relevanceData(mine);
    mine->item = nullptr;
    m_myItem->refreshSelf();
    placeMyItem();
}

void LoopListSorbelCupView::update(float dt) {
    LoopListBaseView::update(dt);
    if (m_myItem) placeMyItem();
}

// At an edge the copy hangs on the list's parent, where nothing clips it.
void LoopListSorbelCupView::placeMyItem() {
    constexpr float kHalf = LoopListSorbelCupData::kHeight / 2;
    const float x = contentSize().width / 2, centre = m_myItem->getData()->centre;
    const float lowest = kHalf - 10, highest = contentSize().height - kHalf - 20,
                inView = centre + offset().y;
    // In a list 1000 high the limits are 80 and 890. A centre of 300 with an offset of -250 gives
    // 50, so the copy sits on the parent at 80; with an offset of 0 it gives 300, and the copy
    // joins the content at its row's own place.
    if (inView < lowest || inView > highest)
        changeMyItemParent(parent(), toParent().apply(Vec2{x, inView < lowest ? lowest : highest}));
    else
        changeMyItemParent(content(), {x, centre});
}

void LoopListSorbelCupView::changeMyItemParent(Node* holder, Vec2 position) {
    // This runs on every update, so an unchanged holder costs no more than a new position. When
    // the holder changes, m_myItem keeps the node alive in between.
    m_myItem->setPosition(position);
    if (m_myItem->parent() == holder) return;
    m_myItem->leaveParent(false);
    holder->add(m_myItem.get(), kPinnedZ);
}

void LoopListSorbelCupView::cleanVipHead() {
    // The cast holds because addItem puts nothing but LoopListSorbelCupItem into m_items.
    for (LoopListBaseItem* item : m_items)
        static_cast<LoopListSorbelCupItem*>(item)->cleanVipHead();
}
