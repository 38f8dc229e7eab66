#pragma once

#include <vector>

#include "engine/names.h"
#include "engine/widgets/scroll_view.h"

class LoopListBaseItem;
class LoopListBaseView;

// One row of a long list, as data. It belongs to the derived view, and stays where it is while listed.
struct LoopListBaseData {
    virtual ~LoopListBaseData() = default;
    virtual void calculateSize() = 0; // sets `size`

    int index = 0; // from the top
    Size size;
    float top = 0, bottom = 0, centre = 0; // in the view's content
    LoopListBaseItem* item = nullptr;
};

// A node that shows one row after another.
class LoopListBaseItem : public Node {
public:
    bool init() override;
    virtual void initUI() = 0;
    virtual void refreshUI() = 0; // shows its row, and moves to that row's centre

    void relevanceScrollView(LoopListBaseView* view) { m_scrollView = view; }
    virtual void relevanceData(LoopListBaseData* data);
    LoopListBaseData* getData() const { return m_data; }
    virtual void show();
    virtual void hide();
    bool isShow() const { return m_data && m_shown && visible(); }

protected:
    LoopListBaseData* m_data = nullptr;
    LoopListBaseView* m_scrollView = nullptr;

private:
    bool m_shown = false;
};

// An upright list that has nodes only for the rows in view, and uses them again as it scrolls. A derived
// view calls init, relevanceData and initData; its rows come with the next frame.
class LoopListBaseView : public engine::ScrollView {
public:
    bool init(Size size, float interval, float topHeight, float bottomHeight);
    void setIntervalY(float gap) { m_interval = gap; }
    void setTopHight(float margin) { m_topHeight = margin; }
    void setBottomHight(float margin) { m_bottomHeight = margin; }

    virtual void relevanceData() = 0; // fills m_datas, the top row first
    virtual void initData();          // lays the rows out
    virtual void clearAll();          // before the derived view drops its rows

    LoopListBaseData* getData(int index) const;
    LoopListBaseItem* getItem(int index) const; // null while that row is out of view
    void jumpToIndex(int index);                // as near to the middle as the ends allow
    void scrollToIndex(int index, float seconds);

    void update(float dt) override;

protected:
    virtual LoopListBaseItem* addItem() = 0; // one more node, added to the view and to m_items

    std::vector<LoopListBaseData*> m_datas;
    std::vector<LoopListBaseItem*> m_items;

private:
    using ScrollView::init;
    bool inView(const LoopListBaseData& data) const;
    LoopListBaseItem* getLeisureItem() const;
    float percentOf(int index) const; // below 0 for a row that isn't there

    float m_interval = 0, m_topHeight = 0, m_bottomHeight = 0;
};
