#include "events/pass/screens/LoopListSorbelPassItem.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MessageCenter.h"
#include "events/pass/screens/PassLooks.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/LayerAwardFloating.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using namespace seasonpass;

namespace {

constexpr float kHeight = LoopListSorbelPassData::kHeight;
constexpr float kBadgeScale = 0.66f, kCheckScale = 0.4f, kPopSeconds = 0.5f;
constexpr Size kFullBar{42, 262};
constexpr float kShortestBar = 39; // its two round ends
constexpr Vec2 kCorner{278, 54};   // of an award's button, for the tick and the lock
enum Side : int { OffLeft = -1, Middle, OffRight };

void popUp(Ui<Node> mark, float scale, float after = 0) {
    play(mark.shown(true).scale(0), {after, ease(BackOut, scaleTo(kPopSeconds, scale))});
}

void tellOfTap(bool isFree) {
    auto message = dk::MessageBase::owning(Msg_SorbelPass_ClickAwardItem, isFree);
    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelPass_ClickAwardItem, &message);
}

} // namespace

// ---- building

void LoopListSorbelPassItem::initUI() {
    const float width = VisibleRect::getVisibleSize().width;
    const auto self = Ui{this}.sized({width, kHeight}).anchor(0.5f, 0.5f);
    m_highlight = self.slice("sorbelpass_item_hightlight.png", {330, 30, 17, 1}, {1080, kHeight}).centred();
    const auto makeEdge = [&](float y) {
        self.piecePanel("sorbelpass_line_1.png", {width, 12}, {2, 5, 2, 2}).at(width / 2, y);
        return self.piecePanel("sorbelpass_line_2.png", {width, 28}, {2, 12, 2, 6}).at(width / 2, y).z(10);
    };
    m_topLine = makeEdge(kHeight);
    m_bottomLine = makeEdge(0);
    makeProgress();
    makeAwardBtn(true);
    makeAwardBtn(false);
    everyFrame(true);
}

void LoopListSorbelPassItem::makeProgress() {
    const auto plate =
        Ui{this}.piecePanel("sorbelpass_progress_bg_2.png", {85, 288}, {40, 36, 5, 2}, UiUtils::TopBottom);
    plate.centred().z(1);
    m_bar = plate.slice("common_progress_bar.png", {20, 19, 2, 1}, kFullBar).named("bar");
    m_bar.anchor(0.5f, 1).scale(48 / kFullBar.width, 1).at(42.5f, 274).z(1);
    m_point = plate.picture("sorbelpass_point_1.png").at(42.5f, 140).z(2);
    m_number = m_point.label(plain(0), kPale.sized(104).edged(0x5A2496FF, 4, -4)).scale(0.5f).at(71, 80).z(1);
    m_startMarker = m_point.picture("sorbelpass_point_3.png").at(71, 78).z(2);
}

void LoopListSorbelPassItem::makeAwardBtn(bool isFree) {
    Column& made = column(isFree);
    made.button = Ui{this}.button(isFree ? "sorbelpass_award_bg_1.png" : "sorbelpass_award_bg_2.png",
                                  [this, isFree] { isFree ? onClickBtnFreeItem() : onClickBtnGoldItem(); });
    made.button.named(isFree ? "freeBtn" : "goldBtn").still().inList().z(2);
    made.button.at(contentSize().width / 2 + (isFree ? -270 : 270), 183)->setTouchDownColor({255, 255, 255});
    made.badge = made.button.picture("common_btn_green_15.png").named("claimBadge").at(156, 24).z(20);
    made.badge.label("collect.button.claim", kPale.sized(72).edged(0x3A7300FF, 5, -8)).fit(330).at(197, 75);
    made.check = made.button.picture(kTick).named("check").at(kCorner).z(20);
    if (isFree) return;
    m_lock = looping(made.button, "spine_ui_treasure_lock").named("lock").at(kCorner).z(10);
    looping(made.button, "spine_sorbelpass_shaoguang_1", "idle").centred();
}

// ---- showing a level

const StrDataSorbelPass::StrLevelAward* LoopListSorbelPassItem::entry() const {
    return m_data && index() < DataSorbelPass.levelCount() ? &DataSorbelPass.levelAwards[index()] : nullptr;
}

void LoopListSorbelPassItem::refreshUI() {
    if (!m_data) return;
    const StrDataSorbelPass& record = DataSorbelPass;
    const bool first = index() == 0;
    Ui{this}.named(filled("row%d", index())).at(position().x, m_data->centre);
    m_startMarker.shown(first);
    m_number.shown(!first)->setString(std::to_string(index()));
    m_lock.shown(!record.purchased);

    refreshAward(entry() ? entry()->freeBox : StrAwardBox{}, m_free);
    refreshAward(entry() && !first ? entry()->goldBox : StrAwardBox{}, m_gold);
    Node* gift = track().purchaseGift();
    if (first || gift->parent() == m_gold.button) gift->leaveParent(false);
    if (first) m_gold.button.add(gift, 1);

    index() == std::max(record.shownLevel, 0) ? selected(false) : unselected(false);
    if (index() == record.levelCount() - 1 && record.shownLevel == record.levelCount()) selectedNext(false);
    index() < record.shownLevel ? progressFull(false) : progressEmpty();
}

void LoopListSorbelPassItem::refreshAward(const StrAwardBox& box, Column& column) {
    if (column.awardWidget) column.awardWidget.shown(false);
    if (column.giftBox) column.giftBox.shown(false);
    if (box.boxType != 0) {
        if (box.boxId == 0) return;
        // A box of one type can't turn into one of another.
        if (!UiUtils::refreshGiftBox(column.giftBox, box.boxType, box.boxId)) {
            if (column.giftBox) column.giftBox->leaveParent();
            column.giftBox = column.button.add(UiUtils::makeGiftBox(box.boxType, box.boxId), 1);
        }
        column.giftBox.shown(true).scale(0.72f).at(168, 150);
    } else if (const Awards awards = awardsOf(box.award); !awards.empty()) {
        const auto [type, count] = awards.front();
        if (column.awardWidget)
            column.awardWidget.shown(true)->refresh(type, count);
        else
            column.awardWidget =
                column.button.add(UiAwardPageSorbelPass::create(type, count), 1).at(156, 158);
    }
}

// ---- the marker

float LoopListSorbelPassItem::lineX(int side) const {
    return contentSize().width * (0.5f + float(side));
}

// The lines of a raised row lie over its neighbours.
void LoopListSorbelPassItem::placeMarker(int z, uint8_t light, int topSide, int bottomSide) {
    stopAll();
    setZ(z);
    m_highlight.opacity(light)->stopAll();
    m_topLine.at(lineX(topSide), kHeight)->stopAll();
    m_bottomLine.at(lineX(bottomSide), 0)->stopAll();
}

void LoopListSorbelPassItem::slideLine(Node* line, int side, float seconds) {
    line->run(ui::moveTo(seconds, {lineX(side), line->position().y}));
}

void LoopListSorbelPassItem::selected(bool animate) {
    if (!animate) return placeMarker(2, 255, Middle, Middle);
    placeMarker(2, 0, OffLeft, OffRight);
    m_highlight->run(fadeIn(getSelectedActTime()));
    slideLine(m_topLine, Middle, getSelectedActTime());
    slideLine(m_bottomLine, Middle, getSelectedActTime());
}

void LoopListSorbelPassItem::selectedNext(bool animate) {
    placeMarker(2, 0, OffLeft, animate ? OffLeft : Middle);
    if (animate) slideLine(m_bottomLine, Middle, getSelectedActTime());
}

void LoopListSorbelPassItem::unselected(bool animate) {
    if (!animate) return placeMarker(1, 0, OffLeft, OffRight);
    placeMarker(2, 255, Middle, Middle);
    play(this, {getUnselectedActTime(), [this] { setZ(1); }});
    m_highlight->run(fadeOut(getUnselectedActTime()));
    slideLine(m_topLine, OffLeft, getUnselectedActTime());
    slideLine(m_bottomLine, OffRight, getUnselectedActTime());
}

// ---- progress

void LoopListSorbelPassItem::progressEmpty() {
    m_filling = false;
    setFill(0);
    m_bar.shown(false);
    for (const Column* each : {&m_free, &m_gold}) {
        each->badge.shown(false).scale(kBadgeScale)->stopAll();
        each->check.shown(false).scale(kCheckScale)->stopAll();
    }
}

void LoopListSorbelPassItem::progressFull(bool animate) {
    progressEmpty();
    m_bar.shown(true);
    m_filling = animate;
    if (animate || !entry()) return;
    setFill(100);
    m_free.badge.shown(!entry()->freeClaimed);
    m_free.check.shown(entry()->freeClaimed);
    m_gold.badge.shown(DataSorbelPass.purchased && !entry()->goldClaimed && index() != 0);
    m_gold.check.shown(DataSorbelPass.purchased && entry()->goldClaimed);
}

void LoopListSorbelPassItem::setFill(float percent) {
    const bool lit = percent >= 50, wasLit = std::exchange(m_percent, percent) >= 50;
    if (lit != wasLit) setPicture(m_point, lit ? "sorbelpass_point_2.png" : "sorbelpass_point_1.png");
    const float height = kFullBar.height * percent / 100;
    m_bar.sized({kFullBar.width, std::max(height, kShortestBar)});
    m_bar->setScaleY(std::min(height / kShortestBar, 1.f));
}

void LoopListSorbelPassItem::update(float dt) {
    if (!m_filling) return;
    setFill(std::min(m_percent + 100 / getProgressFullActTime() * dt, 100.f));
    if (m_percent >= 100) finishFill();
}

void LoopListSorbelPassItem::finishFill() {
    m_filling = false;
    popUp(m_free.badge, kBadgeScale);
    if (DataSorbelPass.purchased && m_data && index() != 0) popUp(m_gold.badge, kBadgeScale);
}

void LoopListSorbelPassItem::actUnlock() {
    if (!DataSorbelPass.purchased) return;
    perform(m_lock, "in");
    const auto unlocked = [this] {
        m_lock.shown(false);
        if (!entry() || index() >= DataSorbelPass.level) return;
        entry()->goldClaimed ? popUp(m_gold.check, kCheckScale) : popUp(m_gold.badge, kBadgeScale);
    };
    play(m_lock, {1.5, unlocked});
}

// ---- the buttons

Vec2 LoopListSorbelPassItem::awardAnchor(bool isFree) {
    return toWorld(column(isFree).button->position()) + Vec2{0, 10};
}

void LoopListSorbelPassItem::showClaimAward(bool isFree, bool floatAward) {
    if (!entry() || (!isFree && index() == 0)) return;
    if (floatAward)
        LayerAwardFloating::show({{awardAnchor(isFree), state().getAwardBox(index(), isFree)->award}});
    const Column& claimed = column(isFree);
    claimed.badge.shown(true).scale(kBadgeScale)->stopAll();
    play(claimed.badge,
         {ease(BackIn, scaleTo(kPopSeconds, 0)), [badge = claimed.badge] { badge.shown(false); }});
    popUp(claimed.check, kCheckScale, kPopSeconds);
}

void LoopListSorbelPassItem::onClickBtnFreeItem() {
    if (!entry()) return;
    if (index() >= DataSorbelPass.level) return showPreView(true);
    if (entry()->freeClaimed) return;
    track().requestClaim(index(), true);
    tellOfTap(true);
}

void LoopListSorbelPassItem::onClickBtnGoldItem() {
    if (!entry()) return;
    if (index() == 0) {
        if (DataSorbelPass.purchased) return;
        PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSorbelPassPurchase, engine::Stage::scene(),
                                               z());
        tellOfTap(false);
    } else if (!DataSorbelPass.purchased || index() >= DataSorbelPass.level) {
        showPreView(false);
    } else if (!entry()->goldClaimed) {
        track().requestClaim(index(), false);
    }
}

// A gift box tells what is in it, a plain award how to get it.
void LoopListSorbelPassItem::showPreView(bool isFree) {
    const StrAwardBox& box = *state().getAwardBox(index(), isFree);
    AwardPreviewData preview{.position = awardAnchor(isFree), .anchorSize{0, 160}};
    if (box.boxType != 0) {
        preview.award = box.award;
    } else {
        preview.hint = translated(isFree || DataSorbelPass.purchased ? "Sorbelpass_004" : "Sorbelpass_003");
        preview.hintWidth = isFree ? 360 : 400;
    }
    if (!isFree) perform(m_lock, "click", "breath");
    track().stopScrolling();
    play(this, {0.01, [preview] { PopupLayerAwardPreview::show(preview); }});
}
