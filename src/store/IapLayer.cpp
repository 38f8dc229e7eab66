#include "store/IapLayer.h"

#include "core/Screens.h"
#include "gamedata/Texts.h"

namespace {

constexpr float kVerifySeconds = 60;
constexpr float kHandOverSeconds = 5;

void showNotice(const char* key) {
    screens().showFaildLayer(DataMultiLanguage[key].text);
    screens().setWaiting(false);
}

} // namespace

void IapLayer::showIapLayer(IAPState state) {
    if (state == m_state || (state >= IAPState_Verifying && state <= IAPState_Delayed)) return;
    updateState(state);
}

void IapLayer::updateState(IAPState state) {
    m_state = state;
    updateUI();
}

void IapLayer::updateUI() {
    switch (m_state) {
    case IAPState_Idle:
    case IAPState_Closed:
    case IAPState_Verified:
        m_state = IAPState_Idle;
        screens().closeFaildLayer();
        screens().setWaiting(false);
        break;
    case IAPState_WaitStore:
    case IAPState_WaitOrder:
    case IAPState_StoreAnswered:
    case IAPState_Verifying:
        screens().closeFaildLayer();
        screens().setWaiting(true);
        break;
    case IAPState_HandedOver: // a second tap would pay again
        screens().setWaiting(true);
        screens().afterOnScene(kHandOverSeconds, [this, number = ++m_handOvers] {
            if (number == m_handOvers) endHandOver();
        });
        break;
    case IAPState_SamePending:
        showNotice("shop_same");
        break;
    case IAPState_StoreUnavailable:
        showNotice("operate_result_storeunavailable");
        break;
    case IAPState_AccountProblem:
        showNotice("shop_account");
        break;
    case IAPState_Cancelled:
        showNotice("shop_cancel");
        break;
    case IAPState_Delayed:
        showNotice("shop_delay");
        break;
    }
}

void IapLayer::identifierVerifying(const std::string& identifier) {
    m_identifier = identifier;
    updateState(IAPState_Verifying);
    screens().afterOnScene(kVerifySeconds, [identifier, number = ++m_verifications] {
        IapLayer& overlay = *getInstance();
        if (number == overlay.m_verifications) overlay.identifierVerifyOutTime(identifier);
    });
}

void IapLayer::identifierVerifySuccess(const std::string& identifier) {
    endVerification(identifier, IAPState_Verified);
}

void IapLayer::identifierVerifyRefused(const std::string& identifier) {
    endVerification(identifier, IAPState_AccountProblem);
}

void IapLayer::identifierVerifyOutTime(const std::string& identifier) {
    endVerification(identifier, IAPState_Delayed);
}

void IapLayer::endHandOver() {
    if (m_state == IAPState_HandedOver) updateState(IAPState_Idle);
}

void IapLayer::endVerification(const std::string& identifier, IAPState outcome) {
    if (identifier != m_identifier) return;
    m_identifier.clear();
    ++m_verifications;
    updateState(outcome);
}
