#pragma once

// Takes coins whose spending the server has booked, and tells the statistics what for.
void spendSorbelCoins(int coins, const char* use);
