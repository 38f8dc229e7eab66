#pragma once

#include <vector>

#include "engine/widgets/page_view.h"
#include "level/screens/end/LoopPageIndicator.h"
#include "ui/Kit.h"

// The carousel under the offer of a continue: one page for each purchase that brings the continue for free.
// It turns by itself and goes round in both directions. It follows what may be bought right now, tells of
// each change with Msg_LoopPagePurchase_Change, and leaves when nothing is left.
class LoopPagePurchase : public engine::PageView {
public:
    enum EPurchaseType : int { RebornPromotion = 1, SorbelPass };
    using Types = std::vector<EPurchaseType>;

    static constexpr Size kPageSize{1030, 460};

    static Types getAllTypes() { return {RebornPromotion, SorbelPass}; }
    static Types checkShowTypes(Types types = getAllTypes()); // those of them that may be offered now
    static bool checkShowRebron();
    static bool checkShowSorbelPass();

    static LoopPagePurchase* create(Types types = getAllTypes()) {
        return engine::make<LoopPagePurchase>(std::move(types));
    }
    bool init(Types types);

    void onExit() override;
    void update(float dt) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

private:
    using PageView::init;
    static constexpr int kNoPage = -1;

    // --- LoopPagePurchase.cpp ---
    int offerCount() const { return int(m_shownTypes.size()); }
    bool loops() const { return offerCount() > 1; } // then a copy of the far end lies beyond each end
    void updateIndicator();
    void makeIndicator();
    bool updateTypes(); // true: they have changed
    void updateAutoTurn(float dt);
    void scrollEvent(engine::ScrollEvent event);
    void refreshUI();
    void fingerLifted();
    void buyRebornPromotion(const std::string& identifier); // the package that its page shows
    void buySorbelPass();

    // --- LoopPagePurchasePages.cpp ---
    void makeRebron(ui::Ui<Node> page);
    void makeSorbelPass(ui::Ui<Node> page);

    Types m_allTypes, m_shownTypes;
    int m_forcedPage = kNoPage; // to jump to in the next frame
    float m_sinceTurn = 0;
    bool m_turning = true;
    ui::Weak<LoopPageIndicator> m_indicator; // a sibling, since all children scroll
};
