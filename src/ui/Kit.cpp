// Building, time and touches. Waits and videos have files of their own.

#include "ui/Kit.h"

#include <algorithm>
#include <memory>

#include "core/messages/MessageCenter.h"
#include "core/time/Time.h"
#include "core/time/TimeRecover.h"
#include "engine/particles.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/nodes/UIEdit.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/resources/VoiceControl.h"

using Common::SpriteFactory;

namespace ui {

namespace {

// The child of this name is the lock itself: no flag is kept elsewhere, so no other child of a
// screen may bear it.
constexpr char kLockName[] = "swallowTouchLayer";
constexpr int kLockZ = 9999;

// Ties an observer to a node's life: init registers it with the message center, and the destructor
// takes it out again, so the center keeps no pointer to a dead listener.
class Listener final : public engine::Attachment, public dk::MessageObserver {
public:
    ~Listener() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    bool init(Name message, std::function<void(void*)> hear) {
        m_message = message;
        m_hear = std::move(hear);
        dk::MessageCenter::getInstance()->addObserver(this, "");
        return true;
    }

    void handleMessage(std::string name, dk::MessageBase* msg) override {
        if (name != m_message || !node() || !node()->onStage()) return;
        // The function may remove the node, and this listener and the function itself with it;
        // both are held until the call is over.
        const Ptr<Ref> alive(this), owner(node());
        m_hear(msg ? msg->data : nullptr);
    }

private:
    std::string m_message;
    std::function<void(void*)> m_hear;
};

} // namespace

// ---- building

Ui<Node> Parent::group(Size size) const {
    return add(make<Node>()).sized(size);
}

Ui<Sprite> Parent::picture(Name name) const {
    return add(make<Sprite>(SpriteFactory::GetInstance()->GetFrame(name)));
}

Ui<NineSlice> Parent::slice(Name name, Rect capInsets, Size size) const {
    return add(make<NineSlice>(SpriteFactory::GetInstance()->GetFrame(name), capInsets)).sized(size);
}

Ui<Node> Parent::piecePanel(Name name, Size size, Rect capInsets, UiUtils::PieceStyle style) const {
    return add(UiUtils::createPiecePanel(std::string(name), style, size, capInsets));
}

Ui<engine::ColorLayer> Parent::shade(uint8_t alpha) const {
    return add(make<engine::ColorLayer>(Color4B(0, 0, 0, alpha)));
}

Ui<Label> Parent::label(const Text& text, const TextStyle& style) const {
    return add(UiUtils::createLabel(text, style));
}

Ui<Label> Parent::field(const Text& text, const TextStyle& style, Size box, int lineHeight, Align horizontal,
                        Align vertical) const {
    return add(UiUtils::createTextField(text, style, {box, lineHeight, horizontal, vertical}));
}

Ui<WbxButton> Parent::button(Name name, Call click) const {
    // A picture with a file of its own is passed by its resource name, one from a sheet by its
    // frame name, and the last argument of create tells which.
    const bool single = SpriteFactory::IsSingle(name);
    const std::string face = single ? SpriteFactory::GetInstance()->GenResName(name) : std::string(name);
    WbxButton* button = WbxButton::create(face, {}, {}, !single);
    if (click) button->onClick(std::move(click));
    return add(button);
}

Ui<WbxButton> Parent::touchArea(Size size, Call click) const {
    WbxButton* button = UiUtils::createOpaqueButton(size, false);
    if (click) button->onClick(std::move(click));
    return add(button);
}

Ui<Skeleton> Parent::skeleton(Name json, Name atlas, Name skin) const {
    // The ending is optional: "spine_x.json" and "spine_x" both give the stem "spine_x", as rfind
    // finds nothing in the second and substr then takes it whole. An atlas that is given is used
    // as it stands.
    const std::string stem(json.substr(0, json.rfind(".json")));
    auto* skeleton = make<Skeleton>(stem + ".json", atlas.empty() ? stem + "_#0.atlas" : std::string(atlas));
    if (!skin.empty()) skeleton->setSkin(skin);
    return add(skeleton);
}

Ui<Emitter> Parent::particles(Name file) const {
    return add(make<Emitter>(file));
}

Ui<Emitter> Parent::burst(Name file) const {
    const auto emitter = particles(file);
    emitter->setRemoveWhenFinished(true);
    return emitter;
}

// The sprite removes itself after the last frame, so the returned pointer is good only until then;
// use a Weak to know it longer.
Ui<Sprite> Parent::flash(Name prefix, int from, int to, float secondsEach) const {
    const auto sprite = add(make<Sprite>());
    play(sprite, {VisibleRect::createAnimate(prefix, from, to, secondsEach), removeSelf()});
    return sprite;
}

Ui<Sprite> Parent::frames(Name prefix, int from, int to, float secondsEach) const {
    const auto sprite = add(make<Sprite>());
    sprite->run(forever(VisibleRect::createAnimate(prefix, from, to, secondsEach)));
    return sprite;
}

void Parent::mark(Name name) const {
    // A name given earlier stays; the layout mark below uses the new one in either case.
    if (m_node->name().empty()) m_node->setName(name);
    CUIEdit::markEditableNode(m_node, name);
}

// Replaces the scale instead of multiplying it. With width 400 and largest 1, a node of 500 gets
// 0.8 and one of 300 gets 1. An empty label, 0 wide, gets `largest`, so nothing is divided by
// zero.
void Parent::scaleToFit(float width, float largest) const {
    const float own = m_node->contentSize().width;
    m_node->setScale(own * largest > width ? width / own : largest);
}

void applyLayout(Node* screen, Name group) {
    CUIEdit::updateEditableUI(group, screen);
}

void setPicture(Sprite* sprite, Name name) {
    sprite->setFrame(SpriteFactory::GetInstance()->GetFrame(name));
}

Ui<Label> titleOf(const Node* button) {
    // The cast gives null both when there is no such child and when it isn't a label. The button
    // itself must not be null.
    return dynamic_cast<Label*>(button->child(UiUtils::ButtonTitle));
}

// ---- time

engine::Action* Step::calling(Call function) {
    return function ? call(std::move(function)) : nullptr;
}

ActionInterval* steps(std::initializer_list<Step> list) {
    std::vector<engine::Action*> actions;
    for (const Step& step : list)
        actions.push_back(step.action);
    return sequence(actions);
}

engine::Action* play(Node* node, std::initializer_list<Step> list) {
    return node->run(steps(list));
}

void playSound(int effect) {
    VoiceControl::shared()->playEffect(effect);
}

void perform(Skeleton* skeleton, Name once, Name loop, std::vector<Cue> cues) {
    constexpr char kNoAnimationTimer[] = "cues";
    // Shared by the handlers below, so that a cue called at its event is known to be spent when
    // the end comes.
    const auto due = std::make_shared<std::vector<std::pair<std::string, Call>>>();
    for (Cue& cue : cues)
        due->emplace_back(cue.event, std::move(cue.call));
    const auto fire = [due, skeleton](Name event) { // "": all that are left
        // A cue may take the skeleton off the stage. This keeps it in memory for the rest of the
        // loop, where the onStage check then holds back the remaining cues.
        const Ptr<Node> alive(skeleton);
        for (auto& [name, function] : *due)
            if (function && (event.empty() || event == name) && skeleton->onStage())
                std::exchange(function, nullptr)();
    };

    // What the animation before still has to tell is told to nobody.
    skeleton->stopTimer(kNoAnimationTimer);
    skeleton->onEnd(nullptr);
    skeleton->onEvent(nullptr);
    skeleton->setSetupPose();
    // False also when the skeleton can't set `once`; then the loop starts right away instead of
    // being queued.
    const bool plays = !once.empty() && skeleton->setAnimation(once, false);
    if (!loop.empty()) plays ? skeleton->queueAnimation(loop, true) : skeleton->setAnimation(loop, true);
    if (due->empty()) return skeleton->advance(0);

    skeleton->onEvent([fire](const engine::SkeletonEvent& event) { fire(event.name); });
    // The end calls whatever is left, and a later end finds only empty slots. If `once` can't play
    // or has no length, a timer of 0 stands in for its end. Without a `once` there is no end to
    // wait for, and a cue comes only with its event.
    if (plays && skeleton->animationLength(once) > 0)
        skeleton->onEnd([fire](Name) { fire({}); });
    else if (!once.empty())
        skeleton->once(0, kNoAnimationTimer, [fire] { fire({}); });
    // After the handlers are set, so that they are in place for whatever this first step reports.
    skeleton->advance(0);
}

void follow(Node* node, Skeleton* skeleton, Name boneName, Vec2 offset,
            std::function<void(const engine::Bone&)> also) {
    const engine::Bone* bone = skeleton->bone(boneName);
    if (!bone) return;
    // The bone belongs to the skeleton, so it is read only after the weak pointer has shown that
    // the skeleton is still there.
    const auto keepUp = [=, figure = Weak(skeleton)](float) {
        Node* parent = node->parent();
        if (!figure || !parent) return;
        Vec2 place{bone->x, bone->y};
        // The bone's place is in the skeleton's space and has to be put into that of the node's
        // parent: one step for a sibling, none for a child of the skeleton, and by way of the
        // world for the rest. The offset is added last, so it counts in the parent's units.
        if (parent == figure->parent())
            place = figure->toParent().apply(place);
        else if (parent != figure)
            place = parent->toLocal(figure->toWorld(place));
        node->setPosition(place + offset);
        if (also) also(*bone);
    };
    node->every(0, "follow", keepUp);
    // Places the node now, so that it isn't seen at its old place until the timer first runs.
    keepUp(0);
}

void countdown(Label* label, Countdown countdown) {
    constexpr char kTimer[] = "countdown";
    const auto tick = [=](float) {
        const int left = std::max(countdown.left(), 0);
        // With daysFrom at 172800, that many seconds still read in days, and 172799 use `form`.
        const bool days = countdown.daysFrom > 0 && left >= countdown.daysFrom;
        label->setString(Common::Time::NormalizeTimeString(left, days ? "D" : countdown.form));
        if (left > 0) return;
        // Copied first, because stopping the timer may destroy this very function and what it has
        // captured. After that only locals are used.
        const Call atZero = countdown.atZero;
        label->stopTimer(kTimer);
        if (atZero) atZero();
    };
    label->every(countdown.every, kTimer, tick);
    // Has to follow the start of the timer: with no time left, this call stops it again. The other
    // way round the timer would live on and call atZero a second time.
    tick(0);
}

std::function<int()> timeLeftOf(const int& countdownId, int minus) {
    // Holds a reference and reads the id at each call, so a new id in the record is followed, and
    // the record has to outlive the function. With 20 seconds left and `minus` 30 it gives -10,
    // which countdown shows as 0.
    return [&countdownId, minus] { return TimeRecover::getInstance()->getRemainTime(countdownId) - minus; };
}

// ---- messages and touches

void listen(Node* node, Name message, std::function<void(void*)> hear) {
    node->attach(make<Listener>(message, std::move(hear)));
}

void listen(Node* node, Name message, Call hear) {
    listen(node, message, [hear = std::move(hear)](void*) { hear(); });
}

void onTap(Node* node, Call tap) {
    SorbelMatchCommon::addTouchSwallow(node)->ended = [tap = std::move(tap)](Touch*, Event*) { tap(); };
}

void lockTouches(Node* screen) {
    // Ends the touches under way, even when the screen is locked already; the layer is added only
    // once, so a single unlock is enough.
    engine::Input::cancelTouches();
    if (!touchesLocked(screen)) screen->add(SwallowTouchLayer::create(Size{}), kLockZ, kLockName);
}

void unlockTouches(Node* screen) {
    // Without a lock this does nothing, so it may be called on any way out.
    if (Node* lock = screen->child(kLockName)) lock->leaveParent();
}

bool touchesLocked(const Node* screen) {
    return screen->child(kLockName) != nullptr;
}

} // namespace ui
