#pragma once

#include "events/race/UserDataActivityEndlessTreasure.h"
#include "ui/Kit.h"
#include "ui/awards/LayerAwardFloating.h"

// One treasure of the chain: its awards over a button that names the price, or a tick once it is claimed.
class AwardPanel : public Node {
public:
    static constexpr float kMoveSeconds = 0.3f;

    bool init(const StrDataEndlessTreasure::StrTreasure& treasure, int position, ui::Call claim);

    void setPanelClaimed(bool claimed);
    void setPanelUnlock(bool unlocked) { m_lock.shown(!unlocked); }

    void shakeLock() { ui::perform(m_lock, "click", "breath"); }
    void openLock() { ui::perform(m_lock, "in"); }
    float showClaim(); // the tick comes and the awards float off; the seconds that it takes
    void shrinkToTop() { m_outer->run(ui::scaleTo(kMoveSeconds, 0)); }
    void growFromBottom() { m_inner.scale(0)->run(ui::scaleTo(kMoveSeconds, 1)); }

private:
    using Node::init;
    void makeAwardInfos(const std::vector<StrAwardBox>& awards);
    ui::Ui<Node> makeBox(const StrAwardBox& box);

    ui::Ui<Node> m_outer, m_inner, m_glow, m_awardRow, m_completed, m_tick;
    ui::Ui<WbxButton> m_claimButton;
    ui::Ui<ui::Skeleton> m_lock;
    std::vector<std::pair<Node*, std::string>> m_awardInfos; // what each node of the row stands for
};

// The letters of this screen are drawn at twice their size.
constexpr ui::TextStyle treasureText(int size, uint32_t color, int edge) {
    return ui::TextStyle{.size = size, .color = color}.edged(0x692B2BFF, edge, float(-edge));
}
