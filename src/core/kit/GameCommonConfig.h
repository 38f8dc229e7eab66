#pragma once

#include <string>

namespace Common {

// The game's name, design size and switches for developers, from "game_info_config.json".
class GameCommonConfig {
public:
    // Null, now and later, unless the file holds every member in its right type.
    static const GameCommonConfig* GetInstance();

    std::string name, id, version;
    int designWidth = 0, designHeight = 0;
    bool debugMode = false, debugInfo = false, debugPay = false, payResult = false;
    std::string deviceId;

private:
    GameCommonConfig();

    bool m_loaded = false;
};

} // namespace Common
