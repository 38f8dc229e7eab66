#pragma once

#include <optional>

#include "gamedata/AppRecords.h"
#include "ui/Kit.h"

// One line of the leaderboard: rank, head, name and score. The player's own is blue and glows.
class RankRow : public ui::NineSlice {
public:
    bool init(bool byLevel, bool own);

    void show(const RankCellInfo& player); // passFrame: in gold
    void refreshOrder(int rank);
    void showOrderBeyond(int rows); // "100+"
    void showPassFrame(bool on);

private:
    using NineSlice::init;
    void addOrder(uint32_t edge);
    void showName(const std::string& name, bool golden);
    void showHead(const std::string& head);

    bool m_byLevel = false, m_own = false;
    ui::Ui<Node> m_medals[3], m_trophy, m_headNode, m_head, m_frame, m_passFrame;
    ui::Ui<ui::Label> m_order, m_name, m_goldenName, m_score, m_scoreEx;
    std::optional<std::string> m_shownHead;
};
