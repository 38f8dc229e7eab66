#pragma once

#include <deque>

#include "ui/Kit.h"

// A bar that fills grade after grade, each with its own maximum, and writes "value/maximum" into a label. It
// runs at a steady speed through the targets that it is given. Its position is that of its left end.
class UIGradeProgress : public engine::NineSlice {
public:
    using GradeCallback = std::function<void(int grade)>;
    using ProgressCallback = std::function<void(int grade, int maximum, float value)>;

    static UIGradeProgress* create(ui::Name frameName, Rect capInsets, float fullLength) {
        return ui::make<UIGradeProgress>(frameName, capInsets, fullLength);
    }
    bool init(ui::Name frameName, Rect capInsets, float fullLength);

    void correlationTxt(ui::Label* text) { m_text = text; }
    void setProgressCallback(ProgressCallback callback) { m_onProgress = std::move(callback); }
    void setUpGradeCallback(GradeCallback callback) {
        m_onUpGrade = std::move(callback);
    } // the completed one
    void setDownGradeCallback(GradeCallback callback) { m_onDownGrade = std::move(callback); } // the new one
    void setSpeed(float unitsPerSecond);
    void setGrades(std::vector<int> grades);

    // All four are false while there are no grades. A value beyond its grade carries over into the next.
    bool setProgress(int grade, int value); // at once; targets are dropped with their actions
    // The node runs the action when the bar arrives. The same target twice in a row is refused.
    bool updateProgress(int grade, int value, Node* node = nullptr, ui::Call action = {});
    bool addProgress(int delta, Node* node = nullptr, ui::Call action = {}); // from the last target on
    bool subProgress(int delta, Node* node = nullptr, ui::Call action = {});
    void trySetProgress(int& grade, int& value) const;

    void pauseAct() { m_actPaused = true; }
    void resumeAct();
    bool isActionEnd() const { return m_direction == 0 && m_targets.empty(); }
    void enforceTargets(); // runs to the end within this frame
    void refreshUI();
    void update(float dt) override;

private:
    struct Target {
        int grade, value;
        ui::Weak<Node> node;
        ui::Call action;
    };

    using NineSlice::init;
    int gradeCount() const { return int(m_grades.size()); }
    void rise(float by, int grade, int value);
    void fall(float by, int grade, int value);
    void reachTarget();

    std::vector<int> m_grades;
    std::deque<Target> m_targets;
    GradeCallback m_onUpGrade, m_onDownGrade;
    ProgressCallback m_onProgress;
    ui::Weak<ui::Label> m_text;
    int m_grade = 0; // the number of grades once all are complete
    int m_direction = 0;
    float m_value = 0, m_speed = 5, m_minimumWidth = 0, m_fullLength = 0;
    bool m_actPaused = false, m_catchUpPending = false, m_refreshOn = true;
};
