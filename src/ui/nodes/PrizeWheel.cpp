/*
 * Turns a prize wheel, bends its pointer at the pegs and stops it on a chosen award. WheelMotion
 * holds the angles and changes them in fixed steps; PrizeWheel runs as many steps as the time
 * calls for and copies the angles to its nodes. build() comes first, then settle(), which measures
 * the pointer and starts a fresh motion. spinSuccess() lets the wheel brake, advance() tells when
 * it has come to rest, and reSpin() sets it going again.
 */
#include "ui/nodes/PrizeWheel.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/lot.h"
#include "engine/particles.h"

using namespace ui;

namespace {

constexpr float kRadiansPerDegree = std::numbers::pi_v<float> / 180;
// Taken off the speed in each step, both counted in degrees per step.
constexpr float kDeceleration = 0.003f;
constexpr float kApproachAngle = 3; // before the top, where a peg meets the pointer
constexpr float kMaxDeflection = 50, kRecoverSpeed = 3;
constexpr int kClickSound = 60, kPrizeSound = 61;

} // namespace

// --- WheelMotion ---

WheelMotion::WheelMotion(float pointerPivotDistance) {
    const float a = pointerPivotDistance, b = kPegRadius, c = kPointerLength;
    m_touchZoneAngle =
        std::acos(std::clamp((a * a + b * b - c * c) / (2 * a * b), -1.f, 1.f)) / kRadiansPerDegree;
}

// The way that braking takes is fixed, so the wheel first runs on until it is just that far from its aim.
void WheelMotion::brakeOnto(int sector, int pastMiddle) {
    // The way is speed² / (2 * deceleration): a speed of 3 would need 1500 degrees.
    constexpr float kBrakingWay = kFullSpeed * kFullSpeed / kDeceleration / 2;
    float way = middleOf(sector) + pastMiddle - m_rotation - kBrakingWay;
    while (way < 0)
        way += 360;
    // Rounded down, so the wheel may stop short of its aim by a part of one step.
    m_steadySteps = int(way / kFullSpeed);
    m_spinState = Braking;
}

void WheelMotion::resume() {
    m_spinState = Idle;
    m_speed = kFullSpeed;
}

bool WheelMotion::step() {
    // The pointer swings back first and is pushed afterwards, so a peg that still touches it has
    // the last word in a step.
    const bool clicks = updatePointerRecover();
    m_rotation = std::fmod(m_rotation + m_speed, 360.f);
    updatePointerRotate();
    if (m_spinState == Braking) brake();
    return clicks;
}

// After a push the pointer rests for one step, then returns by 3 degrees a step, so from -50 it
// takes 17 steps. The click belongs to the first step of the return, when the peg has let go, and
// is told once.
bool WheelMotion::updatePointerRecover() {
    if (std::exchange(m_recoverDelay, false) || m_pointer >= 0) return false;
    m_pointer = std::min(m_pointer + kRecoverSpeed, 0.f);
    return std::exchange(m_pointerTickPending, false);
}

void WheelMotion::updatePointerRotate() {
    // Counted from 3 degrees before the top. If the touch zone were 7 degrees, the reach would be
    // 10, and a depth of 5 would bend the pointer by 25.
    const float depth = std::fmod(m_rotation + kApproachAngle, kSectorAngle); // of the peg that came last
    const float reach = kApproachAngle + m_touchZoneAngle;
    const float deflection = depth * kMaxDeflection / reach;
    // A peg only pushes the pointer further. At -30 a deflection of 20 changes nothing.
    if (depth > reach || -deflection >= m_pointer) return;
    m_recoverDelay = true;
    if (kMaxDeflection - deflection < 1) {
        m_pointer = -kMaxDeflection;
    } else {
        m_pointer = -deflection;
        m_pointerTickPending = m_spinState != Stopped;
    }
}

void WheelMotion::brake() {
    // Each step turns the wheel before it brakes. With three steady steps, the third still runs at
    // full speed and ends with the first slowdown.
    if (m_steadySteps > 0 && --m_steadySteps > 0) return;
    m_speed = std::max(m_speed - kDeceleration, 0.f);
    if (m_speed == 0) m_spinState = Stopped;
}

// --- PrizeWheel ---

void PrizeWheel::build(Ui<Node> panel, MakePrize makePrize) {
    m_makePrize = std::move(makePrize);
    m_face = panel.picture("turntable_1.png").layout("spinPanel");
    m_pegHolder = panel.group().z(2);
    m_girl = panel.picture("turntable_2.png").layout("sprGirl");
    m_pointer = panel.picture("turntable_3.png").layout("sprPointer").z(1);
    initTurnTableHoldSprite();
}

// A peg on each border between two sectors.
void PrizeWheel::initTurnTableHoldSprite() {
    for (int peg = 0; peg < WheelMotion::kSectors; ++peg) {
        const float angle = peg * WheelMotion::kSectorAngle;
        // The place takes the negative angle and the picture the positive one, because the two
        // count in opposite directions.
        const Vec2 place = Vec2{0, WheelMotion::kPegRadius}.rotated({}, -angle * kRadiansPerDegree);
        m_pegHolder.picture("turntable_4.png").at(place).rotated(angle);
    }
}

// The pointer's distance is read in the face's own space, as it stands at the start.
void PrizeWheel::settle() {
    m_pegHolder.at(centre());
    showMotion();
    const Vec2 pivot = m_face->toLocal(m_pointer->parent()->toWorld(m_pointer->position()));
    m_motion = WheelMotion(pivot.y - m_face->contentSize().height / 2);
}

void PrizeWheel::updateTableAward(const std::vector<std::string>& awards) {
    // Awards beyond the number of sectors are dropped; with fewer, the remaining sectors stay
    // empty.
    m_awards.assign(awards.begin(), awards.begin() + std::min<size_t>(awards.size(), WheelMotion::kSectors));
    m_face->removeChildren();
    const Vec2 middle = UiUtils::sizeToVec2(m_face->contentSize()) / 2;
    const Vec2 top = middle + Vec2{0, 0.32f * m_face->contentSize().width};
    for (int sector = 0; sector < std::ssize(m_awards); ++sector) {
        const float angle = WheelMotion::middleOf(sector);
        const auto prize = m_face.add(m_makePrize(m_awards[sector])).tagged(sector);
        prize.at(top.rotated(middle, angle * kRadiansPerDegree)).rotated(-angle);
    }
}

void PrizeWheel::spinSuccess(const std::string& award) {
    // Once the wheel brakes, another award can't change its aim until reSpin().
    if (!m_motion.idle()) return;
    const auto last = std::find(m_awards.rbegin(), m_awards.rend(), award);
    // The last match counts: in {a, b, a} an "a" gives sector 2. An award that isn't on the wheel
    // gives sector 0.
    const int sector = last == m_awards.rend() ? 0 : int(m_awards.rend() - last) - 1;
    m_motion.brakeOnto(sector, engine::drawLot(WheelMotion::kMostPastMiddle + 1));
}

void PrizeWheel::reSpin() {
    m_motion.resume();
    tint({255, 255, 255});
}

// However many frames the phone shows, the wheel runs as long.
bool PrizeWheel::advance(float seconds) {
    const bool stood = m_motion.stopped();
    const long steps = std::lround(m_dueSteps += seconds * WheelMotion::kStepsPerSecond);
    // The rounding error goes on to the next frame: 1.6 due steps run as 2 and leave -0.4.
    m_dueSteps -= float(steps);
    bool clicks = false;
    for (long step = 0; step < steps; ++step)
        clicks |= m_motion.step();
    // Several clicks within one frame make one sound.
    if (clicks) playSound(kClickSound);
    showMotion();
    // True only for the call in which the wheel comes to rest, so the caller can act on it once.
    return !stood && m_motion.stopped();
}

Ui<Node> PrizeWheel::popUp(const std::string& award, Call grown) {
    turnTableGray();
    const Ui panel{m_face->parent()};
    const auto prize = panel.add(m_makePrize(award), kPrizeZ).named("awardSprite").at(centre());
    const auto sparks = [panel, place = centre()] {
        panel.burst("effect_particle_cb_turntable.plist").at(place).z(100);
    };
    // Read before the scale is set to 0 below, or the prize would grow to nothing.
    const float big = 2 * prize->scale();
    play(prize.scale(0), {ease(BackOut, scaleTo(kPopSeconds, big)), sparks, std::move(grown)});
    playSound(kPrizeSound);
    prize.picture("turntable_light.png").centred().scale(1.6).z(-1)->run(forever(rotateBy(4, 360)));
    return prize;
}

// Face and pegs take the same angle, so each peg stays on its border.
void PrizeWheel::showMotion() {
    m_face.rotated(m_motion.rotation());
    m_pegHolder.rotated(m_motion.rotation());
    m_pointer.rotated(m_motion.pointerRotation());
}

void PrizeWheel::tint(Color3B color) {
    for (Node* part : {m_face, m_pegHolder, m_girl, m_pointer})
        UiUtils::deepColor(part, color);
}
