/*
 * Collects touches, keys and typing as they are reported and handles them when dispatch is called.
 * A new finger is offered to the listeners in order, and those that claim it get its moves and its
 * end. Handlers may detach listeners, cancel touches or exchange handlers, so lists are copied
 * before they are walked and fingers are looked up anew after each call. The lists of fingers and
 * waiting reports and the current typist are shared by all of it without a lock, so calls belong
 * on one thread.
 */
#include "engine/input.h"

#include <SDL.h>
#include <algorithm>
#include <string>
#include <vector>

#include "engine/stage.h"

namespace engine {

namespace {

using Phase = Input::Phase;

struct Finger {
    Ptr<Touch> touch;
    std::vector<Ptr<TouchListener>> claimers;
};

// What the window or a test has told of, until the frame's turn for it.
struct Report {
    // Lets cancelTouches drop waiting touches while keys and typing stay in the queue.
    bool ofTouch;
    std::function<void()> handle;
};

std::vector<Finger> s_fingers;
std::vector<Report> s_waiting;
Typist* s_typist = nullptr;

// Asked again right before a listener is called, as an earlier handler may have disabled it or
// taken its node off the stage.
bool listening(const InputListener& listener) {
    return listener.enabled && listener.node() && listener.node()->onStage();
}

// All listeners of a kind, in the order in which they are asked.
template <class Listener>
std::vector<Ptr<Listener>> inOrder() {
    std::vector<Ptr<Listener>> found;
    Scene* scene = Stage::scene();
    if (!scene) return found;
    scene->inDrawingOrder([&](Node& node) {
        // Walked backwards, oldest first, because the reversal below turns the newest to the front
        // again.
        const auto& all = node.attachments(); // the newest first
        for (auto one = all.rbegin(); one != all.rend(); ++one)
            if (auto* listener = dynamic_cast<Listener*>(one->get())) found.push_back(listener);
    });
    // Three steps make the order: sort by height, with heights below 0 counted as 0, reverse so
    // that the topmost leads, then sort by priority. The sorts must be stable: A, B, C in drawing
    // order with priorities 0, -1, 0 become C, B, A and then B, C, A.
    std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) {
        return std::max(a->node()->globalZ(), 0.0f) < std::max(b->node()->globalZ(), 0.0f);
    });
    std::reverse(found.begin(), found.end());
    std::stable_sort(found.begin(), found.end(),
                     [](const auto& a, const auto& b) { return a->priority < b->priority; });
    return found;
}

// Calls a copy, as the handler may be exchanged from inside.
template <class Handler, class What>
auto ask(const InputListener& listener, const Handler& handler, What what) {
    const Ptr<Event> event = Ptr<Event>::adopt(new Event(listener.node()));
    const Handler call = handler;
    return call(what, event.get());
}

std::vector<Finger>::iterator findFinger(int id) {
    return std::find_if(s_fingers.begin(), s_fingers.end(),
                        [id](const Finger& finger) { return finger.touch->id() == id; });
}

// Compares the touch itself and not just its id, since a handler may have ended it and a new one
// may carry the same id.
bool claims(const Touch* touch, const TouchListener* listener) {
    const auto finger = findFinger(touch->id());
    return finger != s_fingers.end() && finger->touch == touch &&
           std::find(finger->claimers.begin(), finger->claimers.end(), listener) != finger->claimers.end();
}

// For those that have claimed the touch.
void pass(Phase phase, int id, Vec2 point) {
    const auto finger = findFinger(id);
    if (finger == s_fingers.end()) return;
    const Ptr<Touch> touch = finger->touch;
    // Ends move the touch as well, so delta covers the last step.
    touch->moveTo(point);
    for (const Ptr<TouchListener>& listener : std::vector(finger->claimers)) {
        if (!claims(touch.get(), listener.get())) continue; // it has left since
        // An end is heard once, also when its handler cancels all touches.
        if (phase != Phase::Moved) std::erase(findFinger(id)->claimers, listener);
        const auto& handler = phase == Phase::Moved   ? listener->moved
                              : phase == Phase::Ended ? listener->ended
                                                      : listener->cancelled;
        if (handler) ask(*listener, handler, touch.get());
    }
    // Searched by touch, as the handlers may have changed the list and made the iterator invalid.
    if (phase != Phase::Moved)
        std::erase_if(s_fingers, [&](const Finger& other) { return other.touch == touch; });
}

void begin(int id, Vec2 point) {
    pass(Phase::Cancelled, id, point); // a finger whose end was never reported
    const Ptr<Touch> touch = Ptr<Touch>::adopt(new Touch(id, point));
    // Entered before anyone is asked, so that cancelTouches called from a handler finds the finger
    // and its absence can be noticed below.
    s_fingers.push_back({touch, {}});
    for (const Ptr<TouchListener>& listener : inOrder<TouchListener>()) {
        if (!listening(*listener) || !listener->began) continue;
        if (!ask(*listener, listener->began, touch.get())) continue;
        const auto finger = findFinger(id);
        if (finger == s_fingers.end()) { // cancelled by what the listener has done
            // This listener was not yet among the claimers when the touch was cancelled, so it has
            // to be told here.
            if (listener->cancelled) ask(*listener, listener->cancelled, touch.get());
            break;
        }
        // A listener that left or was disabled while answering gets no more of the touch, yet may
        // still swallow it.
        if (listening(*listener)) finger->claimers.push_back(listener);
        if (listener->swallows) break;
    }
}

// Keys are not claimed: each listening one with a handler hears the release, and priority only
// sets the order.
void releaseKey(Key key) {
    for (const Ptr<KeyListener>& listener : inOrder<KeyListener>())
        if (listening(*listener) && listener->released) ask(*listener, listener->released, key);
}

// The typist is looked up when the report is handled, not when it arrives; without one the typing
// is dropped.
void type(const std::function<void(Typist&)>& what) {
    s_waiting.push_back({false, [what] {
                             if (s_typist) what(*s_typist);
                         }});
}

} // namespace

void TouchListener::nodeLeft() {
    for (Finger& finger : s_fingers)
        std::erase(finger.claimers, this);
}

TouchListener* listenForTouches(Node* node, bool swallows, std::function<bool(Touch*, Event*)> began) {
    auto* listener = make<TouchListener>();
    listener->swallows = swallows;
    listener->began = std::move(began);
    node->attach(listener);
    return listener;
}

KeyListener* listenForKeys(Node* node, std::function<void(Key, Event*)> released) {
    auto* listener = make<KeyListener>();
    listener->released = std::move(released);
    node->attach(listener);
    return listener;
}

void Input::touch(Phase phase, int finger, Vec2 point) {
    s_waiting.push_back(
        {true, [=] { phase == Phase::Began ? begin(finger, point) : pass(phase, finger, point); }});
}

void Input::key(Key key) {
    s_waiting.push_back({false, [key] { releaseKey(key); }});
}

void Input::text(std::string_view utf8) {
    // The text is copied because the view may be gone by the time of dispatch.
    type([text = std::string(utf8)](Typist& typist) { typist.typed(text); });
}

void Input::erase() {
    type([](Typist& typist) { typist.erased(); });
}

void Input::enter() {
    type([](Typist& typist) { typist.entered(); });
}

void Input::dispatch() {
    if (s_waiting.empty()) return;
    // The queue is emptied before the first handler runs, so whatever handlers report waits for
    // the next dispatch.
    for (const Report& report : std::exchange(s_waiting, {}))
        report.handle();
}

void Input::cancelTouches() {
    // Waiting touches go first, or a queued start would put a finger down after the cancelling.
    // Each round below then removes at least its own finger, so the loop ends.
    std::erase_if(s_waiting, [](const Report& report) { return report.ofTouch; });
    while (!s_fingers.empty()) {
        const Ptr<Touch> touch = s_fingers.front().touch;
        pass(Phase::Cancelled, touch->id(), touch->point());
    }
}

// The typist is not owned; it must be unset here before it is destroyed.
void Input::setTypist(Typist* typist) {
    if (s_typist == typist) return;
    s_typist = typist;
    if (typist)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

Typist* Input::typist() {
    return s_typist;
}

} // namespace engine
