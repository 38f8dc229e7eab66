/*
 * Takes the place of the real screens in tests without a display: calls that would show or change
 * something become lines of text, which take() hands over. Questions are answered from fields that
 * a test can set, or from the last state shown. Waits run on the engine's timers, with this
 * object's clock as their owner.
 */
#pragma once

#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/timers.h"
#include "core/Screens.h"

namespace rig {

// Stands behind the door to the screens and writes down who knocks: "showPopup(32)", "setWaiting(1)",
// "showTip(Bought!)", "pauseSound()".
class WrittenScreens : public Screens {
public:
    // Waits still open are stopped, so that no action runs for a test whose screens are gone.
    ~WrittenScreens() override { engine::Timers::stopAll(&m_clock); }

    // The list is handed over and left empty, so a call is seen by one look and not by the next.
    std::vector<std::string> take() { return std::exchange(m_calls, {}); } // since the last look

    std::string scene = "StageScene";
    std::set<std::string> missingFrames;

    std::string sceneName() const override { return scene; }
    void afterOnScene(float seconds, std::function<void()> action) override {
        // Each wait gets a number of its own as its name, "1", then "2", so that several can run
        // side by side under one clock. A change of scene doesn't end them.
        engine::Timers::once(&m_clock, std::to_string(++m_waits), seconds, [action](float) { action(); });
    }
    bool hasFrame(const std::string& name) const override { return !missingFrames.contains(name); }

    void showPopup(PopupLayerEnum popup, int) override { write("showPopup", popup); }
    void showSpendingLimit(int) override { write("showSpendingLimit"); }
    void showTip(const std::string& text) override { write("showTip", text); }
    void showConsumeLayer(ConsumeState state) override { write("showConsumeLayer", state); }
    void showSocialLoginLayer(SocialLoginState state) override {
        // Kept for getSocialLoginState, which answers with the state last shown.
        m_socialLogin = state;
        write("showSocialLoginLayer", state);
    }
    SocialLoginState getSocialLoginState() const override { return m_socialLogin; }
    void setWaiting(bool waiting) override { write("setWaiting", waiting); }
    void showFaildLayer(const std::string& text) override { write("showFaildLayer", text); }
    void closeFaildLayer() override { write("closeFaildLayer"); }
    void pauseSound() override { write("pauseSound"); }
    void resumeMusic() override { write("resumeMusic"); }
    void tryUpdateUnilimitModel() override { write("tryUpdateUnilimitModel"); }
    bool delayTimeExchangeCode(const std::string& code, float) override {
        write("delayTimeExchangeCode", code);
        // The call is written down on any scene, but it is accepted on "StageScene" alone.
        return scene == "StageScene";
    }
    void setSideButtonsHidden(bool hidden) override { write("setSideButtonsHidden", hidden); }

private:
    // Enums and bools come here as well and are written as numbers.
    void write(const char* call, int number) { write(call, std::to_string(number)); }
    void write(const char* call, const std::string& text = "") {
        m_calls.push_back(call + ("(" + text + ")"));
    }

    struct : engine::Ref {
    } m_clock;
    int m_waits = 0;
    SocialLoginState m_socialLogin = SocialLoginState_None;
    std::vector<std::string> m_calls;
};

} // namespace rig
