#include "engine/action.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/log.h"
#include "engine/node.h"

namespace engine {

Action* Action::clone() const {
    logLine("An action without a copy of its own cannot be cloned");
    return nullptr;
}

Action* Action::reverse() const {
    logLine("This action cannot be reversed");
    return nullptr;
}

bool ActionInterval::initWithDuration(float seconds) {
    m_duration = seconds > 0 ? seconds : 0;
    return true;
}

void ActionInterval::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    m_elapsed = 0;
}

bool ActionInterval::step(double& dt) {
    m_elapsed += dt;
    if (m_duration - m_elapsed > kTolerance) {
        update(static_cast<float>(std::max(0.0, m_elapsed / m_duration)));
        return false;
    }
    dt = m_elapsed - m_duration;
    update(1);
    return true;
}

bool CallFunc::init(std::function<void(Node*)> call) {
    m_call = std::move(call);
    return true;
}

bool CallFunc::step(double&) {
    update(1);
    return true;
}

void CallFunc::update(float) {
    if (m_call) m_call(target());
}

Action* CallFunc::clone() const {
    return make<CallFunc>(m_call);
}

float eased(Ease ease, float t, float parameter) {
    constexpr float kPi = std::numbers::pi_v<float>;
    constexpr float kOver = 1.70158f, kOverInOut = 2.5949f; // how far "back" swings beyond
    if (t == 0 || t == 1) return t;
    const float rest = 1 - t;
    switch (ease) {
    case Ease::SineIn:
        return 1 - std::cos(t * kPi / 2);
    case Ease::SineOut:
        return std::sin(t * kPi / 2);
    case Ease::SineInOut:
        return (1 - std::cos(t * kPi)) / 2;
    case Ease::BackIn:
        return t * t * ((kOver + 1) * t - kOver);
    case Ease::BackOut:
        return 1 - rest * rest * ((kOver + 1) * rest - kOver);
    case Ease::BackInOut: {
        const float near = 2 * std::min(t, rest); // the second half mirrors the first
        const float half = near * near * ((kOverInOut + 1) * near - kOverInOut) / 2;
        return t < 0.5f ? half : 1 - half;
    }
    case Ease::In:
        return t < 0 ? 0 : std::pow(t, parameter);
    case Ease::Out:
        return t > 1 ? 1 : 1 - std::pow(rest, parameter);
    case Ease::ElasticOut:
        return std::pow(2.0f, -10 * t) * std::sin((t - parameter / 4) * 2 * kPi / parameter) + 1;
    }
    return t;
}

namespace {

// A timed action made of a plain motion: start(node) reads the state, at(node, t) sets it, and
// reversed(), where a motion has it, gives the way back.
template <class Motion>
class Timed : public ActionInterval {
public:
    bool init(float seconds, const Motion& motion) {
        m_motion = motion;
        return initWithDuration(seconds);
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        m_motion.start(*target);
    }
    void update(float t) override { m_motion.at(*target(), t); }
    Action* clone() const override { return make<Timed>(static_cast<float>(m_duration), m_motion); }
    Action* reverse() const override {
        if constexpr (requires { m_motion.reversed(); })
            return make<Timed>(static_cast<float>(m_duration), m_motion.reversed());
        else
            return ActionInterval::reverse();
    }

private:
    Motion m_motion;
};

template <class Motion>
ActionInterval* timed(float seconds, const Motion& motion) {
    return make<Timed<Motion>>(seconds, motion);
}

struct Wait {
    void start(Node&) {}
    void at(Node&, float) {}
    Wait reversed() const { return {}; }
};

// Adds its way to whatever else moves the node: where the node was moved from outside since the last
// step, the start moves along.
struct MoveBy {
    Vec2 by, from, last;

    void start(Node& node) { from = last = node.position(); }
    void at(Node& node, float t) {
        from += node.position() - last;
        last = from + by * t;
        node.setPosition(last);
    }
    MoveBy reversed() const { return {-by, {}, {}}; }
};

struct MoveTo {
    Vec2 to, from;

    void start(Node& node) { from = node.position(); }
    void at(Node& node, float t) { node.setPosition(t == 1 ? to : from + (to - from) * t); }
};

struct JumpTo {
    Vec2 to, from;
    float height;
    int jumps;

    void start(Node& node) { from = node.position(); }
    void at(Node& node, float t) {
        if (t == 1) return node.setPosition(to);
        const float phase = std::fmod(t * static_cast<float>(jumps), 1.0f);
        node.setPosition(from + (to - from) * t + Vec2{0, height * 4 * phase * (1 - phase)});
    }
};

struct BezierTo {
    Vec2 control1, control2, to, from;

    void start(Node& node) { from = node.position(); }
    void at(Node& node, float t) {
        const float s = 1 - t;
        node.setPosition(from * (s * s * s) + control1 * (3 * t * s * s) + control2 * (3 * t * t * s) +
                         to * (t * t * t));
    }
};

struct ScaleTo {
    Vec2 to, from;

    void start(Node& node) { from = {node.scaleX(), node.scaleY()}; }
    void at(Node& node, float t) {
        const Vec2 now = t == 1 ? to : from + (to - from) * t;
        node.setScaleX(now.x);
        node.setScaleY(now.y);
    }
};

struct RotateTo {
    float to, from;

    void start(Node& node) { from = node.rotation(); }
    void at(Node& node, float t) { node.setRotation(t == 1 ? to : from + (to - from) * t); }
};

struct RotateBy {
    float by;
    double from, last; // long turns add up for days

    void start(Node& node) { from = last = node.rotation(); }
    void at(Node& node, float t) {
        from += node.rotation() - static_cast<float>(last);
        last = from + static_cast<double>(by) * t;
        node.setRotation(static_cast<float>(last));
    }
    RotateBy reversed() const { return {-by, 0, 0}; }
};

struct FadeTo {
    int to, from;

    void start(Node& node) { from = node.opacity(); }
    void at(Node& node, float t) {
        const float now = static_cast<float>(from) + static_cast<float>(to - from) * t;
        node.setOpacity(static_cast<uint8_t>(std::clamp(std::lround(now), 0L, 255L)));
    }
};

struct FadeIn {
    void start(Node&) {}
    void at(Node& node, float t) { FadeTo{255, 0}.at(node, t); }
};

class Eased : public ActionInterval {
public:
    bool init(Ease ease, ActionInterval* inner, float parameter) {
        if (!inner) return false;
        m_ease = ease;
        m_inner = inner;
        m_parameter = parameter;
        m_duration = inner->duration();
        return true;
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        m_inner->startWithTarget(target);
    }
    void update(float t) override { m_inner->update(eased(m_ease, t, m_parameter)); }
    Action* clone() const override { return copy(m_inner->clone()); }
    Action* reverse() const override { return copy(m_inner->reverse()); }

private:
    Action* copy(Action* inner) const {
        return make<Eased>(m_ease, static_cast<ActionInterval*>(inner), m_parameter);
    }

    Ease m_ease = Ease::SineIn;
    Ptr<ActionInterval> m_inner;
    float m_parameter = 0;
};

} // namespace

namespace act {

ActionInterval* delay(float seconds) {
    return timed(seconds, Wait{});
}
ActionInterval* moveTo(float seconds, Vec2 to) {
    return timed(seconds, MoveTo{to, {}});
}
ActionInterval* moveBy(float seconds, Vec2 by) {
    return timed(seconds, MoveBy{by, {}, {}});
}
ActionInterval* jumpTo(float seconds, Vec2 to, float height, int jumps) {
    return timed(seconds, JumpTo{to, {}, height, std::max(jumps, 1)});
}
ActionInterval* bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 to) {
    return timed(seconds, BezierTo{control1, control2, to, {}});
}
ActionInterval* scaleTo(float seconds, float scale) {
    return scaleTo(seconds, scale, scale);
}
ActionInterval* scaleTo(float seconds, float x, float y) {
    return timed(seconds, ScaleTo{{x, y}, {}});
}
ActionInterval* rotateTo(float seconds, float degrees) {
    return timed(seconds, RotateTo{degrees, 0});
}
ActionInterval* rotateBy(float seconds, float degrees) {
    return timed(seconds, RotateBy{degrees, 0, 0});
}
ActionInterval* fadeIn(float seconds) {
    return timed(seconds, FadeIn{});
}
ActionInterval* fadeOut(float seconds) {
    return fadeTo(seconds, 0);
}
ActionInterval* fadeTo(float seconds, uint8_t opacity) {
    return timed(seconds, FadeTo{opacity, 0});
}
ActionInterval* ease(Ease ease, ActionInterval* inner, float parameter) {
    return make<Eased>(ease, inner, parameter);
}

CallFunc* callWithNode(std::function<void(Node*)> function) {
    return make<CallFunc>(std::move(function));
}
CallFunc* call(std::function<void()> function) {
    return callWithNode([function = std::move(function)](Node*) {
        if (function) function();
    });
}
CallFunc* show() {
    return callWithNode([](Node* node) { node->setVisible(true); });
}
CallFunc* hide() {
    return callWithNode([](Node* node) { node->setVisible(false); });
}
CallFunc* place(Vec2 position) {
    return callWithNode([position](Node* node) { node->setPosition(position); });
}
CallFunc* removeSelf(bool cleanup) {
    return callWithNode([cleanup](Node* node) { node->leaveParent(cleanup); });
}

} // namespace act

} // namespace engine
