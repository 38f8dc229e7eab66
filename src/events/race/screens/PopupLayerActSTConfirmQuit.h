#pragma once

#include "level/screens/end/FailWarningLayer.h"

// Warns that giving up this level costs the treat. Closing it, also by the back key, gives up.
class PopupLayerActSTConfirmQuit : public FailWarningLayer {
public:
    static bool checkShowFaildLayer();
    bool init() override;
    void layerClose() override;
    void handleBackPress() override { PopupLayerBase::handleBackPress(); }
};
