#pragma once

#include <array>
#include <optional>

#include "events/StrAwardBox.h"
#include "gamedata/AppRecords.h"
#include "ui/Kit.h"
#include "ui/widgets/LoopList.h"

// One place of the cup's ranking. It holds copies: the contest's record may be emptied at any time.
struct LoopListSorbelCupData : LoopListBaseData {
    static constexpr float kHeight = 180;
    void calculateSize() override { size = {VisibleRect::getVisibleSize().width, kHeight}; }

    RankCellInfo entry;
    std::optional<StrAwardBox> award;
    bool mine = false;
};

// Shows one place: rank, head, name, score and the gift that it wins.
class LoopListSorbelCupItem : public LoopListBaseItem {
public:
    void initUI() override;
    void refreshUI() override;
    void refreshSelf(); // as the pinned copy of the player's row
    void cleanVipHead() { showVip(false); }

private:
    const LoopListSorbelCupData& row() const { return static_cast<LoopListSorbelCupData&>(*m_data); }
    ui::Ui<Node> makeBackground(int look);
    void initPlayer();
    void setRank(int rank, bool pinned);
    void showHead(const std::string& head, bool mine);
    void showVip(bool vip);
    void showPreView();

    std::array<ui::Ui<Node>, 3> m_medals;
    ui::Ui<Node> m_normalBackground, m_ownBackground, m_headClip, m_normalFrame, m_vipFrame;
    ui::Ui<Node> m_giftButton, m_giftBox;
    ui::Ui<ui::Label> m_rankLabel, m_normalName, m_ownName, m_shiningName, m_scoreLabel;
};

// The cup's ranking. A copy of the player's row lies over that row, and stays at the list's edge while the
// row is scrolled out of view.
class LoopListSorbelCupView : public LoopListBaseView {
public:
    void setData(std::vector<LoopListSorbelCupData> rows,
                 int myRank); // once the list has its parent and size
    void clearAll() override;
    void relevanceData() override;
    void update(float dt) override;
    void cleanVipHead();

private:
    LoopListBaseItem* addItem() override;
    void tryMakeMyItem(int myRank);
    void placeMyItem();
    void changeMyItemParent(Node* holder, Vec2 position);

    std::vector<LoopListSorbelCupData> m_rows;
    Ptr<LoopListSorbelCupItem> m_myItem;
};
