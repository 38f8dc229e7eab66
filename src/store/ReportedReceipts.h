#pragma once

#include <string>

// A receipt as a store reported it.
struct ReportedReceipt {
    std::string orderId;
    std::string identifier;
    std::string receipt;
    std::string extra; // further parameters of its verification, "&key=value"
};

// Receipts on their way from the store's thread into the save. They wait in the settings store, which
// takes them at any moment: the save may not be open yet, or be in the middle of a transaction.
class ReportedReceipts {
public:
    // Any thread. False when the disk refused: the receipt then waits in memory only.
    static bool add(const ReportedReceipt& receipt);
    // Game thread; does nothing while the save is closed. What the save refuses is verified from memory, and
    // tried again every second.
    static void moveIntoSave();
};
