#pragma once

#include <optional>

#include "store/SorbelSubscribeManager.h"
#include "ui/Kit.h"

// One subscription in the VIP popup: what it brings, and the button that buys it or claims today's reward.
// It hangs from the middle of its upper edge, and shrinks for a subscriber, who sees only the daily reward.
class VipPanel : public Node {
public:
    static constexpr float kShrink = 110;

    bool init(ESubscribeId id, Size room);
    void refershStatus(); // draws only when the state has changed
    bool subscribed() const;

private:
    using Node::init;
    struct Item {
        ui::Ui<Node> node, flag;
        bool daily;
        Vec2 normal, subscribed;
    };

    void initHead();
    void initGoldBanner();
    void initItem(int index);
    void refreshButton(ESubscribeState state);
    void onClickBtnBuy() const;

    ESubscribeId m_id{};
    Size m_size;
    float m_stretch = 1; // of a screen that is wider than the design
    std::optional<ESubscribeState> m_drawn;
    ui::Ui<Node> m_body, m_head, m_hint;
    ui::Ui<ui::Label> m_status;
    ui::Ui<WbxButton> m_button;
    std::vector<Item> m_items;
};
