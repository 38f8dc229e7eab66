#pragma once

#include <algorithm>
#include <climits>
#include <cmath>
#include <string>
#include <string_view>

class StatisticManager;

// What the keys of goods and awards stand for: "Gold=100+Goods_1=2+EnergyTime=0.5".
struct AwardKind {
    enum Effect { Count, EnergyHours, PropHours };
    using Statistic = void (StatisticManager::*)(const std::string& source, int count, int remain);

    std::string_view key;
    bool family; // every key that begins like this
    Effect effect;
    const char* message;           // tells the screens of a change
    Statistic statistic = nullptr; // null: the general record of items
};

const AwardKind* findAwardKind(std::string_view key); // null: nothing that an award can give

// Goods are stored in one text, in which these signs would end a key early.
inline bool isGoodsKey(std::string_view key) {
    return !key.empty() && key.find_first_of(std::string_view("=+\0", 3)) == std::string_view::npos;
}

// Counts, seconds and times are 32-bit numbers in the save and at the server. What would leave that range
// stays at its end: a rich player must not wrap round to a poor one.
inline int wholeAmount(double value) {
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(value, INT_MIN, INT_MAX));
}
inline int secondsOf(float hours) {
    return wholeAmount(hours * 3600.0f);
}
