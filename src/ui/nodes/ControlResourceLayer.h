#pragma once

#include <string>

#include "engine/names.h"

// A layer whose sheets and pictures leave the memory with it. They are booked under its name, so it is
// named before it loads anything.
class ControlResourceLayer : public engine::Layer {
public:
    void resourceLoad(const std::string& plistFile, const std::string& textureFile); // the plist may be ""
    void loadSheet(std::string_view stem); // "popup_rate_#0" for that ".plist" with its ".webp"
    void recordTextrue2D(Texture2D* texture);
    void onExit() override;
};

// The base of the layers that lie over a level or the map without being popups.
class StatisticsLayer : public engine::Layer {};
