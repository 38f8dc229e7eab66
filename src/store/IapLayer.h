#pragma once

#include <string>

#include "core/Singleton.h"

// How far a purchase has come.
enum IAPState : int {
    IAPState_Idle = 0,
    IAPState_SamePending = 1, // notice: a receipt of this product is not verified yet
    IAPState_WaitStore = 2,
    IAPState_Closed = 3,
    IAPState_StoreUnavailable = 4, // notice
    IAPState_WaitOrder = 5,        // for the game server's order number
    IAPState_StoreAnswered = 6,
    IAPState_AccountProblem = 7, // notice
    IAPState_Cancelled = 8,      // notice
    IAPState_Verifying = 9,
    IAPState_Verified = 10,
    IAPState_Delayed = 11,    // notice: the server has not confirmed in time
    IAPState_HandedOver = 12, // to a partner store, whose own screens are yet to come up
};

// What the player sees of a running purchase: a waiting layer while store or server are asked, a notice when
// something went wrong. It is no node; it has the running scene show them. Game thread only.
class IapLayer : public Singleton<IapLayer> {
public:
    void showIapLayer(IAPState state); // not for the current state, nor for the three of a verification
    void updateState(IAPState state);
    IAPState getState() const { return m_state; }

    // The player waits a minute for the server's word on a product, then gets a notice of delay.
    void identifierVerifying(const std::string& identifier);
    void identifierVerifySuccess(const std::string& identifier);
    void identifierVerifyFailed(const std::string&) {} // another try may still succeed within that minute
    void identifierVerifyRefused(const std::string& identifier); // for good
    void identifierVerifyOutTime(const std::string& identifier);
    std::string getCurIdentifier() const { return m_identifier; }

    void endHandOver();                              // the player is back from the partner store
    void noticeIsGone() { m_state = IAPState_Idle; } // with its scene: the same may come again

private:
    void updateUI();
    void endVerification(const std::string& identifier, IAPState outcome);

    IAPState m_state = IAPState_Idle;
    std::string m_identifier;
    int m_verifications = 0; // so far; only the timer of the latest counts
    int m_handOvers = 0;     // likewise
};
