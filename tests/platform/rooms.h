#pragma once

#include <string>
#include <utility>
#include <vector>

#include "base/frame.h"
#include "core/messages/MessageCenter.h"
#include "platform/JavaReceivers.h"

// Takes the place of all rooms that Java reports to, and writes down what they are told.
class Rooms : public PurchaseOverlay,
              public SubscriptionReports,
              public ExchangeCodeSender,
              public FacebookReports,
              public AdReports,
              public dk::MessageObserver {
public:
    Rooms() {
        Receiver<PurchaseOverlay>::set(this);
        Receiver<SubscriptionReports>::set(this);
        Receiver<ExchangeCodeSender>::set(this);
        Receiver<FacebookReports>::set(this);
        Receiver<AdReports>::set(this);
        dk::MessageCenter::getInstance()->addObserver(this, "");
    }
    ~Rooms() {
        Receiver<PurchaseOverlay>::set(nullptr);
        Receiver<SubscriptionReports>::set(nullptr);
        Receiver<ExchangeCodeSender>::set(nullptr);
        Receiver<FacebookReports>::set(nullptr);
        Receiver<AdReports>::set(nullptr);
        dk::MessageCenter::getInstance()->removeObserver(this);
    }

    std::vector<std::string> take() { return std::exchange(m_told, {}); }

    void showIapLayer(int state) override { tell("overlay", std::to_string(state)); }
    void identifierVerifying(const std::string& id) override { tell("verifying", id); }
    void setToken(const std::string& id, const std::string& token) override { tell("setToken", id, token); }
    void setUserId(const std::string& id, int value) override {
        tell("setUserId", id, std::to_string(value));
    }
    void restoreTransactionId(const std::string& id, const std::string& order) override {
        tell("restoreTransactionId", id, order);
    }
    void tryCheckAllAccountState() override { tell("tryCheckAllAccountState"); }
    void delayTimeExchangeCode(const std::string& code, float seconds) override {
        tell("delayTimeExchangeCode", code, std::to_string(seconds));
    }
    void loginSuccess(const std::string& id) override { tell("loginSuccess", id); }
    void loginFailed(const std::string& message) override { tell("loginFailed", message); }
    void loginDidCancel() override { tell("loginDidCancel"); }
    void getSelfDetailInfo(const std::string& json) override { tell("getSelfDetailInfo", json); }
    void getFriendsList(const std::string& json) override { tell("getFriendsList", json); }
    void shareDidSuccess() override { tell("shareDidSuccess"); }
    void shareDidFailed(const std::string& message) override { tell("shareDidFailed", message); }
    void shareDidCancel() override { tell("shareDidCancel"); }
    void recordDemandPartnerData(const std::string& unit, const std::string& data) override {
        tell("recordDemandPartnerData", unit, data);
    }
    void didRewardUserWithReward() override { tell("didRewardUserWithReward"); }
    void rewardVideoStartPlay() override { tell("rewardVideoStartPlay"); }
    void rewardVideoClose() override { tell("rewardVideoClose"); }
    void interstitialDidDismissScreen() override { tell("interstitialDidDismissScreen"); }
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
