#pragma once

#include <functional>
#include <string>

enum PopupLayerEnum : int;

// What the layer shows that covers the screen while gold is spent or an award is claimed.
enum ConsumeState : int {
    ConsumeState_Waiting = 1,
    ConsumeState_Done,
    ConsumeState_StoreUnavailable,
    ConsumeState_ConnectionFailed,
};

// What the overlay of a social login shows.
enum SocialLoginState : int {
    SocialLoginState_None, // it isn't open
    SocialLoginState_Connecting,
    SocialLoginState_Success,
    SocialLoginState_ConnectionLost,
    SocialLoginState_Disconnected,
};

// The one door from what the game knows to what it shows. This class shows nothing; the app derives the one
// that does, and a test one that writes the calls down. The newest that lives answers the door.
// Knock after a commit, never inside it.
class Screens {
public:
    Screens();
    virtual ~Screens();
    Screens(const Screens&) = delete;
    Screens& operator=(const Screens&) = delete;

    // --- The running scene ---

    virtual std::string sceneName() const { return {}; }
    // Runs `action` after so many seconds, unless the scene has gone by then.
    virtual void afterOnScene(float /*seconds*/, std::function<void()> /*action*/) {}
    virtual bool hasFrame(const std::string& /*name*/) const { return false; } // among the loaded sheets

    // --- Popups and notices, on the running scene ---

    virtual void showPopup(PopupLayerEnum, int /*zOrder*/) {}
    virtual void showSpendingLimit(int /*price*/) {}     // in hundredths of a yuan
    virtual void showTip(const std::string& /*text*/) {} // for a second
    virtual void showConsumeLayer(ConsumeState) {}
    virtual void showSocialLoginLayer(SocialLoginState) {}
    virtual SocialLoginState getSocialLoginState() const { return SocialLoginState_None; }

    // --- A purchase: its spinner, and the notice that it failed ---

    virtual bool hasRoomToSave() { return true; } // false: the player has been told
    virtual void setWaiting(bool) {}
    virtual void showFaildLayer(const std::string& /*text*/) {}
    virtual void closeFaildLayer() {}

    // --- Sound, around an ad ---

    virtual void pauseSound() {} // music and effects
    virtual void resumeMusic() {}

    // --- The map; nothing happens while none is shown ---

    virtual void tryUpdateUnilimitModel() {}
    virtual bool delayTimeExchangeCode(const std::string& /*code*/, float /*seconds*/) { return false; }
    virtual void setSideButtonsHidden(bool) {}
};

Screens& screens();
