#pragma once

#include "ui/Kit.h"

enum TimekeepingLabelType : int { TimekeepingLabel_None, TimekeepingLabel_Counted, TimekeepingLabel_Timed };

// Keeps the two labels of a booster's button true: the count, or the time left while its use is free. It
// looks twice a second while it is on stage, so add it to the button, and call refreshUI() once it is set up.
// Labels and nodes are the caller's; either label may be null.
class UITimekeepingLabel : public Node {
public:
    using Callback = std::function<void(const std::string& goodsKey, TimekeepingLabelType previous,
                                        TimekeepingLabelType current, int count, int seconds)>;

    static UITimekeepingLabel* create(int goodsId, ui::Label* countLabel, ui::Label* timeLabel);
    static UITimekeepingLabel* create(std::string goodsKey, ui::Label* countLabel, ui::Label* timeLabel);
    bool init(std::string goodsKey, ui::Label* countLabel, ui::Label* timeLabel);

    ui::Label* getCountLabel() const { return m_countLabel; }
    ui::Label* getTimeLabel() const { return m_timeLabel; }
    void setCountFormat(std::string countFormat, std::string zeroText);
    void setCountScale(float scale) { m_countScale = scale; }
    void setCallback(Callback callback) { m_callback = std::move(callback); } // after every refresh
    void setRelevanceRNodes(const std::vector<Node*>& countNodes, const std::vector<Node*>& timedNodes);
    void setAutoRefresh(bool on) { m_autoRefresh = on; } // off: refreshUI does nothing

    void checkStatus(TimekeepingLabelType& type, int& count, int& seconds) const;
    void refreshUI();
    void setString(const std::string& text); // in place of the count; ends the refreshing

private:
    using Node::init;
    void showCount(int count);
    void showTime(int seconds);

    std::string m_goodsKey, m_countFormat = "%d", m_zeroText = "+";
    ui::Weak<ui::Label> m_countLabel, m_timeLabel;
    std::vector<ui::Weak<Node>> m_countNodes, m_timedNodes;
    float m_countScale = 1.6f;
    Callback m_callback;
    TimekeepingLabelType m_previousType = TimekeepingLabel_None;
    bool m_autoRefresh = true;
};
