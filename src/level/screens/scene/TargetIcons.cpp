/*
 * Builds a mission icon's file name, or an empty one without a word.
 */
#include "board/config/MissionTypes.h"
#include "gamedata/SorbelMatchCommon.h"

std::string SorbelMatchCommon::getMissionIconFileName(int missionType, int colour) {
    const std::string word = missionIconWord(missionType, colour);
    return word.empty() ? "" : "target_icon_" + word + ".png";
}
