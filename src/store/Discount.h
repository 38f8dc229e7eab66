#pragma once

// The numbers on a discount label. `factor` is the part of the price that is paid.
int discountPercent(float factor); // what is saved: 0.8 reads 20
int discountTenths(float factor);  // what is paid, as Chinese labels say it: 0.8 reads 8; at least 1
