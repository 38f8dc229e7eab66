#pragma once

#include "level/screens/end/FailWarningLayer.h"

// Warns that the line pieces collected in this level are lost with it. Closing it, also by the back key,
// gives the level up.
class PopupLayerActCLConfirmQuit : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();

    bool init() override;
    void layerClose() override;
    void handleBackPress() override { PopupLayerBase::handleBackPress(); }
};
