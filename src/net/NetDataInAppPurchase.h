#pragma once

// The game server's side of purchases. Only the call of the login is there yet: without offers that depend
// on what the player has spent, there is none to withdraw.
class NetDataInAppPurchase {
public:
    static void checkIapsWithPurchaseSum() {}
};
