#pragma once

#include <functional>
#include <string_view>

#include "engine/node.h"

namespace engine {

// One finger on the screen, from began to ended; points in design units.
class Touch : public Ref {
public:
    Touch(int id, Vec2 point)
        : m_id(id)
        , m_point(point)
        , m_previous(point)
        , m_start(point) {}

    int id() const { return m_id; }
    Vec2 point() const { return m_point; }
    Vec2 previous() const { return m_previous; }
    Vec2 start() const { return m_start; }
    Vec2 delta() const { return m_point - m_previous; }
    void moveTo(Vec2 point) { m_previous = std::exchange(m_point, point); }

private:
    int m_id;
    Vec2 m_point, m_previous, m_start;
};

// What comes with a touch or a key: on which node the listener sits that is being asked.
class Event : public Ref {
public:
    explicit Event(Node* target)
        : m_target(target) {}
    Node* target() const { return m_target.get(); }

private:
    Ptr<Node> m_target;
};

enum class Key : int { None = 0, Back = 6, Home = 21 };

// Listeners are asked in this order: those with a priority below 0; then, at 0, what is drawn on top
// first and on one node the newest first; then those above 0. The size and look of a node play no part.
class InputListener : public Attachment {
public:
    bool init() { return true; }
    int priority = 0;
    bool enabled = true;
};

// Asked for each new finger. `began` answers whether the listener claims the touch; the rest of that touch
// goes to claimers only. Whether a claimed touch is swallowed is read after `began` has returned.
class TouchListener : public InputListener {
public:
    std::function<bool(Touch*, Event*)> began;
    std::function<void(Touch*, Event*)> moved, ended, cancelled;
    bool swallows = false;

    void nodeLeft() override; // its touches are lost without a word
};

// Told of every released key.
class KeyListener : public InputListener {
public:
    std::function<void(Key, Event*)> released;
};

TouchListener* listenForTouches(Node* node, bool swallows, std::function<bool(Touch*, Event*)> began);
KeyListener* listenForKeys(Node* node, std::function<void(Key, Event*)> released);

// Who gets what is typed: an edit box with an open keyboard.
class Typist {
public:
    virtual ~Typist() = default;
    virtual void typed(std::string_view utf8) = 0;
    virtual void erased() = 0; // the last character
    virtual void entered() = 0;
};

// Takes what the window or a test reports and hands it round once in each frame, in order of arrival.
class Input {
public:
    enum class Phase { Began, Moved, Ended, Cancelled };

    static void touch(Phase phase, int finger, Vec2 point);
    static void key(Key key);
    static void text(std::string_view utf8);
    static void erase();
    static void enter();

    static void dispatch();
    // The app goes to the background, or something covers what the fingers touch.
    static void cancelTouches();

    static void setTypist(Typist* typist); // null closes the keyboard
    static Typist* typist();
};

} // namespace engine
