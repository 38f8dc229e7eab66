#pragma once

#include <string>

#include "platform/analytics/GameAnalyticsManager.h"

inline constexpr char Event_ID_ClickBtn[] = "ClickBtn";
inline constexpr char Event_ID_Count[] = "Count";
inline constexpr char Event_ID_Launch[] = "Launch";
inline constexpr char Event_ID_StartLevel[] = "StartLevel";
inline constexpr char Event_ID_CompleteLevel[] = "ComLevel";
inline constexpr char Event_ID_ClaimGiftLevel[] = "GiftLevel";
inline constexpr char Event_ID_ClaimUnlockProp[] = "ClaimUnlockProp";
inline constexpr char Event_ID_CompleteNGProp[] = "CompleteNGProp";
inline constexpr char Event_ID_GoldUse[] = "GoldBuy";
inline constexpr char Event_ID_Progress[] = "NG1";

// One common event: its name is the format, filled with the category and the numbers of the call.
struct GameAnalyticsEvent {
    enum Route { Step, Design }; // a step of the first levels, or an event of its own

    GA_Type_Enum kind;
    const char* category;
    const char* format;
    Route route;

    int valueCount() const;
};

const GameAnalyticsEvent* findGameAnalyticsEvent(int kind); // null outside the table

// The event service takes names of up to 31 characters: longer ones are cut.
std::string eventName(const char* format, ...) __attribute__((format(printf, 1, 2)));
