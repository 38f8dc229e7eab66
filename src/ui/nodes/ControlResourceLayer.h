#pragma once

#include <string>

#include "engine/names.h"

// A layer whose sheets leave the memory with it.
class ControlResourceLayer : public engine::Layer {
public:
    void resourceLoad(const std::string& plistFile, const std::string& textureFile); // the plist may be ""
    void loadSheet(std::string_view stem); // "popup_rate_#0" for that ".plist" with its ".webp"
};

// The base of the layers that lie over a level or the map without being popups.
class StatisticsLayer : public engine::Layer {};
