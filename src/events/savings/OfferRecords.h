/*
 * Holds the data of five limited-time offers, each a record type that starts out zero or empty,
 * with one shared object of each type for the whole program.
 */
#pragma once

#include <string>
#include <vector>

#include "gamedata/StrDataBase.h"

// The limited-time offers. They have no rules of their own: an offer stands while its countdown, an id of
// TimeRecover, has time left.

class StrDataDiscountCommon : public EventRecord<StrDataDiscountCommon> {
public:
    int countdown = 0;
    std::string identifier;
};

class StrDataFestivalDiscount : public EventRecord<StrDataFestivalDiscount> {
public:
    // The festival offer is the only one of these records that overrides this.
    bool followsSales() const override { return true; }

    int countdown = 0;
    int maxPackageLevel = 0;
    int packageLevel = 0;
    int iap_type = 0;
    int iap_id = 0;
    std::string goods;
    std::string discount;
    int festival = 0; // 1 Christmas, 2 BlackFriday
};

class StrDataDiscountHalloween : public EventRecord<StrDataDiscountHalloween> {
public:
    int countdown = 0;
    // A list, where the common discount has a single identifier.
    std::vector<std::string> identifiers;
};

class StrDataActitvityEight : public EventRecord<StrDataActitvityEight> {
public:
    int countdown = 0;
    std::string packageType;
    int packageLevel = 0;
    std::string identifier;
};

class StrDataActivityFlippedGifts : public EventRecord<StrDataActivityFlippedGifts> {
public:
    int countdown = 0;
    int limit_level = 0;
    int iap_type = 0;
    int iap_id = 0;
    float discount = 0; // of the price
    std::string goods;
};

// Being inline, these are the same objects in every source file that includes the header, so a
// change made in one is seen in the others.
inline StrDataDiscountCommon DataDiscountCommon;
inline StrDataFestivalDiscount DataFestivalDiscount;
inline StrDataDiscountHalloween DataDiscountHalloween;
inline StrDataActitvityEight DataActitvityEight;
inline StrDataActivityFlippedGifts DataActivityFlippedGifts;
