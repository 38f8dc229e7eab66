#pragma once

#include "engine/widgets/scroll_view.h"
#include "social/screens/RankRow.h"

// One page of the leaderboard. A few row nodes stand for all of its list, each tagged with the index that it
// shows. The player's banner lies on the own row while that is in view, and else docks at an edge.
class RankList : public engine::ScrollView {
public:
    // Where the banner docks.
    struct Docks {
        Node* parent;
        float top, bottom;
    };

    bool init(int page, Size size, Docks docks);

    void select(bool on); // asks for a list that isn't there; in a cached one the player's row climbs
    void showFreshList(); // the reply has come: the player stands at the deserved rank at once
    void setLoading(bool on) { m_spinner.shown(on); }
    void refresh();    // in each frame
    void clearCells(); // all rows are drawn anew, and the banner goes
    void removePassFrames();

private:
    using ScrollView::init;
    const std::vector<RankCellInfo>& rows() const { return DataWorldRank.rankLists[m_page]; }
    int length() const { return static_cast<int>(rows().size()); }
    int myRank() const { return DataWorldRank.selfRanks[m_page]; }
    int targetRank() const { return DataWorldRank.shownRanks[m_page]; }
    float rowY(int index) const;
    RankRow* rowAt(int index) const; // null while it isn't drawn

    void showList();
    void updateCells();
    void drawRow(RankRow* row, int index);
    void updateMyBannder();
    void placeBanner();
    bool docksAtTop() const;
    void changeMyBanner(Node* parent, Vec2 place);

    // --- RankListClimb.cpp ---
    float scrollOf(int rank) const; // how far to scroll down for the rank to stand in the middle
    void jumpToOrder(int rank);
    void scrollBetweenOrder(int from, int to);
    void updateMyRank();
    void endClimb();

    static constexpr float kCellHeight = 216;

    int m_page = 0;
    Docks m_docks{};
    ui::Ui<Node> m_spinner;
    std::vector<RankRow*> m_cellPool; // made when the page first has rows to show
    Ptr<RankRow> m_myBanner;
    RankRow* m_movingCell = nullptr; // the player's row while it climbs
    int m_firstDue = 0, m_dueRows = 0;
    bool m_shown = false; // its list has been laid out
};
