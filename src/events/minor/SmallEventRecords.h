#pragma once

#include <string>

#include "gamedata/StrDataBase.h"

// The small events that have no rules of their own. Each runs while its countdown, an id of TimeRecover, has
// time left.

// Extra moves for a player who comes back; one less with each level.
class StrDataOfflineStep : public EventRecord<StrDataOfflineStep> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cycle = 0;
    int getStep = 0;
    int count_used = 0;
    bool shown = false;
};

// A gift for a player who comes back.
class StrDataPreventLoss : public EventRecord<StrDataPreventLoss> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cycle = 0;
    int claim_count = 0;
    std::string award;
};

class StrDataPromotion : public EventRecord<StrDataPromotion> {
public:
    int countdown = 0;
    int cycling = 0;
    std::string web_id;
    std::string award;
    std::string start_date;
    std::string end_date;
    bool claimed = false;
    bool claimedNow = false;
};

inline StrDataOfflineStep DataOfflineStep;
inline StrDataPreventLoss DataPreventLoss;
inline StrDataPromotion DataPromotion;
