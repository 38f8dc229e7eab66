#pragma once

#include "ui/notices/SorryNotice.h"

// Says why a purchase has not come about, over everything else on the running scene. IapLayer decides when.
class PopupLayerPurchaseFaild : public SorryNotice {
public:
    static void showOnScene(const std::string& text); // one that is there already gets the new text
    static void closeOnScene();

    bool init() override;
    void onExit() override;
    void layerClose() override; // the player's ways out: the next purchase may begin

private:
    static PopupLayerPurchaseFaild* current();
};
