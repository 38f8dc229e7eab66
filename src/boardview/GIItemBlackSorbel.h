#pragma once

#include <vector>

#include "boardview/BoardShow.h"

// Shows black pieces crumble level by level, and the links between those that break together.
class GIItemBlackSorbel : public GIItemBase {
public:
    void loadBlackSorbelShow(); // once the items have their nodes
    void receiveMsg(int id, MsgBase* msg) override;

private:
    struct Link {
        ObjectId first, second;
        Ptr<Node> node;
    };

    void handleBlackSorbelMatch(const MsgBlackSorbelMatch& msg);
    void removeLinksOf(ObjectId id);
    static void balckSorbelMatch(const ItemBase* item);

    std::vector<Link> m_links;
};
