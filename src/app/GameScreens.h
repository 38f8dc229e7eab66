/*
 * Implements the Screens interface without fields of its own, so the single object held by
 * GameApplication can answer at any moment; what it reports is read from the stage and the shared
 * managers at the time of the call.
 */
#pragma once

#include "core/Screens.h"

// Answers the door at which the game's state knocks when it needs a screen.
class GameScreens : public Screens {
public:
    std::string sceneName() const override;
    void afterOnScene(float seconds, std::function<void()> action) override;
    bool hasFrame(const std::string& name) const override;

    void showPopup(PopupLayerEnum type, int zOrder) override;
    void showSpendingLimit(int price) override;
    void showTip(const std::string& text) override;
    void showConsumeLayer(ConsumeState state) override;
    void showSocialLoginLayer(SocialLoginState state) override;
    SocialLoginState getSocialLoginState() const override;

    bool hasRoomToSave() override;
    void setWaiting(bool waiting) override;
    void showFaildLayer(const std::string& text) override;
    void closeFaildLayer() override;

    void pauseSound() override;
    void resumeMusic() override;

    void tryUpdateUnilimitModel() override;
    // False means that nothing was scheduled and the code is still the caller's to deal with.
    bool delayTimeExchangeCode(const std::string& code, float seconds) override;
    void setSideButtonsHidden(bool hidden) override;
};
