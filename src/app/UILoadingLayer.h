#pragma once

#include <string>

#include "engine/layer.h"

// The loading screen of every transfer scene. The first one of a process also runs the start-up.
class UILoadingLayer : public engine::Layer {
public:
    static UILoadingLayer* create(const std::string& previousScene, const std::string& nextScene);

    bool init(const std::string& previousScene, const std::string& nextScene);
    void update(float dt) override;

    float getCompleteProgress() const { return m_completeProgress; }
    void setCompleteProgress(float percent) { m_completeProgress = percent; }
    bool getTimerToComplete() const { return m_timerToComplete; } // 100 percent, and the data is loaded
    void setTimerToComplete(bool complete) { m_timerToComplete = complete; }

private:
    void initUI(bool withTip);
    void showLogo(engine::Node* loadingText);
    void showTip();

    float m_percent = 0; // follows m_completeProgress at a steady pace; nothing shows it
    float m_completeProgress = 0;
    bool m_completing = false;
    bool m_timerToComplete = false;
};
