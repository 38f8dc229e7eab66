#pragma once

#include <optional>
#include <string>

// A payment with gold that the server hasn't answered. It is noted before it goes out and outlives the
// process. Each player has one at most, and pays for nothing else meanwhile.
struct GoldPayment {
    std::string purpose;
    int price = 0;
    int missing = 0; // what the server's counts have taken off the player's gold since

    // Once the goods have been counted. The counts may have brought the gold of open receipts too, and hold
    // twice what the log has not heard to be booked. What nothing explains is taken for the price, so that
    // the player never pays in vain.
    bool isCharged() const;

    static std::optional<GoldPayment> unanswered(); // the current player's
    void note() const;
    static void forget(); // together with the open transaction
    static void followCount(int before, int after);
};
