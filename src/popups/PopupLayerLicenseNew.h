#pragma once

#include "ui/popup/PopupLayerBase.h"

// Asks for the consent to the terms of use and the privacy policy, at each start until it is given. A new
// player goes from here straight into the first level.
class PopupLayerLicenseNew : public PopupLayerBase {
public:
    static bool accepted();

    // What the ads' Java side is told.
    static void complyWithGDPR();
    static void dontFollowGDPR();

    bool init() override;

private:
    void onClickAccept();
};
