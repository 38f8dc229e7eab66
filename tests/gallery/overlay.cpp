#include "app/PopupTable.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventTime.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "map/overlay/StageConstantUI.h"
#include "storage/PlayerInfo.h"
#include "tests/gallery/gallery.h"
#include "ui/popup/PopupLayerManager.h"

namespace gallery {
namespace {

// Without the popups that greet a player there.
void showMap(Game& game) {
    PopupLayerManager::getInstance()->setTable({});
    game.toMap();
    game.run(2);
    PopupLayerManager::getInstance()->setTable(popupTable());
}

auto showEventMap(StageTypeEnum type) {
    return [type](Game& game) {
        shownMap.stageType = type;
        DataActivityNine.shownStories = {0};
        showMap(game);
    };
}

void showOffers(Game& game) {
    startEventCountdown(Game::save().getGameSwitchData().iapActivity3RecoverId, 3 * dk::one_day_second);
    DataVersionUpdate.status = 1;
    DataSorbelTreat.festival = 3;
    DataActivityPiggyBank.saved_gold = DataActivityPiggyBank.max_gold;
    game.give("EnergyTime=2+Gold=12000");
    showMap(game);
}

void showPartnerStore(Game& game) {
    showMap(game);
    Game::save().consumeEnergy();
    Game::save().handleConsumeEnergy();
    dk::MessageCenter::getInstance()->postMessage(Msg_AntiAddiction_Hart);
    game.run(1);
}

void showCollects(Game& game) {
    DataSorbelPass.purchased = true;
    UserDataActivitySorbelPass::getInstance()->refresuOldDataStep();
    DataSorbelPass.levelAwards[DataSorbelPass.level].score = 3;
    DataSorbelPass.shownScore = DataSorbelPass.score = 2;
    showMap(game);
    StageConstantUI::getInstance()->sorbelPassCollect(false, 3);
    StageConstantUI::getInstance()->sorbelCupCollect(false, 1);
    StageConstantUI::getInstance()->cookingCollect(128);
    game.run(1);
}

void showTreasureStars(Game& game) {
    int losses = 0;
    Game::save().completeStage(5700, 9000, 3, losses);
    game.fetchEvents();
    shownMap.stageType = StageType_Unlimit;
    UserDataActivityUnlimitModel::getInstance()->challengeSuccess(3);
    game.toMap();
    game.run(1.45);
}

const Rows kRows{
    {"overlay_no_event", {.level = 4}, showMap},
    {"overlay_events",
     {.level = 60,
      .events = {"pass", "daily_challenge", "nine", "randgift", "treat", "cup", "cooking", "dailytasks",
                 "piggybank", "daily_prepaid", "festival_discount", "eighth_offer", "flipped_gifts"}},
     showMap},
    {"overlay_offers",
     {.level = 60,
      .events = {"redeem_lines", "treat", "pieces", "balloon", "treasure", "piggybank", "common_discount",
                 "halloween_discount"}},
     showOffers},
    {"overlay_all_events", {.level = 60, .events = {"all"}}, showMap},
    {"overlay_daily_events", {.level = 60, .events = {"all"}}, showEventMap(StageType_Daily)},
    {"overlay_garden_events", {.level = 60, .events = {"all"}}, showEventMap(StageType_ActivityNine)},
    {"overlay_partner_store", {.level = 30, .device = {.store = "TaVik", .notch = 90}}, showPartnerStore},
    {"overlay_collects", {.level = 60, .events = {"pass", "cup", "cooking"}}, showCollects},
    {"overlay_treasure_stars", {.level = 5700, .events = {"endless"}}, showTreasureStars},
};

} // namespace
} // namespace gallery
