#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/node.h"

namespace engine {

// One finger on the screen, from began to ended; points in design units.
class Touch : public Ref {
public:
    int id() const { return m_id; }
    Vec2 point() const { return m_point; }
    Vec2 previous() const { return m_previous; }
    Vec2 start() const { return m_start; }
    Vec2 delta() const { return m_point - m_previous; }

private:
    friend class Input;
    int m_id = 0;
    Vec2 m_point, m_previous, m_start;
};

// What comes with a touch or a key: whose listener is being asked.
class Event : public Ref {
public:
    Node* target() const { return m_target; }

private:
    friend class Input;
    Node* m_target = nullptr;
};

enum class Key : int { None = 0, Back = 6, Home = 21 };

// Asked for each new finger, what is drawn on top first, on one node the newest listener first. The size
// and look of the node play no part. `began` answers whether the listener claims the touch; the rest of
// that touch goes to claimers only. Whether a claimed touch is swallowed is read after `began` returns.
class TouchListener : public Attachment {
public:
    using Handler = std::function<void(Touch*, Event*)>;

    bool init() { return true; }
    std::function<bool(Touch*, Event*)> began;
    Handler moved, ended, cancelled;
    bool swallows = false;
    bool enabled = true;

    void nodeLeft() override; // loses its touches silently
};

// Told of every released key, in the order of touches.
class KeyListener : public Attachment {
public:
    bool init() { return true; }
    std::function<void(Key, Event*)> released;
};

TouchListener* listenForTouches(Node* node, std::function<bool(Touch*, Event*)> began, bool swallows);
KeyListener* listenForKeys(Node* node, std::function<void(Key, Event*)> released);

// Takes what the window or a test reports and hands it round, once in each frame.
class Input {
public:
    enum class Phase { Began, Moved, Ended, Cancelled };

    static void touch(Phase phase, int finger, Vec2 point); // waits for the frame
    static void key(Key key);
    static void text(std::string_view utf8);
    static void erase(); // the keyboard's backspace
    static void enter();

    static void dispatch();  // all that waits, in order of arrival
    static void cancelAll(); // the app goes to the background

    // Who gets text and the editing keys; null for nobody.
    struct Typist {
        virtual ~Typist() = default;
        virtual void typed(std::string_view utf8) = 0;
        virtual void erased() = 0;
        virtual void entered() = 0;
    };
    static void setTypist(Typist* typist);
    static Typist* typist();
};

} // namespace engine
