#pragma once

#include "core/Singleton.h"
#include "gamedata/ThisDay.h"

// Situations that the game server likes to hear of, for its choice of ad rules.
enum EventControlEnum : int {
    EventControl_EnergyShopLeft = 1,
    EventControl_EnergyVideoAsked,
    EventControl_EnergyShopOpened, // only marked
    EventControl_BoosterGoldShort, // only marked
    EventControl_BoosterShopLeft,
    EventControl_LostWithoutBooster,
    EventControl_EnergyVideoPaid,
};

// Tells the game server what a player does who is stuck on a level. One action marks a situation, a later
// one triggers it, and each mark is reported once. Marks last no longer than the day.
class EventControler : public Singleton<EventControler> {
public:
    bool markEventControl(EventControlEnum event); // whether its condition holds
    void triggeringEvent(EventControlEnum event);
    void removeEventControl(EventControlEnum event) { thisDay.markedSituations.erase(event); }
    static void recordBoosterUse(); // for good
    void checkControlAds_6();       // after a lost level
    static bool checkFirstCondition(EventControlEnum event);
};
