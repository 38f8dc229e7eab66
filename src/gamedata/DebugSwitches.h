#pragma once

#include <string>

#include "base/settings.h"
#include "gamedata/Switches.h"

// What the debug panel keeps in the settings. Only a test build heeds any of it.
namespace Debug {

struct Switch {
    const char* key;
    bool atFirst = false;

    bool stored() const { return engine::Settings::getBool(key, atFirst); }
    bool isOn() const { return Switch_Game_Test && stored(); }
    bool isOff() const { return Switch_Game_Test && !stored(); } // neither holds in a release build
};

inline constexpr Switch ButtonInSettings{"PopupLayerDebugInfo_DebugWhereSetting", true};
inline constexpr Switch ShowSkip{"PopupLayerDebugInfo_ShowSkip", true};
inline constexpr Switch BattleUi{"PopupLayerDebugInfo_BattleUi", true};
inline constexpr Switch RebornNoNet{"PopupLayerDebugInfo_RebornNoNet"};
inline constexpr Switch RebornNoItem{"PopupLayerDebugInfo_RebornNoItem"};
inline constexpr Switch AntiAddiction{"PopupLayerDebugInfo_AntiAddiction"};
inline constexpr Switch ColorsStatistics{"PopupLayerDebugInfo_ColorsSatistics"};
inline constexpr Switch VictoryScore{"PopupLayerDebugInfo_VictoryScore"};
inline constexpr Switch UpdateTest{"PopupLayerDebugInfo_UpdateTest"};
inline constexpr Switch DailyChallenge{"PopupLayerDebugInfo_DailyChallenge"};
inline constexpr Switch DoubleCollect{"PopupLayerDebugInfo_DoubleCollect"};

inline constexpr char kLevelGroupKey[] = "PopupLayerDebugInfo_ABLevel";
inline constexpr char kServerChoiceKey[] = "PopupLayerDebugInfo_SelectUrl";
inline constexpr char kCustomServerKey[] = "PopupLayerDebugInfo_Key_HttpClientUrl";

inline bool usesCustomServer() {
    return engine::Settings::getInt(kServerChoiceKey) >= 1;
}

// The tester's game server: that of the build, or one that was typed.
inline std::string getUrl(const std::string& ofBuild) {
    return usesCustomServer() ? engine::Settings::getText(kCustomServerKey) : ofBuild;
}

// By the id in the list of events.
inline std::string activityKey(int id) {
    return "PopupLayerDebugInfo_Key_Act_" + std::to_string(id);
}

inline bool checkActivityEnable(int id) {
    return !Switch_Game_Test || engine::Settings::getInt(activityKey(id), 1) != 0;
}

} // namespace Debug
