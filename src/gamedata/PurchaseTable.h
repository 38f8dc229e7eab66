#pragma once

// The configuration's table of all that is sold through the channel, "Error" for an unknown one.
const char* purchaseTable(int channel);
