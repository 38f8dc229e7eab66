#include "gamedata/EventRecords.h"

#include <numeric>

// All records and their list stand in this one file, because the list needs them built before it.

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
StrDataTurnTableMoment DataTurnTableMoment;
StrDataActivityMoment DataActivityMoment;
StrDataMomentProps DataMomentProps;
StrDataActivitySorbelCoinTask DataActivitySorbelCoinTask;

StrDataSorbelTreat DataSorbelTreat;
StrDataActivityPiggyBank DataActivityPiggyBank;
StrDataActivityCollectPiece DataActivityCollectPiece;
StrDataActivityLuckyBalloon DataActivityLuckyBalloon;
StrDataDailyTasks DataDailyTasks;
StrDataCooking DataCooking;
StrDataJigsaw DataJigsaw;
StrDataChase DataChase;
StrDataEndlessTreasure DataEndlessTreasure;
StrDataSorbelPass DataSorbelPass;
StrDataSorbelCup DataSorbelCup;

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
