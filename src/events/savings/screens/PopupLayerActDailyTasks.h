#pragma once

#include "events/savings/UserDataActivityDailyTasks.h"
#include "ui/popup/PopupLayerBase.h"

// The tasks of the day, one row each, between the day's and the week's bar of gifts. It is built once, from
// the record as it stands; since a new list or the day's end may replace the record meanwhile, every position
// is checked against it before use.
class PopupLayerActDailyTasks : public PopupLayerBase {
public:
    bool init() override;
    void intoAnimate(ui::Call then = {}) override;
    void outAnimate(ui::Call then) override;
    void layerClose() override;
    void update(float dt) override;

private:
    using Period = StrDataDailyTasks::Period;

    struct Row {
        ui::Ui<Node> light, energy, flag;
        ui::Ui<ui::Label> hint;
        ui::Ui<WbxButton> button, loadingButton; // only the video's row has the second
    };
    struct Gift {
        ui::Ui<WbxButton> button;
        ui::Ui<Node> locked, claimed; // a week's gift has no picture for the second
        ui::Ui<ui::Skeleton> effect;
    };
    // What the day and the week each have.
    struct Gauge {
        ui::Ui<Node> icon, fill;
        ui::Ui<ui::Label> counter;
        std::vector<Gift> gifts;
        float shown = 0; // activeness, while it counts up
        int target = 0;
    };

    // --- PopupLayerActDailyTasks.cpp: the frame and the tasks ---
    void initUI();
    void initTodayTask();
    void createCell(size_t index, ui::Ui<Node> cell);
    Row* rowOf(const std::string& taskId);
    void refreshTask(const std::string& taskId);
    void refreshAd();
    void onClickBtnGo(const std::string& taskId);
    void onClickBtnClaim(size_t index);
    void videoRewarded();
    void animationClaimEnergys(const std::string& taskId, float duration);

    // --- DailyTasksGifts.cpp: counters, bars and gifts ---
    void initTodayGauge(float listWidth, float y);
    void initTodayGift(size_t index, ui::Ui<Node> bar);
    void initWeekTask(ui::Ui<Node> box);
    void initWeekGift(size_t index, ui::Ui<Node> bar, float x);
    void initCounter(Gauge& gauge, const Period& period, const ui::Parent& parent, Vec2 place, float iconX);
    void refreshEnergys(bool counting);
    void refreshTodayGifts();
    void refreshWeekGifts();
    void onClickGift(const Period& period, size_t index, Node* button);

    std::vector<Row> m_rows;
    Gauge m_today, m_week;
    ui::Ui<ui::Label> m_todayTime;
    float m_todayFullWidth = 0;
    float m_step = 0; // of the counters, in each frame
    bool m_counting = false;
};
