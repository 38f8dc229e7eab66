/*
 * Runs a bar through grades towards a queue of targets. m_grades holds the amount that fills each
 * grade, and a position is a grade with a value inside it; the grade after the last, with value 0,
 * means that all are full. update moves towards the front target by rise or fall until reachTarget
 * takes it off and plays its action, and refreshUI reports and draws the result. setProgress jumps
 * instead and drops the queue without playing its actions.
 */
#include "ui/widgets/UIGradeProgress.h"

#include <algorithm>

#include "base/log.h"

using namespace ui;

bool UIGradeProgress::init(Name frameName, Rect capInsets, float fullLength) {
    if (!NineSlice::init(engine::Frames::get(frameName), capInsets)) return false;
    m_minimumWidth = frame()->size().width;
    m_fullLength = fullLength;
    setAnchor({0, 0.5f});
    everyFrame(true);
    return true;
}

void UIGradeProgress::setSpeed(float unitsPerSecond) {
    if (unitsPerSecond > 0) m_speed = unitsPerSecond; // a catch-up would never end
}

void UIGradeProgress::setGrades(std::vector<int> grades) {
    // Waiting targets count in the old grades, so they are run to their end before the table
    // changes.
    if (!m_grades.empty() && grades != m_grades) enforceTargets();
    m_grades = std::move(grades);
    m_grade = std::min(m_grade, gradeCount());
    for (Target& target : m_targets) // those that a pause has kept
        trySetProgress(target.grade, target.value);
}

// ---- targets

void UIGradeProgress::trySetProgress(int& grade, int& value) const {
    if (grade < 0 || grade >= gradeCount()) {
        grade = grade < 0 ? 0 : gradeCount();
        value = 0;
    }
    while (value > 0 && grade < gradeCount() && value >= m_grades[grade])
        value -= m_grades[grade++];
    while (value < 0 && grade > 0)
        value += m_grades[--grade];
    if (value < 0 || grade == gradeCount()) value = 0;
}

bool UIGradeProgress::setProgress(int grade, int value) {
    if (m_grades.empty()) return false;
    trySetProgress(grade, value);
    m_targets.clear();
    m_direction = 0;
    m_grade = grade;
    m_value = float(value);
    refreshUI();
    return true;
}

bool UIGradeProgress::updateProgress(int grade, int value, Node* node, Call action) {
    if (m_grades.empty()) return false;
    trySetProgress(grade, value);
    // Only the last target is compared, so a way there and back can still be queued. The action of
    // a refused target isn't kept.
    if (!m_targets.empty() && m_targets.back().grade == grade && m_targets.back().value == value)
        return false;
    m_targets.push_back({grade, value, node, std::move(action)});
    return true;
}

bool UIGradeProgress::addProgress(int delta, Node* node, Call action) {
    // A delta counts from where the queue will end, not from the bar: at 20 with 50 waiting, 10
    // more makes a target of 60.
    if (m_targets.empty()) return updateProgress(m_grade, int(m_value) + delta, node, std::move(action));
    return updateProgress(m_targets.back().grade, m_targets.back().value + delta, node, std::move(action));
}

bool UIGradeProgress::subProgress(int delta, Node* node, Call action) {
    return addProgress(-delta, node, std::move(action));
}

// ---- running

void UIGradeProgress::update(float dt) {
    if (m_actPaused || m_targets.empty()) return;
    const int grade = m_targets.front().grade, value = m_targets.front().value;
    if (m_direction == 0) {
        // Already there: nothing moves, but the target's action still has to play.
        if (grade == m_grade && value == m_value) return reachTarget();
        m_direction = grade > m_grade || (grade == m_grade && value > m_value) ? 1 : -1;
    }
    m_direction > 0 ? rise(dt * m_speed, grade, value) : fall(dt * m_speed, grade, value);
    if (m_targets.empty()) m_direction = 0;
    refreshUI();
}

void UIGradeProgress::rise(float by, int grade, int value) {
    m_value += by;
    if (m_grade > grade) {
        engine::logLine("UIGradeProgress 升级异常");
        setProgress(grade, value);
    } else if (m_grade == grade) {
        if (m_value >= value) reachTarget();
    } else if (m_value >= m_grades[m_grade]) {
        // What exceeds the grade is dropped, so one call completes at most one grade, however long
        // the frame. The callback gets the completed grade when m_grade is already the next.
        m_value = 0;
        const int completed = m_grade++;
        if (m_onUpGrade) m_onUpGrade(completed);
    }
}

void UIGradeProgress::fall(float by, int grade, int value) {
    m_value -= by;
    if (m_grade < grade) {
        engine::logLine("UIGradeProgress 降级异常");
        setProgress(grade, value);
    } else if (m_grade == grade) {
        if (m_value <= value) reachTarget();
    } else if (m_value < 0) {
        // Here the rest is carried: -5 in a grade above one of 100 goes on at 95. The floor of 0
        // is for a step larger than that whole grade.
        m_value = std::max(m_value + m_grades[--m_grade], 0.0f);
        if (m_onDownGrade) m_onDownGrade(m_grade);
    }
}

void UIGradeProgress::reachTarget() {
    const Target target = std::move(m_targets.front());
    m_targets.pop_front();
    // Overshoot is cut to the exact value. The grade needs no setting, as callers come here only
    // when it matches.
    m_value = float(target.value);
    if (target.node && target.action) play(target.node, {target.action});
}

void UIGradeProgress::resumeAct() {
    m_actPaused = false;
    if (std::exchange(m_catchUpPending, false)) enforceTargets();
}

void UIGradeProgress::enforceTargets() {
    // Text and size stay untouched during the steps and are drawn once at the end; m_onProgress
    // still hears of each step. If a pause stops the loop, the rest waits for resumeAct.
    m_refreshOn = false;
    while (!isActionEnd() && !m_actPaused)
        update(0.1f);
    m_catchUpPending = !isActionEnd();
    m_refreshOn = true;
    refreshUI();
}

void UIGradeProgress::refreshUI() {
    // When all is full, m_grade lies one past the table, so the last grade is shown as full.
    const int grade = std::max(std::min(m_grade, gradeCount() - 1), 0);
    const int maximum = m_grades.empty() ? 0 : m_grades[grade];
    const float value = m_grade < gradeCount() ? m_value : float(maximum);
    if (m_onProgress) m_onProgress(grade, maximum, value);
    if (!m_refreshOn) return;

    if (m_text) m_text->setString(maximum == 0 ? "" : filled("%d/%d", int(value), maximum));
    if (maximum == 0) return setScaleX(0);
    // Narrower than its picture the bar is squeezed, so that its round ends never overlap.
    const float width = value * m_fullLength / maximum;
    setContentSize({std::max(width, m_minimumWidth), contentSize().height});
    setScaleX(std::min(width / m_minimumWidth, 1.0f));
}
