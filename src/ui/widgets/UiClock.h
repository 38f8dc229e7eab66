#pragma once

#include "ui/Kit.h"

// The little clock beside a countdown.
class UiClock : public Node {
public:
    enum UiClockState : int { Still, Ticking, Racing }; // a quarter turn, or a whole one, each second

    static UiClock* create(UiClockState state = Still);
    bool init() override;
    void setState(UiClockState state);

private:
    ui::Ui<ui::Sprite> m_hand;
    UiClockState m_state = Still;
};

namespace ui {

// A dark plate with a ticking clock and the time left, in the label "timeLabel". The clock stops at 0.
//     timePlate(panel, {.left = timeLeftOf(record.countdown), .daysFrom = ...}).node.at(512, 1440).z(10);
// With an empty countdown the label is the caller's to write.
struct TimePlate {
    Ui<Node> node;
    Ui<UiClock> clock;
    Ui<Label> label;
};
TimePlate timePlate(const Parent& parent, Countdown countdown = {});      // "common_time_bg_1.png"
TimePlate smallTimePlate(const Parent& parent, Countdown countdown = {}); // "common_time_bg_2.png"

// The wide dark plate behind the countdown of an event or an offer, without a clock or a label.
Ui<NineSlice> countdownPanel(const Parent& parent);
// The label on it, which is drawn smaller than it is set.
inline constexpr TextStyle kCountdownText{.font = Font_TTF_FZCY, .size = 90, .outline{0x7A2D24FF, 5}};
inline constexpr float kCountdownScale = 0.8f;

} // namespace ui
