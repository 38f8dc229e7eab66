/*
 * Loads the player's endless progress from the save into the shared record once, guarded by a flag
 * there, and creates the row when the player has none.
 */
#include "events/UserDataActivityUnlimitModel.h"

#include <cstdlib>

#include "gamedata/OfferRecords.h"
#include "storage/DataSave.h"

void UserDataActivityUnlimitModel::loadLocalData() {
    if (DataUnlimitModel.storedLoaded) return;
    DataUnlimitModel.storedLoaded = true;

    CDataSave& save = *CDataSave::getInstance();
    if (!save.getSqliteDataSave()) return;
    const auto& rows = save.getSqliteDataSave()->query(
        "SELECT stage_level, stage_trophy, stage_star FROM activity_twentyfour_info WHERE playerid = ?",
        {save.getPlayerID()});
    if (rows.empty()) {
        // A new player starts at level 1 without trophies or stars.
        save.execSQL("INSERT INTO activity_twentyfour_info(playerid, stage_level, stage_trophy, stage_star) "
                     "VALUES(?, 1, 0, 0)",
                     {save.getPlayerID()});
        return;
    }
    // The cells come in the order of the SELECT, so a change to its columns must be made here too.
    DataUnlimitModel.stage_level = std::atoi(rows[0][0].c_str());
    DataUnlimitModel.stage_trophy = std::atoi(rows[0][1].c_str());
    DataUnlimitModel.stage_star = std::atoi(rows[0][2].c_str());
}
