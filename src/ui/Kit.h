#pragma once

// The kit that screens are written with. This page and ui/popup/PopupLayerBase.h are all that a screen's
// author has to read; ui/notices/PopupLayerException.cpp is a whole popup.
//
//     using namespace ui;
//     const auto row = panel.picture("ice_cream_tiao_d.png").at(530, 800);
//     row.label(plain("x%d", count), kBody.sized(60)).atShare(0.3, 0.5);
//     row.button("common_btn_green_1.png", [this] { buy(); }).title("buy_now", kButtonText).named("buy");
//     play(row, {0.5, ease(BackOut, scaleTo(0.2, 1)), [this] { unlock(); }});
//
// Whatever is given a node here ends with that node, so its functions may take `this` freely. To know some
// other node across frames, keep a Weak<T>. Texts and their styles: ui/nodes/TextStyle.h.

#include <concepts>
#include <functional>

#include "engine/label.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "ui/UiUtils.h"
#include "ui/nodes/VisibleRect.h"
#include "ui/nodes/WbxButton.h"
#include "ui/nodes/Weak.h"

namespace engine {
class Emitter;
}
enum RequestNetEnum : int;

// Why something came to nothing: an exchange with the server, or what the save should have kept.
enum ExceptionState : int {
    ExceptionState_Network = 1, // it could not be sent
    ExceptionState_Data,        // no good reply came
    ExceptionState_Receive,     // the award has been claimed before
    ExceptionState_Storage,     // the phone has no room: see ui/notices/FullStorage.h
};

namespace ui {

using namespace engine::act; // moveTo, scaleTo, fadeOut, ease, together, forever, removeSelf...
using enum engine::Ease;
using engine::Blend, engine::Emitter, engine::Label, engine::make, engine::NineSlice, engine::Skeleton,
    engine::Sprite;
using Call = std::function<void()>;
using Name = std::string_view;

// ---- Building

template <class T>
class Ui;

// Each of these makes a child and returns the CHILD. A picture's name is that of a frame in a loaded sheet,
// or "single/x.png" for one with a file of its own.
class Parent {
public:
    template <class Child>
    Ui<Child> add(Child* child, int z = 0) const; // a node that was made elsewhere
    Ui<Node> group(Size size = {}) const;         // an empty node, with its anchor in the lower left corner
    Ui<Sprite> picture(Name name) const;
    Ui<NineSlice> slice(Name name, Rect capInsets, Size size) const;
    Ui<Node> piecePanel(Name name, Size size, Rect capInsets,
                        UiUtils::PieceStyle style = UiUtils::Normal) const;
    Ui<engine::ColorLayer> shade(uint8_t alpha) const; // black, of the window's size; takes no touches
    Ui<Label> label(const Text& text, const TextStyle& style) const;
    Ui<Label> field(const Text& text, const TextStyle& style, Size box, int lineHeight = 0,
                    Align horizontal = Align::Centre, Align vertical = Align::Centre) const;
    Ui<WbxButton> button(Name name, Call click) const;
    Ui<WbxButton> touchArea(Size size, Call click) const; // a button with nothing to see
    // skeleton("spine_x") reads "spine_x.json" with "spine_x_#0.atlas". It stands still until it performs.
    Ui<Skeleton> skeleton(Name json, Name atlas = {}, Name skin = {}) const;
    Ui<Emitter> particles(Name file) const;
    Ui<Emitter> burst(Name file) const;                                        // gone when it has burnt out
    Ui<Sprite> flash(Name prefix, int from, int to, float secondsEach) const;  // gone after the last frame
    Ui<Sprite> frames(Name prefix, int from, int to, float secondsEach) const; // round and round

protected:
    void mark(Name name) const;
    void scaleToFit(float width, float largest) const;

    Node* m_node = nullptr;
};

// A node that is being built: Ui{node} for any node. It is a plain pointer besides, fit to be a member, and
// `->` leads to the node's own operations. Each of these returns the SAME node.
template <class T>
class Ui : public Parent {
public:
    Ui(T* node = nullptr) { m_node = node; }
    template <std::derived_from<T> Other>
    Ui(const Ui<Other>& other)
        : Ui(other.get()) {}
    T* get() const { return static_cast<T*>(m_node); }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }

    Ui at(Vec2 place) const { return m_node->setPosition(place), *this; }
    Ui at(float x, float y) const { return at({x, y}); }
    Ui atShare(float x, float y) const { return m_node->setPositionInParent({x, y}), *this; } // of the parent
    Ui centred() const { return atShare(0.5f, 0.5f); }
    Ui anchor(float x, float y) const { return m_node->setAnchor({x, y}), *this; }
    Ui sized(Size size) const { return m_node->setContentSize(size), *this; }
    Ui scale(float factor) const { return m_node->setScale(factor), *this; }
    Ui scale(float x, float y) const { return m_node->setScale(x, y), *this; }
    // As big as `largest`, but no wider than `width`. A layout sets the scale too: fit after applying it.
    Ui fit(float width, float largest = 1) const { return scaleToFit(width, largest), *this; }
    Ui rotated(float degrees) const { return m_node->setRotation(degrees), *this; }
    Ui z(int order) const { return m_node->setZ(order), *this; }
    Ui named(Name name) const { return m_node->setName(name), *this; }
    Ui tagged(int tag) const { return m_node->setTag(tag), *this; }
    Ui shown(bool on) const { return m_node->setVisible(on), *this; }
    Ui opacity(uint8_t alpha) const { return m_node->setOpacity(alpha), *this; }
    Ui tinted(Color3B color) const { return m_node->setColor(color), *this; }
    Ui additive() const { return get()->setBlend(Blend::Additive), *this; }
    Ui flippedX() const { return get()->setFlippedX(true), *this; }
    // Placed by the screen's layout group, whose entries go to the nodes in the order of these calls (see
    // applyLayout). A node without a name gets this one.
    Ui layout(Name name) const { return mark(name), *this; }

    // Of buttons. The place is the title's within the button; without one, its middle.
    Ui title(const Text& text, const TextStyle& style, Vec2 place) const {
        return UiUtils::addButtonTitle(m_node, place, text, style), *this;
    }
    Ui title(const Text& text, const TextStyle& style) const {
        return title(text, style, UiUtils::sizeToVec2(m_node->contentSize()) / 2);
    }
    Ui stretched(Rect capInsets, Size size) const { return get()->setCapInsets(capInsets), sized(size); }
    Ui still() const { return get()->setBounceEnable(false), *this; }
    Ui inList() const { return get()->setSwallowTouch(false), *this; }
};

template <class Child>
Ui<Child> Parent::add(Child* child, int z) const {
    m_node->add(child, z);
    return child;
}

void applyLayout(Node* screen, Name group); // once the marked nodes have parents; "" only ends the marks
void setPicture(Sprite* sprite, Name name); // either kind of name
Ui<Label> titleOf(const Node* button);      // null without one

// The x of item `index` in a row of `count` about a centre.
constexpr float rowX(size_t index, size_t count, float step, float centre) {
    return centre + step * (float(index) - (float(count) - 1) / 2);
}

// ---- Time

// One step of a play: a number waits so many seconds, a function is called, an action runs.
struct Step {
    template <class Number>
        requires std::is_arithmetic_v<Number>
    Step(Number seconds)
        : action(delay(float(seconds))) {}
    template <std::invocable Function>
    Step(Function function)
        : action(calling(std::move(function))) {}
    Step(engine::Action* given)
        : action(given) {}

    static engine::Action* calling(Call call); // null for an empty one, which is left out
    engine::Action* action;
};
ActionInterval* steps(std::initializer_list<Step> list);            // one after the other, as one action
engine::Action* play(Node* node, std::initializer_list<Step> list); // the same, run by the node
void playSound(int effect);

// From the setup pose: `once`, then `loop`; either may be "". Each cue is called one time: at the event of
// its name, or else at the end of `once`, so that nothing waits for ever. The cue "" is that end itself.
struct Cue {
    Name event;
    Call call;
};
void perform(Skeleton* skeleton, Name once, Name loop = {}, std::vector<Cue> cues = {});

// Keeps a node, which has its parent already, on a bone; `also` may copy more than the place.
void follow(Node* node, Skeleton* skeleton, Name bone, Vec2 offset = {},
            std::function<void(const engine::Bone&)> also = {});

// Writes the time left into a label, at once and then again and again, until it has shown 0.
struct Countdown {
    std::function<int()> left; // seconds, read from a clock: timeLeftOf(record.countdown)
    float every = 1;
    const char* form = "H"; // of Time::NormalizeTimeString
    int daysFrom = 0;       // from so many seconds on it reads "02D:05H"; 0: never
    Call atZero;            // once; at once when no time is left
};
void countdown(Label* label, Countdown countdown);
std::function<int()> timeLeftOf(const int& countdownId, int minus = 0); // an id in a record that stays

// ---- Messages and touches

// Hears a message while the node is on stage. `data` is its payload or null, and is gone after the call.
void listen(Node* node, Name message, std::function<void(void* data)> hear);
void listen(Node* node, Name message, Call hear);

// The node takes every touch that gets down to it, and calls when the finger lifts.
void onTap(Node* node, Call tap);

// Nothing in or under the screen takes touches, and a popup ignores the back key. Locks don't add up.
void lockTouches(Node* screen);
void unlockTouches(Node* screen);
bool touchesLocked(const Node* screen);

// ---- Waiting for others

// The scene's waiting layer, until endWait or until the owner leaves. Of several owners the last ends it.
constexpr float kNoSpinner = -1;
void beginWait(Node* owner, float spinnerAfter = 0);
void endWait(Node* owner);

// The error popup, on the screen's parent at its z. When it closes, no waiting popup comes for it.
void showError(Node* screen, ExceptionState state);

// Waits, under the waiting layer, for a request that was just tried. It always ends, in one of the two
// functions. The goods have been granted by then: `granted` only shows them.
//     pass->claimAllAward();
//     claim(this, {.request = RequestNet_..., .reply = Msg_..., .granted = [this](void*) { refresh(); }});
struct Claim {
    RequestNetEnum request;
    Name reply;                           // the message that tells of success
    std::function<bool(void* data)> good; // without it, a reply is good when it has a payload
    float spinnerAfter = 0;
    std::function<void(void* data)> granted;
    // Without it, showError; see also PopupLayerBase::closeWithError.
    std::function<void(ExceptionState)> failed;
};
void claim(Node* owner, Claim claim);
inline bool anyReply(void*) { // as `good`, where failures go by another message
    return true;
}

// The owner is the ad funnel's screen until it leaves or another one joins.
void offerVideo(Node* owner, Name screen, std::vector<std::string> buttons = {""});

// Plays a rewarded video and covers the wait for its outcome. One that doesn't start has failed at once.
struct Video {
    int adType;
    Call grant;            // goods and statistics. Runs even when the owner is gone, so it never takes `this`
    Call rewarded, failed; // what the owner shows, if it is still there
};
bool showVideo(Node* owner, Video video);

} // namespace ui
