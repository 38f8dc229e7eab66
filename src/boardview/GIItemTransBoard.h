#pragma once

#include <vector>

#include "boardview/BoardShow.h"

class ItemTransBoard;

// Draws the conveyors and shows their steps. Three masks make sliding pictures read as a running belt: what
// rides shows over belt cells only, and each kind of arrow only over the cells of its kind.
class GIItemTransBoard : public GIItemBase {
public:
    void loadTransBoardShow(); // once the board has its nodes
    void receiveMsg(int id, MsgBase* msg) override;

private:
    // One cell's move. On a jump `exit` lies beyond the belt's end and `entry` before its other end.
    struct Way {
        Vec2 source, exit, entry, destination;
        bool jump;
    };
    using Load = std::vector<BlockRef<BlockBase>>;

    void addBelt(const ItemTransBoard* board) const;
    void hadnleTransboardMsg(const MsgItemTransBoard& msg);
    void handleTransboard(const ItemTransBoard* source, const ItemTransBoard* destination,
                          const Load& load) const;
    void ride(Node* node, const Way& way) const;
    void sendCopyOut(const BlockBase* block, const Way& way) const;
    void turnCornerArrow(const ItemTransBoard* board, Node* arrow, Vec2 destination) const;
    void sendArrowIn(const ItemTransBoard* destination, const Way& way) const;

    ui::Ui<Node> m_movingLayer, m_beltLayer, m_straightArrowLayer, m_cornerArrowLayer; // null without belts
};
