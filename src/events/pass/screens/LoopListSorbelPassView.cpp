/*
 * Turns the pass's table rows into the scrolling track and times the marker's climb from one row
 * to the next. Rows come in through setData, and relevanceData then lends them to the base list,
 * which gets its widgets from addItem. Row lookups give null for a row out of view, so the
 * animations check for it.
 */
#include "events/pass/screens/LoopListSorbelPassView.h"

#include "events/pass/screens/LoopListSorbelPassItem.h"
#include "events/pass/screens/PassLooks.h"
#include "ui/widgets/SpriteEx.h"

using namespace ui;
using Row = LoopListSorbelPassItem;

bool LoopListSorbelPassView::init(Size size, float topHeight, float bottomHeight, ClaimHandler requestClaim) {
    m_requestClaim = std::move(requestClaim);
    tryMakePurchaseGift();
    return LoopListBaseView::init(size, 0, topHeight, bottomHeight);
}

void LoopListSorbelPassView::tryMakePurchaseGift() {
    const auto gift = Ui{make<Node>()}.named("purchaseGift");
    const auto head = gift.group().scale(0.5f).rotated(-18).at(118, 170);
    head.add(UiUtils::getMyHead("head_icon_1.png", {220, 220}));
    head.picture("head_frame_2.png").z(1);
    gift.picture("daily_reward_giftbox_7.png").scale(0.45f).at(210, 175).z(1);
    seasonpass::energyCap(gift).scale(0.56f).at(160, 120).z(2);
    m_purchaseGift = gift.get();
}

// The base list holds bare pointers into m_rows. A new setData replaces that storage, so this must
// run after it, before the list is used again.
void LoopListSorbelPassView::relevanceData() {
    m_datas.clear();
    for (LoopListSorbelPassData& data : m_rows)
        m_datas.push_back(&data);
    initData();
}

LoopListBaseItem* LoopListSorbelPassView::addItem() {
    Row* item = Ui{this}.add(make<Row>(), 1).at(contentSize().width / 2, 0);
    item->relevanceScrollView(this);
    return m_items.emplace_back(item);
}

Row* LoopListSorbelPassView::row(int index) const {
    return static_cast<Row*>(getItem(index));
}

// The row left behind is level - 1. With it in view, its bar fills for 1 s, the marker fades for
// 0.5 s and rests for 0.2 s, which gives {1.7, 2.2}. Out of view nothing plays, and {0, 0.5} keeps
// the caller's wait short.
auto LoopListSorbelPassView::actUpgrade(int level) -> UpgradeTimes {
    constexpr float kPause = 0.2f;
    Row* passed = row(level - 1);
    if (!passed) return {0, Row::getSelectedActTime()};

    passed->progressFull(true);
    if (level > 1) scrollToIndex(level, Row::getProgressFullActTime());
    // The next row is looked up only when the scroll is over, as it may not be in view before.
    // After the last row there is none, and the caller uses actSelectedBox instead.
    const auto moveOn = [this, passed, level] {
        passed->unselected(true);
        if (Row* next = row(level))
            play(next, {Row::getUnselectedActTime() + kPause, [next] { next->selected(true); }});
    };
    play(passed, {Row::getProgressFullActTime(), moveOn});
    const float select = Row::getProgressFullActTime() + Row::getUnselectedActTime() + kPause;
    return {select, select + Row::getSelectedActTime()};
}

void LoopListSorbelPassView::actSelectedBox() {
    if (Row* last = row(int(m_rows.size()) - 1)) last->selectedNext(true);
}

void LoopListSorbelPassView::actUnlock() {
    for (LoopListBaseItem* item : m_items)
        static_cast<Row*>(item)->actUnlock();
}
