#include <algorithm>

#include "base/log.h"
#include "engine/action.h"
#include "engine/node.h"
#include "engine/stage.h"

namespace engine {

namespace {

// In the order of starting. Those that stop are blanked out, and tidied up after the step. Each knows
// its slot, so that stopping does not search.
std::vector<Ptr<Action>> s_actions;
bool s_stepping = false;

const Action* s_current = nullptr;
bool s_currentStopped = false;

} // namespace

Action* ActionRunner::start(Node* node, Action* action) {
    if (!action) {
        logLine("Node '%s' was given no action to run", node->name().c_str());
        return nullptr;
    }
    if (action->running()) {
        logLine("An action that still runs was cloned for node '%s'", node->name().c_str());
        const int tag = action->tag();
        action = action->clone();
        if (!action) return nullptr;
        action->setTag(tag);
    }
    action->m_runsOn = node;
    action->m_startedIn = Stage::frame();
    action->m_begun = false;
    action->m_slot = s_actions.size();
    s_actions.push_back(action);

    action->m_previousOnNode = nullptr;
    action->m_nextOnNode = node->m_firstAction;
    if (node->m_firstAction) node->m_firstAction->m_previousOnNode = action;
    node->m_firstAction = action;
    action->startWithTarget(node);
    return action;
}

void ActionRunner::stop(Action* action) {
    if (!action->m_runsOn) return;
    if (action->m_previousOnNode)
        action->m_previousOnNode->m_nextOnNode = action->m_nextOnNode;
    else
        action->m_runsOn->m_firstAction = action->m_nextOnNode;
    if (action->m_nextOnNode) action->m_nextOnNode->m_previousOnNode = action->m_previousOnNode;
    action->m_runsOn = nullptr;
    if (action == s_current) s_currentStopped = true;
    // Last, as it may free the action.
    const Ptr<Action> leaver = std::exchange(s_actions[action->m_slot], nullptr);
}

bool ActionRunner::stopped() {
    return s_currentStopped;
}

bool ActionRunner::mayGoOn() {
    return !s_currentStopped && (!s_current || s_current->m_runsOn->awake());
}

size_t ActionRunner::count() {
    return s_actions.size() - std::count(s_actions.begin(), s_actions.end(), nullptr);
}

void ActionRunner::step(float dt) {
    if (s_stepping) return;
    s_stepping = true;
    const uint32_t frame = Stage::frame();
    const size_t count = s_actions.size();
    for (size_t i = 0; i < count; ++i) {
        const Ptr<Action> action = s_actions[i];
        if (!action || !action->m_runsOn->awake()) continue;
        const Ptr<Node> node(action->m_runsOn);
        if (!action->m_begun && (action->m_startedIn == frame || node->m_awakeSince == frame)) continue;
        action->m_begun = true;
        s_current = action.get();
        s_currentStopped = false;
        double time = dt;
        const bool over = action->step(time);
        s_current = nullptr;
        if (over && !s_currentStopped) stop(action.get());
    }
    s_stepping = false;

    size_t kept = 0;
    for (size_t i = 0; i < s_actions.size(); ++i) {
        if (!s_actions[i]) continue;
        s_actions[i]->m_slot = kept;
        if (kept != i) s_actions[kept] = std::move(s_actions[i]);
        ++kept;
    }
    s_actions.resize(kept);
}

} // namespace engine
