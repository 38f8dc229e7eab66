#pragma once

#include <string>
#include <vector>

#include "gamedata/StrDataBase.h"

// The shop that sells boosters for coins.
class StrDataMomentProps : public EventRecord<StrDataMomentProps> {
public:
    struct PropInfo {
        std::string award;
        int price = 0;
        std::string name; // text key
    };

    int countdownId = 0;
    std::string startDate;
    std::string endDate;
    std::vector<PropInfo> propsOffers;
};
inline StrDataMomentProps DataMomentProps;
