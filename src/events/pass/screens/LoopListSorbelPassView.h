#pragma once

#include "ui/Kit.h"
#include "ui/widgets/LoopList.h"

class LoopListSorbelPassItem;

// One row of the track. Its index is a position in the pass's table, which may be gone when the row is read.
struct LoopListSorbelPassData : LoopListBaseData {
    static constexpr float kHeight = 360;
    void calculateSize() override { size = {VisibleRect::getVisibleSize().width, kHeight}; }
};

// The track of the season pass: a row for each level, with its free and its gold award.
class LoopListSorbelPassView : public LoopListBaseView {
public:
    using ClaimHandler = std::function<void(int index, bool isFree)>;

    // Seconds from the start of a level-up until the marker sets off for the new row, and until it is there.
    struct UpgradeTimes {
        float selectDelay, endDelay;
    };

    bool init(Size size, float topHeight, float bottomHeight, ClaimHandler requestClaim);
    void setData(std::vector<LoopListSorbelPassData> rows) { m_rows = std::move(rows); }
    void relevanceData() override;

    LoopListSorbelPassItem* row(int index) const; // null while it is out of view
    UpgradeTimes actUpgrade(int level);
    void actSelectedBox(); // the marker goes under the last row
    void actUnlock();

    // For the rows.
    void requestClaim(int index, bool isFree) const { m_requestClaim(index, isFree); }
    Node* purchaseGift() const { return m_purchaseGift.get(); }

private:
    LoopListBaseItem* addItem() override;
    void tryMakePurchaseGift();

    std::vector<LoopListSorbelPassData> m_rows;
    ClaimHandler m_requestClaim;
    Ptr<Node> m_purchaseGift; // hangs in whichever row shows the first level
};
