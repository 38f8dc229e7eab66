#pragma once

#include <string>
#include <utility>
#include <vector>

#include "base/frame.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "store/IapLayer.h"

// Writes down what the rooms that Java reports to tell the screens, by their door or by a message.
class Rooms : public Screens, public dk::MessageObserver {
public:
    Rooms() { dk::MessageCenter::getInstance()->addObserver(this, ""); }
    ~Rooms() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    // The overlay of purchases is idle again afterwards.
    std::vector<std::string> take() {
        const auto told = std::exchange(m_told, {});
        IapLayer::getInstance()->showIapLayer(IAPState_Idle);
        m_told.clear();
        return told;
    }

    void setWaiting(bool) override {
        const IapLayer& overlay = *IapLayer::getInstance();
        if (overlay.getState() == IAPState_Verifying)
            tell("verifying", overlay.getCurIdentifier());
        else
            tell("overlay", std::to_string(overlay.getState()));
    }
    bool delayTimeExchangeCode(const std::string& code, float seconds) override {
        tell("delayTimeExchangeCode", code, std::to_string(seconds));
        return true;
    }
    void pauseSound() override { tell("pauseSound"); }
    void resumeMusic() override { tell("resumeMusic"); }
    void handleMessage(std::string name, dk::MessageBase* message) override {
        tell(name, message ? *static_cast<std::string*>(message->data) : "");
    }

private:
    void tell(const std::string& what, const std::string& a = "", const std::string& b = "") {
        if (!engine::onGameThread()) m_told.push_back("on another thread:");
        m_told.push_back(what + (a.empty() ? "" : " " + a) + (b.empty() ? "" : " " + b));
    }

    std::vector<std::string> m_told;
};
