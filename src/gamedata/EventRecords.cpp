/*
 * Defines the shared event records as globals and keeps the list through which they can be walked
 * without naming them. A record joins the list in the base constructor and leaves it in the base
 * destructor, so the list holds no pointer to a destroyed record.
 */
#include "gamedata/EventRecords.h"

#include <numeric>

// Made by the first record, so that it outlives all of them.
engine::WalkList<StrDataBase*>& DataBaseList() {
    static engine::WalkList<StrDataBase*> records;
    return records;
}

StrDataBase::StrDataBase() {
    DataBaseList().add(this);
}

StrDataBase::~StrDataBase() {
    DataBaseList().remove(this);
}

StrDataCommon::StrDataCommon()
    : chapterMaps(46) {
    // Fills the 46 entries with 1 to 46, so index 0 holds 1 and index 45 holds 46.
    std::iota(chapterMaps.begin(), chapterMaps.end(), 1);
}

StrDataGameOver DataGameOver;
StrDataDeepLink DataDeepLink;
StrDataSpin DataSpin;
StrDataIAPItem DataIAPItem;
StrDataFacebook DataFacebook;
StrDataActivity DataActivity;
StrDataCollected DataCollectedLine;
StrDataCollected DataRedeemWithCL;
StrDataContestResults DataContestResults;
StrDataVersionUpdate DataVersionUpdate;
StrDataForceUpdate DataForceUpdate;
StrDataExchangeCode DataExchangeCode;
StrNoobPurchaseGift DataNoobPurchaseGift;
StrDataFromSDK DataFromSDK;
StrDataWorldRank DataWorldRank;
StrDataDailyChallenge DataDailyChallenge;
StrDataCommon DataCommon;
