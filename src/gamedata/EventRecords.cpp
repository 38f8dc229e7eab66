#include "gamedata/EventRecords.h"

#include <numeric>

#include "events/coins/StrDataMomentProps.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"

StrDataCommon::StrDataCommon()
    : chapterMaps(46) {
    std::iota(chapterMaps.begin(), chapterMaps.end(), 1);
}

void StrDataSorbelTreat::reset() {
    valid = 0;
    festival = 0;
    countdown = 0;
    buff.clear();
    raisedShown = false;
    droppedShown = false;
}

StrDataGameOver DataGameOver;
StrDataDeepLink DataDeepLink;
StrDataSpin DataSpin;
StrDataIAPItem DataIAPItem;
StrDataFacebook DataFacebook;
StrDataActivity DataActivity;
StrDataCollected DataCollectedLine;
StrDataCollected DataRedeemWithCL;
StrDataVersionUpdate DataVersionUpdate;
StrDataForceUpdate DataForceUpdate;
StrDataExchangeCode DataExchangeCode;
StrNoobPurchaseGift DataNoobPurchaseGift;
StrDataFromSDK DataFromSDK;
StrDataWorldRank DataWorldRank;
StrDataDailyChallenge DataDailyChallenge;
StrDataCommon DataCommon;

StrDataDiscountCommon DataDiscountCommon;
StrDataFestivalDiscount DataFestivalDiscount;
StrDataDiscountHalloween DataDiscountHalloween;
StrDataActitvityEight DataActitvityEight;
StrDataActivityFlippedGifts DataActivityFlippedGifts;
StrDataActivityRebornPromotion DataActivityRebornPromotion;
StrDataOfflineStep DataOfflineStep;
StrDataPreventLoss DataPreventLoss;
StrDataPromotion DataPromotion;
StrDataRandGift DataRandGift;
StrDataUnlimitModel DataUnlimitModel;
StrDataActivityNine DataActivityNine;

StrDataSorbelTreat DataSorbelTreat;
StrDataActivityPiggyBank DataActivityPiggyBank;
StrDataActivityLuckyBalloon DataActivityLuckyBalloon;
StrDataDailyTasks DataDailyTasks;
StrDataCooking DataCooking;
StrDataChase DataChase;
StrDataEndlessTreasure DataEndlessTreasure;

const std::vector<StrDataBase*> DataBaseList = {
    &DataGameOver,
    &DataDeepLink,
    &DataSpin,
    &DataTurnTableMoment,
    &DataIAPItem,
    &DataFacebook,
    &DataActivity,
    &DataCollectedLine,
    &DataRedeemWithCL,
    &DataDiscountCommon,
    &DataFestivalDiscount,
    &DataDiscountHalloween,
    &DataSorbelTreat,
    &DataVersionUpdate,
    &DataForceUpdate,
    &DataExchangeCode,
    &DataNoobPurchaseGift,
    &DataFromSDK,
    &DataActitvityEight,
    &DataActivityNine,
    &DataActivityPiggyBank,
    &DataActivityCollectPiece,
    &DataWorldRank,
    &DataActivitySorbelCoinTask,
    &DataActivityMoment,
    &DataActivityRebornPromotion,
    &DataActivityFlippedGifts,
    &DataActivityLuckyBalloon,
    &DataOfflineStep,
    &DataPreventLoss,
    &DataMomentProps,
    &DataUnlimitModel,
    &DataPromotion,
    &DataDailyTasks,
    &DataDailyChallenge,
    &DataRandGift,
    &DataCooking,
    &DataJigsaw,
    &DataChase,
    &DataEndlessTreasure,
};
