/*
 * Builds the table that leads from a popup's number to its maker, its name and its event. The
 * POPUP_LAYERS list is expanded twice, first to declare the makers and then to write the rows, so
 * both follow one list. The event column comes from kEvents through eventOf. A new popup in the
 * list gets its row by itself, but one that belongs to an event also needs a line in kEvents.
 */
#include "app/PopupTable.h"

#include "core/PopupLayerEnum.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"

// POPUP_MAKER has defined these beside the popups' classes.
#define MAKER(Name, Number) PopupLayerBase* makePopupLayer##Name();
// For a Name of ActEight this declares makePopupLayerActEight(). A listed popup whose maker is
// defined nowhere fails at link time.
POPUP_LAYERS(MAKER)

namespace {

// The event that a popup shows, if the first list tells of it. It may end, or its record be emptied, between
// the tap and the opening.
constexpr struct {
    PopupLayerEnum popup;
    // Points to the live record instead of copying it, so a change in the event after the start
    // can be seen through the table. The address is constant even though the record is not.
    const StrDataBase* event;
} kEvents[] = {
    {PopupLayerEnum_ActCLDescribe, &DataCollectedLine},
    {PopupLayerEnum_ActCLAttendingAward, &DataCollectedLine},
    {PopupLayerEnum_ActCLRank, &DataCollectedLine},
    {PopupLayerEnum_ActRedeemWithCL, &DataRedeemWithCL},
    {PopupLayerEnum_ActFestivalDiscount, &DataFestivalDiscount},
    {PopupLayerEnum_ActEight, &DataActitvityEight},
    {PopupLayerEnum_ActEasterSale, &DataDiscountCommon},
    {PopupLayerEnum_DiscountHallowen, &DataDiscountHalloween},
    {PopupLayerEnum_ActSorbelTreat, &DataSorbelTreat},
    {PopupLayerEnum_ActNinePost, &DataActivityNine},
    {PopupLayerEnum_ActPiggyBank, &DataActivityPiggyBank},
    {PopupLayerEnum_ActCollectPiece, &DataActivityCollectPiece},
    {PopupLayerEnum_ActFlippedGifts, &DataActivityFlippedGifts},
    {PopupLayerEnum_ActLuckyBalloon, &DataActivityLuckyBalloon},
    {PopupLayerEnum_ActOfflineStep, &DataOfflineStep},
    {PopupLayerEnum_ActPreventLoss, &DataPreventLoss},
    {PopupLayerEnum_ActDailyTasks, &DataDailyTasks},
    {PopupLayerEnum_ActRankGift, &DataRandGift},
    {PopupLayerEnum_ActCookingPost, &DataCooking},
    {PopupLayerEnum_ActCookingMain, &DataCooking},
    {PopupLayerEnum_ActJigsawPost, &DataJigsaw},
    {PopupLayerEnum_ActJigsawMain, &DataJigsaw},
    {PopupLayerEnum_ActJigsawHelp, &DataJigsaw},
    {PopupLayerEnum_ActJigsawFail, &DataJigsaw},
    {PopupLayerEnum_ActChaseMain, &DataChase},
    {PopupLayerEnum_ActEndlessTreasure, &DataEndlessTreasure},
};

// The first matching line wins, so a popup should stand in kEvents once. Null marks a popup that
// is tied to no event.
constexpr const StrDataBase* eventOf(PopupLayerEnum popup) {
    for (const auto& row : kEvents)
        if (row.popup == popup) return row.event;
    return nullptr;
}

} // namespace

std::span<const PopupRow> popupTable() {
// A Name of ActEight gives PopupLayerEnum_ActEight, makePopupLayerActEight, "PopupLayerActEight"
// and the address of DataActitvityEight.
#define ROW(Name, Number)                                                                                    \
    {PopupLayerEnum_##Name, makePopupLayer##Name, "PopupLayer" #Name, eventOf(PopupLayerEnum_##Name)},
    // Static, because the span answered only refers to the rows and must stay valid after the
    // return.
    static constexpr PopupRow kRows[] = {POPUP_LAYERS(ROW)};
    return kRows;
}
