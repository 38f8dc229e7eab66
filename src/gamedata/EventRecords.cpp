#include "gamedata/EventRecords.h"

#include <numeric>

#include "events/coins/StrDataMomentProps.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"

StrDataCommon::StrDataCommon()
    : chapterMaps(46) {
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
StrDataVersionUpdate DataVersionUpdate;
StrDataForceUpdate DataForceUpdate;
StrDataExchangeCode DataExchangeCode;
StrNoobPurchaseGift DataNoobPurchaseGift;
StrDataFromSDK DataFromSDK;
StrDataWorldRank DataWorldRank;
StrDataDailyChallenge DataDailyChallenge;
StrDataCommon DataCommon;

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
