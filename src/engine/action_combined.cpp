#include <algorithm>

#include "engine/action.h"

// Actions made of other actions.

namespace engine {

namespace {

using Actions = std::vector<Ptr<Action>>;

template <class T>
Action* copyOf(const Actions& actions, Action* (Action::*copy)() const, bool backwards) {
    std::vector<Action*> copies;
    for (const Ptr<Action>& action : actions)
        if (Action* other = (action.get()->*copy)()) copies.push_back(other);
    if (backwards) std::reverse(copies.begin(), copies.end());
    return make<T>(copies);
}

Actions withoutNulls(const std::vector<Action*>& actions) {
    Actions result(actions.begin(), actions.end());
    std::erase(result, Ptr<Action>());
    return result;
}

class Sequence : public ActionInterval {
public:
    bool init(const std::vector<Action*>& steps) {
        m_steps = withoutNulls(steps);
        for (const Ptr<Action>& step : m_steps)
            m_duration += step->duration();
        return true;
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        m_next = 0;
        m_before = 0;
        m_started = false;
    }
    bool step(double& dt) override {
        while (m_next < m_steps.size()) {
            const bool over = startNext().step(dt);
            if (!over || ActionRunner::stopped()) return false;
            finishNext();
            if (!ActionRunner::mayGoOn()) return false; // asleep: the rest follows when the node wakes
        }
        return true;
    }
    void update(float t) override {
        const double now = t * m_duration;
        while (m_next < m_steps.size()) {
            Action& step = startNext();
            const double length = step.duration(), passed = now - m_before;
            // An easing may swing beyond both ends; the last step then goes along.
            const bool goesOn = passed < length || m_next + 1 == m_steps.size();
            if (t != 1 && length > 0 && goesOn) return step.update(static_cast<float>(passed / length));
            step.update(1);
            if (ActionRunner::stopped()) return;
            finishNext();
            if (!ActionRunner::mayGoOn()) return;
        }
    }
    Action* clone() const override { return copyOf<Sequence>(m_steps, &Action::clone, false); }
    Action* reverse() const override { return copyOf<Sequence>(m_steps, &Action::reverse, true); }

private:
    Action& startNext() {
        Action& step = *m_steps[m_next];
        if (!m_started) step.startWithTarget(target());
        m_started = true;
        return step;
    }
    void finishNext() {
        m_before += m_steps[m_next++]->duration();
        m_started = false;
    }

    Actions m_steps;
    size_t m_next = 0;
    double m_before = 0; // seconds of the steps that are over
    bool m_started = false;
};

class Together : public ActionInterval {
public:
    bool init(const std::vector<Action*>& parts) {
        m_parts = withoutNulls(parts);
        m_over.resize(m_parts.size());
        for (const Ptr<Action>& part : m_parts)
            m_duration = std::max(m_duration, part->duration());
        return true;
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        std::fill(m_over.begin(), m_over.end(), false);
        for (const Ptr<Action>& part : m_parts)
            part->startWithTarget(target);
    }
    bool step(double& dt) override {
        double left = dt;
        bool over = true;
        for (size_t i = 0; i < m_parts.size(); ++i) {
            if (m_over[i]) continue;
            double time = dt;
            const bool partOver = m_parts[i]->step(time);
            if (ActionRunner::stopped()) return false;
            m_over[i] = partOver;
            if (partOver)
                left = std::min(left, time);
            else
                over = false;
        }
        if (over) dt = left;
        return over;
    }
    void update(float t) override {
        for (size_t i = 0; i < m_parts.size(); ++i) {
            if (m_over[i]) continue;
            const double length = m_parts[i]->duration(), now = t * m_duration;
            m_over[i] = t == 1 || (length < m_duration && (now >= length || length == 0));
            m_parts[i]->update(m_over[i] ? 1 : static_cast<float>(now / length));
            if (ActionRunner::stopped()) return;
        }
    }
    Action* clone() const override { return copyOf<Together>(m_parts, &Action::clone, false); }
    Action* reverse() const override { return copyOf<Together>(m_parts, &Action::reverse, false); }

private:
    Actions m_parts;
    std::vector<bool> m_over;
};

class Forever : public ActionInterval {
public:
    bool init(Action* inner) {
        m_inner = inner;
        return inner != nullptr;
    }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        m_early = 0;
        m_inner->startWithTarget(target);
    }
    bool step(double& dt) override {
        dt += m_early;
        m_early = 0;
        while (true) {
            const double before = dt;
            if (!m_inner->step(dt) || ActionRunner::stopped()) return false;
            m_inner->startWithTarget(target());
            if (!ActionRunner::mayGoOn() || dt >= before) return false;
            if (dt <= 0) {
                m_early = dt;
                return false;
            }
        }
    }
    void update(float) override {}
    Action* clone() const override { return make<Forever>(m_inner->clone()); }
    Action* reverse() const override { return make<Forever>(m_inner->reverse()); }

private:
    Ptr<Action> m_inner;
    double m_early = 0; // a round may end a little before its time; the next one makes up for it
};

} // namespace

namespace act {

ActionInterval* sequence(const std::vector<Action*>& steps) {
    return make<Sequence>(steps);
}
ActionInterval* together(const std::vector<Action*>& parts) {
    return make<Together>(parts);
}
ActionInterval* repeat(Action* inner, int times) {
    return sequence(std::vector<Action*>(static_cast<size_t>(std::max(times, 0)), inner));
}
ActionInterval* forever(Action* inner) {
    return make<Forever>(inner);
}

} // namespace act

} // namespace engine
