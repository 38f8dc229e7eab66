/*
 * Scrolls a long list with few nodes. initData gives each row its place in the content, and update
 * compares those places with the scroll offset every frame, freeing nodes of rows that left and
 * binding them to rows that came. Row and node point at each other, and relevanceData keeps both
 * ends in step.
 */
#include "ui/widgets/LoopList.h"

#include <algorithm>

// ---- a row's node

bool LoopListBaseItem::init() {
    initUI();
    return true;
}

void LoopListBaseItem::relevanceData(LoopListBaseData* data) {
    if (m_data) m_data->item = nullptr;
    m_data = data;
    if (data) data->item = this;
}

void LoopListBaseItem::show() {
    refreshUI();
    setVisible(m_shown = true);
}

void LoopListBaseItem::hide() {
    setVisible(m_shown = false);
}

// ---- the list

bool LoopListBaseView::init(Size size, float interval, float topHeight, float bottomHeight) {
    m_interval = interval;
    m_topHeight = topHeight;
    m_bottomHeight = bottomHeight;
    return ScrollView::init(size);
}

// Sizes are summed first because y counts down from the full height. Two rows of 100 with interval
// 10, top 20 and bottom 30 make 270: the first row spans 245 to 145, the second 135 to 35, with
// half an interval at either end.
void LoopListBaseView::initData() {
    float height = m_topHeight + m_bottomHeight;
    for (LoopListBaseData* data : m_datas) {
        data->calculateSize();
        height += data->size.height + m_interval;
    }
    // A short list still fills the view, so its rows begin at the top.
    height = std::max(height, contentSize().height);

    float y = height - m_topHeight - m_interval / 2;
    for (LoopListBaseData* data : m_datas) {
        data->top = y;
        data->centre = y - data->size.height / 2;
        data->bottom = y - data->size.height;
        y = data->bottom - m_interval;
    }
    setInnerSize({contentSize().width, height});
}

void LoopListBaseView::clearAll() {
    for (LoopListBaseItem* item : m_items)
        item->relevanceData(nullptr); // a row that is listed again must not know a node that is gone
    m_datas.clear();
    m_items.clear();
    removeChildren();
}

LoopListBaseData* LoopListBaseView::getData(int index) const {
    const auto found = std::ranges::find(m_datas, index, &LoopListBaseData::index);
    return found == m_datas.end() ? nullptr : *found;
}

LoopListBaseItem* LoopListBaseView::getItem(int index) const {
    for (LoopListBaseItem* item : m_items)
        if (item->isShow() && item->getData()->index == index) return item;
    return nullptr;
}

LoopListBaseItem* LoopListBaseView::getLeisureItem() const {
    const auto found = std::ranges::find(m_items, false, &LoopListBaseItem::isShow);
    return found == m_items.end() ? nullptr : *found;
}

// The offset is negative while content lies below the view: at -300 a view of 500 shows 300 to
// 800. A row that only touches an edge counts as in view.
bool LoopListBaseView::inView(const LoopListBaseData& data) const {
    return data.top >= -offset().y && data.bottom <= contentSize().height - offset().y;
}

// Rows that have left give their nodes back before those that have come ask for one.
void LoopListBaseView::update(float dt) {
    ScrollView::update(dt);
    for (LoopListBaseData* data : m_datas) {
        if (!data->item || !data->item->isShow() || inView(*data)) continue;
        // Hidden first, because relevanceData(nullptr) also clears data->item.
        data->item->hide();
        data->item->relevanceData(nullptr);
    }
    for (LoopListBaseData* data : m_datas) {
        if (!inView(*data)) continue;
        if (!data->item) {
            LoopListBaseItem* free = getLeisureItem();
            (free ? free : addItem())->relevanceData(data);
        }
        // Shown at once: a bound but hidden node still counts as free, and the next row would take
        // it.
        if (!data->item->isShow()) data->item->show();
    }
}

// 0 is the top and 100 the bottom. With a view of 400 in a content of 1000, a centre at 500 gives
// 100 - 300 * 100 / 600 = 50. If both heights are equal, one of the two end cases returns before
// the division.
float LoopListBaseView::percentOf(int index) const {
    if (index < 0) return 0;
    if (index >= int(m_datas.size())) return 100;
    const LoopListBaseData* row = getData(index);
    if (!row) return -1;
    const float view = contentSize().height, inner = innerSize().height;
    if (row->centre <= view / 2) return 100;
    if (row->centre >= inner - view / 2) return 0;
    return 100 - (row->centre - view / 2) * 100 / (inner - view);
}

void LoopListBaseView::jumpToIndex(int index) {
    if (const float percent = percentOf(index); percent >= 0) jumpToPercent(percent);
}

void LoopListBaseView::scrollToIndex(int index, float seconds) {
    if (const float percent = percentOf(index); percent >= 0) scrollToPercent(percent, seconds, false);
}
