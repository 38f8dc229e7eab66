#pragma once

#include "events/race/UserDataActivityCooking.h"
#include "ui/Kit.h"

// One of the three cards on which the kitchen shows its orders. The nail carries the rest.
struct CartesInfo {
    static constexpr int kNone = -1;
    static constexpr float kFoodScale = 0.76f, kFlipSeconds = 0.4f;

    void build(ui::Ui<Node> line, ui::Call touched);
    void setCartesInfo(int index, int id);
    bool isFree() const { return orderId == kNone; }
    void putAway(Vec2 waitingPlace); // free, and out of sight at once
    void swingTo(Vec2 place);
    float hideOrder(float delay, Vec2 waitingPlace); // free at once, then flips away; the seconds until gone

    int orderIndex = kNone, orderId = kNone;
    int slot = kNone;                // where it hangs
    StrDataCooking::OrderInfo order; // a copy: the record may be emptied under the screen
    ui::Ui<ui::Sprite> nail, card, highlight, food, coinIcon, clockPlate;
    ui::Ui<ui::Skeleton> checkMark;
    ui::Ui<ui::Label> coinLabel, timeLabel;
};

// The box of one material, with a flag that tells how much there is and how much the chosen order needs.
class MaterialsInfo {
public:
    static constexpr int kNoOrder = -1; // as a need

    void build(ui::Ui<Node> kitchen, int number, Vec2 place);
    bool select(int collected, int need); // whether the need is covered
    void showCounts(int collected, int need);
    void dropInto(ui::Ui<Node> table, Vec2 place);
    void takeBack(); // if it has been used
    void update();

private:
    enum class State { Idle, Returning, Needed, NotNeeded, Flying, Falling };

    void moveTo(Node* parent, int z);

    State m_state = State::Idle;
    ui::Ui<Node> m_box, m_flag, m_material, m_highlight;
    ui::Ui<ui::Label> m_have, m_need;
    ui::Ui<ui::Skeleton> m_choose; // unseen: its bone moves the material
    const engine::Bone* m_bone = nullptr;
    Vec2 m_home;
};
