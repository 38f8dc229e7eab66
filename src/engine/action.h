#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "base/geom.h"
#include "base/ref.h"

namespace engine {

class Node;

// Something that a node does over time. Node::run starts it; its first step comes in the next frame, and
// all actions step in the order in which they were started. One that is over or stopped can run again,
// also on another node.
class Action : public Ref {
public:
    static constexpr int kNoTag = -1;
    static constexpr double kTolerance = 0.0001; // seconds: with less than this left it is over

    int tag() const { return m_tag; }
    void setTag(int tag) { m_tag = tag; }
    Node* target() const { return m_target; }
    bool running() const { return m_runsOn != nullptr; }

    virtual void startWithTarget(Node* target) { m_target = target; } // reads the state to start from
    // Lets `dt` pass. True when the action is over; `dt` then holds what it did not need.
    virtual bool step(double& dt) = 0;
    // The action as a part of a bigger one: t is the share of its time that has passed, at the end
    // exactly 1. Instant actions happen here.
    virtual void update(float t) = 0;
    virtual double duration() const { return 0; }

    // Not started; null, with a log line, for a class that has none.
    virtual Action* clone() const;
    virtual Action* reverse() const;

private:
    friend class ActionRunner;
    friend class Node;
    Node* m_target = nullptr;
    Node* m_runsOn = nullptr;       // set while the runner steps it; parts of bigger actions have none
    Action* m_nextOnNode = nullptr; // the chain of all that run on the node
    Action* m_previousOnNode = nullptr;
    size_t m_slot = 0; // in the runner's list
    uint32_t m_startedIn = 0;
    bool m_begun = false;
    int m_tag = kNoTag;
};

// The base of all that takes time; derive from it for motions of your own.
class ActionInterval : public Action {
public:
    bool initWithDuration(float seconds); // below 0 counts as 0
    void startWithTarget(Node* target) override;
    bool step(double& dt) override;
    double duration() const override { return m_duration; }

protected:
    double m_duration = 0, m_elapsed = 0;
};

// Calls a function, with the node it runs on if it likes.
class CallFunc : public Action {
public:
    bool init(std::function<void(Node*)> call);
    bool step(double&) override;
    void update(float) override;
    Action* clone() const override;
    Action* reverse() const override { return clone(); }

private:
    std::function<void(Node*)> m_call;
};

enum class Ease {
    SineIn,
    SineOut,
    SineInOut,
    BackIn,
    BackOut,
    BackInOut,
    In,        // t to the power of the parameter
    Out,       // the same from the other end
    ElasticOut // the parameter is the period
};
float eased(Ease ease, float t, float parameter = 0);

// Makes the actions. Those that show pictures (frames, flips, progress) stand in sprite.h.
namespace act {

ActionInterval* delay(float seconds);
ActionInterval* moveTo(float seconds, Vec2 to);
ActionInterval* moveBy(float seconds, Vec2 by);
ActionInterval* jumpTo(float seconds, Vec2 to, float height, int jumps);
ActionInterval* bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 to); // all absolute
ActionInterval* scaleTo(float seconds, float scale);
ActionInterval* scaleTo(float seconds, float x, float y);
ActionInterval* rotateTo(float seconds, float degrees); // the literal way: 1080 is three turns
ActionInterval* rotateBy(float seconds, float degrees);
ActionInterval* fadeIn(float seconds);  // from 0 to 255, whatever the node has
ActionInterval* fadeOut(float seconds); // from the present value to 0
ActionInterval* fadeTo(float seconds, uint8_t opacity);
ActionInterval* ease(Ease ease, ActionInterval* inner, float parameter = 0);

CallFunc* call(std::function<void()> function);
CallFunc* callWithNode(std::function<void(Node*)> function);
CallFunc* show();
CallFunc* hide();
CallFunc* place(Vec2 position);
CallFunc* removeSelf(bool cleanup = true);

// Time that a step leaves over goes to the next one, and neighbouring instant steps run in one frame.
// Nulls are left out.
ActionInterval* sequence(const std::vector<Action*>& steps);
ActionInterval* together(const std::vector<Action*>& parts); // ends with the longest
ActionInterval* repeat(Action* inner, int times);
ActionInterval* forever(Action* inner); // one without duration makes one round in each frame

} // namespace act

// Steps the actions of all nodes.
class ActionRunner {
public:
    static Action* start(Node* node, Action* action); // a clone when it runs already
    static void stop(Action* action);
    static void step(float dt);
    // For actions made of others, which ask after each part: has the part stopped the whole action, or
    // put its node to sleep, so that the rest must not follow now?
    static bool stopped();
    static bool mayGoOn();
    static size_t count();
};

} // namespace engine
