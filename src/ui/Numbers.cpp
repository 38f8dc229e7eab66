/*
 * Groups a number's digits by thousands: 1234567 reads 1,234,567, while -123 gets no comma.
 */
#include "ui/UiUtils.h"

std::string UiUtils::int2String(int number) {
    std::string text = std::to_string(number);
    const int sign = number < 0 ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > sign; at -= 3)
        text.insert(static_cast<size_t>(at), ",");
    return text;
}
