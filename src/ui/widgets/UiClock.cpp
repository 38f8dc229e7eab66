#include "ui/widgets/UiClock.h"

using namespace ui;

UiClock* UiClock::create(UiClockState state) {
    auto* clock = make<UiClock>();
    clock->setState(state);
    return clock;
}

bool UiClock::init() {
    const Ui self{this};
    self.picture("common_clock_1.png").at(0, -8).z(1);
    self.picture("common_clock_2.png").at(0, -1).z(10);
    self.picture("common_clock_3.png").anchor(0.5f, 0.15f).z(9);
    m_hand = self.picture("common_clock_4.png").anchor(0.5f, 0.15f).z(8).named("hand");
    return true;
}

void UiClock::setState(UiClockState state) {
    if (std::exchange(m_state, state) == state) return;
    m_hand.rotated(0)->stopAll();
    const auto rewind = [this] { m_hand.rotated(0); };
    const auto turn = [](float degrees) { return rotateTo(0.1f, degrees); };
    if (state == Ticking)
        m_hand->run(forever(steps({0.9, turn(90), 0.9, turn(180), 0.9, turn(270), 0.9, turn(360), rewind})));
    if (state == Racing) m_hand->run(forever(steps({0.8, turn(180), turn(360), rewind})));
}

namespace {

TimePlate started(TimePlate plate, Countdown wanted) {
    plate.node.named("timePlate");
    plate.label.named("timeLabel").scale(0.5f);
    if (!wanted.left) return plate;
    wanted.atZero = [clock = plate.clock, atZero = wanted.atZero] {
        clock->setState(UiClock::Still);
        if (atZero) atZero();
    };
    countdown(plate.label, std::move(wanted));
    return plate;
}

} // namespace

TimePlate ui::timePlate(const Parent& parent, Countdown countdown) {
    const auto node = parent.group();
    node.picture("common_time_bg_1.png").scale(1.2f);
    return started({node, node.add(UiClock::create(UiClock::Ticking)).scale(0.7f).at(-110, 8),
                    node.label(plain("00:00:00"), kTimeText).at(28, 8)},
                   std::move(countdown));
}

TimePlate ui::smallTimePlate(const Parent& parent, Countdown countdown) {
    const auto node = parent.picture("common_time_bg_2.png");
    return started({node, node.add(UiClock::create(UiClock::Ticking)).scale(0.66f).at(18, 45),
                    node.label(plain("000:00:00"), kTimeText).at(140, 42)},
                   std::move(countdown));
}

Ui<NineSlice> ui::countdownPanel(const Parent& parent) {
    return parent.slice("common_res_bg_2.png", {52, 52, 40, 2}, {500, 106});
}
