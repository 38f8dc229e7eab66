#pragma once

#include <string>

// The numbers on a discount label. `factor` is the part of the price that is paid. "Percent" is what is
// saved: 0.8 reads 20. "Tenths" is what is paid, as Chinese labels say it: 0.8 reads 8, 0.75 reads 7.5; at
// least 1.
int discountPercent(float factor);
std::string discountTenths(float factor);
