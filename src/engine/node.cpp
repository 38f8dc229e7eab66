/*
 * Keeps the tree of nodes and carries entering, leaving and removal through it. adopt() puts a
 * node under a parent and drop() takes it out. Both run overridable code midway, which may move or
 * release nodes, so the loops that call it use held copies and check the parent again. Leaving the
 * stage pauses timers, while endOwn(), called by cleanup() and the destructor, ends actions,
 * timers and all but inborn attachments.
 */
#include "engine/node.h"

#include <algorithm>
#include <cassert>

#include "base/frame.h"
#include "base/log.h"
#include "base/timers.h"
#include "engine/action.h"
#include "engine/counters.h"
#include "engine/stage.h"

namespace engine {

Node::Node() {
    assert(onGameThread());
    ++counters.liveNodes;
}

Node::~Node() {
    assert(m_presence == Presence::Off);
    endOwn();
    while (!m_attachments.empty())
        detach(m_attachments.back().get());
    --counters.liveNodes;
    // A child that others still hold lives on, so its pointer to this node is cleared before the
    // reference goes.
    for (Node* child : m_children) {
        child->m_parent = nullptr;
        child->release();
    }
}

void Node::setName(std::string_view name) {
    m_name = name;
}

// ---- entering and leaving

void Node::enterStage() {
    // The base's onEnter() goes on from this state alone. An override that removes the node first
    // has set it to Off, and then nothing wakes.
    m_presence = Presence::Entering;
    onEnter();
}

void Node::onEnter() {
    if (m_presence != Presence::Entering) return; // removed again by an override
    m_presence = Presence::On;
    wakeOrSleep();
    // One child's onEnter() may remove or move the next ones, or take this node off stage, so each
    // is checked before it enters.
    for (const Ptr<Node>& child : held())
        if (onStage() && child->m_parent == this && child->m_presence == Presence::Off) child->enterStage();
}

void Node::leaveStage() {
    const Ptr<Node> alive(this);
    // Off comes first, so that awake() is false when the timers are paused, and children added
    // during the exit don't enter.
    m_presence = Presence::Off;
    wakeOrSleep();
    // Goes from the back and checks the index again, as nodeLeft() may detach attachments and
    // shorten the list.
    for (size_t i = m_attachments.size(); i-- > 0;)
        if (i < m_attachments.size()) m_attachments[i]->nodeLeft();
    onExit();
}

void Node::onExit() {
    for (const Ptr<Node>& child : held())
        if (child->m_parent == this && child->m_presence != Presence::Off) child->leaveStage();
}

void Node::cleanup() {
    endOwn();
    for (const Ptr<Node>& child : held())
        if (child->m_parent == this) child->cleanup();
}

void Node::endOwn() {
    stopAll();
    if (m_hasTimers) Timers::stopAll(this);
    m_hasTimers = false;
    moveAs(Motion::None);
    // Loops over a copy, because detach() erases from the list.
    for (const Ptr<Attachment>& attachment : std::vector(m_attachments))
        if (!attachment->inborn) detach(attachment.get());
}

void Node::wakeOrSleep() {
    if (awake()) m_awakeSince = Stage::frame();
    if (!m_hasTimers) return;
    if (awake())
        Timers::resume(this);
    else
        Timers::pause(this);
}

void Node::pause() {
    // The flag outlasts leaving the stage: a paused node that enters again stays asleep until
    // resume().
    m_paused = true;
    wakeOrSleep();
}

void Node::resume() {
    m_paused = false;
    wakeOrSleep();
}

// ---- family

void Node::add(Node* child, int z, std::string_view name) {
    if (child && !name.empty()) child->setName(name);
    adopt(child, z, false);
}

void Node::addPart(Node* part, int z) {
    adopt(part, z, true);
}

void Node::removePart(Node* part) {
    if (part && part->m_parent == this) drop(part, true);
}

void Node::adopt(Node* child, int z, bool part) {
    assert(onGameThread());
    // The walk starts at this node itself, so it can't become its own child. A ring of parents
    // would make walks like this one endless.
    for (const Node* above = this; above; above = above->m_parent)
        if (above == child) child = nullptr;
    if (!child) {
        logLine("Nothing was added to node '%s': null, or a node above it", m_name.c_str());
        return;
    }
    // The old parent may hold the last reference, and lets go of it before the new one is taken.
    const Ptr<Node> alive(child);
    if (child->m_parent) {
        logLine("Node '%s' moves from '%s' to '%s'", child->name().c_str(), child->m_parent->name().c_str(),
                m_name.c_str());
        // Without cleanup, so actions and timers survive the move.
        child->leaveParent(false);
        if (child->m_parent) return; // its exit has moved it elsewhere
    }
    static uint32_t added = 0;
    child->m_added = ++added;
    child->retain();
    child->m_parent = this;
    child->m_part = part;
    child->m_z = z;
    child->m_worldStale = true;
    if (part) child->setGlobalZ(m_globalZ);
    // Equal z needs no sorting, as m_added grows: behind a last child at 5, a new 5 is in order, a
    // new 3 is not.
    if (!m_children.empty() && m_children.back()->m_z > z) m_unsorted = true;
    m_children.push_back(child);
    child->placeInParent();
    // Comes last, so that onEnter() finds parent and place set. While this node is still Entering,
    // the child is left to the loop in the base's onEnter().
    if (onStage()) child->enterStage();
}

void Node::leaveParent(bool cleanup) {
    if (m_parent) m_parent->drop(this, cleanup);
}

void Node::drop(Node* child, bool cleanup) {
    assert(onGameThread());
    // Exit code may let go of this parent as well as of the child.
    const Ptr<Node> alive(child), self(this);
    if (child->m_presence != Presence::Off) child->leaveStage();
    if (child->m_parent != this) return; // its exit has moved it already
    if (cleanup) child->cleanup();
    // Searched for after exit and cleanup, since both can change the list.
    const auto place = std::find(m_children.begin(), m_children.end(), child);
    if (place == m_children.end()) return;
    m_children.erase(place);
    child->m_parent = nullptr;
    child->release();
}

void Node::removeChildren(bool cleanup) {
    const Ptr<Node> self(this);
    // The base's version is named because an override may answer with the children of its content
    // instead.
    const std::vector<Ptr<Node>> leavers = Node::children();
    // All leave before the first is dropped, so an onExit() can still find its siblings in the
    // tree.
    for (const Ptr<Node>& child : leavers)
        if (child->m_parent == this && child->m_presence != Presence::Off) child->leaveStage();
    for (const Ptr<Node>& child : leavers)
        if (child->m_parent == this) drop(child.get(), cleanup);
}

Node* Node::child(std::string_view name) const {
    for (Node* child : m_children)
        if (!child->m_part && child->m_name == name) return child;
    return nullptr;
}

Node* Node::childByTag(int tag) const {
    for (Node* child : m_children)
        if (!child->m_part && child->m_tag == tag) return child;
    return nullptr;
}

std::vector<Ptr<Node>> Node::held() const {
    return {m_children.begin(), m_children.end()};
}

std::vector<Ptr<Node>> Node::children() const {
    std::vector<Ptr<Node>> result = held();
    std::erase_if(result, [](const Ptr<Node>& child) { return child->m_part; });
    std::sort(result.begin(), result.end(),
              [](const Ptr<Node>& a, const Ptr<Node>& b) { return a->drawnBefore(*b); });
    return result;
}

void Node::setZ(int z) {
    if (m_z == z) return;
    m_z = z;
    if (m_parent) m_parent->m_unsorted = true;
}

void Node::setGlobalZ(float z) {
    m_globalZ = z;
    for (Node* child : m_children)
        if (child->m_part) child->setGlobalZ(z);
}

// ---- actions, timers, listeners

Action* Node::run(Action* action) {
    return ActionRunner::start(this, action);
}

Action* Node::running(int tag) const {
    Action* action = m_firstAction;
    while (action && action->tag() != tag)
        action = action->m_nextOnNode;
    return action;
}

bool Node::runs(int tag) const {
    return running(tag) != nullptr;
}

int Node::runningActions() const {
    int count = 0;
    for (const Action* action = m_firstAction; action; action = action->m_nextOnNode)
        ++count;
    return count;
}

void Node::stop(int tag) {
    while (Action* action = running(tag))
        ActionRunner::stop(action);
}

void Node::stop(Action* action) {
    if (action && action->m_runsOn == this) ActionRunner::stop(action);
}

void Node::stopAll() {
    while (m_firstAction)
        ActionRunner::stop(m_firstAction);
}

void Node::update(float) {}

void Node::everyFrame(bool on, int priority) {
    if (!on) {
        Timers::stopEveryFrame(this);
        return;
    }
    // The call holds a bare pointer to this node; endOwn() in the destructor ends the timer before
    // the node is gone.
    Timers::everyFrame(this, [this](float dt) { update(dt); }, priority,
                       {.longestStep = Stage::kLongestStep});
    timerAdded();
}

void Node::every(float seconds, std::string_view key, std::function<void(float)> call) {
    Timers::every(this, key, seconds, std::move(call), {.longestStep = Stage::kLongestStep});
    timerAdded();
}

void Node::once(float seconds, std::string_view key, std::function<void()> call) {
    stopTimer(key); // the wait begins anew
    const TimerOptions options{.repeat = 1, .longestStep = Stage::kLongestStep};
    Timers::every(this, key, seconds, [call = std::move(call)](float) { call(); }, options);
    timerAdded();
}

void Node::stopTimer(std::string_view key) {
    Timers::stop(this, key);
}

void Node::timerAdded() {
    m_hasTimers = true;
    // A timer set off stage or during a pause waits until wakeOrSleep() resumes it.
    if (!awake()) Timers::pause(this);
}

void Node::attach(Attachment* attachment) {
    if (!attachment || attachment->m_node) {
        logLine("Node '%s': a listener that is missing or already in use was not added", m_name.c_str());
        return;
    }
    attachment->m_node = this;
    m_attachments.insert(m_attachments.begin(), attachment);
}

void Node::detach(Attachment* attachment) {
    const auto place = std::find(m_attachments.begin(), m_attachments.end(), attachment);
    if (place == m_attachments.end()) return;
    // The list may hold the last reference. m_node is cleared after nodeLeft(), which can thus
    // still reach its node.
    const Ptr<Attachment> alive(attachment);
    m_attachments.erase(place);
    attachment->nodeLeft();
    attachment->m_node = nullptr;
}

} // namespace engine
