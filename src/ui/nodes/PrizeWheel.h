#pragma once

#include "ui/Kit.h"

// How a prize wheel and its pointer move, in steps of a sixtieth of a second. The wheel turns clockwise and
// brings its sectors under the pointer in their order; a peg between each two pushes the pointer aside. All
// angles are degrees.
class WheelMotion {
public:
    static constexpr int kStepsPerSecond = 60;
    static constexpr int kSectors = 8;
    static constexpr float kSectorAngle = 360.f / kSectors;
    static constexpr float kPegRadius = 400, kPointerLength = 118;
    static constexpr int kMostPastMiddle = 30; // beyond the sector's end: its peg then holds the pointer back

    static constexpr float middleOf(int sector) { return kSectorAngle * (sector + 0.5f); }

    explicit WheelMotion(float pointerPivotDistance); // from the wheel's centre

    void brakeOnto(int sector, int pastMiddle);
    void resume();
    bool step(); // true when the pointer clicks

    bool idle() const { return m_spinState == Idle; }
    bool stopped() const { return m_spinState == Stopped; }
    float rotation() const { return m_rotation; }
    float pointerRotation() const { return m_pointer; }

private:
    enum State { Idle, Braking, Stopped };
    static constexpr float kFullSpeed = 1.875f;

    bool updatePointerRecover();
    void updatePointerRotate();
    void brake();

    State m_spinState = Idle;
    float m_rotation = middleOf(0), m_speed = kFullSpeed;
    int m_steadySteps = 0;
    float m_touchZoneAngle; // so far past the top a peg lets go of the pointer
    float m_pointer = 0;
    bool m_recoverDelay = false; // a peg has just pushed the pointer, which stays for one step
    bool m_pointerTickPending = false;
};

// The wheel of a popup, from the sheet "turntable_#0": its face with the prizes, pegs, pointer and the girl
// beside it. They are put on the popup's panel and marked for its layout, in this order: "spinPanel",
// "sprGirl", "sprPointer". The pointer's tip rests on the prize only while it hangs 480 to 515 above the
// centre.
class PrizeWheel {
public:
    static constexpr int kPrizeZ = 20;
    static constexpr float kPopSeconds = 0.1f;
    using MakePrize = std::function<Node*(const std::string& award)>;

    void build(ui::Ui<Node> panel, MakePrize makePrize);
    void settle(); // once the layout has placed them

    void updateTableAward(const std::vector<std::string>& awards); // the first eight
    // Brakes onto the prize, or onto the first sector when it has no such one. Only while it idles.
    void spinSuccess(const std::string& award);
    void reSpin();               // idles again, in colour
    bool advance(float seconds); // in each frame; true in the one in which it comes to rest
    // Greys the wheel and lets the prize grow over it, as "awardSprite" on the panel; `grown` follows.
    ui::Ui<Node> popUp(const std::string& award, ui::Call grown);
    void turnTableGray() { tint({100, 100, 100}); }

    Vec2 centre() const { return m_face->position(); }

private:
    void initTurnTableHoldSprite();
    void tint(Color3B color);
    void showMotion();

    MakePrize m_makePrize;
    std::vector<std::string> m_awards;
    WheelMotion m_motion{WheelMotion::kPegRadius};
    float m_dueSteps = 0; // what the frames have left over, or taken too early
    ui::Ui<Node> m_face, m_pegHolder, m_girl, m_pointer;
};
