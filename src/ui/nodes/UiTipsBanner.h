#pragma once

#include "ui/Kit.h"

// A plaque that swings on a ring. It promises a free revive, or says how many points a level gives to the
// collecting events; a tap on the latter shows which they are.
class UiTipsBanner : public Node {
public:
    enum EType : int { Reborn, CollectOnce, CollectThrice };

    static UiTipsBanner* createWithCollect(EType kind) { return ui::make<UiTipsBanner>(kind); }
    bool init(EType kind);
    void shake();

private:
    using Node::init;
    void initSpineInfo();
    void initRebore();
    void initCollect();
    void onClick();
    bool collects() const { return m_kind == CollectOnce || m_kind == CollectThrice; }

    ui::Ui<ui::Skeleton> m_skeleton;
    ui::Ui<Node> m_board;
    EType m_kind = Reborn;
    bool m_doubled = false; // by the debug panel
};
