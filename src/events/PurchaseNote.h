#pragma once

#include <string>

// A receipt tells the server for which cycle or box of an event it pays. The store may hand it over when that
// is out of sight: after the event's end, or at the next start before the lists have come. So whoever starts
// such a purchase notes it for the product first. `info` is "&key=value".
void notePurchase(const std::string& identifier, const std::string& info);

// The extra data of a receipt, with the product's note unless it has that key already. Uses the note up.
std::string withPurchaseNote(const std::string& identifier, std::string extraData);

// It also names the level that was played when the purchase began, or now when nobody has noted that.
void notePlayedLevel(const std::string& identifier);
std::string levelOfPurchase(const std::string& identifier); // "&key=value"; uses the note up
