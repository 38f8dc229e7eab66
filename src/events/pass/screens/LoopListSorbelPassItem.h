#pragma once

#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/pass/screens/LoopListSorbelPassView.h"
#include "ui/awards/UiAwardFactory.h"

// Shows one level of the pass after another: the free award, a piece of the progress bar, the gold award.
// Its look follows the level that the player has been shown; its buttons, the level that he has reached.
class LoopListSorbelPassItem : public LoopListBaseItem {
public:
    static constexpr float getSelectedActTime() { return 0.5f; } // seconds
    static constexpr float getUnselectedActTime() { return 0.5f; }
    static constexpr float getProgressFullActTime() { return 1; }

    void initUI() override;
    void refreshUI() override;
    void update(float dt) override;

    // The marker of the current level is a light between two lines.
    void selected(bool animate);
    void selectedNext(bool animate); // only the lower line, which points at the gold box
    void unselected(bool animate);

    void progressFull(bool animate);
    void progressEmpty();

    WbxButton* getAwardBtn(bool isFree) { return column(isFree).button; }
    void showClaimAward(bool isFree, bool floatAward);
    void actUnlock();

private:
    struct Column {
        ui::Ui<WbxButton> button;
        ui::Ui<Node> badge, check;
        ui::Ui<UiAwardPageSorbelPass> awardWidget; // these two are made when first needed
        ui::Ui<Node> giftBox;
    };

    Column& column(bool isFree) { return isFree ? m_free : m_gold; }
    LoopListSorbelPassView& track() const { return *static_cast<LoopListSorbelPassView*>(m_scrollView); }
    const StrDataSorbelPass::StrLevelAward* entry() const; // null without a row, or when the cycle is gone
    int index() const { return m_data->index; }

    void makeProgress();
    void makeAwardBtn(bool isFree);
    static void refreshAward(const StrAwardBox& box, Column& column);
    void placeMarker(int z, uint8_t light, int topSide, int bottomSide);
    void slideLine(Node* line, int side, float seconds);
    float lineX(int side) const;
    void setFill(float percent);
    void finishFill();

    void onClickBtnFreeItem();
    void onClickBtnGoldItem();
    void showPreView(bool isFree);
    Vec2 awardAnchor(bool isFree);

    ui::Ui<Node> m_highlight, m_topLine, m_bottomLine, m_bar, m_startMarker;
    ui::Ui<ui::Sprite> m_point;
    ui::Ui<ui::Label> m_number;
    ui::Ui<ui::Skeleton> m_lock;
    Column m_free, m_gold;
    bool m_filling = false;
    float m_percent = 0;
};
